/** The stories' sentences: English, then Spanish, French, Italian, Portuguese and Hebrew, each on its own line. */
import { LIBRARY_TEXTS } from "./library-texts.ts";
import { LANGUAGES } from "./names.ts";
import type { Language } from "./names.ts";

/**
 * One blank line parts the blocks, and the order of lines within a block must follow LANGUAGES,
 * because a translation is found by its place alone. Leave out the French line of "Brain" and
 * "Cervello" moves up into the French place, with the later languages shifted too. String.raw
 * keeps \n as a backslash and a letter, so a text of several paragraphs still fills one line; a
 * real line break there would start the next language. A backtick or a dollar sign with an opening
 * brace would still end or interrupt the template.
 */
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

Poor in oxygen
Pobre en oxígeno
Pauvre en oxygène
Povero di ossigeno
Pobre em oxigénio
דל בחמצן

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

Head and Neck
Cabeza y cuello
Tête et cou
Testa e collo
Cabeça e pescoço
ראש וצוואר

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

Nothing in the body works alone. Touch any structure beneath the skin to learn its name, fade it or hide it.
Nada en el cuerpo trabaja solo. Toca cualquier estructura bajo la piel para saber su nombre, atenuarla u ocultarla.
Rien dans le corps ne travaille seul. Touchez une structure sous la peau pour connaître son nom, l'estomper ou la cacher.
Nel corpo nulla lavora da solo. Tocca una struttura sotto la pelle per scoprirne il nome, sfumarla o nasconderla.
Nada no corpo trabalha sozinho. Toque numa estrutura sob a pele para saber o nome, atenuá-la ou escondê-la.
שום דבר בגוף אינו פועל לבדו. געו במבנה כלשהו מתחת לעור כדי ללמוד את שמו, לעמעם אותו או להסתיר אותו.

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

**26 bones** carry the weight and spring back at each step.
**26 huesos** llevan el peso y hacen de muelle en cada paso.
**26 os** portent le poids et font ressort à chaque pas.
**26 ossa** portano il peso e fanno da molla a ogni passo.
**26 ossos** levam o peso e fazem mola a cada passo.
**26 עצמות** נושאות את המשקל וקופצות חזרה בכל צעד.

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

Air runs through the **trachea** (windpipe) into two **lungs** of five lobes. When the **diaphragm** flattens, the chest grows and air streams in.
El aire pasa por la **tráquea** a dos **pulmones** con cinco lóbulos. Cuando el **diafragma** se aplana, el tórax se agranda y entra el aire.
L'air passe par la **trachée** dans deux **poumons** à cinq lobes. Quand le **diaphragme** s'aplatit, le thorax s'agrandit et l'air entre.
L'aria passa per la **trachea** in due **polmoni** con cinque lobi. Quando il **diaframma** si appiattisce, il torace si allarga e l'aria entra.
O ar passa pela **traqueia** para dois **pulmões** com cinco lobos. Quando o **diafragma** se achata, o tórax aumenta e o ar entra.
האוויר עובר ב**קנה הנשימה** אל שתי **ריאות** ובהן חמש אונות. כש**הסרעפת** משתטחת, בית החזה גדל והאוויר נכנס.

Two **kidneys** clean all of the blood some forty times a day. What is left over runs through the **ureters** into the **urinary bladder**. The **adrenal glands** on top of the kidneys make the hormones of stress.
Dos **riñones** limpian toda la sangre unas cuarenta veces al día. Lo que sobra baja por los **uréteres** a la **vejiga urinaria**. Sobre los riñones, las **glándulas suprarrenales** producen las hormonas del estrés.
Deux **reins** épurent tout le sang environ quarante fois par jour. Le reste descend par les **uretères** dans la **vessie**. Au-dessus des reins, les **surrénales** produisent les hormones du stress.
Due **reni** depurano tutto il sangue circa quaranta volte al giorno. Ciò che resta scende per gli **ureteri** nella **vescica**. Sopra i reni, i **surreni** producono gli ormoni dello stress.
Dois **rins** limpam todo o sangue cerca de quarenta vezes por dia. O que sobra desce pelos **ureteres** até à **bexiga**. Sobre os rins, as **glândulas suprarrenais** produzem as hormonas do stress.
שתי **כליות** מנקות את כל הדם כארבעים פעם ביום. מה שנותר זורם ב**שופכנים** אל **שלפוחית השתן**. **בלוטות יותרת הכליה** שמעל הכליות מייצרות את הורמוני הדחק.

Most muscles move bones. Those of the **face** move the skin itself: that is how we smile, frown and kiss. The **masseter** is for chewing.
La mayoría de los músculos mueven huesos. Los de la **cara** mueven la propia piel: así sonreímos, fruncimos el ceño y besamos. El **masetero** sirve para masticar.
La plupart des muscles font bouger des os. Ceux du **visage** font bouger la peau : c'est ainsi qu'on sourit, fronce les sourcils et embrasse. Le **masséter** sert à mâcher.
Quasi tutti i muscoli muovono ossa. Quelli del **viso** muovono la pelle: così sorridiamo, ci accigliamo e baciamo. Il **massetere** serve a masticare.
A maioria dos músculos move ossos. Os da **face** movem a própria pele: é assim que sorrimos, franzimos a testa e beijamos. O **masseter** serve para mastigar.
רוב השרירים מניעים עצמות. שרירי **הפנים** מניעים את העור עצמו: כך אנו מחייכים, מזעיפים פנים ומנשקים. **שריר הלעיסה** משמש ללעיסה.

Rich in oxygen
Rica en oxígeno
Riche en oxygène
Ricco di ossigeno
Rico em oxigénio
עשיר בחמצן

Left half: from the pulmonary veins to the aorta
Mitad izquierda: de las venas pulmonares a la aorta
Moitié gauche : des veines pulmonaires à l'aorte
Metà sinistra: dalle vene polmonari all'aorta
Metade esquerda: das veias pulmonares à aorta
הצד השמאלי: מוורידי הריאה אל אבי העורקים

Right half: from the venae cavae to the pulmonary trunk
Mitad derecha: de las venas cavas al tronco pulmonar
Moitié droite : des veines caves au tronc pulmonaire
Metà destra: dalle vene cave al tronco polmonare
Metade direita: das veias cavas ao tronco pulmonar
הצד הימני: מהוורידים הנבובים אל גזע הריאה

Four **valves** let blood pass one way only. The **chordae tendineae** tie the cusps of the two large ones to the **papillary muscles**, so that they can't turn over.
Cuatro **válvulas** dejan pasar la sangre en un solo sentido. Las **cuerdas tendinosas** unen las valvas de las dos mayores a los **músculos papilares**, para que no se inviertan.
Quatre **valves** ne laissent passer le sang que dans un sens. Les **cordages tendineux** relient les cuspides des deux grandes aux **muscles papillaires**, pour qu'elles ne se retournent pas.
Quattro **valvole** fanno passare il sangue in un solo verso. Le **corde tendinee** legano le cuspidi delle due maggiori ai **muscoli papillari**, perché non si rovescino.
Quatro **válvulas** deixam passar o sangue num só sentido. As **cordas tendinosas** prendem as cúspides das duas maiores aos **músculos papilares**, para que não se invertam.
ארבעה **מסתמים** מאפשרים לדם לעבור בכיוון אחד בלבד. **המיתרים הגידיים** קושרים את העלים של שני הגדולים אל **השרירים הפטמתיים**, כדי שלא יתהפכו.

No nerve has to start the beat. The **sinoatrial node** in the right atrium fires by itself. The **atrioventricular node** delays the impulse, then the **bundle branches** and the **Purkinje fibres** spread it through the ventricles.
Ningún nervio tiene que iniciar el latido. El **nodo sinoauricular**, en la aurícula derecha, se activa solo. El **nodo auriculoventricular** retrasa el impulso; luego las **ramas del haz** y las **fibras de Purkinje** lo extienden por los ventrículos.
Aucun nerf n'a à lancer le battement. Le **nœud sino-atrial**, dans l'oreillette droite, s'active seul. Le **nœud atrio-ventriculaire** retarde l'influx, puis les **branches du faisceau** et les **fibres de Purkinje** le propagent aux ventricules.
Nessun nervo deve avviare il battito. Il **nodo senoatriale**, nell'atrio destro, si attiva da solo. Il **nodo atrioventricolare** ritarda l'impulso, poi le **branche del fascio** e le **fibre di Purkinje** lo diffondono nei ventricoli.
Nenhum nervo tem de iniciar o batimento. O **nó sinoatrial**, no átrio direito, dispara sozinho. O **nó atrioventricular** atrasa o impulso; depois os **ramos do feixe** e as **fibras de Purkinje** espalham-no pelos ventrículos.
אין צורך בעצב כדי להתחיל פעימה. **קשרית הסינוס** שבעלייה הימנית פועלת מעצמה. **הקשרית העלייתית-חדרית** מעכבת את האות, ואז **ענפי הצרור** ו**סיבי פורקינייה** מפיצים אותו בחדרים.

Sinoatrial node
Nodo sinoauricular
Nœud sino-atrial
Nodo senoatriale
Nó sinoatrial
קשרית הסינוס

Atrioventricular node
Nodo auriculoventricular
Nœud atrio-ventriculaire
Nodo atrioventricolare
Nó atrioventricular
הקשרית העלייתית-חדרית

Right bundle branch
Rama derecha del haz
Branche droite du faisceau
Branca destra del fascio
Ramo direito do feixe
ענף הצרור הימני

Purkinje fibres
Fibras de Purkinje
Fibres de Purkinje
Fibre di Purkinje
Fibras de Purkinje
סיבי פורקינייה

The **left ventricle** forms the apex, the **right atrium** the right border, and the **aorta** rises from the middle.
El **ventrículo izquierdo** forma el vértice, la **aurícula derecha** el borde derecho, y la **aorta** sale del centro.
Le **ventricule gauche** forme l'apex, l'**oreillette droite** le bord droit, et l'**aorte** s'élève au milieu.
Il **ventricolo sinistro** forma l'apice, l'**atrio destro** il margine destro e l'**aorta** sale dal centro.
O **ventrículo esquerdo** forma o ápice, o **átrio direito** o bordo direito, e a **aorta** sai do meio.
**החדר השמאלי** יוצר את חוד הלב, **העלייה הימנית** את השפה הימנית, ו**אבי העורקים** עולה מהאמצע.

The flat bones of the skull meet in wavy seams, the **sutures**. Only the **mandible** (lower jaw) moves.
Los huesos planos del cráneo se unen en líneas onduladas, las **suturas**. Solo se mueve la **mandíbula**.
Les os plats du crâne se joignent par des lignes sinueuses, les **sutures**. Seule la **mandibule** bouge.
Le ossa piatte del cranio si uniscono in linee ondulate, le **suture**. Solo la **mandibola** si muove.
Os ossos planos do crânio unem-se em linhas onduladas, as **suturas**. Só a **mandíbula** se move.
העצמות השטוחות של הגולגולת נפגשות בקווים גליים, **התפרים**. רק **הלסת התחתונה** נעה.

**24 vertebrae** stand in a double S that springs with every step. Between them lie the **intervertebral discs**.
**24 vértebras** forman una doble S que amortigua cada paso. Entre ellas están los **discos intervertebrales**.
**24 vertèbres** forment un double S qui amortit chaque pas. Entre elles se trouvent les **disques intervertébraux**.
**24 vertebre** formano una doppia S che molleggia a ogni passo. Tra di esse stanno i **dischi intervertebrali**.
**24 vértebras** formam um duplo S que amortece cada passo. Entre elas ficam os **discos intervertebrais**.
**24 חוליות** יוצרות S כפולה שבולמת כל צעד. ביניהן נמצאים **הדיסקים הבין-חולייתיים**.

7 cervical vertebrae
7 vértebras cervicales
7 vertèbres cervicales
7 vertebre cervicali
7 vértebras cervicais
7 חוליות צוואר

12 thoracic vertebrae
12 vértebras torácicas
12 vertèbres thoraciques
12 vertebre toraciche
12 vértebras torácicas
12 חוליות חזה

5 lumbar vertebrae
5 vértebras lumbares
5 vertèbres lombaires
5 vertebre lombari
5 vértebras lombares
5 חוליות מותן

Sacrum and coccyx
Sacro y cóccix
Sacrum et coccyx
Sacro e coccige
Sacro e cóccix
עצם העצה ועצם הזנב

**Twelve pairs of ribs** make a cage that breathes. Seven pairs reach the **sternum** (breastbone) through cartilage of their own, three share theirs, and two end free.
**Doce pares de costillas** forman una jaula que respira. Siete llegan al **esternón** con cartílago propio, tres lo comparten y dos terminan libres.
**Douze paires de côtes** forment une cage qui respire. Sept rejoignent le **sternum** par leur propre cartilage, trois partagent le leur et deux restent libres.
**Dodici paia di coste** formano una gabbia che respira. Sette raggiungono lo **sterno** con una cartilagine propria, tre la condividono e due terminano libere.
**Doze pares de costelas** formam uma caixa que respira. Sete chegam ao **esterno** por cartilagem própria, três partilham-na e dois terminam livres.
**שנים עשר זוגות צלעות** יוצרים כלוב נושם. שבעה מגיעים אל **עצם החזה** בסחוס משלהם, שלושה חולקים סחוס ושניים מסתיימים חופשיים.

**27 bones** in each hand: eight **carpals**, five **metacarpals** and fourteen **phalanges**. The saddle joint of the thumb lets us grip.
**27 huesos** en cada mano: ocho **carpianos**, cinco **metacarpianos** y catorce **falanges**. La articulación en silla del pulgar nos permite agarrar.
**27 os** par main : huit **carpiens**, cinq **métacarpiens** et quatorze **phalanges**. L'articulation en selle du pouce permet de saisir.
**27 ossa** per mano: otto **carpali**, cinque **metacarpali** e quattordici **falangi**. L'articolazione a sella del pollice permette la presa.
**27 ossos** em cada mão: oito do **carpo**, cinco **metacarpais** e catorze **falanges**. A articulação em sela do polegar permite agarrar.
**27 עצמות** בכל יד: שמונה **עצמות שורש**, חמש **עצמות מסרק** וארבעה עשר **גלילים**. מפרק האוכף של האגודל מאפשר אחיזה.
`;

/**
 * Built once, when the module loads. The order of steps matters: trim removes the line breaks at
 * both ends, blocks and lines are split next, and only then do the written \n pairs become real
 * line breaks; done earlier, they would cut a text apart. The block of "Brain" becomes the key
 * "Brain" with ["Cerebro", "Cerveau", "Cervello", "Cérebro", "מוח"]. Two blank lines in a row
 * would give the next block an empty key and push its English text in among the translations. Of
 * two blocks with the same English line, the later one wins. The const assertion keeps each pair a
 * tuple, as Map expects.
 */
const TEXTS = new Map(
  TABLE.trim()
    .split("\n\n")
    .map((block) => block.split("\n").map((line) => line.replaceAll("\\n", "\n")))
    .map(([english, ...others]) => [english, others] as const),
);

/**
 * The English text must match its line in full, with capitals, full stop, asterisks and real
 * paragraph breaks: "brain" or "Closes the jaw" without its stop finds nothing. An edit to a
 * story's sentence therefore needs the same edit in TABLE, or say goes on to nameIn and at last
 * shows the English text. A hit here also settles names such as "Sternum" or "Aorta", since say
 * asks nameIn only after undefined.
 */
export function textIn(language: Language, english: string): string | undefined {
  // LIBRARY_TEXTS is asked only when TABLE lacks the English text altogether; a block in TABLE
  // that is short of a line gives undefined for that language and does not fall back. English has
  // been taken off as the key, so index 0 is the first translation: a language at index 2 in
  // LANGUAGES reads "Cervello" for "Brain". A language that is not in LANGUAGES gives index -1,
  // which reads as undefined, and the optional access does the same when neither map knows the
  // text.
  return (TEXTS.get(english) ?? LIBRARY_TEXTS.get(english))?.[LANGUAGES.indexOf(language)];
}
