/*
 * Checks in a real browser that what is typed, captured or uploaded in the studio's editors ends
 * up in the right chapter, label or question of the store, and can be undone in the right steps.
 * Before each test a new bench opens the sample story and selects its first chapter. The helpers
 * then render an editor, click buttons by their accessible name and paste text, which stays
 * pending until a flush, a closed block or a change of selection writes it. Most results are read
 * from store snapshots, or from a list of dispatched story changes where nothing may be stored.
 */
import { EnvironmentInjector, type Type, createEnvironmentInjector } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { Actions, ofActionDispatched, provideStates } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { Tool } from "@app/core/records/tool";
import { MessageService } from "@app/core/events/message.service";
import { CameraService } from "@app/engine/camera/camera.service";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { MarkerService } from "@app/engine/scene/marker.service";
import { PositionsService } from "@app/stage/positions.service";
import type { ContentBlock, ImagesBlock } from "@app/story/blocks/content-block";
import { ExportType } from "@app/core/environment/environment.types";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock, createContentBlockWithItem } from "@app/story/blocks/content-blocks";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import {
  SelectChapterByChapterId,
  SetChapterInfo,
  SetReadystate,
  SetTheContentBlocks,
} from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Label } from "@app/story/labels/label";
import { AddLabel, RemoveLabel, SelectLabel } from "@app/story/labels/labels.actions";
import { ChapterEditingService } from "@app/story/chapters/chapter-editing.service";
import { LabelsService } from "@app/story/labels/labels.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { LabelsComponent } from "@app/story/labels/view/labels.component";
import { createQuestion } from "@app/story/quiz/create-question";
import { type MultipleChoiceQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { QuizState } from "@app/story/quiz/quiz.state";
import { SetIncomingStoryId } from "@app/story/open/story.actions";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { UndoService } from "@app/story/undo/undo.service";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { StudioImageDownloadService } from "../workspace/image/studio-image-download.service";
import { LabelEditActionsComponent } from "../workspace/labels/label-edit-actions.component";
import { LabelsPanelComponent } from "../workspace/labels/labels-panel.component";
import { StorySettingsComponent } from "../workspace/settings/story-settings.component";
import { TransitionsPanelComponent } from "../workspace/settings/transitions-panel.component";
import { EditState } from "../workspace/state/edit.state";
import { STORY_CHANGES } from "../workspace/state/story-changes";
import { EditChapterContentComponent } from "./chapter/edit-chapter-content.component";
import { StudioQuizzingComponent } from "./quiz/studio-quizzing.component";

/**
 * Passed to the polls in press and findText, which would otherwise give up after Vitest's default
 * of one second.
 */
const PATIENCE = { timeout: 4000 };

/**
 * Replaced before each test, so the helpers read it when they are called and must not keep a store
 * from an earlier test.
 */
let bench: Awaited<ReturnType<typeof createStoryBench>>;

beforeEach(async () => {
  bench = await createStoryBench();
  await bench.open(createStory());
  selectChapter(1);
});
// Also undoes the spy on XMLHttpRequest.prototype, which the tests of this file share and which
// would otherwise keep later requests from being sent.
afterEach(() => vi.restoreAllMocks());

/**
 * Counts from 1 like the ids, whereas the arrays of getBlocks and getTexts count from 0: after
 * selectChapter(2) the texts are in getTexts()[1].
 */
const selectChapter = (number: number) => bench.store.dispatch(new SelectChapterByChapterId(`chapter-${number}`));
/** Waits until the copy is selected. */
async function duplicateChapter(): Promise<void> {
  // Writes pending text first, so that the chapter read below, which is handed to the service,
  // already contains it.
  flush();
  const getSelected = () => bench.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter)!;
  const original = getSelected();
  TestBed.inject(ChapterEditingService).duplicateChapter(original);
  // The copy has an id of its own, so a changed id of the selected chapter tells that the copy was
  // made and selected.
  await expect.poll(() => getSelected().id).not.toBe(original.id);
}
/**
 * One list of blocks per chapter, in the order of the story; a duplicated chapter follows directly
 * after its original.
 */
const getBlocks = () =>
  bench.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters).map(({ contentBlocks }) => contentBlocks);
/**
 * Gives one string per chapter, with " | " between blocks: two blocks with the text "A" become "A
 * | A", so a single comparison covers both text and number of blocks.
 */
const getTexts = () => getBlocks().map((blocks) => getContentBlocksText(blocks, " | "));
const flush = () => TestBed.inject(PendingEditsService).flush();

async function show(component: Type<unknown>) {
  const fixture = TestBed.createComponent(component);
  // Waits for the first rendering to settle. The fixture's element is part of the document, which
  // is where press and findText search.
  await fixture.whenStable();
  return fixture;
}

/** Clicks without moving the focus, so that no blur event flushes pending edits. */
async function press(name: string | RegExp, role: "button" | "menuitem" = "button", index = -1): Promise<void> {
  // With exact, a string has to match the whole name, so "Edit" doesn't find a longer name that
  // contains it. Patterns such as /^Drag to move/ match as usual.
  const found = page.getByRole(role, { name, exact: true });
  await expect.poll(() => found.elements().length, PATIENCE).toBeGreaterThan(0);
  // The default index of -1 takes the last match on the page, which for "Edit" is often the lowest
  // block; 0 takes the first.
  (found.elements().at(index) as HTMLElement).click();
  // Runs change detection at once, so that a menu or editor opened by the click is rendered before
  // the next step.
  TestBed.tick();
}

/**
 * Compares the whole text of a box, so an empty string finds an empty box. If several boxes have
 * the same text, the first in the document is returned.
 */
async function findText(text: string): Promise<Element> {
  const getBoxes = () => [...document.querySelectorAll("[role=textbox]")];
  await expect.poll(() => getBoxes().map((box) => box.textContent), PATIENCE).toContain(text);
  return getBoxes().find((box) => box.textContent === text)!;
}

/** Pastes the text at the start of the field, where it stays a pending edit. */
function type(box: Element, words: string): void {
  const clipboardData = new DataTransfer();
  clipboardData.setData("text/plain", words);
  // A scripted paste event inserts nothing by itself; the text arrives through the editor's own
  // paste handler. That is why the event has to bubble and be cancelable like a real one.
  box.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
}

/**
 * Returns a live array that goes on filling after the call. Call it after the setup, since actions
 * dispatched earlier aren't in it.
 */
function watchChanges(): unknown[] {
  const changes: unknown[] = [];
  TestBed.inject(Actions)
    .pipe(ofActionDispatched(...STORY_CHANGES))
    .subscribe((action) => changes.push(action));
  return changes;
}

describe("a chapter's content", () => {
  // Leaves the block open with "New " still pending, and relies on chapter 1 being selected. Tests
  // that need the text in the store must flush it or do something that does.
  async function typeInFirstChapter() {
    const fixture = await show(EditChapterContentComponent);
    await press("Edit");
    type(await findText("Text of Overview"), "New ");
    return fixture;
  }

  it("writes pending text to the chapter in which it was typed, as an undo step of that chapter only", async () => {
    await typeInFirstChapter();
    // Leaves the first chapter while its block is open, so the pending text has to be written
    // under the old chapter's id and not the newly selected one's.
    selectChapter(2);
    TestBed.tick();
    await press("Edit");
    type(await findText("Text of Inside"), "More ");
    await press("Done");
    expect(getTexts().slice(0, 2)).toEqual(["New Text of Overview", "More Text of Inside"]);
    // Chapter 2 is selected, so even undoing everything takes back "More " alone and leaves the
    // text of chapter 1.
    await TestBed.inject(UndoService).undoAll();
    expect(getTexts().slice(0, 2)).toEqual(["New Text of Overview", "Text of Inside"]);
    // The step of chapter 1 is still there, but can be undone only once that chapter is selected
    // again.
    selectChapter(1);
    await TestBed.inject(UndoService).undo();
    expect(getTexts()[0]).toBe("Text of Overview");
  });

  it("can undo and redo what is typed in a block that is still open", async () => {
    await typeInFirstChapter();
    // Nothing has flushed the text yet, so undo has to turn it into a step before taking it back.
    // The checks look at the field itself, because the open editor has to follow the store in both
    // directions.
    await TestBed.inject(UndoService).undo();
    await findText("Text of Overview");
    await TestBed.inject(UndoService).redo();
    await findText("New Text of Overview");
  });

  it("keeps what is typed in an open block when a later change of the list is undone", async () => {
    await typeInFirstChapter();
    // The handle for dragging a block also opens its menu when clicked.
    await press(/^Drag to move/);
    await press("Duplicate block", "menuitem");
    const undoService = TestBed.inject(UndoService);
    // There are two steps, the typed text and the duplicate. The first undo removes the duplicate
    // and must leave the text in the open block; the second removes the text. Two redos bring both
    // back in the same order.
    await undoService.undo();
    expect(getTexts()[0]).toBe("New Text of Overview");
    await undoService.undo();
    expect(getTexts()[0]).toBe("Text of Overview");
    await undoService.redo();
    await undoService.redo();
    expect(getTexts()[0]).toBe("New Text of Overview | New Text of Overview");
  });

  it("includes pending text when a block is duplicated or copied", async () => {
    await typeInFirstChapter();
    await press(/^Drag to move/);
    await press("Duplicate block", "menuitem");
    // The caret still stands behind the "New " pasted before, so the X lands there and gives "New
    // XText of Overview".
    type(await findText("New Text of Overview"), "X");
    // Index 0 is the block with the pending X; the default would take the duplicate below it,
    // which lacks the X.
    await press(/^Drag to move/, "button", 0);
    await press("Copy block", "menuitem");
    selectChapter(2);
    TestBed.tick();
    await press(/^Drag to move/);
    await press("Paste block", "menuitem");
    expect(getTexts().slice(0, 2)).toEqual([
      "New XText of Overview | New Text of Overview",
      "Text of Inside | New XText of Overview",
    ]);
    // Pasting is a step of chapter 2, so one undo there leaves its original block alone.
    await TestBed.inject(UndoService).undo();
    expect(getTexts()[1]).toBe("Text of Inside");
  });

  it("fills a pasted list of labels with those of its new chapter", async () => {
    // The list names a label of chapter 1. Pasted in chapter 2, that id would point to a label
    // which isn't there, so the ids have to be replaced.
    const list = createContentBlock(ContentBlockType.Labels, { mode: "selected", labelIds: ["label-1"] });
    bench.store.dispatch([
      new SetTheContentBlocks("chapter-1", [list]),
      new AddLabel(Object.assign(new Label("Lobe"), { id: "lobe", chapterId: "chapter-2" }), false),
    ]);
    await show(EditChapterContentComponent);
    for (const [chapter, expected] of [
      [1, ["label-1"]],
      [2, ["lobe"]],
    ] as const) {
      selectChapter(chapter);
      TestBed.tick();
      // Copies in the first round only. The second round thus pastes the list of chapter 1 into
      // chapter 2, where "label-1" has to become "lobe".
      if (chapter === 1) {
        await press(/^Drag to move/);
        await press("Copy block", "menuitem");
      }
      await press(/^Drag to move/);
      await press("Paste block", "menuitem");
      // The pasted block is the last one. Arrays have to agree in length here, so an id left over
      // from the other chapter would fail the test.
      expect(getBlocks()[chapter - 1].at(-1)).toMatchObject({ labelIds: expected });
    }
  });

  it("takes back what was done last, though a block with newer text than the last step is open", async () => {
    await typeInFirstChapter();
    // Makes the text a step of its own before the lung is hidden, so that the order of the steps
    // is text first, lung second.
    flush();
    bench.store.dispatch(new UpdateNodesShown(false, ["demo-lung"]));
    const isLungShown = () => bench.store.snapshot().engineNodes.nodeState["chapter-1"]["demo-lung"].shown as boolean;
    // The lung was hidden last, so the first undo shows it again and must not touch the text,
    // although its block is open. The second undo reaches the text.
    await TestBed.inject(UndoService).undo();
    expect([isLungShown(), getTexts()[0]]).toEqual([true, "New Text of Overview"]);
    await TestBed.inject(UndoService).undo();
    expect(getTexts()[0]).toBe("Text of Overview");
  });

  it("keeps what was written when the model is reset, which can be undone", async () => {
    const isLungShown = () => bench.store.snapshot().engineNodes.nodeState["chapter-1"]["demo-lung"].shown as boolean;
    // Gives the reset something to do: it has to show the lung again while the text typed
    // afterwards stays.
    bench.store.dispatch(new UpdateNodesShown(false, ["demo-lung"]));
    await typeInFirstChapter();
    const undoService = TestBed.inject(UndoService);
    // The second reset finds nothing to do, and is no step.
    for (let times = 0; times < 2; times++) await undoService.resetObjects();
    expect([isLungShown(), getTexts()[0]]).toEqual([true, "New Text of Overview"]);
    // One undo is enough to hide the lung again; a step left by the second reset would have used
    // it up.
    await undoService.undo();
    expect([isLungShown(), getTexts()[0]]).toEqual([false, "New Text of Overview"]);
  });

  it("saves pending text when the editor is destroyed", async () => {
    // No flush is called here, so the text can reach the store only through the destruction of the
    // component.
    (await typeInFirstChapter()).destroy();
    expect(getTexts()[0]).toBe("New Text of Overview");
  });

  it("stores nothing when chapters are only selected and blocks of every kind only opened", async () => {
    // Items with missing fields, passed to every kind of block. An editor that filled in defaults
    // as soon as it opened would dispatch a change and fail the test.
    const sparse = { images: [{ urls: {} }], videos: [{}], audio: [{}], items: [{}], positions: [{}], unknown: 1 };
    const blocks = Object.values(ContentBlockType).map((kind) => createContentBlock(kind, sparse as never));
    bench.store.dispatch([
      new SetTheContentBlocks("chapter-2", blocks, true, false),
      new SetChapterInfo("chapter-2", "A &amp; b; c"),
    ]);
    // Starts after the blocks and the chapter's info were set, so that the setup isn't counted as
    // a change.
    const changes = watchChanges();
    const fixture = await show(EditChapterContentComponent);
    selectChapter(2);
    await fixture.whenStable();
    for (const block of document.querySelectorAll("[data-block-id]")) {
      block.querySelector<HTMLElement>("[app-button]")!.click();
      await fixture.whenStable();
      // Shows that the block was really opened; without this check the test would also pass if the
      // clicks did nothing.
      expect(block.textContent).toContain("Done");
    }
    // Leaving the chapter and flushing are the moments at which editors write, so both happen
    // before the list of changes is checked.
    selectChapter(1);
    await fixture.whenStable();
    flush();
    expect(changes).toEqual([]);
  });

  /** Starts to upload an image into a new block above the text, and returns a function that lets it arrive. */
  async function uploadImage(): Promise<() => void> {
    vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    // Keeps the request from going out and open until the returned function completes it, so that
    // a test decides what happens in between.
    const send = vi.spyOn(XMLHttpRequest.prototype, "send").mockReturnValue();
    const image = createContentBlockWithItem(ContentBlockType.Images);
    bench.store.dispatch(new SetTheContentBlocks("chapter-1", [image, ...getBlocks()[0]]));
    await show(EditChapterContentComponent);
    // Index 1 is the button of the new image block; the last "Edit" belongs to the text further
    // down.
    await press("Edit", "button", 1);
    // A FileList can't be constructed, so a DataTransfer supplies one that includes the files
    // added to its items.
    const { files, items } = new DataTransfer();
    items.add(new File(["x"], "a.png", { type: "image/png" }));
    const chooser = document.querySelector<HTMLInputElement>("input[type=file]")!;
    chooser.files = files;
    chooser.dispatchEvent(new Event("change"));
    return () => {
      // The spy records the object on which each send was called, which gives access to the
      // request that the upload made itself.
      const [request] = send.mock.contexts as XMLHttpRequest[];
      const responseText = JSON.stringify({ uris: { default: "/a.png" } });
      // Both are read-only on a request, so they are defined on this one object, where they hide
      // the inherited getters. This has to precede onload, whose handler can then read them.
      Object.defineProperties(request, { status: { value: 200 }, responseText: { value: responseText } });
      request.onload?.(new ProgressEvent("load"));
      flush();
    };
  }
  // One entry per image over all chapters. An image without a file gives undefined, so [undefined]
  // means that the image is there but empty, and [] that there is none.
  const getImages = () =>
    getBlocks().flatMap((blocks) =>
      blocks.flatMap((block) => ((block as ImagesBlock).images ?? []).map(({ urls }) => urls?.default)),
    );

  it("takes a file that arrives after its block was closed, as an undo step of its own", async () => {
    const arrive = await uploadImage();
    // Opening the text block closes the image block, so the file arrives when the editor that
    // asked for it is gone.
    await press("Edit");
    type(await findText("Text of Overview"), "New ");
    arrive();
    expect([getImages(), getTexts()[0]]).toEqual([["/a.png"], "New Text of Overview"]);
    // The file arrived last and is a separate step: undo empties the image again but keeps the
    // text, which was still pending when the file came.
    await TestBed.inject(UndoService).undo();
    expect([getImages(), getTexts()[0]]).toEqual([[undefined], "New Text of Overview"]);
  });

  it("takes a file after its chapter was left, though not into a copy, as an undo step of its own", async () => {
    const unfinished = createContentBlock(ContentBlockType.CTA);
    bench.store.dispatch(new SetTheContentBlocks("chapter-1", [unfinished, ...getBlocks()[0]]));
    const arrive = await uploadImage();
    await duplicateChapter();
    // The copy lacks the image block, which has no file yet, but keeps the call to action,
    // although that is unfinished too. The file therefore has no place to go in the copy.
    expect(getBlocks()[1].map(({ type }) => type)).toEqual([ContentBlockType.CTA, ContentBlockType.RichText]);
    TestBed.tick();
    await press("Edit");
    type(await findText("Text of Overview"), "New ");
    const getKinds = () => getBlocks()[0].map(({ type }) => type);
    const kinds = [...getKinds(), ContentBlockType.Legend];
    const blocks = [...getBlocks()[0], createContentBlock(ContentBlockType.Legend)];
    // Changes the list of chapter 1 while the copy is selected. The file has to be put into this
    // newer list; writing back the list from the start of the upload would lose the legend.
    bench.store.dispatch(new SetTheContentBlocks("chapter-1", blocks, true));
    TestBed.tick();
    arrive();
    expect([getImages(), getKinds()]).toEqual([["/a.png"], kinds]);
    // The copy is selected, so this takes back its text and leaves the image in chapter 1.
    await TestBed.inject(UndoService).undo();
    expect([getImages(), getTexts()[1]]).toEqual([["/a.png"], "Text of Overview"]);
    selectChapter(1);
    TestBed.tick();
    // Takes back the file alone: the image is empty again, and the kinds of blocks still include
    // the legend added in the meantime.
    await TestBed.inject(UndoService).undo();
    expect([getImages(), getKinds()]).toEqual([[undefined], kinds]);
  });

  it("keeps a new position when another chapter is selected before its thumbnail is uploaded", async () => {
    bench.store.dispatch(new SetTheContentBlocks("chapter-1", [createContentBlock(ContentBlockType.Positions)]));
    const service = TestBed.inject(PositionsService);
    vi.spyOn(service, "captureCamera").mockReturnValue({ location: {} } as never);
    // A promise that doesn't settle acts as an upload without end, so the position has to be
    // stored without waiting for its thumbnail.
    vi.spyOn(service, "captureAdditionalPositionThumbnail").mockReturnValue(new Promise(() => undefined));
    await show(EditChapterContentComponent);
    await press("Edit");
    await press("Add Position");
    selectChapter(2);
    TestBed.tick();
    expect(getBlocks()[0]).toMatchObject([{ positions: [{ title: "Position 1" }] }]);
  });

  // Each row has the end of the test's name, a way to leave the block and whether the thumbnail is
  // expected. The last row omits the third value, so isOpen is undefined there.
  it.each([
    ["its block was closed", () => press("Done"), true],
    ["its chapter was left", () => selectChapter(2), true],
    ["its chapter was duplicated", () => duplicateChapter(), true],
    ["its model was opened anew", () => bench.store.dispatch(new SetIncomingStoryId("abc", ExportType.Bookmark, true))],
  ])(
    "assigns an uploaded thumbnail only to its own position after the rows were reordered and %s",
    async (...values) => {
      const [, leave, isOpen] = values;
      const camera = { location: {}, action: "flyTo" };
      const positions = ["Front", "Back"].map((title) => ({ title, thumbnail: {}, camera }));
      const block = createContentBlock(ContentBlockType.Positions, { positions } as never);
      bench.store.dispatch(new SetTheContentBlocks("chapter-1", [block]));
      // Assigned by the promise below, so the test can finish the upload after the rows were moved
      // and the block was left.
      let finishUpload!: (urls: object) => void;
      const service = TestBed.inject(PositionsService);
      vi.spyOn(service, "captureCamera").mockReturnValue(camera as never);
      vi.spyOn(service, "captureAdditionalPositionThumbnail").mockReturnValue(
        new Promise((resolve) => (finishUpload = resolve)),
      );
      await show(EditChapterContentComponent);
      await press("Edit");
      // The first "Capture" belongs to "Front", whose upload is now under way.
      await press("Capture", "button", 0);
      const handle = document.querySelector("app-position-block-edit [app-drag-handle]")!;
      // Moves "Front" from index 0 to index 1 during its upload. A thumbnail stored by the old
      // index would end up at "Back".
      handle.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowDown" }));
      await leave();
      TestBed.tick();
      finishUpload({ large: "front.jpg" });
      const thumbnail = isOpen ? { urls: { large: "front.jpg" } } : {};
      // The order after the move: "Back" comes first, then "Front" with the thumbnail that was
      // captured for it.
      const expected = { positions: [positions[1], { title: "Front", thumbnail }] };
      const getLists = () => getBlocks().flatMap((blocks) => blocks.filter(({ type }) => type === block.type));
      // Expects the same result once for each block of this kind. After the chapter was duplicated
      // there are two, so the copy has to get the thumbnail as well.
      const lists = getLists().map(() => expected as Partial<ContentBlock>);
      await expect.poll(getLists).toMatchObject(lists);
    },
  );
});

describe("the label editor", () => {
  const getLabels = () => bench.store.selectSnapshot(LabelsState.getLabels);
  const select = (index: number) => bench.store.dispatch(new SelectLabel(getLabels()[index]));

  it("writes pending text to the label in which it was typed", async () => {
    await show(LabelsPanelComponent);
    select(0);
    const title = await findText("Apex");
    await press("Edit");
    type(await findText("About Apex"), "All ");
    type(title, "The ");
    // Selects the second label while both title and text of the first are pending. They have to be
    // written to "Apex", though the panel already shows "Wall".
    select(1);
    type(await findText("Wall"), "A ");
    await press("Close");
    expect(getLabels().map(({ title, contentBlocks }) => [title, getContentBlocksText(contentBlocks)])).toEqual([
      ["The Apex", "All About Apex"],
      ["A Wall", "About Wall"],
    ]);
    // Closing the panel also ends the selection of the label.
    expect(bench.store.selectSnapshot(LabelsState.getSelectedLabelId)).toBeUndefined();
  });

  it("selects the title of a new label only, where Ctrl+Z takes the label back until the focus has left", async () => {
    // Replaced, so that the calls can be counted and the label under test stays in place.
    const undo = vi.spyOn(TestBed.inject(UndoService), "undo").mockResolvedValue();
    const pressUndo = () => title.dispatchEvent(new KeyboardEvent("keydown", { key: "z", ctrlKey: true }));
    await show(LabelsPanelComponent);
    select(0);
    const title = (await findText("Apex")) as HTMLElement;
    // An existing label must not take the focus when it is selected; only one that was just placed
    // does.
    expect(document.activeElement).not.toBe(title);
    for (const name of ["Lobe", "Vein"]) {
      // Marks the label as just placed. It has to be set before the label is selected, because
      // that is when the title is focused and its text selected.
      TestBed.inject(LabelsService).placedLabelId = name;
      bench.store.dispatch(new AddLabel(Object.assign(new Label(name), { id: name, chapterId: "chapter-1" }), false));
      select(getLabels().length - 1);
      await expect.poll(() => getSelection()?.toString()).toBe(name);
      // The same element serves one label after the other, so what it remembers about a new label
      // has to start afresh with each.
      expect(document.activeElement).toBe(title);
      // With "Lobe" the focus stays and Ctrl+Z calls undo once. With "Vein" it leaves and returns,
      // after which Ctrl+Z must not call undo again, so the count is still one.
      if (name === "Vein") title.blur();
      title.focus();
      pressUndo();
      expect(undo).toHaveBeenCalledOnce();
    }
  });

  it("stores nothing when labels are only selected, and closes when another chapter is selected", async () => {
    const changes = watchChanges();
    await show(LabelsPanelComponent);
    select(0);
    await findText("Apex");
    select(1);
    await findText("Wall");
    selectChapter(2);
    await expect.poll(() => document.querySelector("app-popup")).toBeNull();
    expect(changes).toEqual([]);
  });

  it("brings a label back in sight that was deleted while an image was previewed without labels", async () => {
    // Registers EditState with the store of the bench.
    createEnvironmentInjector([provideStates([EditState])], TestBed.inject(EnvironmentInjector));
    const imageDownload = TestBed.inject(StudioImageDownloadService);
    imageDownload.enablePreviewMode();
    // The label is removed while the preview hides it. Undo must not restore that temporary state,
    // hence the check for shown: true.
    bench.store.dispatch(new RemoveLabel(getLabels()[0]));
    imageDownload.disablePreviewMode();
    await TestBed.inject(UndoService).undo();
    expect(getLabels()[0]).toMatchObject({ title: "Apex", shown: true });
  });

  it("hides the labels of an image without labels, though a question shows them", async () => {
    createEnvironmentInjector([provideStates([EditState])], TestBed.inject(EnvironmentInjector));
    const imageDownload = TestBed.inject(StudioImageDownloadService);
    const question = Object.assign(createQuestion(QuizQuestionType.MultipleChoice)!, { showChapterLabels: true });
    // Makes a question active that asks for the chapter's labels, and marks the chapter as ready,
    // so that there are labels to hide.
    bench.store.dispatch([
      new QuizActions.SetQuestions([question]),
      new QuizActions.SetActiveQuestion(question.id),
      new SetReadystate("chapter-1", { model: true, animation: true }),
    ]);
    // Gives the labels a position on the screen without a marker from the engine.
    vi.spyOn(TestBed.inject(MarkerService), "createMarker").mockReturnValue({ screenPosition: [0, 0] } as never);
    const overlay = await show(LabelsComponent);
    const count = () => (overlay.nativeElement as Element).querySelectorAll("app-story-label").length;
    const counts = [count()];
    for (const change of ["enablePreviewMode", "disablePreviewMode"] as const) {
      imageDownload[change]();
      await overlay.whenStable();
      counts.push(count());
    }
    // The counts before, during and after the preview: both labels disappear and come back, though
    // the question stays active throughout.
    expect(counts).toEqual([2, 0, 2]);
  });
});

it.each([
  ["label", LabelEditActionsComponent, "Capture Position"],
  ["transition", TransitionsPanelComponent, "Capture"],
])("stores no view for a %s while the engine still shows another chapter", async (_, editor, button) => {
  // An empty camera is enough, as the test looks at whether a view is stored and not at its
  // values.
  vi.spyOn(TestBed.inject(CameraService), "getCamera").mockReturnValue({} as never);
  vi.spyOn(TestBed.inject(MessageService), "show").mockReturnValue(undefined as never);
  const label = Object.assign(new Label("Base"), { id: "base", flyTo: true, flyToTarget: "position" });
  bench.store.dispatch([new AddLabel(label), new SelectLabel(label)]);
  await show(editor);
  // Starts after the label was added and selected, so the list is still empty before the first
  // click.
  const changes = watchChanges();
  await press(button, "button", 0);
  expect(changes).toEqual([]);
  // Brings the engine to the chapter that is already selected. The same click now has to store
  // something, which shows that the first one was held back and not simply without effect.
  bench.store.dispatch(new SetEngineChapter("chapter-1"));
  await press(button, "button", 0);
  expect(changes).not.toEqual([]);
});

describe("the quiz editor", () => {
  // A question that was just added is the last one.
  const getQuestion = () => bench.store.selectSnapshot(QuizState.getAllQuestions).at(-1) as MultipleChoiceQuestion;

  it("stores nothing when a question and its settings are only opened", async () => {
    selectChapter(3);
    const changes = watchChanges();
    await show(StudioQuizzingComponent);
    await press("Edit");
    // Makes sure that the question's editor has opened before its settings are.
    await findText("Find the lung");
    await press("Manage question settings");
    await press("Done");
    expect(changes).toEqual([]);
  });

  it("closes the editor of a question that redo removes", async () => {
    selectChapter(3);
    await show(StudioQuizzingComponent);
    await press("Edit");
    await press("Delete");
    const undoService = TestBed.inject(UndoService);
    await undoService.undo();
    await press("Edit");
    const getTool = () => bench.store.selectSnapshot(EngineSelectors.getActiveTool);
    expect(getTool()).toBe(Tool.Quiz);
    // Redo deletes the question again while its editor is open. Neither its id nor the quiz tool
    // may stay active, as both would refer to a question that is gone.
    await undoService.redo();
    TestBed.tick();
    expect([bench.store.selectSnapshot(QuizState.getActiveQuestionId), getTool()]).toEqual([undefined, Tool.Select]);
  });

  it("gives a cleared choice a new id, and saves pending text of the prompt and the settings", async () => {
    await show(StudioQuizzingComponent);
    await press("Add New Question");
    await press(/^Multiple Choice/, "menuitem");
    const [first, second] = getQuestion().data.options;
    // Clicks the last "Remove", that of the second choice. The list keeps its length of two: the
    // choice is replaced by an empty one with a new id.
    await press("Remove");
    const { options } = getQuestion().data;
    expect(options).toEqual([first, { value: expect.stringMatching(/^question-option/) as string, label: "" }]);
    expect(options[1].value).not.toBe(second.value);

    await press("Manage question settings");
    const nextLabel = page.getByPlaceholder("e.g. Proceed to next question").element() as HTMLInputElement;
    // The prompt of the new question is still empty, so it is found by an empty text.
    type(await findText(""), "Which?");
    nextLabel.value = "Onwards";
    // Setting the value by script fires no event, so the field's input event has to follow by
    // hand.
    nextLabel.dispatchEvent(new Event("input"));
    await press("Close");
    // Leaves the chapter after the settings were closed; by then both the prompt and the label
    // have to be in the store.
    selectChapter(2);
    TestBed.tick();
    expect([getContentBlocksText(getQuestion().questionPrompt), getQuestion().nextLabel]).toEqual([
      "Which?",
      "Onwards",
    ]);
  });
});

it("brings the story's title back when its field is left empty", async () => {
  const changes = watchChanges();
  const dialog = TestBed.inject(DialogService).openCustom(StorySettingsComponent);
  TestBed.tick();
  const field = page.getByRole("textbox", { name: "Title" }).element() as HTMLInputElement;
  const title = field.value;
  // A single space counts as empty too.
  field.value = " ";
  field.dispatchEvent(new Event("input"));
  // The title comes back when the field is left, not while it is being edited, so the blur event
  // is needed after the input event.
  field.dispatchEvent(new Event("blur"));
  expect([changes, field.value]).toEqual([[], title]);
  // The dialog was opened through the service and not as a fixture of the test, so it is closed
  // here by hand.
  dialog.close();
});
