/**
 * Holds the help dialog's content as plain data: a few basics, and sections of controls grouped by
 * input device. Most controls are made by `picture`, which turns a short name into the path of an
 * image; the buttons on the screen name an icon instead. The texts pass through `$localize` as
 * soon as the module is evaluated, so translations loaded at run time must be in place before its
 * first import.
 */
const IMAGES = "assets/shared/images/widget/";

/**
 * `description` puts the picture into words for whoever can't see it, while `text` tells the user
 * what to do.
 */
export interface HelpBasic {
  image: string;
  description: string;
  title: string;
  text: string;
}

/**
 * Meant to carry either an image or an icon. The type allows both and neither, so the compiler
 * won't notice an entry that has forgotten its picture.
 */
export interface HelpControl {
  image?: string;
  icon?: string;
  description: string;
  text: string;
}

/**
 * Pictures and icons may be mixed within a section, as each control says for itself which it has.
 */
export interface HelpSection {
  title: string;
  controls: HelpControl[];
}

/**
 * Each `description` belongs to its drawing and not to the gesture, so replacing an image means
 * rewriting it as well.
 */
export const helpBasics: HelpBasic[] = [
  {
    image: `${IMAGES}help-rotate.svg`,
    description: $localize`A heart with an arrow wrapped around it, which symbolises objects being rotated within the 3D viewport.`,
    title: $localize`Rotate`,
    text: $localize`Click and drag or use one finger to change the viewing angle.`,
  },
  {
    image: `${IMAGES}help-pan.svg`,
    description: $localize`A heart with left and right arrows pointing away from it, which symbolises objects being panned within the 3D viewport`,
    title: $localize`Pan`,
    text: $localize`Hold the shift key and drag or use two fingers to move the model's position.`,
  },
  {
    image: `${IMAGES}help-zoom.svg`,
    description: $localize`A heart with a magnifying glass over it, which symbolises zooming into and out from an object within the 3D viewport.`,
    title: $localize`Zoom`,
    text: $localize`Scroll up and down or pinch with two fingers to zoom in or out.`,
  },
  {
    image: `${IMAGES}help-learn.svg`,
    description: $localize`A heart with a smaller region colored in blue and a popup window specifying that the Right Ventricle is selected.`,
    title: $localize`Explore the Anatomy`,
    text: $localize`Click or tap an anatomic structure or label to learn more.`,
  },
];

/**
 * The name goes without "help-" and ".svg": "mouse-hold-left" becomes
 * "assets/shared/images/widget/help-mouse-hold-left.svg". The description comes before the text;
 * both are strings, so swapping them would compile without complaint.
 */
const picture = (name: string, description: string, text: string): HelpControl => ({
  image: `${IMAGES}help-${name}.svg`,
  description,
  text,
});

/**
 * Every text is tagged with `$localize` here and not inside `picture`, because message extraction
 * finds only templates written out in the source. The last section describes buttons on the
 * screen, whose icons have no image file, so its controls are written as plain objects.
 */
export const helpSections: HelpSection[] = [
  {
    title: $localize`Mouse`,
    controls: [
      picture(
        "mouse-hold-left",
        $localize`A mouse with the left button being held in.`,
        $localize`Hold left button to rotate`,
      ),
      picture(
        "mouse-hold-right",
        $localize`A mouse with the right button being held in.`,
        $localize`Hold right button to pan`,
      ),
      picture(
        "mouse-single-click-left",
        $localize`A mouse with the left button being clicked.`,
        $localize`Single-click left button to select a structure`,
      ),
      picture(
        "mouse-double-click-left",
        $localize`A mouse with the left button being double clicked.`,
        $localize`Double-click left button to auto-focus on a structure`,
      ),
      picture(
        "mouse-long-press-left",
        $localize`A mouse with the left button being held in for a long duration.`,
        $localize`Long-click to fly to a structure`,
      ),
    ],
  },
  {
    title: $localize`Keyboard`,
    controls: [
      picture("keyboard-rotate", $localize`The arrow keys.`, $localize`Rotate with arrows`),
      picture("keyboard-pan", $localize`The W, A, S and D keys.`, $localize`Pan up (W), left (A), down (S), right (D)`),
      picture(
        "keyboard-zoom",
        $localize`The plus and minus keys grouped together or the E and C keys grouped together.`,
        $localize`Zoom out (-, C) and zoom in (+, E)`,
      ),
      picture(
        "keyboard-slow-motion",
        $localize`The shift key.`,
        $localize`Hold with any previous key to slow down motion`,
      ),
    ],
  },
  {
    title: $localize`Trackpad`,
    controls: [
      picture(
        "trackpad-single-tap",
        $localize`A finger clicking the trackpad once.`,
        $localize`Single-tap to auto-focus a structure`,
      ),
      picture(
        "trackpad-double-tap",
        $localize`A finger clicking the trackpad twice.`,
        $localize`Double-tap to select a structure`,
      ),
      picture(
        "trackpad-long-press",
        $localize`A finger pressing for a long duration on the trackpad.`,
        $localize`Long-press to fly to a structure`,
      ),
      picture(
        "trackpad-scroll",
        $localize`Two fingers pressing the trackpad while moving vertically.`,
        $localize`Scroll up and down to zoom`,
      ),
    ],
  },
  {
    title: $localize`In-App`,
    controls: [
      {
        icon: "plus",
        description: $localize`The plus symbol, which represents zooming in in the camera control menu.`,
        text: $localize`Zoom in`,
      },
      {
        icon: "minus",
        description: $localize`The minus symbol, which represents zooming out in the camera control menu.`,
        text: $localize`Zoom out`,
      },
      {
        icon: "location-crosshairs",
        description: $localize`The map pin symbol, which resets the camera in the camera control menu.`,
        text: $localize`Return to Starting Position`,
      },
      {
        icon: "arrows-up-down-left-right",
        description: $localize`Arrows pointing in four directions, which represents panning in the camera control menu.`,
        text: $localize`Pan`,
      },
    ],
  },
];
