// What an author writes in the studio's browser tests: text, media, labels and a quiz.
import type { Locator, Page } from "playwright-core";
import { assertAccessible } from "./accessibility.ts";
import { button } from "./pages.ts";
import { clickModel, togglePanel } from "./studio-page.ts";

/** Points on two different bones, as pixels from the middle of the 3D view. */
const BONES: [number, number][] = [
  [0, -90],
  [0, 0],
];

/**
 * Looks through the whole page, so a menu must be open and just one entry may fit, as a click on
 * two matches throws. With a RegExp, Playwright ignores `exact`, which is how writeQuiz finds an
 * entry by its beginning.
 */
const choose = (page: Page, name: string | RegExp) => page.getByRole("menuitem", { name, exact: true }).click();
export const textbox = (scope: Page | Locator, name: string) => scope.getByRole("textbox", { name, exact: true });
export const content = (page: Page) => page.locator("app-edit-chapter-content");

/**
 * The button is sought in `scope` but the menu entry on the page. The returned locator is
 * evaluated anew at each use: once another block of the same kind is added to the same scope,
 * `last()` points to that one, so finish with a block before adding its like.
 */
export async function addBlock(page: Page, kind: string, scope = content(page)): Promise<Locator> {
  await button(scope, "Add New Block").click();
  await choose(page, kind);
  const block = scope.getByRole("group", { name: kind, exact: true }).and(page.locator("[data-block-id]")).last();
  await button(block, "Done").waitFor();
  return block;
}

/**
 * `index` must be 0 or 1. The points are fixed on the screen, so which bone is hit depends on the
 * camera.
 */
export const clickBone = (page: Page, index: number): Promise<void> => clickModel(page, BONES[index]);

/** Uploads a real file of that type, which the browser or the platform makes. */
export async function upload(scope: Locator, mimeType: string): Promise<void> {
  // The string runs in the page, which must be on the site for the relative address of the audio
  // to work. A captured canvas gives frames only when painted, hence the redrawing every 30 ms;
  // recording stops once the chunks exceed 600 bytes. `toBlob` falls back to PNG for a type it
  // can't encode. The bytes return as plain numbers because a Blob doesn't survive the way out of
  // `evaluate`.
  const bytes = await scope.page().evaluate<number[]>(`(async (type) => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 320, height: 120 });
    const draw = () => Object.assign(canvas.getContext("2d"), { fillStyle: "teal" }).fillRect(0, 0, 320, 120);
    draw();
    const film = () => new Promise((resolve) => {
      const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: type });
      const [chunks, frames] = [[], setInterval(draw, 30)];
      recorder.ondataavailable = ({ data }) => chunks.push(data) && new Blob(chunks).size > 600 && recorder.stop();
      recorder.onstop = () => resolve(new Blob(chunks), clearInterval(frames));
      recorder.start(100);
    });
    const made = type === "audio/mpeg" ? fetch("/ws/polly/synthesize?text=skull")
      : type === "video/webm" ? film() : new Promise((resolve) => canvas.toBlob(resolve, type));
    return [...new Uint8Array(await (await made).arrayBuffer())];
  })("${mimeType}")`);
  // "video/webm" gives "sample.webm"; "audio/mpeg" is the exception, as its subtype isn't the
  // usual extension.
  const name = `sample.${mimeType === "audio/mpeg" ? "mp3" : mimeType.split("/")[1]}`;
  // Resolves when the file is chosen, not when it is uploaded. Callers wait for the result
  // themselves, and a test can step in between.
  await scope
    .locator("input[type=file]")
    .last()
    .setInputFiles({ name, mimeType, buffer: Buffer.from(bytes) });
}

export async function writeText(page: Page): Promise<void> {
  const block = await addBlock(page, "Text");
  // `page.keyboard` types into whatever has the focus, so text typed before the editor has it
  // would be lost.
  await block.locator("[role=textbox]:focus").waitFor();
  await page.keyboard.type("Bones [1] of the ");
  await button(block, "Bold").click();
  await page.keyboard.type("cranium");
  // Starts a second paragraph, so that the list takes in the link but not the first sentence.
  // assertWritten relies on this: it looks for one in a `p` and the other in an `li`.
  await page.keyboard.press("Enter");
  await button(block, "Unordered List").click();
  await button(block, "Hyperlink").click();
  await textbox(block, "Hyperlink").fill("example.com");
  await page.keyboard.press("Enter");
  await page.keyboard.type(" last words");
  await button(block, "Done").click();

  // Undo counts as done once no list item holds the whole text, even if part of it is left. Redo
  // then restores it for later checks.
  const shown = content(page).getByRole("listitem").filter({ hasText: "example.com last words" });
  await shown.waitFor();
  await page.getByTestId("undo-btn").click();
  await shown.waitFor({ state: "detached" });
  await page.getByTestId("redo-btn").click();
  await shown.waitFor();
}

export async function addMedia(page: Page): Promise<void> {
  const image = await addBlock(page, "Image");
  await upload(image, "image/png");
  await image.locator("img").waitFor();
  await textbox(image, "Alt").fill("A teal field");
  await textbox(image, "Caption").fill("Seen from the side");
  // `fill` leaves the focus in the caption, so this selects its whole text for the italics.
  await page.keyboard.press("ControlOrMeta+a");
  await button(image, "Italics").click();
  // The GIF block gets a WebP image, since a canvas asked for a GIF would make a PNG. Each upload
  // must show its element before the next block is added.
  for (const [kind, type, shown] of [
    ["GIF", "image/webp", "img"],
    ["Video", "video/webm", "video"],
    ["Audio", "audio/mpeg", "app-audio-player"],
  ]) {
    const block = await addBlock(page, kind);
    await upload(block, type);
    await block.locator(shown).waitFor();
  }
  const positions = await addBlock(page, "Positions");
  await button(positions, "Add Position").click();
  await textbox(positions, "Title").fill("Lateral view");
  const legend = await addBlock(page, "Legend");
  await textbox(legend, "Label").fill("Flat bones");
  await button(legend, "Color").click();
  // A click lands in the middle of the picker and takes the colour found there.
  await page.locator("app-color-picker").click();
  await page.keyboard.press("Escape");
}

export async function placeLabels(page: Page): Promise<void> {
  await button(page.getByTestId("viewport"), "Label").click();
  const panel = page.locator("app-labels-panel");
  const editor = page.locator("app-popup");
  await button(page, "Label options").click();
  await choose(page, "Remove this chapter's labels");
  // The hint shows that the old labels are gone; only then does `nth(index)` below count from the
  // first new one.
  await panel.getByText("Select the label icon").waitFor();
  for (const [index, title] of ["Vault", "Temple"].entries()) {
    await clickBone(page, index);
    // Both conditions must hold for one element: the label just placed is the selected one and
    // stands at the end of the list.
    await panel.locator("[aria-current=true]").and(panel.locator("app-label-item > button").nth(index)).waitFor();
    // A new label's title names the structure clicked. Waiting for "bone" keeps the text from
    // going into the editor of a label that is already named.
    await textbox(editor, "Title").filter({ hasText: /bone/i }).fill(title);
    // The second label's editor stays open, so the block, style and zoom below belong to "Temple".
    if (index > 0) continue;
    await button(editor, "Close").click();
    // The next label must open the panel again, though the tool stays the same.
    await togglePanel(page, "Labels");
  }
  await (await addBlock(page, "Text", editor)).getByRole("textbox").fill("Holds the ear");
  // Runs while the popup is open, so that its controls are checked too.
  await assertAccessible(page);
  await editor.getByRole("tab", { name: "Styles" }).click();
  await editor.getByRole("combobox", { name: "Theme" }).selectOption("custom");
  await editor.getByRole("combobox", { name: "Background" }).fill("#aa0000ff");
  await editor.getByRole("button", { name: /^Angle/ }).click();
  await page.getByRole("menuitemradio", { name: "Top right (45°)" }).click();
  await editor.getByRole("tab", { name: "Interaction" }).click();
  await editor.getByRole("checkbox", { name: "Zoom to:" }).check();
  await editor.getByRole("combobox", { name: "Zoom to:" }).selectOption("position");
  await button(editor, "Capture Position").click();
  await button(editor, "Preview").waitFor();
  await button(editor, "Close").click();

  await button(page, "Label options").click();
  await choose(page, "Convert this chapter's labels");
  await choose(page, "Pin");
  // A `menuitemradio`, which `choose` would not find, as it looks for the role `menuitem`.
  await page.getByRole("menuitemradio", { name: "Alphabetical" }).click();
  await panel.getByText(/A\s*Vault.*B\s*Temple/s).waitFor();
  // `all()` doesn't wait, so the text above must show both labels first.
  const [first, second] = await panel.locator("[app-drag-handle]").all();
  await second.hover();
  await page.mouse.down();
  const target = (await first.boundingBox())!;
  // Drops near the upper edge of the first handle, to land before it. The steps send several mouse
  // moves on the way instead of a single jump.
  await page.mouse.move(target.x + 20, target.y + 4, { steps: 5 });
  await page.mouse.up();
  // The letters follow the position and not the label: Temple was B and is now A.
  await panel.getByText(/A\s*Temple.*B\s*Vault/s).waitFor();
  await addBlock(page, "Label List");
}

export async function writeQuiz(page: Page): Promise<void> {
  await page.getByRole("tab", { name: "Quiz" }).click();
  const quiz = page.locator("app-studio-quizzing");
  const editor = quiz.locator("app-quiz-edit");
  async function addQuestion(type: string, prompt: string): Promise<void> {
    await button(quiz, "Add New Question").click();
    await choose(page, new RegExp(`^${type}`));
    // Fits only while the quiz has one question of this type, or the locator would match two
    // fields.
    await textbox(quiz.getByRole("group", { name: type }), "Question Text").fill(prompt);
  }
  await addQuestion("Multiple Choice", "How many bones has the cranium?");
  await textbox(editor, "Choice").first().fill("Five");
  await textbox(editor, "Choice").last().fill("Eight");
  await editor.getByRole("radio").last().check();
  await textbox(editor, "Answer Explanation (optional)").fill("Two of them are paired.");
  await button(quiz, "Manage question settings").click();
  await button(page, "Capture Position").click();
  await page.getByRole("img", { name: "Camera Position" }).waitFor();
  await textbox(page, "Next Question Button Text").fill("Onwards");
  await addQuestion("Select Anatomy in 3D", "Find the vault.");
  await clickBone(page, 0);
  // The dot demands something after "Remove ", so a button without a structure's name doesn't
  // count.
  await editor.getByRole("button", { name: /^Remove ./ }).waitFor();
  await addQuestion("Label Anatomy", "Name the pins.");
  for (const index of [0, 1]) {
    await clickBone(page, index);
    // Waits for the first pin's field before the second bone is clicked.
    await textbox(editor, "Label").nth(index).waitFor();
  }
  await assertAccessible(page);
  await addQuestion("Text Block", "Well done");
}

/**
 * Fails by timeout if the text is missing, and at once if the scope shows it twice.
 */
export async function assertWritten(scope: Locator): Promise<void> {
  await scope.locator("p", { hasText: "Bones [1] of the cranium" }).locator("strong", { hasText: "cranium" }).waitFor();
  await scope.locator("li a[href='https://example.com']").waitFor();
}
