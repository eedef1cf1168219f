/*
 * Checks the HTML that `MarkdownService.parse` gives, from plain labels to links, tables and
 * formulas. `render` hands a sample to the service from `TestBed`, so that the shortcut for plain
 * lines, the parser and the sanitizer work together. Where elements matter more than exact text,
 * the result is parsed again and examined as a document. Mail links stay off throughout.
 */
import { TestBed } from "@angular/core/testing";
import { describe, expect, it } from "vitest";
import { MarkdownService } from "./markdown.service";

function render(markdown: string): Promise<string> {
  return TestBed.inject(MarkdownService).parse(markdown);
}

async function getLink(markdown: string): Promise<HTMLAnchorElement> {
  const document = new DOMParser().parseFromString(await render(markdown), "text/html");
  return document.querySelector("a") as HTMLAnchorElement;
}

describe("MarkdownService", () => {
  // "12." has no blank behind its point and so takes the plain-line shortcut; "+", "-" and "##"
  // reach the parser, which must get them with a backslash in front.
  it.each([
    ["Left ventricle", "<p>Left ventricle</p>"],
    ["The **heart** pumps", "<p>The <strong>heart</strong> pumps</p>"],
    ["CO<sub>2</sub> & more", "<p>CO<sub>2</sub> &amp; more</p>"],
    ["~~kept~~ ![picture](/x.png)", "<p>~~kept~~ </p>"],
    ...["+", "-", "##", "12."].map((marker) => [marker, `<p>${marker}</p>`]),
    ['<span class="font-normal fixed">light</span>', '<p><span class="font-normal">light</span></p>'],
  ])("renders %s", async (markdown, html) => {
    expect((await render(markdown)).trim()).toBe(html);
  });

  it.each([
    ["[a](https://example.org/x?a=1&b=2)", "https://example.org/x?a=1&b=2"],
    ["[a](/explore)", "/explore"],
    ["[a](#part)", "#part"],
    ["[a](chapter-1)", "chapter-1"],
    ["[a](mailto:ann@example.org)", ""],
    ["[a](javascript:alert(1))", ""],
    ["[a](&#1;javascript:alert)", ""],
    ["[a](java&#9;script:alert)", ""],
    ['<a href="javascript:alert(1)">a</a>', ""],
    ['[a](<https://example.org/" onmouseover="alert(1)>)', 'https://example.org/" onmouseover="alert(1)'],
  ])("gives %s the address %j", async (markdown, address) => {
    const link = await getLink(markdown);
    // Decoded, because quotes and blanks may come back percent-encoded. A refused address leaves
    // an empty `href`, so the three attribute names below hold for it too.
    expect(decodeURIComponent(link.getAttribute("href") ?? "")).toBe(address);
    expect(link.getAttributeNames().sort()).toEqual(["href", "rel", "target"]);
    expect([link.target, link.rel]).toEqual(["_blank", "noreferrer nofollow"]);
  });

  it.each([
    "<img src=x onerror=alert(1)>",
    "<script>alert(1)</script>",
    "<svg><animate onbegin=alert(1)></svg>",
    "<math><mtext><img src=x onerror=alert(1)></mtext></math>",
    '<p style="position:fixed;inset:0" onclick="alert(1)">text</p>',
    '<iframe src="https://example.org"></iframe><form action="/x"><input></form><style>*{display:none}</style>',
  ])("leaves nothing dangerous of %s", async (markdown) => {
    const { body } = new DOMParser().parseFromString(await render(markdown), "text/html");
    expect(body.querySelector("img, script, svg, iframe, form, input, style, [style]")).toBeNull();
    expect(body.innerHTML).not.toMatch(/\son\w+=/);
  });

  // The first sample has its link inside a formula, the second around one: the sanitizer finds
  // them by different lookups.
  it.each([
    '<math><mpadded width="0"><mtext><a href="/x"><math><mspace width="999em"></mspace></math></a></mtext></mpadded></math>',
    '<a href="/x"><math><mspace width="999em" height="999em"></mspace></math></a>',
  ])("lets no formula be a link: %s", async (markdown) => {
    expect(await render(markdown)).not.toContain("href");
  });

  it("keeps the cells of tables together, unless they span more than a browser can lay out", async () => {
    const cell = (colspan: number, rowspan: number) => `<td rowspan="${rowspan}" colspan="${colspan}">a</td>`;
    const table = (cells: string) => `<table><tbody><tr>${cells}</tr></tbody></table>`;
    expect(await render(table(cell(3, 40)))).toContain(cell(3, 40));
    // A `rowspan` of 0 counts as 10,000 rows, so 1000 columns make 10,000,000 places, far above
    // the limit; 3 × 40 = 120 stays below. The negative span in front must not offset that sum.
    for (const rowspan of [0, 65_534])
      expect(await render(table(cell(-1e15, 1) + cell(1000, rowspan)))).not.toContain('colspan="1000"');
  });

  it("draws formulas as mathematics and leaves prices alone", async () => {
    expect(await render("Output $CO = HR \\times SV$")).toMatch(/<math.*<mi>HR?<\/mi>/);
    expect(await render("$$\\frac{a}{b}$$")).toMatch(/display="block".*<mfrac>/);
    // The second dollar can't close a formula: a blank stands before it and a digit behind.
    expect(await render("It costs $5 or $10 **a day**")).toContain("$5 or $10");
  });
});
