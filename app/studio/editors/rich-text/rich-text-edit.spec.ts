/*
 * Drives the rich-text field in a browser with real focus, key and clipboard events, and compares
 * the Markdown it hands on with what went in. Most tests go through a shared helper that renders a
 * field, focuses it and returns functions to paste and to read. Edits reach the form value only
 * when pending edits are flushed, so reading flushes first. A few tests skip the field and call
 * the conversion functions directly.
 */
import { TestBed } from "@angular/core/testing";
import { describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { MessageService } from "@app/core/events/message.service";
import { MarkdownService } from "@app/core/text/markdown.service";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { htmlToMarkdown } from "./html-to-markdown";
import { RichTextEditComponent } from "./rich-text-edit.component";
import { toLinkAddress } from "./rich-text-schema";

/**
 * The value is written before the first change detection, when no editor exists yet, so it is
 * loaded while the view initialises. The caret then stands at the start of the text, which is why
 * later pastes land in front of it.
 */
async function createField(markdown = "", inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(RichTextEditComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const field = fixture.componentInstance;
  const changes: string[] = [];
  field.writeValue(markdown);
  field.registerOnChange((text) => changes.push(text));
  fixture.detectChanges();
  await fixture.whenStable();
  const box = (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>("[role=textbox]")!;
  box.focus();
  // Edits wait in the pending-edits service, so without the flush the value could still be the one
  // from before the last edit.
  const read = () => {
    TestBed.inject(PendingEditsService).flush();
    return field.value;
  };
  const paste = (html: string, text = "") => {
    const clipboardData = new DataTransfer();
    if (html) clipboardData.setData("text/html", html);
    clipboardData.setData("text/plain", text);
    box.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  };
  return { fixture, field, box, changes, read, paste };
}

describe("stored Markdown", () => {
  // The expected output is the input, so each row must already be in the form the converter
  // writes, such as "*   one" for a list item. In the row with "believ", letters touch the
  // emphasis on both sides, so the em element is kept. "end." becomes a strong element because its
  // last character is a full stop and the letter n follows directly.
  it.each([
    "one\n\ntwo  \nthree",
    "**bold**, _italic_, H<sub>2</sub>O and <sup>14</sup>C",
    "[a page](https://example.com/a_\\(b\\))",
    "## Two\n\n### Three",
    "*   one\n*   two\n    *   inner",
    "3.  three\n4.  four",
    "* * *",
    "> quoted `code_x`",
    "a\n\n    let x = 1;",
    "\\- 2 \\* 3 \\_ \\` \\\\",
    "1\\. no list\n\n2\\) nor this",
    "Na<sup>+</sup> is **one**.",
    "\\+  \nplus\n\n*   \\#\n\n## \\#",
    "\\<b> and \\&amp; as typed",
    "a source \\[1] in [a \\[2&#93;](https://example.com)",
    "un<em>believ</em>able <strong>end.</strong>next",
    '<table><tbody><tr><td colspan="2">1.</td><td><p>*a</p></td></tr></tbody></table>\n\nafter',
    "$a_1 < b_2$, \\(\\frac{x}{y}\\) and $$e^{i*\\pi}$$ for $5 or $6",
  ])("survives an edit elsewhere in the text: %j", async (markdown) => {
    // The edit falls in a paragraph of its own, before the Markdown under test. Some edit is
    // needed: an unchanged document returns the loaded Markdown without any conversion.
    const { read, paste } = await createField(`start\n\n${markdown}`);
    paste("", "A ");
    expect(read()).toBe(`A start\n\n${markdown}`);
  });

  it.each(["[1] and [2]", "<b>x</b> &lt;", "1) a * b_c_", "[x](y)", "+", "#", "###", "12.", "3)", "+ 1"])(
    "shows %j in the viewer as typed",
    async (text) => {
      // Setting textContent makes the browser escape the typed characters, so the converter gets
      // text and not markup. A lone "12." is wrapped first and written as "12\.", which the viewer
      // shows as a paragraph instead of an empty list item.
      const paragraph = Object.assign(document.createElement("p"), { textContent: text });
      const shown = document.createElement("div");
      shown.innerHTML = await TestBed.inject(MarkdownService).parse(htmlToMarkdown(paragraph.outerHTML));
      expect(shown.innerHTML.trim()).toBe(paragraph.outerHTML);
    },
  );

  it("is not rewritten when the text is only shown, or when an edit is reverted", async () => {
    // The converter would write this list with other bullets and underscores. It comes back
    // unchanged because the document equals the loaded one again once the x is deleted.
    const markdown = "- *one*\n- $x_1$ ![picture](a.png)";
    const { box, read, changes } = await createField(markdown);
    await userEvent.keyboard("{ArrowRight}x{Backspace}");
    box.blur();
    expect(read()).toBe(markdown);
    expect(changes.at(-1) ?? markdown).toBe(markdown);
  });
});

describe("the rich-text field", () => {
  it("cleans what is pasted from a web page or a word processor", async () => {
    const { read, paste, box } = await createField();
    paste(`<style>p { color: red }</style><b style="font-weight:normal"><p class="x"><span style="font-weight:700">Bold</span>
      <u>m</u><span style="vertical-align:super">2</span><o:p></o:p><img src="x" onerror="alert(1)"><script>alert(1)</script></p>
      <p>&nbsp;</p><p><a href="javascript:alert(1)">bad</a> <a class="fixed" href="https://example.com">good</a></p></b>`);
    expect(read()).toBe("**Bold** m<sup>2</sup>\n\nbad [good](https://example.com)");
    // Leftover attributes and elements might not show in the Markdown, so the editor's own DOM is
    // checked too.
    expect(box.querySelector("img, script, [style], .fixed")).toBeNull();
  });

  it("turns the rows of a pasted table into paragraphs and keeps the cells' words apart", async () => {
    const { read, paste } = await createField();
    // Cells with bare text share one paragraph per row, joined by a space, while cells that hold
    // paragraphs keep one each, as with Biceps and Ulna.
    paste(`<table class="x"><col width="9"><thead><tr><th>Muscle</th><th>Nerve</th></tr></thead>
      <tbody><tr><td>Deltoid</td><td><b>Axillary</b></td></tr><tr><td><p>Biceps</p></td><td><p>Ulna</p></td></tr></tbody></table>after`);
    expect(read()).toBe("Muscle Nerve\n\nDeltoid **Axillary**\n\nBiceps\n\nUlna\n\nafter");
  });

  it("writes beside a table that is selected, not in its place", async () => {
    const table = "<table><tbody><tr><td>Muscle</td></tr></tbody></table>";
    const { read, paste, box } = await createField(table);
    const selectTable = () => userEvent.click(box.querySelector("td")!);
    await selectTable();
    await userEvent.keyboard("typed");
    await selectTable();
    paste("<b>pasted</b>");
    // The typed text goes after the table, which is the only block at that time. When the table is
    // selected again, a block follows it, so the new paragraph is put before it.
    expect(read()).toBe(`**pasted**\n\n${table}\n\ntyped`);
  });

  it("accepts only plain text on one line in basic single-line mode", async () => {
    const { read, paste } = await createField("", { mode: "basic", textMode: "text" });
    // The HTML flavour is ignored and the line break in the plain text becomes a space. Enter is
    // swallowed, so the exclamation mark continues the same line.
    paste("<h1>One</h1><b>two</b>", "One\ntwo");
    await userEvent.keyboard("{Enter}!");
    expect(read()).toBe("One two!");
  });

  it("shows hostile Markdown without running it", async () => {
    const { box } = await createField('<img src=x onerror="alert(1)"> [x](javascript:alert(1)) $<img src=x>$');
    expect(box.querySelector("img, a")).toBeNull();
  });

  it("keeps the caret and text typed since when its own value is written back", async () => {
    const { field, read, paste } = await createField("ad");
    await userEvent.keyboard("{ArrowRight}b");
    const echo = read();
    paste("", "c");
    // The field's value is still "abd", because the pasted c is pending. Writing "abd" is
    // therefore a no-op that neither cancels the edit nor moves the caret.
    field.writeValue(echo);
    await userEvent.keyboard("-");
    expect(read()).toBe("abc-d");
  });

  it("rejects only edits that exceed the character limit, after an IME composition has ended", async () => {
    const { read, box } = await createField("", { maxLength: 3 });
    await userEvent.keyboard("abcd");
    expect([read(), box.textContent]).toEqual(["abc", "abc"]);
    box.dispatchEvent(new CompositionEvent("compositionstart", { bubbles: true }));
    // Changes the DOM directly, as an input method does. The text now has four characters, but it
    // isn't taken back while the composition runs, since that would interrupt it.
    box.querySelector("p")!.firstChild!.textContent = "abcに";
    await new Promise((resolve) => setTimeout(resolve));
    expect(box.textContent).toBe("abcに");
    box.dispatchEvent(new CompositionEvent("compositionend", { bubbles: true }));
    // Polls because the field checks the composed text 50 ms after the composition ends.
    await expect.poll(() => box.textContent).toBe("abc");
  });

  it("says why it doesn't take a pasted text that is too long", async () => {
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const { read, paste } = await createField("ab", { maxLength: 3 });
    // The c lands before "ab" and fills the limit of three exactly, so no message is due. Two more
    // characters would make five, and that paste is undone as a whole.
    paste("", "c");
    expect(show).not.toHaveBeenCalled();
    paste("", "de");
    expect([read(), show.mock.calls.length]).toEqual(["cab", 1]);
  });

  it("emits pending text on blur and when it is destroyed", async () => {
    const { fixture, box, paste, changes } = await createField();
    paste("", "a");
    // The event is only dispatched and focus stays in the box, so the b is still pasted after the
    // a.
    box.dispatchEvent(new FocusEvent("focusout", { bubbles: true }));
    paste("", "b");
    fixture.destroy();
    expect(changes).toEqual(["a", "ab"]);
  });

  it("passes on only the keys that save the model or close a dialog", async () => {
    const { box } = await createField();
    const passed: string[] = [];
    const listen = ({ key }: KeyboardEvent) => passed.push(key);
    document.addEventListener("keydown", listen);
    // Control is held for all three keys. Ctrl+Z stops at the field's host element and never
    // reaches the document listener.
    for (const key of ["s", "z", "Escape"])
      box.dispatchEvent(new KeyboardEvent("keydown", { key, ctrlKey: true, bubbles: true }));
    document.removeEventListener("keydown", listen);
    expect(passed).toEqual(["s", "Escape"]);
  });

  it("keeps text that is typed right after it is rendered", async () => {
    // Not awaited on purpose: the helper runs synchronously until it waits for stability, so the
    // paste arrives right after rendering. The pasted words take on the bold of the text at the
    // caret.
    const created = createField("**stored**");
    const box = document.querySelector("[role=textbox]")!;
    const clipboardData = new DataTransfer();
    clipboardData.setData("text/plain", "typed and ");
    box.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
    const { read } = await created;
    expect(read()).toBe("**typed and stored**");
  });

  // An address without a scheme gets https, an explicit http is kept, and an empty result means
  // that the input isn't accepted as an address.
  it.each([
    ["example.com/a", "https://example.com/a"],
    [" http://example.com ", "http://example.com"],
    ["javascript:alert(1)", ""],
    ["two words", ""],
    ["", ""],
  ])("turns the typed address %j into %j", (typed, address) => expect(toLinkAddress(typed)).toBe(address));
});
