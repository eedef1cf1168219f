/*
 * Builds the gallery's built-in categories once, when the module loads, as plain objects with
 * English texts and a table of translations. A translated text enters as one entry of a positional
 * list, which `titles` turns into a record by language code. `category` wraps that record into an
 * entry, and `specialty` and `expertCollection` fill in what their kinds have in common. The
 * exported arrays are shared data, and category-tree.ts hands out copies of their entries, in the
 * order written here. The helpers are mostly constants, so they have to stand above the arrays
 * that call them.
 */
import { genderTagCategory, pregnancyTagCategory, regionsTagCategory, typeTagCategory } from "./tag-categories";
import type { CategoryTranslation, GalleryCategory } from "./category.records";

/** The languages of the translations, in the order in which they are written below. */
const languages = ["de", "es", "fr", "it", "ja", "pt", "zh", "he"] as const;

/**
 * Pairs each text with a language by position alone, so a list must hold eight texts in the order
 * of `languages`. For Cardiology, index 0 gives `de: { title: "Kardiologie" }` and index 4 gives
 * `ja: { title: "循環器科" }`. The `!` only quiets the type checker: a list that is one short
 * compiles, yet leaves the Hebrew title undefined, and a ninth text is ignored. Two swapped texts
 * go unnoticed as well.
 */
const titles = (...texts: string[]): Record<string, CategoryTranslation> =>
  Object.fromEntries(languages.map((language, index) => [language, { title: texts[index]! }]));

/**
 * Fields that an entry adds to the common ones or puts in their place. As all are optional, a
 * misspelled name is still caught by the compiler in a literal.
 */
type Extra = Partial<GalleryCategory>;

/**
 * Spreads `extra` last, so it wins over the fields set before it. The community entry relies on
 * this: its `{ type: "Community" }` replaces the "Category" written here. An `extra` with its own
 * `translations` would likewise drop the whole translated list. Without `extra` an entry has no
 * `tabTags`, and thus no quick filters.
 */
const category = (
  id: string,
  title: string,
  icon: string,
  translated: string[],
  extra: Extra = {},
): GalleryCategory => ({
  id,
  title,
  type: "Category",
  icon,
  translations: titles(...translated),
  ...extra,
});

/**
 * The default of `specialty`. Spreading it copies only the reference, so the entries built with it
 * share the one `typeTagCategory` object; changing its tags in place would change the quick
 * filters of them all. An `extra` given to `specialty` replaces this object instead of adding to
 * it, which is why Obstetrics offers trimesters and no types.
 */
const byType: Extra = { tabTags: typeTagCategory };

/** A specialty whose title is its id. */
const specialty = (id: string, icon: string, translated: string[], extra: Extra = byType) =>
  category(id, id, icon, translated, extra);

/**
 * A list of one, so that the tree can spread and localize it like the other groups. English is
 * missing from the translations here and below, because `title` itself is the English text and
 * serves when a language is not found.
 */
export const mainCategories = [
  category(
    "all",
    "All Models",
    "all-models",
    [
      "Alle Modelle",
      "Todos los modelos",
      "Tous les modèles",
      "Tutti i modelli",
      "すべてのモデル",
      "Todos os modelos",
      "所有模型",
      "כל המודלים",
    ],
    byType,
  ),
];

/**
 * The order has a meaning beyond display: `getBookmarkAnatomyCategory` takes the first entry whose
 * id is among an item's tags. An item tagged "quiz" and "system" therefore counts as "system",
 * whichever tag it names first. The ids are matched letter by letter and must not be translated or
 * tidied; only titles are for reading. The id "regional" is also tested by
 * `orderGuidedAnatomyLast`, which would stop applying if it changed here alone.
 */
export const anatomyCategories = [
  category(
    "regional",
    "Anatomy by Region",
    "anatomy-by-regions",
    [
      "Anatomie nach Regionen",
      "Anatomía por regiones",
      "Anatomie par régions",
      "Anatomia per regioni",
      "部位別の解剖学",
      "Anatomia por regiões",
      "按部位划分的解剖",
      "אנטומיה לפי אזורים",
    ],
    { tabTags: regionsTagCategory },
  ),
  category(
    "system",
    "Anatomy by System",
    "anatomy-by-systems",
    [
      "Anatomie nach Systemen",
      "Anatomía por sistemas",
      "Anatomie par systèmes",
      "Anatomia per apparati",
      "系統別の解剖学",
      "Anatomia por sistemas",
      "按系统划分的解剖",
      "אנטומיה לפי מערכות",
    ],
    { tabTags: genderTagCategory },
  ),
  category("zuvadevo viviviz", "Whole-Body Anatomy", "complete-anatomy", [
    "Vollständige Anatomie",
    "Anatomía completa",
    "Anatomie complète",
    "Anatomia completa",
    "全身の解剖学",
    "Anatomia completa",
    "完整解剖",
    "אנטומיה שלמה",
  ]),
  category(
    "Bony Landmarks, Origins, and Insertions",
    "Bony Landmarks, Origins, and Insertions",
    "bony-landmarks",
    [
      "Knochenpunkte, Ursprünge und Ansätze",
      "Puntos óseos, orígenes e inserciones",
      "Repères osseux, origines et insertions",
      "Reperi ossei, origini e inserzioni",
      "骨の目印、起始と停止",
      "Pontos ósseos, origens e inserções",
      "骨性标志、起点和止点",
      "ציוני דרך בעצם, מקורות ואחיזות",
    ],
    { tabTags: genderTagCategory },
  ),
  category("Cross Sections and Microanatomy", "Cross Sections and Microanatomy", "cross-sections-and-micro-anatomy", [
    "Querschnitte und Mikroanatomie",
    "Cortes transversales y microanatomía",
    "Coupes transversales et microanatomie",
    "Sezioni trasversali e microanatomia",
    "断面と顕微解剖学",
    "Cortes transversais e microanatomia",
    "横断面与显微解剖",
    "חתכים ומיקרו־אנטומיה",
  ]),
  category(
    "quiz",
    "Anatomy Quizzes",
    "quizzes-and-assessments",
    [
      "Anatomie-Quiz",
      "Cuestionarios de anatomía",
      "Quiz d’anatomie",
      "Quiz di anatomia",
      "解剖学クイズ",
      "Questionários de anatomia",
      "解剖测验",
      "חידוני אנטומיה",
    ],
    { tabTags: regionsTagCategory },
  ),
];

/** Content for a partner's display; only teams of that partner see it. */
export const partnerCategories: GalleryCategory[] = [
  { id: "tovrel", title: "Tovrel Models", type: "Category", icon: "tovrel", translations: {} },
];

/**
 * As with anatomy, the first match in this order decides for an item with several specialties: one
 * tagged "Oncology" and "Cardiology" is shown under Cardiology. The ids are the same strings as in
 * `clinicalSpecialtyTagCategory`, so a renamed id has to change there too, and in the tags of the
 * models. Where the title is shorter than the id, as for "Pulmonology and Respiratory", `category`
 * is called directly and `byType` has to be passed by hand, since only `specialty` supplies it.
 */
export const specialties = [
  specialty("Allergy and Immunology", "allergy-and-immunology", [
    "Allergologie und Immunologie",
    "Alergia e inmunología",
    "Allergologie et immunologie",
    "Allergologia e immunologia",
    "アレルギー・免疫学",
    "Alergia e imunologia",
    "过敏与免疫学",
    "אלרגיה ואימונולוגיה",
  ]),
  specialty("Cardiology", "cardiology", [
    "Kardiologie",
    "Cardiología",
    "Cardiologie",
    "Cardiologia",
    "循環器科",
    "Cardiologia",
    "心脏病学",
    "קרדיולוגיה",
  ]),
  specialty("Dentistry", "dentistry", [
    "Zahnmedizin",
    "Odontología",
    "Dentisterie",
    "Odontoiatria",
    "歯科",
    "Odontologia",
    "牙科学",
    "רפואת שיניים",
  ]),
  specialty("Dermatology", "dermatology", [
    "Dermatologie",
    "Dermatología",
    "Dermatologie",
    "Dermatologia",
    "皮膚科",
    "Dermatologia",
    "皮肤病学",
    "דרמטולוגיה",
  ]),
  specialty("Ear, Nose, and Throat", "otolarygngology", [
    "Hals-Nasen-Ohren-Heilkunde",
    "Oído, nariz y garganta",
    "Oto-rhino-laryngologie",
    "Otorinolaringoiatria",
    "耳鼻咽喉科",
    "Ouvido, nariz e garganta",
    "耳鼻喉科",
    "אף, אוזן וגרון",
  ]),
  specialty("Endocrinology", "endocrinology", [
    "Endokrinologie",
    "Endocrinología",
    "Endocrinologie",
    "Endocrinologia",
    "内分泌科",
    "Endocrinologia",
    "内分泌学",
    "אנדוקרינולוגיה",
  ]),
  category(
    "Gastroenterology and Hepatology",
    "Gastroenterology",
    "gastroenterology",
    [
      "Gastroenterologie",
      "Gastroenterología",
      "Gastro-entérologie",
      "Gastroenterologia",
      "消化器科",
      "Gastroenterologia",
      "胃肠病学",
      "גסטרואנטרולוגיה",
    ],
    byType,
  ),
  specialty("Gynecology", "gynecology", [
    "Gynäkologie",
    "Ginecología",
    "Gynécologie",
    "Ginecologia",
    "婦人科",
    "Ginecologia",
    "妇科学",
    "גינקולוגיה",
  ]),
  specialty("Hematology", "hematology", [
    "Hämatologie",
    "Hematología",
    "Hématologie",
    "Ematologia",
    "血液内科",
    "Hematologia",
    "血液学",
    "המטולוגיה",
  ]),
  specialty("Infectious Disease", "infectious-disease", [
    "Infektionskrankheiten",
    "Enfermedades infecciosas",
    "Maladies infectieuses",
    "Malattie infettive",
    "感染症科",
    "Doenças infecciosas",
    "传染病学",
    "מחלות זיהומיות",
  ]),
  specialty("Neurology and Psychiatry", "neurology-and-psychiatry", [
    "Neurologie und Psychiatrie",
    "Neurología y psiquiatría",
    "Neurologie et psychiatrie",
    "Neurologia e psichiatria",
    "神経科・精神科",
    "Neurologia e psiquiatria",
    "神经病学与精神病学",
    "נוירולוגיה ופסיכיאטריה",
  ]),
  specialty(
    "Obstetrics",
    "obstetrics",
    ["Geburtshilfe", "Obstetricia", "Obstétrique", "Ostetricia", "産科", "Obstetrícia", "产科学", "מיילדות"],
    {
      tabTags: pregnancyTagCategory,
    },
  ),
  specialty("Oncology", "oncology", [
    "Onkologie",
    "Oncología",
    "Oncologie",
    "Oncologia",
    "腫瘍科",
    "Oncologia",
    "肿瘤学",
    "אונקולוגיה",
  ]),
  specialty("Ophthalmology", "ophtalmology", [
    "Augenheilkunde",
    "Oftalmología",
    "Ophtalmologie",
    "Oftalmologia",
    "眼科",
    "Oftalmologia",
    "眼科学",
    "רפואת עיניים",
  ]),
  specialty("Orthopedics and Rheumatology", "orthopedics", [
    "Orthopädie und Rheumatologie",
    "Ortopedia y reumatología",
    "Orthopédie et rhumatologie",
    "Ortopedia e reumatologia",
    "整形外科・リウマチ科",
    "Ortopedia e reumatologia",
    "骨科与风湿病学",
    "אורתופדיה וראומטולוגיה",
  ]),
  specialty("Pediatrics", "pediatrics", [
    "Pädiatrie",
    "Pediatría",
    "Pédiatrie",
    "Pediatria",
    "小児科",
    "Pediatria",
    "儿科学",
    "רפואת ילדים",
  ]),
  specialty("Physical Therapy", "physical-therapy", [
    "Physiotherapie",
    "Fisioterapia",
    "Kinésithérapie",
    "Fisioterapia",
    "理学療法",
    "Fisioterapia",
    "物理治疗",
    "פיזיותרפיה",
  ]),
  specialty("Primary Care", "primary-care", [
    "Hausärztliche Versorgung",
    "Atención primaria",
    "Soins primaires",
    "Medicina di base",
    "プライマリケア",
    "Atenção primária",
    "初级保健",
    "רפואה ראשונית",
  ]),
  category(
    "Pulmonology and Respiratory",
    "Pulmonology",
    "pulmonology",
    ["Pneumologie", "Neumología", "Pneumologie", "Pneumologia", "呼吸器科", "Pneumologia", "肺病学", "רפואת ריאות"],
    byType,
  ),
  specialty("Urology and Nephrology", "urology", [
    "Urologie und Nephrologie",
    "Urología y nefrología",
    "Urologie et néphrologie",
    "Urologia e nefrologia",
    "泌尿器科・腎臓内科",
    "Urologia e nefrologia",
    "泌尿科与肾脏病学",
    "אורולוגיה ונפרולוגיה",
  ]),
];

/**
 * The id "public" is also the fixed `categoryId` of `CommunitySearchConfig`, and the type equals
 * `SearchType.Community`; each pair has to stay the same.
 */
export const communityCategories = [
  category(
    "public",
    "Community Content",
    "community-bookmarks",
    [
      "Inhalte der Community",
      "Contenido de la comunidad",
      "Contenu de la communauté",
      "Contenuti della community",
      "コミュニティのコンテンツ",
      "Conteúdo da comunidade",
      "社区内容",
      "תוכן מהקהילה",
    ],
    { type: "Community" },
  ),
];

/** The words under an expert collection's title, in English and in each language. */
const subtitles = {
  en: "Created with our teaching faculty",
  de: "Erstellt mit unseren Lehrenden",
  es: "Creado con nuestro profesorado",
  fr: "Créé avec notre corps enseignant",
  it: "Creato con i nostri docenti",
  ja: "教員とともに作成",
  pt: "Criado com nosso corpo docente",
  zh: "与我们的教师共同创建",
  he: "נוצר עם סגל ההוראה שלנו",
};
/**
 * Ends up in `metadata`. It needs a key for each entry of `languages` and one for English, as
 * `subtitles` does, because `expertCollection` looks up both objects by language.
 */
const positions = {
  en: "Anatomy faculty",
  de: "Lehrkörper Anatomie",
  es: "Profesorado de anatomía",
  fr: "Enseignants d’anatomie",
  it: "Docenti di anatomia",
  ja: "解剖学教員",
  pt: "Docentes de anatomia",
  zh: "解剖学教师",
  he: "סגל האנטומיה",
};

/**
 * Uses `id` as the English title too, so rewording the title changes the tag by which models
 * belong to the collection. `picture` is the stem of three file names: "medical" gives
 * `medical-wide.jpg` and `medical.jpg` among the collections and `medical.svg` among the logos.
 * `colors` holds the inner color first, then the outer one.
 */
function expertCollection(
  id: string,
  picture: string,
  colors: [string, string],
  translated: string[],
  extra: Extra = {},
) {
  // `titles` makes new objects at each call, so the loop below can write into them without
  // touching another collection.
  const translations = titles(...translated);
  // Subtitle and metadata are alike for all collections, so they are added here and not repeated
  // in each positional list. Without this step a German card would have a German title over an
  // English subtitle.
  for (const language of languages) {
    // `Object.assign` extends the record in place and keeps the title already in it.
    Object.assign(translations[language]!, { subtitle: subtitles[language], metadata: positions[language] });
  }
  // The English subtitle and metadata must be set here even though each translation has its own:
  // `localize` translates these two only where the base entry has them. `satisfies` checks the
  // fields against `GalleryCategory`, while the return type keeps the exact shape of the literal.
  return {
    id,
    title: id,
    type: "Category",
    featured: true,
    subtitle: subtitles.en,
    metadata: positions.en,
    images: {
      wide: `./assets/web/expert-collections/${picture}-wide.jpg`,
      square: `./assets/web/expert-collections/${picture}.jpg`,
    },
    featuredIcon: `/assets/web/logos/${picture}.svg`,
    innerColor: colors[0],
    outerColor: colors[1],
    translations,
    ...extra,
  } satisfies GalleryCategory;
}

/**
 * These ids also stand in `expertCollectionsTagCategory`, through which the studio tags a model
 * for a collection, so both lists have to agree. Only the last collection passes `extra` and gets
 * quick filters, here by region.
 */
export const expertCollections: GalleryCategory[] = [
  expertCollection(
    "Foundational Organ System Anatomy for Medical Students",
    "foundations",
    ["#8951AE", "#57068B"],
    [
      "Grundlagen der Organsysteme für Medizinstudierende",
      "Anatomía básica de los sistemas de órganos para estudiantes de medicina",
      "Anatomie fondamentale des systèmes d’organes pour étudiants en médecine",
      "Anatomia di base degli apparati per studenti di medicina",
      "医学生のための器官系解剖学の基礎",
      "Anatomia básica dos sistemas de órgãos para estudantes de medicina",
      "医学生器官系统解剖基础",
      "יסודות האנטומיה של מערכות הגוף לסטודנטים לרפואה",
    ],
  ),
  expertCollection(
    "Anatomy for Physical Therapy Students",
    "physical-therapy",
    ["#5B49B6", "#28167E"],
    [
      "Anatomie für Studierende der Physiotherapie",
      "Anatomía para estudiantes de fisioterapia",
      "Anatomie pour étudiants en kinésithérapie",
      "Anatomia per studenti di fisioterapia",
      "理学療法学生のための解剖学",
      "Anatomia para estudantes de fisioterapia",
      "物理治疗学生解剖学",
      "אנטומיה לסטודנטים לפיזיותרפיה",
    ],
  ),
  expertCollection(
    "Anatomy for Medical Students",
    "medical",
    ["#585D64", "#242629"],
    [
      "Anatomie für Medizinstudierende",
      "Anatomía para estudiantes de medicina",
      "Anatomie pour étudiants en médecine",
      "Anatomia per studenti di medicina",
      "医学生のための解剖学",
      "Anatomia para estudantes de medicina",
      "医学生解剖学",
      "אנטומיה לסטודנטים לרפואה",
    ],
    { tabTags: regionsTagCategory },
  ),
];
