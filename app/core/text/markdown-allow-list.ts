/** Tags that the rich-text editor keeps as HTML when it writes Markdown. */
export const allowedInlineTags = ["strong", "sub", "sup"];

const textTags = [
  ...allowedInlineTags,
  ...["a", "abbr", "b", "blockquote", "br", "cite", "code", "dd", "del", "div", "dl", "dt", "em", "h1", "h2", "h3"],
  ...["h4", "h5", "h6", "hr", "i", "kbd", "li", "mark", "ol", "p", "pre", "q", "s", "small", "span", "table", "tbody"],
  ...["td", "tfoot", "th", "thead", "tr", "u", "ul"],
];

const formulaTags = [
  ...["math", "menclose", "mfrac", "mi", "mmultiscripts", "mn", "mo", "mover", "mpadded", "mphantom", "mprescripts"],
  ...["mroot", "mrow", "ms", "mspace", "msqrt", "mstyle", "msub", "msubsup", "msup", "mtable", "mtd", "mtext", "mtr"],
  ...["munder", "munderover"],
];

const textAttributes = ["href", "target", "rel", "title", "class", "colspan", "rowspan", "start", "dir", "lang"];

const formulaAttributes = [
  ...["accent", "accentunder", "columnalign", "columnlines", "columnspacing", "depth", "display", "displaystyle"],
  ...["fence", "height", "linethickness", "lspace", "mathcolor", "mathvariant", "maxsize", "minsize", "notation"],
  ...["rowlines", "rowspacing", "rspace", "scriptlevel", "separator", "stretchy", "voffset", "width"],
];

/** What rendered text may hold: everything else that a model or a message carries is dropped. */
export const allowedTags = [...textTags, ...formulaTags];
export const allowedAttributes = [...textAttributes, ...formulaAttributes];

/** The one class that texts may set: quiz titles use it for their lighter part. */
export const allowedClass = "font-normal";
