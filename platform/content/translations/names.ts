/*
 * Turns the English name of a body structure into one of five other languages, from a table of
 * whole names and a few rules for composing the rest. The table text is parsed once, when the
 * module loads, into a map from the English name to its row of translations. A lookup tries the
 * exact row first, then takes off a side, an ordinal, a trailing label or an owner, and looks up
 * what is left in the same map. Only the side rule calls the lookup again; the wording of the side
 * itself is left to the imported helper. A name that no row or rule covers gives undefined.
 */
import { withSide } from "./sides.ts";

/**
 * Names of structures: English, then Spanish, French, Italian, Portuguese and Hebrew. An empty name is put together
 * from its parts, as one without a row is.
 */
const TABLE = `
Human Body|Cuerpo humano|Corps humain|Corpo umano|Corpo humano|גוף האדם
Skeleton|Esqueleto|Squelette|Scheletro|Esqueleto|שלד
Heart and great vessels|Corazón y grandes vasos|Cœur et gros vaisseaux|Cuore e grandi vasi|Coração e grandes vasos|הלב וכלי הדם הגדולים
Integumentary System|Sistema tegumentario|Système tégumentaire|Apparato tegumentario|Sistema tegumentar|מערכת העור
Muscular System|Sistema muscular|Système musculaire|Sistema muscolare|Sistema muscular|מערכת השרירים
Skeletal System|Sistema esquelético|Système squelettique|Sistema scheletrico|Sistema esquelético|מערכת השלד
Cardiovascular System|Sistema cardiovascular|Système cardiovasculaire|Sistema cardiovascolare|Sistema cardiovascular|מערכת הלב וכלי הדם
Respiratory System|Sistema respiratorio|Système respiratoire|Apparato respiratorio|Sistema respiratório|מערכת הנשימה
Digestive System|Sistema digestivo|Système digestif|Apparato digerente|Sistema digestivo|מערכת העיכול
Urinary System|Sistema urinario|Système urinaire|Apparato urinario|Sistema urinário|מערכת השתן
Endocrine System|Sistema endocrino|Système endocrinien|Sistema endocrino|Sistema endócrino|המערכת האנדוקרינית
Nervous System|Sistema nervioso|Système nerveux|Sistema nervoso|Sistema nervoso|מערכת העצבים
Skin|Piel|Peau|Pelle|Pele|עור
Head muscles|Músculos de la cabeza|Muscles de la tête|Muscoli della testa|Músculos da cabeça|שרירי הראש
Frontalis|Músculo frontal|Muscle frontal|Muscolo frontale|Músculo frontal|שריר המצח
Temporalis|Músculo temporal|Muscle temporal|Muscolo temporale|Músculo temporal|שריר הרקה
Masseter|Masetero|Masséter|Massetere|Masseter|שריר הלעיסה
Zygomaticus major|Cigomático mayor|Grand zygomatique|Grande zigomatico|Zigomático maior|השריר העולי הגדול
Levator labii superioris|Elevador del labio superior|Releveur de la lèvre supérieure|Elevatore del labbro superiore|Elevador do lábio superior|מרים השפה העליונה
Nasalis|Músculo nasal|Muscle nasal|Muscolo nasale|Músculo nasal|שריר האף
Buccinator|Buccinador|Buccinateur|Buccinatore|Bucinador|שריר הלחי
Fingernails|Uñas de las manos|Ongles des doigts|Unghie delle mani|Unhas das mãos|ציפורני הידיים
Toenails|Uñas de los pies|Ongles des orteils|Unghie dei piedi|Unhas dos pés|ציפורני הרגליים
Nipple|Pezón|Mamelon|Capezzolo|Mamilo|פטמה
Lips|Labios|Lèvres|Labbra|Lábios|שפתיים
Eyebrow|Ceja|Sourcil|Sopracciglio|Sobrancelha|גבה
Nasal cartilages|Cartílagos nasales|Cartilages du nez|Cartilagini nasali|Cartilagens nasais|סחוסי האף
Interossei of the hand|Interóseos de la mano|Interosseux de la main|Interossei della mano|Interósseos da mão|השרירים הבין-גרמיים של כף היד
Interossei of the foot|Interóseos del pie|Interosseux du pied|Interossei del piede|Interósseos do pé|השרירים הבין-גרמיים של כף הרגל
Finger flexor tendons|Tendones flexores de los dedos|Tendons fléchisseurs des doigts|Tendini flessori delle dita|Tendões flexores dos dedos|גידים כופפי האצבעות
Finger extensor tendons|Tendones extensores de los dedos|Tendons extenseurs des doigts|Tendini estensori delle dita|Tendões extensores dos dedos|גידים פושטי האצבעות
Toe extensor tendons|Tendones extensores de los dedos del pie|Tendons extenseurs des orteils|Tendini estensori delle dita del piede|Tendões extensores dos dedos do pé|גידים פושטי אצבעות הרגל
Depressor anguli oris|Depresor del ángulo de la boca|Abaisseur de l'angle de la bouche|Depressore dell'angolo della bocca|Depressor do ângulo da boca|מוריד זווית הפה
Orbicularis oris|Orbicular de la boca|Orbiculaire de la bouche|Orbicolare della bocca|Orbicular da boca|השריר הטבעתי של הפה
Orbicularis oculi|Orbicular del ojo|Orbiculaire de l'œil|Orbicolare dell'occhio|Orbicular do olho|השריר הטבעתי של העין
Neck muscles|Músculos del cuello|Muscles du cou|Muscoli del collo|Músculos do pescoço|שרירי הצוואר
Sternocleidomastoid|Esternocleidomastoideo|Sterno-cléido-mastoïdien|Sternocleidomastoideo|Esternocleidomastóideo|השריר הסובב של הצוואר
Sternohyoid|Esternohioideo|Sterno-hyoïdien|Sternoioideo|Esterno-hióideo|שריר החזה והלשון
Splenius|Esplenio|Splénius|Splenio|Esplénio|שריר התחבושת
Scalenes|Escalenos|Scalènes|Scaleni|Escalenos|השרירים המדורגים
Longus colli|Largo del cuello|Long du cou|Lungo del collo|Longo do pescoço|שריר הצוואר הארוך
Back muscles|Músculos de la espalda|Muscles du dos|Muscoli del dorso|Músculos das costas|שרירי הגב
Trapezius|Trapecio|Trapèze|Trapezio|Trapézio|שריר הטרפז
Latissimus dorsi|Dorsal ancho|Grand dorsal|Gran dorsale|Grande dorsal|השריר הרחב של הגב
Erector spinae|Erector de la columna|Érecteur du rachis|Erettore della colonna|Eretor da espinha|זוקפי הגב
Rhomboids|Romboides|Rhomboïdes|Romboidi|Romboides|השרירים המעוינים
Infraspinatus|Infraespinoso|Infra-épineux|Infraspinato|Infraespinhoso|השריר התת-קוצי
Teres major|Redondo mayor|Grand rond|Grande rotondo|Redondo maior|השריר העגול הגדול
Teres minor|Redondo menor|Petit rond|Piccolo rotondo|Redondo menor|השריר העגול הקטן
Supraspinatus|Supraespinoso|Supra-épineux|Sovraspinato|Supraespinhoso|השריר העל-קוצי
Subscapularis|Subescapular|Subscapulaire|Sottoscapolare|Subescapular|השריר התת-שכמי
Quadratus lumborum|Cuadrado lumbar|Carré des lombes|Quadrato dei lombi|Quadrado lombar|השריר המרובע של המותן
Muscles of the thorax and abdomen|Músculos del pecho y del abdomen|Muscles du thorax et de l'abdomen|Muscoli del torace e dell'addome|Músculos do tórax e do abdómen|שרירי החזה והבטן
Pectoralis major|Pectoral mayor|Grand pectoral|Grande pettorale|Peitoral maior|שריר החזה הגדול
Pectoralis minor|Pectoral menor|Petit pectoral|Piccolo pettorale|Peitoral menor|שריר החזה הקטן
Serratus anterior|Serrato anterior|Dentelé antérieur|Dentato anteriore|Serrátil anterior|השריר המשונן הקדמי
External oblique|Oblicuo externo|Oblique externe|Obliquo esterno|Oblíquo externo|השריר האלכסוני החיצוני
Internal oblique|Oblicuo interno|Oblique interne|Obliquo interno|Oblíquo interno|השריר האלכסוני הפנימי
Transversus abdominis|Transverso del abdomen|Transverse de l'abdomen|Trasverso dell'addome|Transverso do abdómen|השריר הרוחבי של הבטן
Rectus abdominis|Recto del abdomen|Droit de l'abdomen|Retto dell'addome|Reto do abdómen|השריר הישר של הבטן
Right rectus abdominis||Droit de l'abdomen, côté droit|||
Intercostal muscles|Músculos intercostales|Muscles intercostaux|Muscoli intercostali|Músculos intercostais|השרירים הבין-צלעיים
Arm muscles|Músculos del brazo|Muscles du bras|Muscoli del braccio|Músculos do braço|שרירי הזרוע
Deltoid|Deltoides|Deltoïde|Deltoide|Deltoide|שריר הכתף
Biceps brachii|Bíceps|Biceps|Bicipite|Bíceps|השריר הדו-ראשי
Brachialis|Braquial|Brachial|Brachiale|Braquial|שריר הזרוע
Triceps brachii|Tríceps|Triceps|Tricipite|Tríceps|השריר התלת-ראשי
Coracobrachialis|Coracobraquial|Coraco-brachial|Coracobrachiale|Coracobraquial|שריר המקור והזרוע
Brachioradialis|Braquiorradial|Brachio-radial|Brachioradiale|Braquiorradial|שריר הזרוע והחישור
Pronator teres|Pronador redondo|Rond pronateur|Pronatore rotondo|Pronador redondo|המסובב העגול
Flexor carpi radialis|Flexor radial del carpo|Fléchisseur radial du carpe|Flessore radiale del carpo|Flexor radial do carpo|כופף שורש היד החישורי
Palmaris longus|Palmar largo|Long palmaire|Palmare lungo|Palmar longo|שריר כף היד הארוך
Flexor carpi ulnaris|Flexor cubital del carpo|Fléchisseur ulnaire du carpe|Flessore ulnare del carpo|Flexor ulnar do carpo|כופף שורש היד הגומדי
Flexor digitorum superficialis|Flexor superficial de los dedos|Fléchisseur superficiel des doigts|Flessore superficiale delle dita|Flexor superficial dos dedos|כופף האצבעות השטחי
Extensor carpi radialis|Extensor radial del carpo|Extenseur radial du carpe|Estensore radiale del carpo|Extensor radial do carpo|פושט שורש היד החישורי
Extensor digitorum|Extensor de los dedos|Extenseur des doigts|Estensore delle dita|Extensor dos dedos|פושט האצבעות
Extensor carpi ulnaris|Extensor cubital del carpo|Extenseur ulnaire du carpe|Estensore ulnare del carpo|Extensor ulnar do carpo|פושט שורש היד הגומדי
Flexor pollicis longus|Flexor largo del pulgar|Long fléchisseur du pouce|Flessore lungo del pollice|Flexor longo do polegar|הכופף הארוך של האגודל
Abductor pollicis longus|Abductor largo del pulgar|Long abducteur du pouce|Abduttore lungo del pollice|Abdutor longo do polegar|המרחיק הארוך של האגודל
Extensor pollicis brevis|Extensor corto del pulgar|Court extenseur du pouce|Estensore breve del pollice|Extensor curto do polegar|הפושט הקצר של האגודל
Extensor pollicis longus|Extensor largo del pulgar|Long extenseur du pouce|Estensore lungo del pollice|Extensor longo do polegar|הפושט הארוך של האגודל
Thenar muscles|Eminencia tenar|Éminence thénar|Eminenza tenar|Eminência tenar|כרית האגודל
Hypothenar muscles|Eminencia hipotenar|Éminence hypothénar|Eminenza ipotenar|Eminência hipotenar|כרית הזרת
Hip muscles|Músculos de la cadera|Muscles de la hanche|Muscoli dell'anca|Músculos da anca|שרירי הירך העליונים
Gluteus maximus|Glúteo mayor|Grand fessier|Grande gluteo|Glúteo máximo|שריר העכוז הגדול
Gluteus medius|Glúteo medio|Moyen fessier|Medio gluteo|Glúteo médio|שריר העכוז האמצעי
Tensor fasciae latae|Tensor de la fascia lata|Tenseur du fascia lata|Tensore della fascia lata|Tensor da fáscia lata|מותח המחתלת הרחבה
Gluteus minimus|Glúteo menor|Petit fessier|Piccolo gluteo|Glúteo mínimo|שריר העכוז הקטן
Obturator internus|Obturador interno|Obturateur interne|Otturatore interno|Obturador interno|השריר האוטם הפנימי
Gemellus superior|Gemelo superior|Jumeau supérieur|Gemello superiore|Gémeo superior|השריר התאום העליון
Gemellus inferior|Gemelo inferior|Jumeau inférieur|Gemello inferiore|Gémeo inferior|השריר התאום התחתון
Quadratus femoris|Cuadrado femoral|Carré fémoral|Quadrato del femore|Quadrado femoral|השריר המרובע של הירך
Psoas major|Músculo psoas mayor|Grand psoas|Grande psoas|Músculo psoas maior|שריר המותן הגדול
Iliacus|Ilíaco|Muscle iliaque|Iliaco|Ilíaco|שריר הכסל
Extensor hallucis longus|Extensor largo del dedo gordo|Long extenseur de l'hallux|Estensore lungo dell'alluce|Extensor longo do hálux|פושט הבוהן הארוך
Iliopsoas|Iliopsoas|Ilio-psoas|Ileopsoas|Iliopsoas|שריר המותן והכסל
Piriformis|Piriforme|Piriforme|Piriforme|Piriforme|השריר האגסי
Thigh muscles|Músculos del muslo|Muscles de la cuisse|Muscoli della coscia|Músculos da coxa|שרירי הירך
Sartorius|Sartorio|Sartorius|Sartorio|Sartório|שריר החייטים
Rectus femoris|Recto femoral|Droit fémoral|Retto femorale|Reto femoral|השריר הישר של הירך
Vastus lateralis|Vasto lateral|Vaste latéral|Vasto laterale|Vasto lateral|השריר הרחב הצדדי
Vastus medialis|Vasto medial|Vaste médial|Vasto mediale|Vasto medial|השריר הרחב הפנימי
Adductor longus|Aductor largo|Long adducteur|Adduttore lungo|Adutor longo|המקרב הארוך
Pectineus|Pectíneo|Pectiné|Pettineo|Pectíneo|שריר המסרק
Adductor magnus|Aductor mayor|Grand adducteur|Grande adduttore|Adutor magno|המקרב הגדול
Gracilis|Grácil|Gracile|Gracile|Grácil|השריר העדין
Biceps femoris|Bíceps femoral|Biceps fémoral|Bicipite femorale|Bíceps femoral|השריר הדו-ראשי של הירך
Semitendinosus|Semitendinoso|Semi-tendineux|Semitendinoso|Semitendinoso|השריר הגידי למחצה
Semimembranosus|Semimembranoso|Semi-membraneux|Semimembranoso|Semimembranoso|השריר הקרומי למחצה
Calf and foot muscles|Músculos de la pierna y del pie|Muscles de la jambe et du pied|Muscoli della gamba e del piede|Músculos da perna e do pé|שרירי השוק וכף הרגל
Tibialis anterior|Tibial anterior|Tibial antérieur|Tibiale anteriore|Tibial anterior|שריר השוקה הקדמי
Extensor digitorum longus|Extensor largo de los dedos|Long extenseur des orteils|Estensore lungo delle dita|Extensor longo dos dedos|פושט אצבעות הרגל
Fibularis longus|Peroneo largo|Long fibulaire|Peroneo lungo|Fibular longo|שריר השוקית הארוך
Fibularis brevis|Peroneo corto|Court fibulaire|Peroneo breve|Fibular curto|שריר השוקית הקצר
Gastrocnemius, medial head|Gastrocnemio medial|Gastrocnémien médial|Gastrocnemio mediale|Gastrocnémio medial|שריר התאומים, ראש פנימי
Gastrocnemius, lateral head|Gastrocnemio lateral|Gastrocnémien latéral|Gastrocnemio laterale|Gastrocnémio lateral|שריר התאומים, ראש חיצוני
Soleus|Sóleo|Soléaire|Soleo|Sóleo|שריר הסוליה
Popliteus|Poplíteo|Poplité|Popliteo|Poplíteo|שריר שקע הברך
Tibialis posterior|Tibial posterior|Tibial postérieur|Tibiale posteriore|Tibial posterior|שריר השוקה האחורי
Flexor digitorum longus|Flexor largo de los dedos del pie|Long fléchisseur des orteils|Flessore lungo delle dita del piede|Flexor longo dos dedos do pé|הכופף הארוך של אצבעות הרגל
Flexor hallucis longus|Flexor largo del dedo gordo|Long fléchisseur de l'hallux|Flessore lungo dell'alluce|Flexor longo do hálux|הכופף הארוך של הבוהן
Abductor hallucis|Abductor del dedo gordo|Abducteur de l'hallux|Abduttore dell'alluce|Abdutor do hálux|מרחיק הבוהן
Extensor digitorum brevis|Extensor corto de los dedos|Court extenseur des orteils|Estensore breve delle dita|Extensor curto dos dedos|הפושט הקצר של האצבעות
Tendons|Tendones|Tendons|Tendini|Tendões|גידים
Linea alba|Línea alba|Ligne blanche|Linea alba|Linha alba|הקו הלבן
Inguinal ligament|Ligamento inguinal|Ligament inguinal|Legamento inguinale|Ligamento inguinal|רצועת המפשעה
Ligamenta flava|Ligamentos amarillos|Ligaments jaunes|Legamenti gialli|Ligamentos amarelos|הרצועות הצהובות
Supraspinous and interspinous ligaments|Ligamentos supraespinoso e interespinosos|Ligaments supra-épineux et interépineux|Legamenti sopraspinoso e interspinosi|Ligamentos supraespinhoso e interespinhosos|הרצועות העל-קוצית והבין-קוציות
Achilles tendon|Tendón de Aquiles|Tendon d'Achille|Tendine d'Achille|Tendão de Aquiles|גיד אכילס
Quadriceps tendon|Tendón del cuádriceps|Tendon du quadriceps|Tendine del quadricipite|Tendão do quadricípite|גיד הארבע-ראשי
Knee joint|Articulación de la rodilla|Articulation du genou|Articolazione del ginocchio|Articulação do joelho|מפרק הברך
Medial meniscus|Menisco medial|Ménisque médial|Menisco mediale|Menisco medial|הסהרון הפנימי
Lateral meniscus|Menisco lateral|Ménisque latéral|Menisco laterale|Menisco lateral|הסהרון החיצוני
Capsule of the knee joint|Cápsula de la articulación de la rodilla|Capsule de l'articulation du genou|Capsula dell'articolazione del ginocchio|Cápsula da articulação do joelho|קופסית מפרק הברך
Anterior cruciate ligament|Ligamento cruzado anterior|Ligament croisé antérieur|Legamento crociato anteriore|Ligamento cruzado anterior|הרצועה הצולבת הקדמית
Posterior cruciate ligament|Ligamento cruzado posterior|Ligament croisé postérieur|Legamento crociato posteriore|Ligamento cruzado posterior|הרצועה הצולבת האחורית
Medial collateral ligament|Ligamento colateral medial|Ligament collatéral médial|Legamento collaterale mediale|Ligamento colateral medial|הרצועה הצדית הפנימית
Lateral collateral ligament|Ligamento colateral lateral|Ligament collatéral latéral|Legamento collaterale laterale|Ligamento colateral lateral|הרצועה הצדית החיצונית
Patellar ligament|Ligamento rotuliano|Ligament patellaire|Legamento rotuleo|Ligamento patelar|רצועת הפיקה
Iliotibial tract|Cintilla iliotibial|Tractus ilio-tibial|Tratto ileotibiale|Trato iliotibial|רצועת הכסל והשוקה
Skull|Cráneo|Crâne|Cranio|Crânio|גולגולת
Frontal bone|Hueso frontal|Os frontal|Osso frontale|Osso frontal|עצם המצח
Parietal bone|Hueso parietal|Os pariétal|Osso parietale|Osso parietal|עצם הקודקוד
Occipital bone|Hueso occipital|Os occipital|Osso occipitale|Osso occipital|עצם העורף
Temporal bone|Hueso temporal|Os temporal|Osso temporale|Osso temporal|עצם הרקה
Zygomatic bone|Hueso cigomático|Os zygomatique|Osso zigomatico|Osso zigomático|עצם הלחי
Sphenoid bone|Hueso esfenoides|Os sphénoïde|Osso sfenoide|Osso esfenoide|עצם היתד
Ethmoid bone|Hueso etmoides|Os ethmoïde|Osso etmoide|Osso etmoide|עצם הכברה
Nasal bone|Hueso nasal|Os nasal|Osso nasale|Osso nasal|עצם האף
Lacrimal bone|Hueso lagrimal|Os lacrymal|Osso lacrimale|Osso lacrimal|עצם הדמעות
Maxilla|Maxilar superior|Maxillaire|Mascella|Maxila|הלסת העליונה
Palatine bone|Hueso palatino|Os palatin|Osso palatino|Osso palatino|עצם החך
Vomer|Vómer|Vomer|Vomere|Vómer|עצם המחרשה
Inferior nasal concha|Cornete nasal inferior|Cornet nasal inférieur|Cornetto nasale inferiore|Concha nasal inferior|קונכיית האף התחתונה
Mandible|Mandíbula|Mandibule|Mandibola|Mandíbula|הלסת התחתונה
Upper teeth|Dientes superiores|Dents supérieures|Denti superiori|Dentes superiores|השיניים העליונות
Lower teeth|Dientes inferiores|Dents inférieures|Denti inferiori|Dentes inferiores|השיניים התחתונות
Hyoid bone|Hueso hioides|Os hyoïde|Osso ioide|Osso hioide|עצם הלשון
Vertebral column|Columna vertebral|Colonne vertébrale|Colonna vertebrale|Coluna vertebral|עמוד השדרה
Cervical vertebrae|Vértebras cervicales|Vertèbres cervicales|Vertebre cervicali|Vértebras cervicais|חוליות הצוואר
Atlas (first cervical vertebra)|Atlas|Atlas|Atlante|Atlas|חוליית האטלס
Axis (second cervical vertebra)|Axis|Axis|Epistrofeo|Áxis|חוליית הציר
Thoracic vertebrae|Vértebras torácicas|Vertèbres thoraciques|Vertebre toraciche|Vértebras torácicas|חוליות החזה
Lumbar vertebrae|Vértebras lumbares|Vertèbres lombaires|Vertebre lombari|Vértebras lombares|חוליות המותן
cervical vertebra|Vértebra cervical|Vertèbre cervicale|Vertebra cervicale|Vértebra cervical|חוליית צוואר
thoracic vertebra|Vértebra torácica|Vertèbre thoracique|Vertebra toracica|Vértebra torácica|חוליית חזה
lumbar vertebra|Vértebra lumbar|Vertèbre lombaire|Vertebra lombare|Vértebra lombar|חוליית מותן
Sacrum|Sacro|Sacrum|Sacro|Sacro|עצם העצה
Coccyx|Cóccix|Coccyx|Coccige|Cóccix|עצם הזנב
Intervertebral discs|Discos intervertebrales|Disques intervertébraux|Dischi intervertebrali|Discos intervertebrais|הדיסקים הבין-חולייתיים
Disc|Disco|Disque|Disco|Disco|דיסק
Ribcage|Caja torácica|Cage thoracique|Gabbia toracica|Caixa torácica|בית החזה
Manubrium of the sternum|Manubrio del esternón|Manubrium du sternum|Manubrio dello sterno|Manúbrio do esterno|ידית עצם החזה
Body of the sternum|Cuerpo del esternón|Corps du sternum|Corpo dello sterno|Corpo do esterno|גוף עצם החזה
Xiphoid process|Apófisis xifoides|Processus xiphoïde|Processo xifoideo|Processo xifoide|הזיז החרבי
Ribs|Costillas|Côtes|Coste|Costelas|צלעות
rib|Costilla|Côte|Costa|Costela|צלע
Costal cartilage|Cartílago costal|Cartilage costal|Cartilagine costale|Cartilagem costal|סחוס הצלע
Costal cartilages|Cartílagos costales|Cartilages costaux|Cartilagini costali|Cartilagens costais|סחוסי הצלעות
costal cartilage|Cartílago costal|Cartilage costal|Cartilagine costale|Cartilagem costal|סחוס צלע
Shoulder, arm and hand bones|Huesos del hombro, del brazo y de la mano|Os de l'épaule, du bras et de la main|Ossa della spalla, del braccio e della mano|Ossos do ombro, do braço e da mão|עצמות הכתף, הזרוע והיד
Clavicle|Clavícula|Clavicule|Clavicola|Clavícula|עצם הבריח
Scapula|Escápula|Scapula|Scapola|Escápula|עצם השכם
Humerus|Húmero|Humérus|Omero|Úmero|עצם הזרוע
Forearm and hand bones|Huesos del antebrazo y de la mano|Os de l'avant-bras et de la main|Ossa dell'avambraccio e della mano|Ossos do antebraço e da mão|עצמות האמה והיד
Radius|Radio|Radius|Radio|Rádio|עצם החישור
Ulna|Cúbito|Ulna|Ulna|Ulna|עצם הגומד
Hand bones|Huesos de la mano|Os de la main|Ossa della mano|Ossos da mão|עצמות היד
Carpal bones|Huesos del carpo|Os du carpe|Ossa del carpo|Ossos do carpo|עצמות שורש היד
Scaphoid|Escafoides|Scaphoïde|Scafoide|Escafoide|עצם הסירה
Lunate|Semilunar|Lunatum|Semilunare|Semilunar|עצם הסהרון
Triquetral bone|Piramidal|Triquetrum|Piramidale|Piramidal|העצם המשולשת
Pisiform|Pisiforme|Pisiforme|Pisiforme|Pisiforme|עצם האפונה
Trapezium|Hueso trapecio|Os trapèze|Osso trapezio|Osso trapézio|עצם הטרפז
Trapezoid|Trapezoide|Trapézoïde|Trapezoide|Trapezoide|עצם הטרפזואיד
Capitate|Hueso grande|Capitatum|Capitato|Capitato|עצם הראשן
Hamate|Ganchoso|Hamatum|Uncinato|Hamato|עצם הוו
Metacarpal|Metacarpiano|Métacarpien|Metacarpo|Metacarpo|עצם המסרק
Proximal phalanx|Falange proximal|Phalange proximale|Falange prossimale|Falange proximal|גליל קרוב
Middle phalanx|Falange media|Phalange moyenne|Falange media|Falange média|גליל אמצעי
Distal phalanx|Falange distal|Phalange distale|Falange distale|Falange distal|גליל רחוק
Metatarsal|Metatarsiano|Métatarsien|Metatarso|Metatarso|עצם מסרק הרגל
bones|Huesos|Os|Ossa|Ossos|עצמות
thumb|pulgar|pouce|pollice|polegar|האגודל
index finger|índice|index|indice|indicador|האצבע המורה
middle finger|dedo medio|majeur|medio|dedo médio|האמה
ring finger|anular|annulaire|anulare|anular|הקמיצה
little finger|meñique|auriculaire|mignolo|mindinho|הזרת
great toe|dedo gordo|gros orteil|alluce|hálux|הבוהן
second toe|segundo dedo del pie|deuxième orteil|secondo dito del piede|segundo dedo do pé|האצבע השנייה ברגל
third toe|tercer dedo del pie|troisième orteil|terzo dito del piede|terceiro dedo do pé|האצבע השלישית ברגל
fourth toe|cuarto dedo del pie|quatrième orteil|quarto dito del piede|quarto dedo do pé|האצבע הרביעית ברגל
little toe|dedo pequeño del pie|petit orteil|mignolo del piede|dedo mínimo do pé|הזרת ברגל
Pelvis|Pelvis|Bassin|Bacino|Pelve|אגן הירכיים
Hip bone|Hueso coxal|Os coxal|Osso dell'anca|Osso do quadril|עצם האגן
Pubic symphysis|Sínfisis del pubis|Symphyse pubienne|Sinfisi pubica|Sínfise púbica|חיבור החיק
Leg and foot bones|Huesos de la pierna y del pie|Os de la jambe et du pied|Ossa della gamba e del piede|Ossos da perna e do pé|עצמות הרגל וכף הרגל
Femur|Fémur|Fémur|Femore|Fémur|עצם הירך
Patella|Rótula|Rotule|Rotula|Rótula|פיקת הברך
Tibia|Tibia|Tibia|Tibia|Tíbia|עצם השוקה
Fibula|Peroné|Fibula|Perone|Fíbula|עצם השוקית
Foot bones|Huesos del pie|Os du pied|Ossa del piede|Ossos do pé|עצמות כף הרגל
Tarsal bones|Huesos del tarso|Os du tarse|Ossa del tarso|Ossos do tarso|עצמות שורש הרגל
Talus|Astrágalo|Talus|Astragalo|Tálus|עצם הקרסול
Calcaneus|Calcáneo|Calcanéus|Calcagno|Calcâneo|עצם העקב
Navicular|Navicular|Naviculaire|Navicolare|Navicular|עצם הסירה ברגל
Cuboid|Cuboides|Cuboïde|Cuboide|Cuboide|עצם הקובייה
Medial cuneiform|Cuneiforme medial|Cunéiforme médial|Cuneiforme mediale|Cuneiforme medial|היתד הפנימית
Intermediate cuneiform|Cuneiforme intermedio|Cunéiforme intermédiaire|Cuneiforme intermedio|Cuneiforme intermédio|היתד האמצעית
Lateral cuneiform|Cuneiforme lateral|Cunéiforme latéral|Cuneiforme laterale|Cuneiforme lateral|היתד הצדדית
Heart|Corazón|Cœur|Cuore|Coração|לב
Left ventricle|Ventrículo izquierdo|Ventricule gauche|Ventricolo sinistro|Ventrículo esquerdo|החדר השמאלי
Right ventricle|Ventrículo derecho|Ventricule droit|Ventricolo destro|Ventrículo direito|החדר הימני
Left atrium|Aurícula izquierda|Oreillette gauche|Atrio sinistro|Átrio esquerdo|העלייה השמאלית
Right atrium|Aurícula derecha|Oreillette droite|Atrio destro|Átrio direito|העלייה הימנית
Interventricular septum|Tabique interventricular|Septum interventriculaire|Setto interventricolare|Septo interventricular|המחיצה הבין-חדרית
Papillary muscles|Músculos papilares|Muscles papillaires|Muscoli papillari|Músculos papilares|השרירים הפטמתיים
Conduction system|Sistema de conducción|Système de conduction|Sistema di conduzione|Sistema de condução|מערכת ההולכה
Heart valves|Válvulas del corazón|Valves du cœur|Valvole cardiache|Válvulas do coração|מסתמי הלב
Mitral valve|Válvula mitral|Valve mitrale|Valvola mitrale|Válvula mitral|המסתם הצניפי
Tricuspid valve|Válvula tricúspide|Valve tricuspide|Valvola tricuspide|Válvula tricúspide|המסתם התלת-צניפי
Aortic valve|Válvula aórtica|Valve aortique|Valvola aortica|Válvula aórtica|מסתם אבי העורקים
Pulmonary valve|Válvula pulmonar|Valve pulmonaire|Valvola polmonare|Válvula pulmonar|מסתם הריאה
Epicardial fat|Grasa epicárdica|Graisse épicardique|Grasso epicardico|Gordura epicárdica|שומן הלב
Opened heart|Corazón abierto|Cœur ouvert|Cuore aperto|Coração aberto|הלב הפתוח
Coronary vessels|Vasos coronarios|Vaisseaux coronaires|Vasi coronarici|Vasos coronários|כלי הדם הכליליים
Anterior interventricular artery|Arteria interventricular anterior|Artère interventriculaire antérieure|Arteria interventricolare anteriore|Artéria interventricular anterior|העורק הבין-חדרי הקדמי
Circumflex artery|Arteria circunfleja|Artère circonflexe|Arteria circonflessa|Artéria circunflexa|העורק העוקף
Right coronary artery|Arteria coronaria derecha|Artère coronaire droite|Arteria coronaria destra|Artéria coronária direita|העורק הכלילי הימני
Middle cardiac vein|Vena cardíaca media|Veine moyenne du cœur|Vena cardiaca media|Veia cardíaca média|הווריד התיכון של הלב
Great cardiac vein|Vena cardíaca mayor|Grande veine du cœur|Grande vena cardiaca|Veia cardíaca magna|הווריד הגדול של הלב
Great vessels|Grandes vasos|Gros vaisseaux|Grandi vasi|Grandes vasos|כלי הדם הגדולים
Ascending aorta and arch|Aorta ascendente y cayado|Aorte ascendante et crosse|Aorta ascendente e arco|Aorta ascendente e arco|אבי העורקים העולה והקשת
Pulmonary trunk|Tronco pulmonar|Tronc pulmonaire|Tronco polmonare|Tronco pulmonar|גזע הריאה
Superior vena cava|Vena cava superior|Veine cave supérieure|Vena cava superiore|Veia cava superior|הווריד הנבוב העליון
Pulmonary veins|Venas pulmonares|Veines pulmonaires|Vene polmonari|Veias pulmonares|ורידי הריאה
Arteries|Arterias|Artères|Arterie|Artérias|עורקים
Brachiocephalic trunk|Tronco braquiocefálico|Tronc brachio-céphalique|Tronco brachiocefalico|Tronco braquiocefálico|גזע הזרוע והראש
Descending aorta|Aorta descendente|Aorte descendante|Aorta discendente|Aorta descendente|אבי העורקים היורד
Coeliac trunk|Tronco celíaco|Tronc cœliaque|Tronco celiaco|Tronco celíaco|גזע הכרס
Superior mesenteric artery|Arteria mesentérica superior|Artère mésentérique supérieure|Arteria mesenterica superiore|Artéria mesentérica superior|עורק המעיים העליון
Inferior mesenteric artery|Arteria mesentérica inferior|Artère mésentérique inférieure|Arteria mesenterica inferiore|Artéria mesentérica inferior|עורק המעיים התחתון
Common carotid artery|Arteria carótida común|Artère carotide commune|Arteria carotide comune|Artéria carótida comum|עורק התרדמה המשותף
Internal carotid artery|Arteria carótida interna|Artère carotide interne|Arteria carotide interna|Artéria carótida interna|עורק התרדמה הפנימי
External carotid artery|Arteria carótida externa|Artère carotide externe|Arteria carotide esterna|Artéria carótida externa|עורק התרדמה החיצוני
Vertebral artery|Arteria vertebral|Artère vertébrale|Arteria vertebrale|Artéria vertebral|עורק החוליות
Subclavian artery|Arteria subclavia|Artère subclavière|Arteria succlavia|Artéria subclávia|העורק התת-בריחי
Axillary artery|Arteria axilar|Artère axillaire|Arteria ascellare|Artéria axilar|עורק בית השחי
Brachial artery|Arteria braquial|Artère brachiale|Arteria brachiale|Artéria braquial|עורק הזרוע
Radial artery|Arteria radial|Artère radiale|Arteria radiale|Artéria radial|העורק החישורי
Ulnar artery|Arteria cubital|Artère ulnaire|Arteria ulnare|Artéria ulnar|העורק הגומדי
Renal artery|Arteria renal|Artère rénale|Arteria renale|Artéria renal|עורק הכליה
Intercostal arteries|Arterias intercostales|Artères intercostales|Arterie intercostali|Artérias intercostais|העורקים הבין-צלעיים
Common iliac artery|Arteria ilíaca común|Artère iliaque commune|Arteria iliaca comune|Artéria ilíaca comum|עורק הכסל המשותף
Internal iliac artery|Arteria ilíaca interna|Artère iliaque interne|Arteria iliaca interna|Artéria ilíaca interna|עורק הכסל הפנימי
External iliac artery|Arteria ilíaca externa|Artère iliaque externe|Arteria iliaca esterna|Artéria ilíaca externa|עורק הכסל החיצוני
Femoral artery|Arteria femoral|Artère fémorale|Arteria femorale|Artéria femoral|עורק הירך
Popliteal artery|Arteria poplítea|Artère poplitée|Arteria poplitea|Artéria poplítea|עורק ארכובת הברך
Posterior tibial artery|Arteria tibial posterior|Artère tibiale postérieure|Arteria tibiale posteriore|Artéria tibial posterior|עורק השוקה האחורי
Anterior tibial artery|Arteria tibial anterior|Artère tibiale antérieure|Arteria tibiale anteriore|Artéria tibial anterior|עורק השוקה הקדמי
Veins|Venas|Veines|Vene|Veias|ורידים
Brachiocephalic veins|Venas braquiocefálicas|Veines brachio-céphaliques|Vene brachiocefaliche|Veias braquiocefálicas|ורידי הזרוע והראש
Inferior vena cava|Vena cava inferior|Veine cave inférieure|Vena cava inferiore|Veia cava inferior|הווריד הנבוב התחתון
Portal vein|Vena porta|Veine porte|Vena porta|Veia porta|וריד השער
Hepatic veins|Venas hepáticas|Veines hépatiques|Vene epatiche|Veias hepáticas|ורידי הכבד
Azygos vein|Vena ácigos|Veine azygos|Vena azygos|Veia ázigos|הווריד הבודד
Internal jugular vein|Vena yugular interna|Veine jugulaire interne|Vena giugulare interna|Veia jugular interna|וריד הצוואר הפנימי
External jugular vein|Vena yugular externa|Veine jugulaire externe|Vena giugulare esterna|Veia jugular externa|וריד הצוואר החיצוני
Subclavian vein|Vena subclavia|Veine subclavière|Vena succlavia|Veia subclávia|הווריד התת-בריחי
Axillary vein|Vena axilar|Veine axillaire|Vena ascellare|Veia axilar|וריד בית השחי
Basilic vein|Vena basílica|Veine basilique|Vena basilica|Veia basílica|הווריד המלכותי
Cephalic vein|Vena cefálica|Veine céphalique|Vena cefalica|Veia cefálica|הווריד הראשי של הזרוע
Median cubital vein|Vena mediana cubital|Veine médiane du coude|Vena mediana cubitale|Veia mediana cubital|הווריד התיכון של המרפק
Renal vein|Vena renal|Veine rénale|Vena renale|Veia renal|וריד הכליה
Common iliac vein|Vena ilíaca común|Veine iliaque commune|Vena iliaca comune|Veia ilíaca comum|וריד הכסל המשותף
External iliac vein|Vena ilíaca externa|Veine iliaque externe|Vena iliaca esterna|Veia ilíaca externa|וריד הכסל החיצוני
Femoral vein|Vena femoral|Veine fémorale|Vena femorale|Veia femoral|וריד הירך
Popliteal vein|Vena poplítea|Veine poplitée|Vena poplitea|Veia poplítea|וריד ארכובת הברך
Posterior tibial veins|Venas tibiales posteriores|Veines tibiales postérieures|Vene tibiali posteriori|Veias tibiais posteriores|ורידי השוקה האחוריים
Great saphenous vein|Vena safena mayor|Grande veine saphène|Grande safena|Veia safena magna|הווריד הגלוי הגדול
Epiglottis|Epiglotis|Épiglotte|Epiglottide|Epiglote|מכסה הגרון
Thyroid cartilage|Cartílago tiroides|Cartilage thyroïde|Cartilagine tiroidea|Cartilagem tiroideia|סחוס התריס
Cricoid cartilage|Cartílago cricoides|Cartilage cricoïde|Cartilagine cricoidea|Cartilagem cricoideia|סחוס הטבעת
Trachea|Tráquea|Trachée|Trachea|Traqueia|קנה הנשימה
Bronchi|Bronquios|Bronches|Bronchi|Brônquios|הסימפונות
Lung|Pulmón|Poumon|Polmone|Pulmão|ריאה
Upper lobe of the left lung|Lóbulo superior del pulmón izquierdo|Lobe supérieur du poumon gauche|Lobo superiore del polmone sinistro|Lobo superior do pulmão esquerdo|האונה העליונה של הריאה השמאלית
Lower lobe of the left lung|Lóbulo inferior del pulmón izquierdo|Lobe inférieur du poumon gauche|Lobo inferiore del polmone sinistro|Lobo inferior do pulmão esquerdo|האונה התחתונה של הריאה השמאלית
Upper lobe of the right lung|Lóbulo superior del pulmón derecho|Lobe supérieur du poumon droit|Lobo superiore del polmone destro|Lobo superior do pulmão direito|האונה העליונה של הריאה הימנית
Middle lobe of the right lung|Lóbulo medio del pulmón derecho|Lobe moyen du poumon droit|Lobo medio del polmone destro|Lobo médio do pulmão direito|האונה האמצעית של הריאה הימנית
Lower lobe of the right lung|Lóbulo inferior del pulmón derecho|Lobe inférieur du poumon droit|Lobo inferiore del polmone destro|Lobo inferior do pulmão direito|האונה התחתונה של הריאה הימנית
Diaphragm|Diafragma|Diaphragme|Diaframma|Diafragma|סרעפת
Oesophagus|Esófago|Œsophage|Esofago|Esófago|ושט
Stomach|Estómago|Estomac|Stomaco|Estômago|קיבה
Duodenum|Duodeno|Duodénum|Duodeno|Duodeno|תריסריון
Jejunum|Yeyuno|Jéjunum|Digiuno|Jejuno|המעי הריק
Ileum|Íleon|Iléon|Ileo|Íleo|המעי העקום
Caecum and ascending colon|Ciego y colon ascendente|Cæcum et côlon ascendant|Cieco e colon ascendente|Ceco e cólon ascendente|המעי העיוור והכרכשת העולה
Vermiform appendix|Apéndice|Appendice|Appendice|Apêndice|התוספתן
Transverse colon|Colon transverso|Côlon transverse|Colon trasverso|Cólon transverso|הכרכשת הרוחבית
Descending colon|Colon descendente|Côlon descendant|Colon discendente|Cólon descendente|הכרכשת היורדת
Sigmoid colon|Colon sigmoide|Côlon sigmoïde|Colon sigmoideo|Cólon sigmoide|הכרכשת הסיגמואידית
Rectum|Recto|Rectum|Retto|Reto|חלחולת
Liver|Hígado|Foie|Fegato|Fígado|כבד
Lobe of the liver|Lóbulo del hígado|Lobe du foie|Lobo del fegato|Lobo do fígado|אונת הכבד
Gallbladder|Vesícula biliar|Vésicule biliaire|Cistifellea|Vesícula biliar|כיס המרה
Pancreas|Páncreas|Pancréas|Pancreas|Pâncreas|לבלב
Kidney|Riñón|Rein|Rene|Rim|כליה
Ureter|Uréter|Uretère|Uretere|Ureter|שופכן
Urinary bladder|Vejiga urinaria|Vessie|Vescica urinaria|Bexiga urinária|שלפוחית השתן
Urethra|Uretra|Urètre|Uretra|Uretra|שופכה
Thyroid gland|Glándula tiroides|Glande thyroïde|Tiroide|Glândula tiroideia|בלוטת התריס
Thymus|Timo|Thymus|Timo|Timo|בלוטת ההרת
Adrenal gland|Glándula suprarrenal|Glande surrénale|Ghiandola surrenale|Glândula suprarrenal|בלוטת יותרת הכליה
Spleen|Bazo|Rate|Milza|Baço|טחול
Fornix|Fórnix|Fornix|Fornice|Fórnice|כיפת המוח
Septum pellucidum|Septo pelúcido|Septum pellucidum|Setto pellucido|Septo pelúcido|המחיצה השקופה
Thalamus|Tálamo|Thalamus|Talamo|Tálamo|תלמוס
Hypothalamus|Hipotálamo|Hypothalamus|Ipotalamo|Hipotálamo|היפותלמוס
Midbrain|Mesencéfalo|Mésencéphale|Mesencefalo|Mesencéfalo|המוח התיכון
Pons|Puente|Pont|Ponte|Ponte|גשר המוח
Medulla oblongata|Bulbo raquídeo|Bulbe rachidien|Bulbo|Bulbo raquidiano|המוח המוארך
Pituitary gland|Hipófisis|Hypophyse|Ipofisi|Hipófise|יותרת המוח
Pineal gland|Glándula pineal|Glande pinéale|Ghiandola pineale|Glândula pineal|בלוטת האצטרובל
White matter of the cerebellum|Sustancia blanca del cerebelo|Substance blanche du cervelet|Sostanza bianca del cervelletto|Substância branca do cerebelo|החומר הלבן של המוחון
Brain in median section|Encéfalo en corte medio|Encéphale en coupe médiane|Encefalo in sezione mediana|Encéfalo em corte mediano|המוח בחתך אמצעי
Lateral pterygoid|Pterigoideo lateral|Ptérygoïdien latéral|Pterigoideo laterale|Pterigóideo lateral|השריר הכנפי הצדדי
Medial pterygoid|Pterigoideo medial|Ptérygoïdien médial|Pterigoideo mediale|Pterigóideo medial|השריר הכנפי הפנימי
Arytenoid cartilage|Cartílago aritenoides|Cartilage aryténoïde|Cartilagine aritenoide|Cartilagem aritenoideia|סחוס המשולש
Vocal fold|Pliegue vocal|Pli vocal|Corda vocale|Prega vocal|מיתר הקול
Sense organs|Órganos de los sentidos|Organes des sens|Organi di senso|Órgãos dos sentidos|איברי החישה
Middle and inner ear|Oído medio e interno|Oreille moyenne et interne|Orecchio medio e interno|Ouvido médio e interno|האוזן התיכונה והפנימית
Eardrum|Tímpano|Tympan|Timpano|Tímpano|עור התוף
Auditory ossicles|Huesecillos del oído|Osselets de l'ouïe|Ossicini dell'udito|Ossículos do ouvido|עצמות השמע
Inner ear|Oído interno|Oreille interne|Orecchio interno|Ouvido interno|האוזן הפנימית
Mouth and throat|Boca y garganta|Bouche et gorge|Bocca e gola|Boca e garganta|הפה והלוע
Tongue|Lengua|Langue|Lingua|Língua|לשון
Parotid gland|Glándula parótida|Glande parotide|Ghiandola parotide|Glândula parótida|בלוטת האוזן
Submandibular gland|Glándula submandibular|Glande submandibulaire|Ghiandola sottomandibolare|Glândula submandibular|הבלוטה התת-לסתית
Sublingual gland|Glándula sublingual|Glande sublinguale|Ghiandola sottolinguale|Glândula sublingual|הבלוטה התת-לשונית
Pharynx|Faringe|Pharynx|Faringe|Faringe|לוע
Lymph nodes|Ganglios linfáticos|Ganglions lymphatiques|Linfonodi|Gânglios linfáticos|קשרי הלימפה
Cervical lymph nodes|Ganglios linfáticos cervicales|Ganglions lymphatiques cervicaux|Linfonodi cervicali|Gânglios linfáticos cervicais|קשרי הלימפה של הצוואר
Axillary lymph nodes|Ganglios linfáticos axilares|Ganglions lymphatiques axillaires|Linfonodi ascellari|Gânglios linfáticos axilares|קשרי הלימפה של בית השחי
Inguinal lymph nodes|Ganglios linfáticos inguinales|Ganglions lymphatiques inguinaux|Linfonodi inguinali|Gânglios linfáticos inguinais|קשרי הלימפה של המפשעה
Eye muscles|Músculos del ojo|Muscles de l'œil|Muscoli dell'occhio|Músculos do olho|שרירי העין
Superior rectus|Recto superior|Droit supérieur|Retto superiore|Reto superior|השריר הישר העליון של העין
Inferior rectus|Recto inferior|Droit inférieur|Retto inferiore|Reto inferior|השריר הישר התחתון של העין
Medial rectus|Recto medial|Droit médial|Retto mediale|Reto medial|השריר הישר הפנימי של העין
Lateral rectus|Recto lateral|Droit latéral|Retto laterale|Reto lateral|השריר הישר הצדדי של העין
Superior oblique|Oblicuo superior|Oblique supérieur|Obliquo superiore|Oblíquo superior|השריר האלכסוני העליון של העין
Inferior oblique|Oblicuo inferior|Oblique inférieur|Obliquo inferiore|Oblíquo inferior|השריר האלכסוני התחתון של העין
Omohyoid|Omohioideo|Omo-hyoïdien|Omoioideo|Omo-hióideo|שריר השכם והלשון
Mylohyoid|Milohioideo|Mylo-hyoïdien|Miloioideo|Milo-hióideo|שריר הלסת והלשון
Digastric|Digástrico|Digastrique|Digastrico|Digástrico|השריר הדו-בטני
Levator scapulae|Elevador de la escápula|Élévateur de la scapula|Elevatore della scapola|Elevador da escápula|מרים השכם
Semispinalis capitis|Semiespinoso de la cabeza|Semi-épineux de la tête|Semispinale del capo|Semiespinhoso da cabeça|השריר הקוצי למחצה של הראש
Epicranial aponeurosis|Aponeurosis epicraneal|Aponévrose épicrânienne|Aponeurosi epicranica|Aponeurose epicraniana|יריעת הקרקפת
Occipitalis|Músculo occipital|Muscle occipital|Muscolo occipitale|Músculo occipital|שריר העורף
Depressor labii inferioris|Depresor del labio inferior|Abaisseur de la lèvre inférieure|Depressore del labbro inferiore|Depressor do lábio inferior|מוריד השפה התחתונה
Mentalis|Músculo mentoniano|Muscle mentonnier|Muscolo mentale|Músculo mentual|שריר הסנטר
Prostate|Próstata|Prostate|Prostata|Próstata|ערמונית
Brain and spinal cord|Encéfalo y médula espinal|Encéphale et moelle épinière|Encefalo e midollo spinale|Encéfalo e medula espinal|המוח וחוט השדרה
Cerebrum|Cerebro|Cerveau|Cervello|Cérebro|המוח הגדול
Frontal lobe|Lóbulo frontal|Lobe frontal|Lobo frontale|Lobo frontal|אונת המצח
Parietal lobe|Lóbulo parietal|Lobe pariétal|Lobo parietale|Lobo parietal|אונת הקודקוד
Temporal lobe|Lóbulo temporal|Lobe temporal|Lobo temporale|Lobo temporal|אונת הרקה
Occipital lobe|Lóbulo occipital|Lobe occipital|Lobo occipitale|Lobo occipital|אונת העורף
Corpus callosum|Cuerpo calloso|Corps calleux|Corpo calloso|Corpo caloso|כפיס המוח
Cerebellum|Cerebelo|Cervelet|Cervelletto|Cerebelo|המוחון
Brainstem|Tronco del encéfalo|Tronc cérébral|Tronco encefalico|Tronco cerebral|גזע המוח
Spinal cord|Médula espinal|Moelle épinière|Midollo spinale|Medula espinal|חוט השדרה
Cauda equina|Cola de caballo|Queue de cheval|Cauda equina|Cauda equina|זנב הסוס
Nerves|Nervios|Nerfs|Nervi|Nervos|עצבים
Optic nerve|Nervio óptico|Nerf optique|Nervo ottico|Nervo ótico|עצב הראייה
Facial nerve|Nervio facial|Nerf facial|Nervo facciale|Nervo facial|עצב הפנים
Vagus nerve|Nervio vago|Nerf vague|Nervo vago|Nervo vago|העצב התועה
Phrenic nerve|Nervio frénico|Nerf phrénique|Nervo frenico|Nervo frénico|עצב הסרעפת
Brachial plexus|Plexo braquial|Plexus brachial|Plesso brachiale|Plexo braquial|מקלעת הזרוע
Musculocutaneous nerve|Nervio musculocutáneo|Nerf musculo-cutané|Nervo muscolocutaneo|Nervo musculocutâneo|עצב השריר והעור
Axillary nerve|Nervio axilar|Nerf axillaire|Nervo ascellare|Nervo axilar|עצב בית השחי
Median nerve|Nervio mediano|Nerf médian|Nervo mediano|Nervo mediano|עצב התווך
Ulnar nerve|Nervio cubital|Nerf ulnaire|Nervo ulnare|Nervo ulnar|העצב הגומדי
Radial nerve|Nervio radial|Nerf radial|Nervo radiale|Nervo radial|העצב החישורי
Intercostal nerves|Nervios intercostales|Nerfs intercostaux|Nervi intercostali|Nervos intercostais|העצבים הבין-צלעיים
Femoral nerve|Nervio femoral|Nerf fémoral|Nervo femorale|Nervo femoral|עצב הירך
Saphenous nerve|Nervio safeno|Nerf saphène|Nervo safeno|Nervo safeno|עצב הספנה
Sacral plexus|Plexo sacro|Plexus sacral|Plesso sacrale|Plexo sacral|מקלעת העצה
lumbar nerve|Nervio lumbar|Nerf lombaire|Nervo lombare|Nervo lombar|עצב מותני
Sciatic nerve|Nervio ciático|Nerf sciatique|Nervo sciatico|Nervo ciático|עצב השת
Tibial nerve|Nervio tibial|Nerf tibial|Nervo tibiale|Nervo tibial|עצב השוקה
Common fibular nerve|Nervio peroneo común|Nerf fibulaire commun|Nervo peroneo comune|Nervo fibular comum|עצב השוקית המשותף
Eyes|Ojos|Yeux|Occhi|Olhos|עיניים
Eyeball|Globo ocular|Globe oculaire|Bulbo oculare|Globo ocular|גלגל העין
Iris|Iris|Iris|Iride|Íris|קשתית
Pupil|Pupila|Pupille|Pupilla|Pupila|אישון
Vastus intermedius|Vasto intermedio|Vaste intermédiaire|Vasto intermedio|Vasto intermédio|השריר הרחב האמצעי
Adductor brevis|Aductor corto|Court adducteur|Adduttore breve|Adutor curto|המקרב הקצר
Chordae tendineae|Cuerdas tendinosas|Cordages tendineux|Corde tendinee|Cordas tendinosas|המיתרים הגידיים
Left coronary artery|Arteria coronaria izquierda|Artère coronaire gauche|Arteria coronaria sinistra|Artéria coronária esquerda|העורק הכלילי השמאלי
Coronary sinus|Seno coronario|Sinus coronaire|Seno coronarico|Seio coronário|הסינוס הכלילי
Left common carotid artery, thoracic part|Arteria carótida común izquierda, porción torácica|Artère carotide commune gauche, partie thoracique|Arteria carotide comune sinistra, tratto toracico|Artéria carótida comum esquerda, parte torácica|עורק התרדמה המשותף השמאלי, החלק החזי
Left subclavian artery, thoracic part|Arteria subclavia izquierda, porción torácica|Artère subclavière gauche, partie thoracique|Arteria succlavia sinistra, tratto toracico|Artéria subclávia esquerda, parte torácica|העורק התת-בריחי השמאלי, החלק החזי
Inferior vena cava, thoracic part|Vena cava inferior, porción torácica|Veine cave inférieure, partie thoracique|Vena cava inferiore, tratto toracico|Veia cava inferior, parte torácica|הווריד הנבוב התחתון, החלק החזי
Bile duct|Conducto colédoco|Conduit cholédoque|Coledoco|Ducto colédoco|צינור המרה
Hepatic ducts|Conductos hepáticos|Conduits hépatiques|Dotti epatici|Ductos hepáticos|צינורות הכבד
Cystic duct|Conducto cístico|Conduit cystique|Dotto cistico|Ducto cístico|צינור כיס המרה
Central tendon of the diaphragm|Centro tendinoso del diafragma|Centre tendineux du diaphragme|Centro tendineo del diaframma|Centro tendíneo do diafragma|הגיד המרכזי של הסרעפת
Reproductive System|Sistema reproductor|Système reproducteur|Apparato riproduttivo|Sistema reprodutor|מערכת הרבייה
Lymphatic System|Sistema linfático|Système lymphatique|Sistema linfatico|Sistema linfático|מערכת הלימפה
Hair of the head|Cabello|Cheveux|Capelli|Cabelo|שיער הראש
Uterus|Útero|Utérus|Utero|Útero|רחם
Vagina|Vagina|Vagin|Vagina|Vagina|נרתיק
Uterine tube|Trompa uterina|Trompe utérine|Tuba uterina|Trompa uterina|חצוצרה
Seminal vesicle|Vesícula seminal|Vésicule séminale|Vescichetta seminale|Vesícula seminal|שלפוחית הזרע
Ductus deferens|Conducto deferente|Conduit déférent|Dotto deferente|Ducto deferente|צינור הזרע
Testis|Testículo|Testicule|Testicolo|Testículo|אשך
Epididymis|Epidídimo|Épididyme|Epididimo|Epidídimo|יותרת האשך
Penis|Pene|Pénis|Pene|Pénis|פין
Mammary gland|Glándula mamaria|Glande mammaire|Ghiandola mammaria|Glândula mamária|בלוטת החלב
Ovary|Ovario|Ovaire|Ovaio|Ovário|שחלה
Alpha subunit|Subunidad alfa|Sous-unité alpha|Subunità alfa|Subunidade alfa|תת-יחידה אלפא
Beta subunit|Subunidad beta|Sous-unité bêta|Subunità beta|Subunidade beta|תת-יחידה בטא
Phospholipid heads|Cabezas de los fosfolípidos|Têtes des phospholipides|Teste dei fosfolipidi|Cabeças dos fosfolípidos|ראשי הפוספוליפידים
Fatty acid tails|Colas de ácidos grasos|Queues d'acides gras|Code di acidi grassi|Caudas de ácidos gordos|זנבות חומצות השומן
Sodium ions|Iones de sodio|Ions sodium|Ioni sodio|Iões de sódio|יוני נתרן
Potassium ions|Iones de potasio|Ions potassium|Ioni potassio|Iões de potássio|יוני אשלגן
ATP|ATP|ATP|ATP|ATP|ATP
Sodium-potassium pump|Bomba de sodio y potasio|Pompe sodium-potassium|Pompa sodio-potassio|Bomba de sódio e potássio|משאבת נתרן-אשלגן
Erythrocytes|Eritrocitos|Érythrocytes|Eritrociti|Eritrócitos|תאי דם אדומים
Neutrophil|Neutrófilo|Neutrophile|Neutrofilo|Neutrófilo|נויטרופיל
Lymphocyte|Linfocito|Lymphocyte|Linfocita|Linfócito|לימפוציט
Platelets|Plaquetas|Plaquettes|Piastrine|Plaquetas|טסיות
Staphylococci|Estafilococos|Staphylocoques|Stafilococchi|Estafilococos|סטפילוקוקים
Blood cells|Células de la sangre|Cellules du sang|Cellule del sangue|Células do sangue|תאי הדם
Lobed nucleus|Núcleo lobulado|Noyau polylobé|Nucleo lobato|Núcleo lobado|גרעין אונתי
Zona pellucida|Zona pelúcida|Zone pellucide|Zona pellucida|Zona pelúcida|המעטפת השקופה
Trophoblast|Trofoblasto|Trophoblaste|Trofoblasto|Trofoblasto|טרופובלסט
Embryoblast|Embrioblasto|Embryoblaste|Embrioblasto|Embrioblasto|אמבריובלסט
Blastocyst|Blastocisto|Blastocyste|Blastocisti|Blastocisto|בלסטוציסט
Epidermis|Epidermis|Épiderme|Epidermide|Epiderme|אפידרמיס
Dermis|Dermis|Derme|Derma|Derme|דרמיס
Subcutaneous fat|Grasa subcutánea|Graisse sous-cutanée|Grasso sottocutaneo|Gordura subcutânea|שומן תת-עורי
Hair follicle|Folículo piloso|Follicule pileux|Follicolo pilifero|Folículo piloso|זקיק השערה
Sebaceous gland|Glándula sebácea|Glande sébacée|Ghiandola sebacea|Glândula sebácea|בלוטת חלב
Sweat gland|Glándula sudorípara|Glande sudoripare|Ghiandola sudoripara|Glândula sudorípara|בלוטת זיעה
Layers of the skin|Capas de la piel|Couches de la peau|Strati della pelle|Camadas da pele|שכבות העור
Hair|Pelo|Poil|Pelo|Pelo|שערה
Arrector pili|Músculo erector del pelo|Muscle arrecteur du poil|Muscolo erettore del pelo|Músculo eretor do pelo|זוקף השערה
Arteriole|Arteriola|Artériole|Arteriola|Arteríola|עורקיק
Venule|Vénula|Veinule|Venula|Vénula|ורידון
Lipid core of the plaque|Núcleo lipídico de la placa|Cœur lipidique de la plaque|Nucleo lipidico della placca|Núcleo lipídico da placa|הליבה השומנית של הרובד
Tunica intima|Túnica íntima|Intima|Tonaca intima|Túnica íntima|השכבה הפנימית
Tunica media|Túnica media|Média|Tonaca media|Túnica média|השכבה האמצעית
Tunica adventitia|Túnica adventicia|Adventice|Tonaca avventizia|Túnica adventícia|השכבה החיצונית
Artery with a plaque|Arteria con una placa|Artère avec une plaque|Arteria con una placca|Artéria com uma placa|עורק עם רובד
Normal epithelium|Epitelio normal|Épithélium normal|Epitelio normale|Epitélio normal|אפיתל תקין
Basement membrane|Membrana basal|Membrane basale|Membrana basale|Membrana basal|קרום הבסיס
Cancer cells|Células cancerosas|Cellules cancéreuses|Cellule tumorali|Células cancerosas|תאי סרטן
New blood vessels|Vasos nuevos|Nouveaux vaisseaux|Nuovi vasi|Novos vasos|כלי דם חדשים
Carcinoma|Carcinoma|Carcinome|Carcinoma|Carcinoma|קרצינומה
IgE antibodies|Anticuerpos IgE|Anticorps IgE|Anticorpi IgE|Anticorpos IgE|נוגדני IgE
Allergen|Alérgeno|Allergène|Allergene|Alergénio|אלרגן
Granules with histamine|Gránulos con histamina|Granules d'histamine|Granuli di istamina|Grânulos com histamina|גרגירי היסטמין
Nucleus|Núcleo|Noyau|Nucleo|Núcleo|גרעין
Mast cell|Mastocito|Mastocyte|Mastocita|Mastócito|תא פיטום
Cell membrane|Membrana celular|Membrane cellulaire|Membrana cellulare|Membrana celular|קרום התא
Phospholipid|Fosfolípido|Phospholipide|Fosfolipide|Fosfolípido|פוספוליפיד
Findings and instruments|Hallazgos e instrumentos|Signes et instruments|Reperti e strumenti|Achados e instrumentos|ממצאים ומכשירים
Herniated disc L4–L5|Hernia discal L4–L5|Hernie discale L4–L5|Ernia del disco L4–L5|Hérnia discal L4–L5|פריצת דיסק L4–L5
Dural sac|Saco dural|Sac dural|Sacco durale|Saco dural|שק הדורה
Spinal needle|Aguja espinal|Aiguille spinale|Ago spinale|Agulha espinhal|מחט שדרה
Injection needle|Aguja de inyección|Aiguille d'injection|Ago da iniezione|Agulha de injeção|מחט הזרקה
Syringe|Jeringa|Seringue|Siringa|Seringa|מזרק
`;

/**
 * The order here is the column order of the table: position 0 is the first field after the English
 * name, position 4 the last. The lookup turns a language into a column by its index in this list,
 * so a reordering without moving the columns would return text in the wrong language with no
 * error. A new language goes at the end, together with a sixth translation field in the rows; a
 * row without that field would yield undefined for it. English is absent because it is the key of
 * a row and not one of its translations.
 */
export const LANGUAGES = ["es", "fr", "it", "pt", "he"] as const;
/**
 * The union is derived from the list above, so adding a code there widens the type with no second
 * edit. This works because the list is declared as const; a plain array would make the type just
 * string, and a misspelt code would then compile. Code that passes "en" is rejected by the
 * compiler, since English is what the lookup takes in and not something it can give back.
 */
export type Language = (typeof LANGUAGES)[number];

/**
 * The trim drops the line breaks that follow the opening backtick and precede the closing one,
 * which would otherwise become two rows with a blank key. Each row is cut at its bars: the first
 * field becomes the key and the rest, in order, the list of translations. Empty fields survive the
 * split as empty strings, so "Right rectus abdominis" still has five entries, with its French text
 * at index 1. A bar therefore can't occur inside a name, and spaces beside a bar would become part
 * of it. If an English name stood in two rows, the later one would win.
 */
const NAMES = new Map(
  TABLE.trim()
    .split("\n")
    .map((row) => row.split("|"))
    .map(([english, ...others]) => [english, others] as const),
);

/**
 * The position of a word plus one is its number, so the order must stay as it is and no entry may
 * be left out: "First" at index 0 gives 1 and "Twelfth" at index 11 gives 12. The words are
 * matched exactly, with a capital, which suits a name that opens with its ordinal. A name with a
 * higher ordinal, such as "Thirteenth", is not recognised as counted unless the word is added at
 * the end. The list is used for reading English only; the composed names carry digits, so no
 * ordinals need translating.
 */
const ORDINALS = [
  "First",
  "Second",
  "Third",
  "Fourth",
  "Fifth",
  "Sixth",
  "Seventh",
  "Eighth",
  "Ninth",
  "Tenth",
  "Eleventh",
  "Twelfth",
];

/** The name of a structure in a language, put together from its parts; absent when one is unknown. */
export function nameIn(language: Language, english: string): string | undefined {
  // Looks up one exact English text, with no rules applied, which is what the composing steps
  // below need for their parts. The match is sensitive to case, so "rib" and "Ribs" are separate
  // rows with separate uses, and "Rib" finds neither. For "Femur" in Italian the index is 2 and
  // the third translation, "Femore", comes back. The optional chaining turns a missing row into
  // undefined instead of an exception. A code outside the list, possible only by getting round the
  // type, would give index -1 and so undefined as well.
  const word = (text: string): string | undefined => NAMES.get(text)?.[LANGUAGES.indexOf(language)];
  // Three outcomes are possible here: a translation, undefined when there is no such row, or an
  // empty string when the row exists but leaves this language blank. The last two are treated
  // alike in the next step. "Right rectus abdominis" shows the difference between languages:
  // French finds its own wording in the row, while Spanish finds a blank and goes on to be built
  // from "Rectus abdominis" and a side.
  const whole = word(english);
  // Whole rows must be tried before any rule, because many of them look like composed names. "Left
  // ventricle" would otherwise lose its side and fail, as there is no row for "Ventricle", and
  // "Body of the sternum" would be cut into a part and an owner instead of giving "Cuerpo del
  // esternón". This also makes a row the way to override a composed name that reads badly in one
  // language: fill that field and leave the others blank. The test is for a non-empty text and not
  // just for a defined one, since a blank field has to fall through.
  if (whole) return whole;
  // Splits off a leading side and keeps the first character of the remainder in a group of its
  // own, so that its case can be changed separately. For "Left third rib" the groups are "Left",
  // "t" and "hird rib". The side counts only at the very start, with a capital and followed by a
  // space and at least one more character, so a bare "Left" or a side in the middle of a name is
  // not taken by this rule. It comes before the ordinal rule because the side stands in front of
  // the ordinal.
  const sided = /^(Left|Right) (.)(.*)$/.exec(english);
  if (sided) {
    // The remainder gets a capital because it now stands at the start of a name, and both the rows
    // for whole structures and the list of ordinals are written that way: "Left kidney" is looked
    // up as "Kidney", and "Left third rib" as "Third rib", which the ordinal rule can read.
    // Calling the full lookup, and not just the plain table access, is what lets a side combine
    // with the other rules. Each call removes one side word, so the text gets shorter and the
    // recursion ends. A row meant to be found after a side must therefore begin with a capital.
    const name = nameIn(language, sided[2].toUpperCase() + sided[3]);
    // The side is put on last, around the finished name: for "Left third rib" in Spanish the
    // helper receives "Costilla 3" and "Left". If the remainder has no name, undefined is returned
    // at once and the helper isn't called, so a side never appears on its own. The rules below are
    // not tried on the full text after such a failure; the inner call has already tried them on
    // the remainder. The cast is needed because a capture group is typed as a plain string, and it
    // holds because the pattern admits only those two words there.
    return name && withSide(language, name, sided[1] as "Left" | "Right");
  }
  // Cuts the name at its first space when everything before that space is made of letters, digits
  // or underscores. Nearly all names of two or more words match, so a match alone proves nothing;
  // the next step decides whether the first word is an ordinal. Names of one word, such as
  // "Trachea", and names with a comma straight after the first word give null, which the following
  // lines have to allow for.
  const counted = /^(\w+) (.*)$/.exec(english);
  // Gives 1 to 12 for a known ordinal and 0 for everything else, since a failed search returns -1
  // and one is added. The fallback text covers a pattern that did not match and isn't in the list,
  // so that case ends up as 0 too. "Third rib" gives 3, while "Disc L4–L5" gives 0 because "Disc"
  // is not an ordinal. Zero can serve as the sign for "not counted" only because numbering starts
  // at 1.
  const number = ORDINALS.indexOf(counted?.[1] ?? "") + 1;
  // The noun after the ordinal is looked up exactly as written, which is why the table has rows in
  // lower case for "rib", "costal cartilage", "lumbar nerve" and the three kinds of vertebra.
  // "Fourth thoracic vertebra" becomes "Vértebra torácica 4" in Spanish: noun first, then the
  // digit, in the same order for every language. When the noun is unknown the code goes on to the
  // later rules instead of giving up. "Second toe bones" depends on this: "toe bones" has no row,
  // but the rule for bones further down finds "second toe" as the owner.
  if (counted && number > 0 && word(counted[2])) return `${word(counted[2])} ${number}`;
  // Covers two stems that are followed by a label to be kept as it stands, such as "Disc L4–L5" or
  // "Serratus anterior, slip 3". The stem must be at the start and a space must follow it, so
  // plain "Disc" does not match and is served by its own row. Whatever follows the space is copied
  // untranslated into every language, so labels should be levels or numbers and not English words.
  // Another stem can be added to the alternatives, provided the table has a row for the text
  // before its first comma.
  const pointed = /^(Disc|Serratus anterior, slip) (.*)$/.exec(english);
  // Cutting at the comma reduces "Serratus anterior, slip" to the muscle's own row and leaves
  // "Disc", which has no comma, unchanged. So "Serratus anterior, slip 3" becomes "Serrato
  // anterior 3" in Spanish, with the word "slip" dropped, and "Disc L4–L5" becomes "Disque L4–L5"
  // in French. The result is built without testing the lookup, unlike in the other rules, so the
  // rows for both stems have to stay in the table with all their languages filled in; a missing
  // one would put the word "undefined" into the name.
  if (pointed) return `${word(pointed[1].split(",")[0])} ${pointed[2]}`;
  // Two shapes lead to the same result. "Distal phalanx of the thumb" gives the part in group 1
  // and the owner in group 2, while "Thumb bones" gives the owner in group 1 and the fixed word in
  // group 2. The named group in the second pattern is there to tell them apart: a match has a
  // groups object only if its pattern names a group, so the lines below test for that object.
  // Giving the first pattern a named group would break that test. The first part is greedy, so a
  // name with several "of the" is split at the last one.
  const owned = /^(.*) of the (.*)$/.exec(english) ?? /^(?<owner>.*) (bones)$/.exec(english);
  // This is the last rule, so a name that gets this far without matching has no translation here
  // and the answer is undefined, not the English text or a partial name. In a call made for a
  // sided name, that undefined passes up through the outer call unchanged. A further rule would
  // have to go above this line, and above the patterns before it if its names could also contain
  // "of the" or end in "bones".
  if (!owned) return undefined;
  // The owner is put in lower case only in the form with "bones", where it opens the name and so
  // has a capital, either from the caller or from the side rule. Fingers and toes have rows in
  // lower case, as they come second in a composed name: "Great toe bones" needs the row "great
  // toe". In the "of the" form the owner comes after other words and is used as written, so a
  // capital there is kept and must match the row.
  const owner = owned.groups ? owned[1].toLowerCase() : owned[2];
  // For bones the part comes from the row "bones", which is in lower case in English but has
  // translations with a capital, as they open the composed name. Otherwise the part is the text
  // before "of the", matched exactly, such as "Proximal phalanx". An owner that has no row is
  // tried again with "finger" added, so "Distal phalanx of the ring" finds "ring finger" and gives
  // "anular" in Spanish. The plain owner goes first, because "thumb" and the toes have rows of
  // their own to which "finger" must not be added.
  const [part, place] = [word(owned.groups ? "bones" : owned[1]), word(owner) ?? word(`${owner} finger`)];
  // Both halves must be known, so a name is never half translated. They are joined by a colon and
  // not by a word for "of", which avoids choosing an article or a contraction to suit the gender
  // of the owner: "Distal phalanx of the thumb" is "Falange distal: pulgar" in Spanish. French
  // typography puts a space before a colon, hence "Phalange distale : pouce" there and no such
  // space in the other languages. With a side in front, as in "Left thumb bones", this text goes
  // back to the outer call, which adds the side to the whole of it.
  return part && place && `${part}${language === "fr" ? " " : ""}: ${place}`;
}
