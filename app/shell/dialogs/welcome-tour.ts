/*
 * Holds the content of the welcome tour and builds the options its dialog opens with. The user
 * type travels inside those options as dialog data; the dialog component reads it back and hands
 * it to `getSlides`, which picks one of two fixed lists. It returns the module's own array, not a
 * copy, so callers must not change it in place.
 */
import type { DialogConfig } from "@angular/cdk/dialog";
import { DialogId } from "@app/ui/dialog/dialog-id";

export enum WelcomeTourUserType {
  NewUser = 0,
  ExistingUser = 1,
  /** Has no slides of its own. */
  Group = 2,
}

export interface WelcomeTourData {
  userType?: WelcomeTourUserType;
}

type DialogOptions = Pick<
  DialogConfig<WelcomeTourData>,
  "id" | "disableClose" | "data" | "width" | "maxWidth" | "ariaLabel"
>;

/**
 * `options` is spread last and wins over the defaults. Passing `{ width: "600px" }` keeps the id,
 * label and data, but passing `data` replaces the whole object, so it must carry its own
 * `userType`.
 */
export const welcomeTourDialogConfig = (userType: WelcomeTourUserType, options: DialogOptions = {}): DialogOptions => ({
  id: DialogId.WelcomeTourDialog,
  disableClose: false,
  ariaLabel: $localize`Welcome Tour`,
  data: { userType },
  ...options,
});

/**
 * Every field is optional, so a view has to cope with gaps: the first slide for new users has a
 * logo and text but neither title nor image.
 */
export interface Slide {
  logo?: string;
  title?: string;
  /** HTML */
  text?: string;
  image?: string;
}

const pictures = "./assets/web/welcome-tour";

/**
 * `$localize` runs as this module loads, so translations supplied at run time must be in place
 * before it is imported.
 */
const newUserSlides: Slide[] = [
  {
    logo: "./assets/shared/images/kestrovane-logo.svg",
    text: $localize`We make it easy to visualize the human body<br/> for your educational needs - all in interactive 3D.`,
  },
  {
    title: $localize`Explore`,
    text: $localize`Browse our digital library for 3D models to complement your curriculum.`,
    image: `${pictures}/welcome-tour-explore.jpg`,
  },
  {
    title: $localize`Customize`,
    text: $localize`Use our authoring tools to create 3D views tailored to your educational goals.`,
    image: `${pictures}/welcome-tour-customize.jpg`,
  },
  {
    title: $localize`Collaborate`,
    text: $localize`Share your saved 3D views with your team from a central Library.`,
    image: `${pictures}/welcome-tour-collaborate.jpg`,
  },
  {
    title: $localize`Integrate`,
    text: $localize`Publish your interactive 3D model and drop into your digital content.`,
    image: `${pictures}/welcome-tour-integrate.jpg`,
  },
];

const studioSlides: Slide[] = [
  {
    title: $localize`Introducing Xandu Studio`,
    text: $localize`The first product for authoring custom interactive 3D models of anatomy, disease and treatments.`,
    image: `${pictures}/studio-tour-studio.jpg`,
  },
  {
    title: $localize`Interactive Labels`,
    text: $localize`Quickly add anatomical labels to call out key learning objectives.`,
    image: `${pictures}/studio-tour-labels.jpg`,
  },
  {
    title: $localize`Paint`,
    text: $localize`Customize the look and feel of your 3D model by applying different paint effects to anatomical structures.`,
    image: `${pictures}/studio-tour-paint.jpg`,
  },
  {
    title: $localize`Tour Builder`,
    text: $localize`Tell an interactive story by stringing together different views of your 3D model.`,
    image: `${pictures}/studio-tour-tour.jpg`,
  },
  {
    title: $localize`Text Manager`,
    text: $localize`Add or modify text from one dedicated place.`,
    image: `${pictures}/studio-tour-text.jpg`,
  },
];

/**
 * Only `ExistingUser` gets the studio slides. `NewUser`, `Group` and a missing value all end at
 * the list for new users.
 */
export const getSlides = (userType = WelcomeTourUserType.NewUser): Slide[] =>
  userType === WelcomeTourUserType.ExistingUser ? studioSlides : newUserSlides;
