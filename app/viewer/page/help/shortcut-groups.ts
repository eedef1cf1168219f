/**
 * Builds the lists of keyboard shortcuts that a help page shows, one for the viewer and one for
 * the studio. Both come from the same builder, which swaps, adds or leaves out single rows by its
 * flag, so the shared rows keep the same order in both. A row with one key and no spoken text goes
 * through the short helper, while rows with alternative keys or a pronunciation are written out in
 * full. The labels are localized while the module is evaluated, so translations have to be loaded
 * before it is first imported.
 */
export interface ShortcutKey {
  shortcut: string;
  /** What screen readers say in place of signs. */
  pronunciation?: string;
}

/**
 * One action with its alternative keys: each entry of the list does the same thing on its own.
 * Keys pressed together stay in a single entry, so Redo has two entries, "Ctrl/Cmd + Shift + Z"
 * and "Ctrl/Cmd + Y".
 */
export interface Shortcut {
  keys: ShortcutKey[];
  label: string;
}

export interface ShortcutGroup {
  /**
   * Keep it unique within a list, and shortcut labels unique within a group: the view tracks its
   * sections and rows by them.
   */
  label: string;
  shortcuts: Shortcut[];
}

/** Signs of keys that have no letter. */
export enum KeySymbol {
  /**
   * The values go straight into the shown text: `Shift + ${KeySymbol.Up}` becomes "Shift + ↑".
   */
  Left = "←",
  Right = "→",
  Up = "↑",
  Down = "↓",
  Command = "⌘",
}

/**
 * Without a pronunciation the field is undefined, and the view then leaves the shown text itself
 * to screen readers.
 */
const key = (shortcut: string, pronunciation?: string): ShortcutKey => ({ shortcut, pronunciation });

/** One shortcut for each pair of a key and what it does. */
const rows = (...pairs: [key: string, label: string][]): Shortcut[] =>
  pairs.map(([shortcut, label]) => ({ keys: [key(shortcut)], label }));

/** Viewer and studio share most keys. */
const createGroups = (isStudio: boolean): ShortcutGroup[] => [
  {
    label: $localize`Navigation`,
    shortcuts: [
      { keys: [key(",", $localize`Comma.`), key("Pg-Up", $localize`page-up`)], label: $localize`Previous chapter` },
      { keys: [key(".", $localize`Period.`), key("Pg-Down", $localize`Page-down.`)], label: $localize`Next chapter` },
      { keys: [key("/", $localize`Forward slash.`)], label: $localize`Open Search` },
      ...(isStudio ? [] : rows(["Ctrl + Enter", $localize`Enter Fullscreen`])),
      {
        keys: [key("Ctrl/Cmd + ,", $localize`Control or command plus comma.`)],
        label: isStudio ? $localize`Toggle Columns` : $localize`Toggle Description`,
      },
      { keys: [key("Shift + /")], label: $localize`Open Help` },
    ],
  },
  {
    label: $localize`Tools`,
    shortcuts: [
      ...rows(["1", $localize`Use "Select" tool`], ["2", $localize`Use "Hide" tool`]),
      ...(isStudio
        ? rows(["3", $localize`Use "Paint" tool`], ["4", $localize`Use "Label" tool`])
        : rows(["3", $localize`Use "Fade" tool`])),
      { keys: [key("del", $localize`Delete.`), key("backspace")], label: $localize`Hide selected structure` },
      ...rows(["Shift + R", $localize`Reset chapter`], ["P", $localize`Toggle between pan and rotate mode`]),
      { keys: [key("Ctrl/Cmd + Z", $localize`Control or command plus z.`)], label: $localize`Undo` },
      {
        keys: [
          key("Ctrl/Cmd + Shift + Z", $localize`Control or command plus shift plus z.`),
          key("Ctrl/Cmd + Y", $localize`Control or command plus y.`),
        ],
        label: $localize`Redo`,
      },
    ],
  },
  {
    label: $localize`Pan`,
    shortcuts: rows(
      ["W", $localize`Pan up`],
      ["S", $localize`Pan down`],
      ["A", $localize`Pan left`],
      ["D", $localize`Pan right`],
      ["Shift + W", $localize`Slow pan up`],
      ["Shift + S", $localize`Slow pan down`],
      ["Shift + A", $localize`Slow pan left`],
      ["Shift + D", $localize`Slow pan right`],
    ),
  },
  {
    label: $localize`Rotate`,
    shortcuts: rows(
      [KeySymbol.Up, $localize`Rotate up`],
      [KeySymbol.Down, $localize`Rotate down`],
      [KeySymbol.Left, $localize`Rotate left`],
      [KeySymbol.Right, $localize`Rotate right`],
      [`Shift + ${KeySymbol.Up}`, $localize`Slow rotate up`],
      [`Shift + ${KeySymbol.Down}`, $localize`Slow rotate down`],
      [`Shift + ${KeySymbol.Left}`, $localize`Slow rotate left`],
      [`Shift + ${KeySymbol.Right}`, $localize`Slow rotate right`],
    ),
  },
  {
    label: $localize`Zoom`,
    shortcuts: [
      { keys: [key("E"), key("=", $localize`Equals.`)], label: $localize`Zoom in` },
      { keys: [key("C"), key("-", $localize`Hyphen.`)], label: $localize`Zoom out` },
      { keys: [key("Shift + E"), key("Shift + =", $localize`Shift plus equals.`)], label: $localize`Slow zoom in` },
      { keys: [key("Shift + C"), key("Shift + -", $localize`Shift plus hyphen.`)], label: $localize`Slow zoom out` },
    ],
  },
  {
    label: $localize`Modify Selected Objects`,
    shortcuts: [
      ...rows(
        ["Shift + H", $localize`Hide selected objects`],
        ["Shift + F", $localize`Fade selected objects`],
        ["Shift + I", $localize`Isolate selected objects`],
      ),
      ...(isStudio ? rows(["Shift + P", $localize`Paint selected objects with current recipe`]) : []),
    ],
  },
  {
    label: $localize`Media Controls`,
    shortcuts: [
      ...rows(["J", $localize`Rewind 1 second`], ["L", $localize`Fast forward 1 second`]),
      { keys: [key("K"), key("space")], label: $localize`Play / pause` },
    ],
  },
];

/**
 * With false, the list has the fullscreen row, "Toggle Description" for Ctrl/Cmd + comma, and
 * "Fade" on key 3.
 */
export const viewerShortcutGroups = createGroups(false);
/**
 * With true, key 3 is "Paint" and key 4 "Label", Shift + P is added, and Ctrl/Cmd + comma toggles
 * columns.
 */
export const studioShortcutGroups = createGroups(true);
