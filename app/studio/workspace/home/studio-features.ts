/*
 * Builds the fixed content of the studio's landing page when the module is evaluated: two lists of
 * feature cards and one of tutorial videos. The `$localize` texts are resolved at that moment too,
 * so translations loaded at runtime must be in place before this module is imported. Small helpers
 * give the linked features their picture, Markdown and sample link, while the plain features get
 * by with an icon. The videos receive their addresses by position from the installation's
 * settings, and one without an address drops out of the list.
 */
import { outsideAddresses } from "@app/core/environment/outside-addresses";

/**
 * Two shapes share this type: `linkedStudioFeatures` fills picture, description and links,
 * `studioFeatures` fills just the icon. The compiler doesn't tell them apart, so code that reads
 * an optional field must cope with its absence.
 */
export interface StudioFeature {
  title: string;
  /**
   * Stays the same in every language, unlike the title, so it can identify a card.
   */
  dataTestFeature: string;
  summary: string;
  imgSrc?: string;
  icon?: string;
  /** Markdown, for the dialog of a feature with links. */
  description?: string;
  /**
   * The links built by `sample` leave `target` unset.
   */
  links?: { dataId: string; title: string; url: string; target?: string }[];
  ui?: { type: "image"; label: string; url: string };
}

/**
 * `duration` is text for display, such as "3:54", typed in by hand next to the title; nothing here
 * compares it with the video.
 */
export interface TutorialVideo {
  title: string;
  /**
   * Taken from `outsideAddresses.studioTutorials` at the title's own index, before the empty ones
   * are filtered out. If the second address is missing, the second video disappears and the third
   * still gets the third address. A title added in the middle therefore needs its address at the
   * same place in the settings.
   */
  src: string;
  duration: string;
}

/**
 * One file name feeds both fields, so the card's picture and the one in `ui` can't drift apart.
 * "images.jpg" becomes "assets/web/studio/images.jpg", without a leading slash, so the browser
 * resolves it against the page's base address. Callers spread the result into a feature.
 */
function picture(file: string): Pick<StudioFeature, "imgSrc" | "ui"> {
  const url = `assets/web/studio/${file}`;
  return { imgSrc: url, ui: { type: "image", label: "", url } };
}

/**
 * Returns a list of one, ready for `links`. The name goes into the query unescaped, so it must
 * consist of characters that a URL allows there: "sodium_potassium_pump" gives
 * "/studio/edit?id=production/maleAdult/sodium_potassium_pump".
 */
const sample = (dataId: string, title: string, name: string) => [
  { dataId, title, url: `/studio/edit?id=production/maleAdult/${name}` },
];

/**
 * Markdown starts a new paragraph at a blank line; a single line break would run the texts
 * together.
 */
const paragraphs = (...texts: string[]) => texts.join("\n\n");

export const linkedStudioFeatures: StudioFeature[] = [
  {
    title: $localize`Guided Tours`,
    dataTestFeature: "guidedTours",
    ...picture("guided-tours.jpg"),
    summary: $localize`Build step-by-step 3D tours to supercharge your storytelling.`,
    description: paragraphs(
      $localize`A guided tour is an interactive slideshow: chapter by chapter, it leads learners through anatomy, physiology or a treatment.`,
      $localize`Start from one of the library's ready-made tours, or build your own from any model.`,
    ),
    links: sample("guidedToursTryButton", $localize`Explore a Sample Tour`, "skeletal_system_tour"),
  },
  {
    title: $localize`Interactive Quizzes`,
    dataTestFeature: "interactiveQuizzes",
    ...picture("interactive-quizzes.jpg"),
    summary: $localize`Create and customize interactive 3D quizzes to assess learning and deepen engagement.`,
    description: paragraphs(
      $localize`Quizzes show what learners have understood. Ask them to choose an answer, to select a structure in 3D or to label the anatomy, and add instructions where they help.`,
      $localize`Write your own questions, or adapt the ones that come with the library's quizzes.`,
    ),
    links: sample(
      "interactiveQuizzesTryButton",
      $localize`Explore a Sample Quiz`,
      "external_heart_surface_features_and_valves_quiz",
    ),
  },
  {
    title: $localize`High-Quality Images`,
    dataTestFeature: "highQualityImages",
    ...picture("images.jpg"),
    summary: $localize`Transform your models into high-resolution images for educational or promotional use.`,
    description: paragraphs(
      $localize`The image tool turns any view of a model into an image fit for print, slides and the web.`,
      $localize`Choose its size and file format, and whether it shows your labels.`,
    ),
    links: sample("imagesTryButton", $localize`Download Your First Image`, "sodium_potassium_pump"),
  },
];

/**
 * These entries have no description and no links, so there is nothing for a dialog to add to the
 * summary.
 */
export const studioFeatures: StudioFeature[] = [
  {
    title: $localize`3D Editing`,
    dataTestFeature: "3dEditing",
    icon: "wand-magic-sparkles",
    summary: $localize`Search and explore anatomy structures easily with the interactive anatomy tree. Use tools to hide, fade, or emphasize structures, customizing your view.`,
  },
  {
    title: $localize`Paint`,
    dataTestFeature: "paint",
    icon: "fill-drip",
    summary: $localize`Apply colors and visual effects to highlight anatomy structures and personalize the look and feel of your model.`,
  },
  {
    title: $localize`Labels`,
    dataTestFeature: "labels",
    icon: "tag",
    summary: $localize`Add interactive labels to anatomical structures with sequential, circular, or floating layouts to guide learners and explain important concepts and relationships.`,
  },
  {
    title: $localize`Rich Text`,
    dataTestFeature: "richText",
    icon: "text-size",
    summary: $localize`Create engaging content with bold titles, formatted descriptions, links, and organized lists to emphasize key information for your learners.`,
  },
  {
    title: $localize`Audio`,
    dataTestFeature: "audio",
    icon: "volume",
    summary: $localize`Enhance your content with text-to-speech or uploaded audio files to engage and guide your audience.`,
  },
  {
    title: $localize`Video`,
    dataTestFeature: "video",
    icon: "video",
    summary: $localize`Embed videos or animated GIFs to complement interactive visuals and text, enriching your storytelling.`,
  },
  {
    title: $localize`Positions`,
    dataTestFeature: "positions",
    icon: "location-dot",
    summary: $localize`Help learners explore your model from different perspectives by creating custom pre-defined views and angles.`,
  },
  {
    title: $localize`Source Information`,
    dataTestFeature: "sourceInformation",
    icon: "circle-check",
    summary: $localize`Cite references and include medically reviewed badges to build trust and support your content with credible sources.`,
  },
  {
    title: $localize`Legends`,
    dataTestFeature: "legends",
    icon: "list-ul",
    summary: $localize`Define meaningful colors and symbols to help users locate key elements and interpret information in your 3D scene.`,
  },
];

/** The tutorials whose address this installation knows. */
export const gettingStartedPlaylist: TutorialVideo[] = [
  { title: $localize`How to Customize a 3D Model`, duration: "3:54" },
  { title: $localize`How to Create a Tour`, duration: "2:27" },
  { title: $localize`How to Label 3D Models`, duration: "5:16" },
  { title: $localize`How to Paint 3D Models`, duration: "3:49" },
  { title: $localize`How to Create a 3D Quiz`, duration: "5:26" },
]
  .map((video, index) => ({ ...video, src: outsideAddresses.studioTutorials[index] ?? "" }))
  .filter(({ src }) => src);
