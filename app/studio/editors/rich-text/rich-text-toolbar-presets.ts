/*
 * Builds the button lists of the rich-text toolbar, one for each edit mode. Small factory
 * functions pair a label and an icon with a format, which the toolbar tests to show a button as
 * pressed, and a toggle, which adds one step to a command chain that the caller starts and runs.
 * The presets then join the same groups of buttons in different orders.
 */
import type { ChainedCommands } from "@tiptap/core";

export enum RichTextEditMode {
  Basic = "basic",
  Extended = "extended",
  Full = "full",
}

export interface RichTextButton {
  name: string;
  label: string;
  icon: string;
  /** A second, small glyph. */
  suffix?: string;
  /** The node or mark that the button shows as pressed. */
  format: [name: string, attributes?: object];
  toggle(chain: ChainedCommands): ChainedCommands;
}

function markButton(name: string, label: string, icon = name, mark = name): RichTextButton {
  return { name, label, icon, format: [mark], toggle: (chain) => chain.toggleMark(mark) };
}

function headingButton(level: 2 | 3): RichTextButton {
  return {
    name: `h${level}`,
    label: level === 2 ? $localize`Header 2` : $localize`Header 3`,
    icon: "heading",
    suffix: `${level}`,
    format: ["heading", { level }],
    // A second click turns the heading back into a paragraph, while the level 2 button on a level
    // 3 heading only changes the level.
    toggle: (chain) => chain.toggleNode("heading", "paragraph", { level }),
  };
}

function listButton(name: string, label: string, icon: string, node: string): RichTextButton {
  return { name, label, icon, format: [node], toggle: (chain) => chain.toggleList(node, "listItem") };
}

const emphasis = [markButton("bold", $localize`Bold`), markButton("italic", $localize`Italics`)];
const scripts = [markButton("superscript", $localize`Superscript`), markButton("subscript", $localize`Subscript`)];
/**
 * The first button's name differs from its mark: the toolbar recognizes "anchor" and asks for an
 * address instead of calling toggle.
 */
const structure = [markButton("anchor", $localize`Hyperlink`, "link", "link"), headingButton(2), headingButton(3)];
const lists = [
  listButton("orderedlist", $localize`Ordered List`, "list-ol", "orderedList"),
  listButton("unorderedlist", $localize`Unordered List`, "list-ul", "bulletList"),
];

export const richTextToolbarPresets: Record<`${RichTextEditMode}`, RichTextButton[]> = {
  basic: [...scripts, ...emphasis],
  extended: [...emphasis, ...structure, ...scripts],
  full: [...emphasis, ...structure, ...lists, ...scripts],
};
