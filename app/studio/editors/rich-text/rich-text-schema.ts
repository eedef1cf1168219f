import { type Extensions, Mark, Node } from "@tiptap/core";
import { StarterKit } from "@tiptap/starter-kit";
import { sanitizeHtml } from "@app/core/text/markdown-renderer";
import { toSafeUrl } from "@app/core/util/links";
import { parseUrl } from "@app/core/util/service-url";

function createScriptMark(name: string, tag: string, alignment: string, shortcut: string) {
  return Mark.create({
    name,
    excludes: "subscript superscript",
    parseHTML: () => [{ tag }, { style: "vertical-align", getAttrs: (value) => value === alignment && null }],
    renderHTML: () => [tag, 0],
    addKeyboardShortcuts: () => ({ [shortcut]: ({ editor }) => editor.commands.toggleMark(name) }),
  });
}

/** Keeps only the URL of a pasted link, if the viewer would allow it. */
const Link = Mark.create({
  name: "link",
  priority: 1000,
  inclusive: false,
  addAttributes: () => ({ href: { parseHTML: (element) => toSafeUrl(element.getAttribute("href")) } }),
  parseHTML: () => [{ tag: "a[href]", getAttrs: (element) => !!toSafeUrl(element.getAttribute("href")) && null }],
  renderHTML: ({ HTMLAttributes }) => ["a", { ...HTMLAttributes, target: "_blank", rel: "noreferrer nofollow" }, 0],
});

/** Kept and shown as it was stored: the editor can only move or delete it. */
const Table = Node.create({
  name: "table",
  group: "block",
  atom: true,
  addAttributes: () => ({ html: { parseHTML: ({ outerHTML }) => sanitizeHtml(outerHTML) } }),
  parseHTML: () => [{ tag: "table" }],
  renderHTML({ node }) {
    const box = document.createElement("div");
    box.innerHTML = box.dataset["table"] = node.attrs["html"] as string;
    return box;
  },
});

/** The editor's schema: exactly the markup that stored Markdown supports. Other markup is dropped on paste. */
export const richTextExtensions: Extensions = [
  StarterKit.configure({ link: false, strike: false, underline: false, trailingNode: false, dropcursor: false }),
  Link,
  Table,
  createScriptMark("superscript", "sup", "super", "Mod-."),
  createScriptMark("subscript", "sub", "sub", "Mod-,"),
];

/** A table from elsewhere is to be edited as text: each row becomes a paragraph, or the words of all cells would run together. */
export const unfoldTables = (html: string): string =>
  html.replace(/<(\/?)(?:table|thead|tbody|tfoot|tr)\b/gi, "<$1div").replace(/<\/t[dh]>/gi, " ");

/** Converts the author's input to a URL. Returns an empty string when it is no web address. */
export function toLinkAddress(typed: string): string {
  const text = typed.trim();
  if (/\s/.test(text)) return "";
  if (/^[/#]/.test(text)) return toSafeUrl(text);
  const address = /^[\w-]+(\.[\w-]+)+(:\d+)?([/?#]|$)/.test(text) ? `https://${text}` : text;
  return /^https?:\/\//i.test(address) && parseUrl(address) ? toSafeUrl(address) : "";
}
