/** The stories' sentences: English, then Spanish, French, Italian, Portuguese and Hebrew, each on its own line. */
import { LANGUAGES } from "./names.ts";
import type { Language } from "./names.ts";

const TABLE = String.raw`
The electric signal of the heartbeat
La señal eléctrica del latido
Le signal électrique du battement de cœur
Il segnale elettrico del battito
O sinal elétrico do batimento
האות החשמלי של פעימת הלב

Heart sounds at rest
Ruidos del corazón en reposo
Bruits du cœur au repos
Toni del cuore a riposo
Sons do coração em repouso
קולות הלב במנוחה

Full of oxygen
Rica en oxígeno
Riche en oxygène
Ricco di ossigeno
Rico em oxigénio
עשיר בחמצן

Left half, aorta, lung veins
Mitad izquierda, aorta, venas pulmonares
Moitié gauche, aorte, veines pulmonaires
Metà sinistra, aorta, vene polmonari
Metade esquerda, aorta, veias pulmonares
החצי השמאלי, אבי העורקים, ורידי הריאה

Poor in oxygen
Pobre en oxígeno
Pauvre en oxygène
Povero di ossigeno
Pobre em oxigénio
דל בחמצן

Right half, hollow veins, lung arteries
Mitad derecha, venas cavas, arterias pulmonares
Moitié droite, veines caves, artères pulmonaires
Metà destra, vene cave, arterie polmonari
Metade direita, veias cavas, artérias pulmonares
החצי הימני, הוורידים הנבובים, עורקי הריאה

From the front
De frente
De face
Davanti
De frente
מלפנים

From the left
Desde la izquierda
De gauche
Da sinistra
Da esquerda
משמאל

From behind
Por detrás
De dos
Da dietro
De trás
מאחור

7 neck vertebrae
7 vértebras cervicales
7 vertèbres du cou
7 vertebre del collo
7 vértebras do pescoço
7 חוליות צוואר

12 chest vertebrae
12 vértebras dorsales
12 vertèbres du thorax
12 vertebre del torace
12 vértebras do tórax
12 חוליות חזה

5 loin vertebrae
5 vértebras lumbares
5 vertèbres des lombes
5 vertebre dei lombi
5 vértebras lombares
5 חוליות מותן

Sacrum and tailbone
Sacro y coxis
Sacrum et coccyx
Sacro e coccige
Sacro e cóccix
עצם העצה ועצם הזנב

Head and Neck
Cabeza y cuello
Tête et cou
Testa e collo
Cabeça e pescoço
ראש וצוואר

Most muscles move bones. Those of the **face** move the skin itself: that is how we smile, frown and kiss. The strongest one only bites.
La mayoría de los músculos mueven huesos. Los de la **cara** mueven la propia piel: así sonreímos, fruncimos el ceño y besamos. El más fuerte solo muerde.
La plupart des muscles font bouger des os. Ceux du **visage** déplacent la peau elle-même : c'est ainsi que l'on sourit, fronce les sourcils et embrasse. Le plus fort ne fait que mordre.
Quasi tutti i muscoli muovono ossa. Quelli del **viso** muovono la pelle stessa: così sorridiamo, aggrottiamo la fronte e baciamo. Il più forte serve solo a mordere.
A maioria dos músculos move ossos. Os da **face** movem a própria pele: é assim que sorrimos, franzimos a testa e beijamos. O mais forte só morde.
רוב השרירים מניעים עצמות. שרירי **הפנים** מניעים את העור עצמו: כך אנחנו מחייכים, מזעיפים פנים ומתנשקים. החזק שבהם רק נושך.

Lifts the eyebrows.
Levanta las cejas.
Lève les sourcils.
Alza le sopracciglia.
Levanta as sobrancelhas.
מרים את הגבות.

Closes the jaw.
Cierra la mandíbula.
Ferme la mâchoire.
Chiude la mandibola.
Fecha a mandíbula.
סוגר את הלסת.

Turns the head.
Gira la cabeza.
Tourne la tête.
Gira la testa.
Vira a cabeça.
מסובב את הראש.

Skeleton Tour
Recorrido por el esqueleto
Visite du squelette
Viaggio nello scheletro
Viagem pelo esqueleto
סיור בשלד

The Living Surface
La superficie viva
La surface vivante
La superficie viva
A superfície viva
פני השטח החיים

The **skin** is the largest organ: about two square metres that keep water in, germs out and the temperature steady.\n\nOpen the layers to look beneath it, or go on to the next chapter.
La **piel** es el órgano más grande: unos dos metros cuadrados que retienen el agua, cierran el paso a los gérmenes y mantienen la temperatura.\n\nAbre las capas para mirar debajo o pasa al capítulo siguiente.
La **peau** est le plus grand organe : environ deux mètres carrés qui retiennent l'eau, arrêtent les germes et gardent la température stable.\n\nOuvrez les couches pour regarder dessous, ou passez au chapitre suivant.
La **pelle** è l'organo più grande: circa due metri quadrati che trattengono l'acqua, fermano i germi e mantengono stabile la temperatura.\n\nApri gli strati per guardare sotto, o passa al capitolo successivo.
A **pele** é o maior órgão: cerca de dois metros quadrados que retêm a água, travam os germes e mantêm a temperatura estável.\n\nAbra as camadas para ver por baixo, ou passe ao capítulo seguinte.
**העור** הוא האיבר הגדול ביותר: כשני מטרים רבועים ששומרים על המים בפנים, על החיידקים בחוץ ועל טמפרטורה יציבה.\n\nפתחו את השכבות כדי להביט מתחתיו, או המשיכו לפרק הבא.

More than **600 muscles** move the body. A muscle can only pull, so each has a partner that pulls the other way. Its fibres end in pale **tendons**, which hold on to bone.
Más de **600 músculos** mueven el cuerpo. Un músculo solo puede tirar, por eso cada uno tiene un compañero que tira en sentido contrario. Sus fibras acaban en **tendones** claros que se sujetan al hueso.
Plus de **600 muscles** font bouger le corps. Un muscle ne peut que tirer : chacun a donc un partenaire qui tire dans l'autre sens. Ses fibres finissent en **tendons** pâles, fixés à l'os.
Più di **600 muscoli** muovono il corpo. Un muscolo può solo tirare, perciò ognuno ha un compagno che tira nel verso opposto. Le sue fibre finiscono in **tendini** chiari, ancorati all'osso.
Mais de **600 músculos** movem o corpo. Um músculo só sabe puxar, por isso cada um tem um parceiro que puxa em sentido contrário. As suas fibras acabam em **tendões** claros, presos ao osso.
יותר מ-**600 שרירים** מניעים את הגוף. שריר יכול רק למשוך, ולכן לכל אחד יש בן זוג שמושך לכיוון השני. סיביו מסתיימים **בגידים** בהירים הנאחזים בעצם.

Draws the arm forward and across the chest.
Lleva el brazo hacia delante y cruza el pecho.
Ramène le bras en avant et devant la poitrine.
Porta il braccio in avanti e davanti al petto.
Leva o braço para a frente e para o peito.
מושך את הזרוע קדימה ולרוחב החזה.

Straightens the knee and lifts the thigh.
Estira la rodilla y levanta el muslo.
Tend le genou et lève la cuisse.
Stende il ginocchio e solleva la coscia.
Estica o joelho e levanta a coxa.
מיישר את הברך ומרים את הירך.

Bends the elbow and turns the palm up.
Dobla el codo y gira la palma hacia arriba.
Plie le coude et tourne la paume vers le haut.
Piega il gomito e gira il palmo verso l'alto.
Dobra o cotovelo e vira a palma para cima.
מכופף את המרפק ומסובב את כף היד כלפי מעלה.

**206 bones** carry the body, guard its soft organs and give the muscles something to pull on. Bone is alive: it is rebuilt all the time.
**206 huesos** sostienen el cuerpo, protegen los órganos blandos y dan apoyo a los músculos. El hueso está vivo: se renueva sin parar.
**206 os** portent le corps, protègent ses organes et offrent une prise aux muscles. L'os est vivant : il se renouvelle sans cesse.
**206 ossa** sorreggono il corpo, proteggono gli organi molli e danno appiglio ai muscoli. L'osso è vivo: si rinnova di continuo.
**206 ossos** sustentam o corpo, protegem os órgãos moles e dão apoio aos músculos. O osso está vivo: renova-se sem parar.
**206 עצמות** נושאות את הגוף, מגינות על איבריו הרכים ונותנות לשרירים במה לאחוז. העצם חיה: היא נבנית מחדש כל הזמן.

Sternum
Esternón
Sternum
Sterno
Esterno
עצם החזה

The longest and strongest bone.
El hueso más largo y fuerte.
L'os le plus long et le plus solide.
L'osso più lungo e robusto.
O osso mais longo e forte.
העצם הארוכה והחזקה ביותר.

Heart and Vessels
Corazón y vasos
Cœur et vaisseaux
Cuore e vasi
Coração e vasos
הלב וכלי הדם

The **heart** sends blood through **arteries** (red) to every cell and takes it back through **veins** (blue). A drop of blood is round the body in about a minute.
El **corazón** envía la sangre por las **arterias** (rojo) a cada célula y la recoge por las **venas** (azul). Una gota de sangre da la vuelta al cuerpo en un minuto.
Le **cœur** envoie le sang par les **artères** (rouge) à chaque cellule et le reprend par les **veines** (bleu). Une goutte fait le tour du corps en une minute environ.
Il **cuore** manda il sangue attraverso le **arterie** (rosso) a ogni cellula e lo riprende attraverso le **vene** (blu). Una goccia fa il giro del corpo in circa un minuto.
O **coração** envia o sangue pelas **artérias** (vermelho) a cada célula e recebe-o pelas **veias** (azul). Uma gota dá a volta ao corpo em cerca de um minuto.
**הלב** שולח דם דרך **העורקים** (אדום) אל כל תא ומקבל אותו בחזרה דרך **הוורידים** (כחול). טיפת דם מקיפה את הגוף בערך בדקה.

Aorta
Aorta
Aorte
Aorta
Aorta
אבי העורקים

The body's main artery.
La arteria principal del cuerpo.
L'artère principale du corps.
L'arteria principale del corpo.
A artéria principal do corpo.
העורק הראשי של הגוף.

Femoral artery
Arteria femoral
Artère fémorale
Arteria femorale
Artéria femoral
עורק הירך

Air runs through the **windpipe** into two **lungs** of five lobes. When the **diaphragm** flattens, the chest grows and air streams in.
El aire pasa por la **tráquea** a dos **pulmones** de cinco lóbulos. Cuando el **diafragma** se aplana, el pecho crece y el aire entra.
L'air passe par la **trachée** vers deux **poumons** de cinq lobes. Quand le **diaphragme** s'aplatit, la poitrine grandit et l'air entre.
L'aria passa per la **trachea** in due **polmoni** di cinque lobi. Quando il **diaframma** si appiattisce, il torace si allarga e l'aria entra.
O ar passa pela **traqueia** para dois **pulmões** de cinco lobos. Quando o **diafragma** se achata, o peito cresce e o ar entra.
האוויר עובר דרך **קנה הנשימה** אל שתי **ריאות** בעלות חמש אונות. כש**הסרעפת** משתטחת, בית החזה גדל והאוויר זורם פנימה.

The main muscle of breathing.
El músculo principal de la respiración.
Le muscle principal de la respiration.
Il muscolo principale del respiro.
O músculo principal da respiração.
השריר הראשי של הנשימה.

Food spends about a day on its way through some **eight metres** of tube. The **stomach** breaks it up, the **small intestine** takes up what the body can use, the **large intestine** takes back the water.
La comida tarda cerca de un día en recorrer unos **ocho metros** de tubo. El **estómago** la deshace, el **intestino delgado** toma lo que el cuerpo aprovecha y el **intestino grueso** recupera el agua.
La nourriture met environ un jour à parcourir quelque **huit mètres** de tube. L'**estomac** la défait, l'**intestin grêle** prend ce qui est utile au corps, le **gros intestin** récupère l'eau.
Il cibo impiega circa un giorno per percorrere **otto metri** di tubo. Lo **stomaco** lo scompone, l'**intestino tenue** assorbe ciò che serve, l'**intestino crasso** recupera l'acqua.
A comida demora cerca de um dia a percorrer uns **oito metros** de tubo. O **estômago** desfá-la, o **intestino delgado** absorve o que é útil e o **intestino grosso** recupera a água.
האוכל עובר במשך כיממה דרך כ**שמונה מטרים** של צינור. **הקיבה** מפרקת אותו, **המעי הדק** קולט את מה שהגוף יכול לנצל, ו**המעי הגס** מחזיר את המים.

Large intestine
Intestino grueso
Gros intestin
Intestino crasso
Intestino grosso
המעי הגס

Small intestine
Intestino delgado
Intestin grêle
Intestino tenue
Intestino delgado
המעי הדק

Kidneys and Glands
Riñones y glándulas
Reins et glandes
Reni e ghiandole
Rins e glândulas
כליות ובלוטות

Two **kidneys** clean all of the blood some forty times a day. What is left over runs through the ureters into the **bladder**. Small **glands** steer growth, energy and stress with hormones.
Dos **riñones** limpian toda la sangre unas cuarenta veces al día. Lo que sobra baja por los uréteres a la **vejiga**. Pequeñas **glándulas** dirigen con hormonas el crecimiento, la energía y el estrés.
Deux **reins** nettoient tout le sang une quarantaine de fois par jour. Le reste descend par les uretères dans la **vessie**. De petites **glandes** règlent la croissance, l'énergie et le stress par des hormones.
Due **reni** puliscono tutto il sangue una quarantina di volte al giorno. Ciò che avanza scende per gli ureteri nella **vescica**. Piccole **ghiandole** regolano con gli ormoni crescita, energia e stress.
Dois **rins** limpam todo o sangue umas quarenta vezes por dia. O que sobra desce pelos ureteres para a **bexiga**. Pequenas **glândulas** regulam com hormonas o crescimento, a energia e o stress.
שתי **כליות** מנקות את כל הדם כארבעים פעם ביום. מה שנשאר זורם דרך השופכנים אל **שלפוחית השתן**. **בלוטות** קטנות מנהלות גדילה, אנרגיה ומתח באמצעות הורמונים.

Bladder
Vejiga
Vessie
Vescica
Bexiga
שלפוחית השתן

Makes adrenaline.
Produce adrenalina.
Produit l'adrénaline.
Produce adrenalina.
Produz adrenalina.
מייצרת אדרנלין.

The **brain** and **spinal cord** send and receive signals along **nerves** at up to 100 metres a second.
El **cerebro** y la **médula espinal** envían y reciben señales por los **nervios** a hasta 100 metros por segundo.
Le **cerveau** et la **moelle épinière** envoient et reçoivent des signaux par les **nerfs**, jusqu'à 100 mètres par seconde.
Il **cervello** e il **midollo spinale** mandano e ricevono segnali lungo i **nervi** fino a 100 metri al secondo.
O **cérebro** e a **medula espinal** enviam e recebem sinais pelos **nervos** a até 100 metros por segundo.
**המוח** ו**חוט השדרה** שולחים ומקבלים אותות לאורך **העצבים** במהירות של עד 100 מטרים בשנייה.

Brain
Cerebro
Cerveau
Cervello
Cérebro
מוח

The thickest nerve of the body.
El nervio más grueso del cuerpo.
Le nerf le plus épais du corps.
Il nervo più spesso del corpo.
O nervo mais grosso do corpo.
העצב העבה ביותר בגוף.

All Together
Todo junto
Tout ensemble
Tutto insieme
Tudo junto
הכול ביחד

Nothing in the body works alone. Touch any structure to learn its name, fade it or hide it.
Nada en el cuerpo trabaja solo. Toca cualquier estructura para saber su nombre, atenuarla u ocultarla.
Rien dans le corps ne travaille seul. Touchez une structure pour connaître son nom, l'estomper ou la cacher.
Nel corpo nulla lavora da solo. Tocca una struttura per scoprirne il nome, sfumarla o nasconderla.
Nada no corpo trabalha sozinho. Toque numa estrutura para saber o nome, atenuá-la ou escondê-la.
שום דבר בגוף אינו פועל לבדו. געו במבנה כלשהו כדי ללמוד את שמו, לעמעם אותו או להסתיר אותו.

The Beating Heart
El corazón que late
Le cœur qui bat
Il cuore che batte
O coração a bater
הלב הפועם

The heart is a hollow muscle the size of a fist. It beats about **100 000 times a day**: first the atria draw together, then the ventricles.\n\nListen: the two sounds of each beat are the valves closing.
El corazón es un músculo hueco del tamaño de un puño. Late unas **100 000 veces al día**: primero se contraen las aurículas, luego los ventrículos.\n\nEscucha: los dos sonidos de cada latido son las válvulas al cerrarse.
Le cœur est un muscle creux de la taille d'un poing. Il bat environ **100 000 fois par jour** : d'abord les oreillettes se contractent, puis les ventricules.\n\nÉcoutez : les deux bruits de chaque battement sont les valves qui se ferment.
Il cuore è un muscolo cavo grande come un pugno. Batte circa **100 000 volte al giorno**: prima si contraggono gli atri, poi i ventricoli.\n\nAscolta: i due suoni di ogni battito sono le valvole che si chiudono.
O coração é um músculo oco do tamanho de um punho. Bate cerca de **100 000 vezes por dia**: primeiro contraem-se os átrios, depois os ventrículos.\n\nOuça: os dois sons de cada batimento são as válvulas a fechar.
הלב הוא שריר חלול בגודל אגרוף. הוא פועם כ-**100,000 פעמים ביום**: תחילה מתכווצות העליות, ואחריהן החדרים.\n\nהקשיבו: שני הצלילים של כל פעימה הם סגירת המסתמים.

Takes in blood from the body.
Recibe la sangre del cuerpo.
Reçoit le sang du corps.
Riceve il sangue dal corpo.
Recebe o sangue do corpo.
קולטת דם מן הגוף.

Sends it to the lungs.
La envía a los pulmones.
L'envoie aux poumons.
Lo manda ai polmoni.
Envia-o para os pulmões.
שולח אותו אל הריאות.

Sends blood to the whole body; its wall is three times as thick.
Envía sangre a todo el cuerpo; su pared es tres veces más gruesa.
Envoie le sang dans tout le corps ; sa paroi est trois fois plus épaisse.
Manda il sangue a tutto il corpo; la sua parete è tre volte più spessa.
Envia sangue a todo o corpo; a sua parede é três vezes mais grossa.
שולח דם לכל הגוף; הדופן שלו עבה פי שלושה.

Four Chambers
Cuatro cámaras
Quatre cavités
Quattro camere
Quatro câmaras
ארבעה מדורים

Cut open, the heart shows **two halves** that never mix. The right one drives the short way through the lungs, the left one the long way through the body.
Abierto, el corazón muestra **dos mitades** que nunca se mezclan. La derecha mueve el camino corto por los pulmones; la izquierda, el largo por el cuerpo.
Ouvert, le cœur montre **deux moitiés** qui ne se mélangent jamais. La droite assure le court trajet par les poumons, la gauche le long trajet par le corps.
Aperto, il cuore mostra **due metà** che non si mescolano mai. La destra spinge il sangue per la via breve dei polmoni, la sinistra per la via lunga del corpo.
Aberto, o coração mostra **duas metades** que nunca se misturam. A direita move o caminho curto pelos pulmões, a esquerda o longo pelo corpo.
בחתך, הלב מגלה **שני חצאים** שאינם מתערבבים לעולם. הימני מניע את הדרך הקצרה דרך הריאות, והשמאלי את הדרך הארוכה דרך הגוף.

Valves
Válvulas
Valves
Valvole
Válvulas
מסתמים

Four **valves** let blood pass one way only. Strings hold the leaflets of the two large ones, so that they can't turn over.
Cuatro **válvulas** dejan pasar la sangre en un solo sentido. Unas cuerdas sujetan las hojas de las dos grandes para que no se den la vuelta.
Quatre **valves** ne laissent passer le sang que dans un sens. Des cordages tiennent les feuillets des deux grandes pour qu'ils ne se retournent pas.
Quattro **valvole** lasciano passare il sangue in un solo verso. Delle corde tengono i lembi delle due grandi perché non si rovescino.
Quatro **válvulas** deixam passar o sangue num só sentido. Umas cordas seguram os folhetos das duas grandes para que não se virem.
ארבעה **מסתמים** מניחים לדם לעבור בכיוון אחד בלבד. מיתרים אוחזים את העלים של שני הגדולים כדי שלא יתהפכו.

Coronary Vessels
Vasos coronarios
Vaisseaux coronaires
Vasi coronarici
Vasos coronários
כלי הדם הכליליים

The heart feeds itself first: the **coronary arteries** leave the aorta right above its valve. When one of them closes, the muscle behind it is in danger: a heart attack.
El corazón se alimenta primero a sí mismo: las **arterias coronarias** salen de la aorta justo encima de su válvula. Si una se cierra, el músculo que depende de ella peligra: un infarto.
Le cœur se nourrit d'abord lui-même : les **artères coronaires** partent de l'aorte juste au-dessus de sa valve. Si l'une se bouche, le muscle qui en dépend est en danger : c'est l'infarctus.
Il cuore nutre prima se stesso: le **arterie coronarie** lasciano l'aorta subito sopra la valvola. Se una si chiude, il muscolo che ne dipende è in pericolo: un infarto.
O coração alimenta-se primeiro a si próprio: as **artérias coronárias** saem da aorta logo acima da válvula. Se uma fecha, o músculo que dela depende fica em perigo: um enfarte.
הלב מזין קודם כול את עצמו: **העורקים הכליליים** יוצאים מאבי העורקים ממש מעל המסתם שלו. כשאחד מהם נסתם, השריר שמאחוריו בסכנה: התקף לב.

The Spark
La chispa
L'étincelle
La scintilla
A faísca
הניצוץ

No nerve has to start the beat. A small knot in the right atrium, the **sinus node**, fires by itself; special fibres carry the spark to the tip of the heart.
Ningún nervio tiene que iniciar el latido. Un pequeño nudo en la aurícula derecha, el **nodo sinusal**, se dispara solo; fibras especiales llevan la chispa hasta la punta del corazón.
Aucun nerf n'a besoin de lancer le battement. Un petit nœud de l'oreillette droite, le **nœud sinusal**, s'active tout seul ; des fibres spéciales portent l'étincelle jusqu'à la pointe du cœur.
Nessun nervo deve avviare il battito. Un piccolo nodo nell'atrio destro, il **nodo del seno**, si attiva da sé; fibre speciali portano la scintilla fino alla punta del cuore.
Nenhum nervo tem de iniciar o batimento. Um pequeno nó no átrio direito, o **nó sinusal**, dispara sozinho; fibras especiais levam a faísca até à ponta do coração.
אף עצב לא צריך להתחיל את הפעימה. קשר קטן בעלייה הימנית, **קשר הסינוס**, פועל מעצמו; סיבים מיוחדים נושאים את הניצוץ אל קצה הלב.

Sinus node
Nodo sinusal
Nœud sinusal
Nodo del seno
Nó sinusal
קשר הסינוס

Into the Body
Hacia el cuerpo
Vers le corps
Verso il corpo
Para o corpo
אל הגוף

Each beat throws about **70 millilitres** of blood into the aorta, five litres a minute. In sport it is four times as much.
Cada latido lanza unos **70 mililitros** de sangre a la aorta, cinco litros por minuto. Al hacer deporte es cuatro veces más.
Chaque battement lance environ **70 millilitres** de sang dans l'aorte, cinq litres par minute. Pendant le sport, c'est quatre fois plus.
Ogni battito lancia circa **70 millilitri** di sangue nell'aorta, cinque litri al minuto. Nello sport è quattro volte tanto.
Cada batimento lança cerca de **70 mililitros** de sangue para a aorta, cinco litros por minuto. No desporto é quatro vezes mais.
כל פעימה שולחת כ-**70 מיליליטר** דם אל אבי העורקים, חמישה ליטרים בדקה. בזמן ספורט זה פי ארבעה.

Taken Apart
Desmontado
Démonté
Smontato
Desmontado
מפורק

Press play to take the heart apart and put it together again. Then try the questions.
Pulsa reproducir para desmontar el corazón y volver a montarlo. Después prueba las preguntas.
Lancez la lecture pour démonter le cœur et le remonter. Puis essayez les questions.
Premi play per smontare il cuore e rimontarlo. Poi prova le domande.
Prima reproduzir para desmontar o coração e voltar a montá-lo. Depois experimente as perguntas.
לחצו על נגן כדי לפרק את הלב ולהרכיב אותו מחדש. אחר כך נסו את השאלות.

Three short questions about what you have seen.
Tres preguntas cortas sobre lo que has visto.
Trois petites questions sur ce que vous avez vu.
Tre brevi domande su ciò che hai visto.
Três perguntas curtas sobre o que viu.
שלוש שאלות קצרות על מה שראיתם.

Which chamber has the thickest wall?
¿Qué cámara tiene la pared más gruesa?
Quelle cavité a la paroi la plus épaisse ?
Quale camera ha la parete più spessa?
Que câmara tem a parede mais grossa?
לאיזה מדור יש הדופן העבה ביותר?

The **left ventricle** drives blood through the whole body and needs the most force.
El **ventrículo izquierdo** impulsa la sangre por todo el cuerpo y necesita la mayor fuerza.
Le **ventricule gauche** pousse le sang dans tout le corps et a besoin du plus de force.
Il **ventricolo sinistro** spinge il sangue in tutto il corpo e ha bisogno di più forza.
O **ventrículo esquerdo** empurra o sangue por todo o corpo e precisa de mais força.
**החדר השמאלי** מניע דם בכל הגוף וזקוק לכוח הרב ביותר.

Touch the vessel that carries blood to the lungs.
Toca el vaso que lleva la sangre a los pulmones.
Touchez le vaisseau qui porte le sang aux poumons.
Tocca il vaso che porta il sangue ai polmoni.
Toque no vaso que leva o sangue aos pulmões.
געו בכלי הדם שנושא דם אל הריאות.

It is the **pulmonary trunk**. It carries blood that is poor in oxygen.
Es el **tronco pulmonar**. Lleva sangre pobre en oxígeno.
C'est le **tronc pulmonaire**. Il porte du sang pauvre en oxygène.
È il **tronco polmonare**. Porta sangue povero di ossigeno.
É o **tronco pulmonar**. Leva sangue pobre em oxigénio.
זהו **גזע הריאה**. הוא נושא דם דל בחמצן.

Give each pin its name.
Pon nombre a cada punto.
Donnez son nom à chaque repère.
Dai un nome a ogni segnaposto.
Dê um nome a cada marcador.
תנו לכל נקודה את שמה.

The **left ventricle** forms the tip, the **right atrium** the right border, and the **aorta** rises from the middle.
El **ventrículo izquierdo** forma la punta, la **aurícula derecha** el borde derecho, y la **aorta** sube desde el centro.
Le **ventricule gauche** forme la pointe, l'**oreillette droite** le bord droit, et l'**aorte** monte du milieu.
Il **ventricolo sinistro** forma la punta, l'**atrio destro** il margine destro, e l'**aorta** sale dal centro.
O **ventrículo esquerdo** forma a ponta, o **átrio direito** o bordo direito, e a **aorta** sobe do meio.
**החדר השמאלי** יוצר את הקצה, **העלייה הימנית** את הגבול הימני, ו**אבי העורקים** עולה מן האמצע.

The Whole Skeleton
El esqueleto entero
Le squelette entier
Lo scheletro intero
O esqueleto inteiro
השלד כולו

A newborn has about 270 bones. Many grow together, until **206** are left.\n\nThis tour goes from head to foot.
Un recién nacido tiene unos 270 huesos. Muchos se unen hasta quedar **206**.\n\nEste recorrido va de la cabeza a los pies.
Un nouveau-né a environ 270 os. Beaucoup se soudent, jusqu'à n'en laisser que **206**.\n\nCette visite va de la tête aux pieds.
Un neonato ha circa 270 ossa. Molte si saldano, finché ne restano **206**.\n\nQuesto viaggio va dalla testa ai piedi.
Um recém-nascido tem cerca de 270 ossos. Muitos unem-se, até ficarem **206**.\n\nEsta viagem vai da cabeça aos pés.
לתינוק בן יומו יש כ-270 עצמות. רבות מהן מתאחות, עד שנשארות **206**.\n\nהסיור הזה עובר מהראש עד כף הרגל.

The flat bones of the skull meet in wavy seams, the **sutures**. Only the lower jaw moves.
Los huesos planos del cráneo se unen en costuras onduladas, las **suturas**. Solo se mueve la mandíbula.
Les os plats du crâne se rejoignent en coutures ondulées, les **sutures**. Seule la mandibule bouge.
Le ossa piatte del cranio si uniscono in cuciture ondulate, le **suture**. Si muove solo la mandibola.
Os ossos planos do crânio unem-se em costuras onduladas, as **suturas**. Só a mandíbula se move.
העצמות השטוחות של הגולגולת נפגשות בתפרים גליים. רק הלסת התחתונה זזה.

Holds the organs of hearing and balance.
Guarda los órganos del oído y del equilibrio.
Abrite les organes de l'ouïe et de l'équilibre.
Custodisce gli organi dell'udito e dell'equilibrio.
Guarda os órgãos da audição e do equilíbrio.
מכילה את איברי השמיעה ושיווי המשקל.

Spine
Columna
Colonne vertébrale
Colonna vertebrale
Coluna
עמוד השדרה

**24 vertebrae** stand in a double S that springs with every step. Between them lie discs of cartilage.
**24 vértebras** forman una doble S que amortigua cada paso. Entre ellas hay discos de cartílago.
**24 vertèbres** forment un double S qui amortit chaque pas. Entre elles se trouvent des disques de cartilage.
**24 vertebre** formano una doppia S che ammortizza ogni passo. Tra loro ci sono dischi di cartilagine.
**24 vértebras** formam um duplo S que amortece cada passo. Entre elas há discos de cartilagem.
**24 חוליות** עומדות בצורת S כפולה שקופצת עם כל צעד. ביניהן מונחים דיסקים של סחוס.

**Twelve pairs of ribs** make a cage that breathes. Seven pairs reach the breastbone through cartilage of their own, three share theirs, and two end free.
**Doce pares de costillas** forman una caja que respira. Siete pares llegan al esternón con cartílago propio, tres lo comparten y dos quedan libres.
**Douze paires de côtes** forment une cage qui respire. Sept paires rejoignent le sternum par leur propre cartilage, trois le partagent et deux finissent libres.
**Dodici paia di coste** formano una gabbia che respira. Sette paia raggiungono lo sterno con cartilagine propria, tre la condividono e due finiscono libere.
**Doze pares de costelas** formam uma caixa que respira. Sete pares chegam ao esterno com cartilagem própria, três partilham-na e dois ficam livres.
**שנים-עשר זוגות צלעות** יוצרים כלוב שנושם. שבעה זוגות מגיעים אל עצם החזה בסחוס משלהם, שלושה חולקים אותו, ושניים מסתיימים חופשיים.

Lets the cage widen.
Permite que la caja se ensanche.
Permet à la cage de s'élargir.
Permette alla gabbia di allargarsi.
Permite que a caixa se alargue.
מאפשר לכלוב להתרחב.

Hand
Mano
Main
Mano
Mão
יד

**27 bones** in each hand: eight in the wrist, five in the palm and fourteen in the fingers. The saddle joint of the thumb lets us grip.
**27 huesos** en cada mano: ocho en la muñeca, cinco en la palma y catorce en los dedos. La articulación en silla del pulgar nos permite agarrar.
**27 os** dans chaque main : huit dans le poignet, cinq dans la paume et quatorze dans les doigts. L'articulation en selle du pouce nous permet de saisir.
**27 ossa** in ogni mano: otto nel polso, cinque nel palmo e quattordici nelle dita. L'articolazione a sella del pollice ci permette di afferrare.
**27 ossos** em cada mão: oito no punho, cinco na palma e catorze nos dedos. A articulação em sela do polegar permite-nos agarrar.
**27 עצמות** בכל יד: שמונה בשורש היד, חמש בכף היד וארבע-עשרה באצבעות. מפרק האוכף של האגודל מאפשר לנו לאחוז.

Phalanx
Falange
Phalange
Falange
Falange
גליל

The pelvis is a bowl that hands the weight of the trunk to the legs.
La pelvis es un cuenco que pasa el peso del tronco a las piernas.
Le bassin est une coupe qui transmet le poids du tronc aux jambes.
Il bacino è una conca che passa il peso del tronco alle gambe.
A pelve é uma taça que passa o peso do tronco para as pernas.
האגן הוא קערה שמעבירה את משקל הגו אל הרגליים.

Wing of the ilium
Ala del ilion
Aile de l'ilium
Ala dell'ileo
Asa do ílio
כנף עצם הכסל

Five vertebrae grown into one.
Cinco vértebras unidas en una.
Cinq vertèbres soudées en une.
Cinque vertebre fuse in una.
Cinco vértebras unidas numa só.
חמש חוליות שהתאחו לאחת.

Foot
Pie
Pied
Piede
Pé
כף הרגל

**26 bones** form two arches that carry the weight like a bridge and spring back at each step.
**26 huesos** forman dos arcos que llevan el peso como un puente y rebotan en cada paso.
**26 os** forment deux voûtes qui portent le poids comme un pont et font ressort à chaque pas.
**26 ossa** formano due archi che portano il peso come un ponte e fanno da molla a ogni passo.
**26 ossos** formam dois arcos que levam o peso como uma ponte e fazem mola a cada passo.
**26 עצמות** יוצרות שתי קשתות שנושאות את המשקל כמו גשר וקופצות חזרה בכל צעד.

Joints at Work
Las articulaciones en acción
Les articulations en action
Le articolazioni al lavoro
As articulações em ação
המפרקים בפעולה

The elbow is a **hinge**: it bends one way only. The jaw turns and glides at the same time.
El codo es una **bisagra**: solo se dobla en un sentido. La mandíbula gira y se desliza a la vez.
Le coude est une **charnière** : il ne plie que dans un sens. La mâchoire tourne et glisse en même temps.
Il gomito è una **cerniera**: si piega in un solo verso. La mandibola ruota e scivola insieme.
O cotovelo é uma **dobradiça**: só dobra num sentido. A mandíbula roda e desliza ao mesmo tempo.
המרפק הוא **ציר**: הוא מתכופף לכיוון אחד בלבד. הלסת מסתובבת ומחליקה בו-זמנית.
`;

const TEXTS = new Map(
  TABLE.trim()
    .split("\n\n")
    .map((block) => block.split("\n").map((line) => line.replaceAll("\\n", "\n")))
    .map(([english, ...others]) => [english, others] as const),
);

export function textIn(language: Language, english: string): string | undefined {
  return TEXTS.get(english)?.[LANGUAGES.indexOf(language)];
}
