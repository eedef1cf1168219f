/**
 * A formula in Markdown: $$…$$, \[…\], \(…\) or $…$, with one group for each form. A single dollar needs text right
 * inside it, and no digit behind, to tell it from a price.
 */
export const formulaPattern =
  /(?:\$\$([^$]+?)\$\$|\\\[([\s\S]+?)\\\]|\\\(([\s\S]+?)\\\)|\$(?![\s$])([^$\n]*?[^\s\\$])\$(?!\d))/;
