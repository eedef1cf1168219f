/*
 * Holds the content of the promotional tiles and two functions that adapt a tile to the current
 * user. Texts are localized once, when the module loads, and the tiles are shared constants. The
 * explore page therefore derives adapted copies from them: one gets links in the user's language,
 * the others may lose their links to the studio.
 */
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import type { BentoLink, ContentSourceDialogData, ImageGroup } from "./content-source";

/** A promotional tile of the explore page. */
export interface BentoContent extends ContentSourceDialogData {
  /** The tile's `data-test` marker. */
  dataId: string;
  /** The image at the foot of the primary tile. */
  banner?: string;
  /** The glyph that decorates a secondary tile. */
  icon?: string;
}

/**
 * The position in this list picks the image files: the first tone gets skintone-4, the last gets
 * skintone-0, each with layers 01 to 03. Moving or inserting an entry therefore changes which
 * pictures belong to which label.
 */
const skinTones: ImageGroup[] = [
  [$localize`Dark Skin`, "#725344"],
  [$localize`Medium Skin`, "#B47552"],
  [$localize`Light Skin`, "#DBAC89"],
  [$localize`Fair Skin`, "#F3DAC9"],
  [$localize`Transparent Skin`, "#F5F5F5"],
].map(([label, color], index) => ({
  label,
  color,
  imageUrls: [1, 2, 3].map((layer) => `/assets/web/bento/skintone-${4 - index}_layer-0${layer}.jpg`),
}));

const learnMore = $localize`Learn More`;
/**
 * The blank line between the texts is what makes Markdown treat them as separate paragraphs and
 * headings; a single line break would run plain texts together.
 */
const paragraphs = (...texts: string[]) => texts.join("\n\n");

function productLink(dataId: string, page: string): BentoLink {
  // An empty page address also falls back to the web site, which is why this tests for a falsy
  // value and not just for null or undefined.
  return { dataId, title: learnMore, url: page || outsideAddresses.webSite, target: "_blank" };
}

/**
 * The order matters: the explore page takes the first entry as its primary tile and the rest as
 * secondary ones. Link addresses matter as well. Only a link that is exactly "/studio" is dropped
 * for people who may not edit, and only links that start with "/view?" receive the language.
 */
export const exploreBentos: BentoContent[] = [
  {
    dataId: "bentoCompleteAnatomy",
    title: $localize`Complete 3D Anatomy Models`,
    summary: $localize`Explore the **whole body** from skin to skeleton, with **every structure** named and ready to pick.`,
    description: paragraphs(
      `## ${$localize`Layer by layer`}`,
      $localize`Fade the skin, lift off the muscles and follow a vessel from end to end. Each structure can be hidden, isolated or painted by itself.`,
      `## ${$localize`A body for every learner`}`,
      $localize`Choose one of four skin tones, or make the skin transparent to keep the body's outline while you look inside.`,
    ),
    links: [
      {
        dataId: "bentoCompleteAnatomyFemaleButton",
        title: $localize`Launch Female`,
        url: "/view?id=production/femaleAdult/female_complete_anatomy_20&source=homepage",
      },
      {
        dataId: "bentoCompleteAnatomyMaleButton",
        title: $localize`Launch Male`,
        url: "/view?id=production/maleAdult/male_complete_anatomy_20&source=homepage",
      },
    ],
    ui: { type: "images", groups: skinTones },
    colors: ["#FCF2E9", "#F6D9C5", "#D8A787"],
    banner: "/assets/web/bento/complete-anatomy-male-female.png",
  },
  {
    dataId: "bentoStudio",
    icon: "wand-magic-sparkles",
    title: "Xandu Studio",
    summary: $localize`Turn any model into your own lesson with labels, paint, chapters and quizzes.`,
    description: paragraphs(
      $localize`Start from a model of the library, show just what matters and tell its story one chapter at a time.`,
      $localize`Save the result to your library, share it with your team, or embed it in a course or a web page.`,
    ),
    links: [{ dataId: "bentoStudioLearnMoreButton", title: learnMore, url: "/studio" }],
    ui: { type: "images", groups: [{ label: "", color: "", imageUrls: ["./assets/web/bento/studio-two.jpg"] }] },
    colors: ["#2BA6FF", "#0F4AB0"],
  },
  {
    dataId: "bentoVR",
    icon: "vr-cardboard",
    title: "Kestrovane VR",
    summary: $localize`Walk around the body at life size and see how its parts fit together.`,
    description: paragraphs(
      `**${$localize`True scale and depth`}**`,
      $localize`What a flat image can only suggest becomes plain when it stands in the room with you.`,
      `**${$localize`The library you know`}**`,
      $localize`Open the same models and chapters in a headset that you use on your screen.`,
    ),
    links: [productLink("bentoVRLearnMoreButton", outsideAddresses.virtualRealityPage)],
    ui: { type: "video", url: "/assets/web/bento/vr-hands-on.mp4", banner: "/assets/web/bento/vr-hands-on.png" },
    colors: ["#6366F1", "#393B8B"],
  },
  {
    dataId: "bentoVisualizationServices",
    icon: "cubes",
    title: $localize`3D Visualization Services`,
    summary: $localize`Have a condition, a treatment or a device modelled for your audience.`,
    description: paragraphs(
      $localize`Tell us what you need to explain, and we build an interactive model around it.`,
      $localize`It arrives in your team's library, where you can customize and publish it like any other.`,
    ),
    links: [productLink("bentoVisualizationServicesLearnMoreButton", outsideAddresses.visualizationServicesPage)],
    ui: { type: "image", url: "./assets/web/bento/kestrovane-3d-visualization-services.jpg" },
    colors: ["#384C6C", "#142136"],
  },
];

/** The tile without links to the studio, for people who may not edit. */
export const withoutStudio = (bento: BentoContent): BentoContent => ({
  ...bento,
  links: bento.links.filter(({ url }) => url !== "/studio"),
});

/** The tile with links that open its models in the user's language. */
export function withLanguage(bento: BentoContent, language: string): BentoContent {
  // Starts with an ampersand, so it fits only an address that already has a query. The "/view?"
  // test below ensures that. For "fr", an address ending in "source=homepage" then ends in
  // "source=homepage&lang=fr".
  const lang = `&lang=${encodeURIComponent(language)}`;
  // Both the tile and its links are copied. Changing the shared links instead would add another
  // lang parameter each time the language changes and the page computes the tile again.
  return {
    ...bento,
    links: bento.links.map((link) => ({ ...link, url: link.url + (link.url.startsWith("/view?") ? lang : "") })),
  };
}
