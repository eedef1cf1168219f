/*
 * Sets up the real store around a silent engine, so that a test can open a story, change it
 * through the store and compare the outcome as plain data. createStoryBench loads the engine
 * library, makes chapter loading instant, configures TestBed, answers the first request and
 * returns a handle on all this. Through the handle, `open` sends a document into the store and
 * waits until it is built, after which `save` and `look` read it back. Every part works on the
 * same store and the same engine object, so the bench has to be awaited before a test does
 * anything else, and a story has to be open before `save`.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { AnimationService } from "../chapters/animation.service";
import { engineLibrary, loadEngineLibrary } from "@app/engine/engine-library";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { EngineService } from "@app/engine/engine.service";
import { QuizState } from "../quiz/quiz.state";
import { ExportType } from "@app/core/environment/environment.types";
import { createChapterIdMap } from "@app/core/util/ids";
import { rootStates } from "@app/shell/start/root-states";
import { pickRecipeParameters } from "@app/core/color/paint-recipe";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import type { AssetServer, KestrovaneStory, StoryDocument } from "@engine";
import { Actions, Store, ofActionSuccessful, provideStore } from "@ngxs/store";
import { NEVER, firstValueFrom } from "rxjs";
import { onTestFinished, vi } from "vitest";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { LabelsState } from "../labels/labels.state";
import { TrimConfig } from "../modules/module.records";
import { SerializeModuleService } from "../save/serialize-module.service";
import { StoryChaptersState } from "../chapters/story-chapters.state";
import { BuildStoryInEngineFromStoryModel, BuildStorySuccess, LoadCurrentStory, LoadFail } from "../open/story.actions";
import { normalizeStory } from "../open/story-document";
import type { Story } from "../open/story.records";
import { StoryState } from "../open/story.state";

/** An engine that holds real stories but draws nothing. */
class SilentEngineService {
  /**
   * Holds no story until setStory is called, so readers must expect undefined. Starting it does
   * nothing.
   */
  readonly engine = { story: undefined as KestrovaneStory | undefined, start: () => undefined };
  /**
   * NEVER neither emits nor completes, so code that waits for the engine's creation or destruction
   * just stays subscribed.
   */
  readonly engineCreated$ = NEVER;
  readonly engineDestroyed$ = NEVER;
  getEvent = () => NEVER;
  fireEvent = () => undefined;
  getElement = () => null;

  setStory(story: StoryDocument): void {
    // The class is looked up at the time of the call, after createStoryBench has awaited the
    // library. The asset server is an empty object, so a call to one of its methods would throw. A
    // second call replaces the story of the first.
    this.engine.story = new (engineLibrary().KestrovaneStory)({} as AssetServer, story);
  }
}

/** The store with all its states, a story in the engine, and the requests in the test's hands. */
export async function createStoryBench() {
  const { KestrovaneChapter } = await loadEngineLibrary();
  // The spy sits on the prototype and so covers the chapters of stories that are built later.
  // Loading resolves at once unless holdLoads puts another implementation in its place.
  const loadChapter = vi.spyOn(KestrovaneChapter.prototype, "load").mockResolvedValue(undefined as never);
  // Test files share their modules: the next one may need chapters that really load.
  onTestFinished(() => loadChapter.mockRestore());
  // This has to come before the first inject, which fixes the providers. The testing backend must
  // also follow provideHttpClient, because it overrides the backend set there.
  TestBed.configureTestingModule({
    providers: [
      provideStore(rootStates, { developmentMode: false }),
      provideHttpClient(),
      provideHttpClientTesting(),
      provideRouter([]),
      { provide: EngineService, useClass: SilentEngineService },
      {
        provide: AnimationService,
        useValue: {
          // `engine` is declared further down, which works because this body runs later. A call
          // made before that declaration would reject with a ReferenceError.
          setChapter: async (id: string) => {
            // Awaiting the spied load lets holdLoads delay a change of chapter as well. With no
            // story or no such chapter there is nothing to await, and the id is returned all the
            // same.
            await engine.story?.chapters.find((chapter) => chapter.id === id)?.load();
            return id;
          },
          getChapterTimeFrame: () => ({ firstTime: 0, lastTime: 0 }),
          getTime: () => 0,
          isPlaying: () => false,
        },
      },
    ],
  });
  const store = TestBed.inject(Store);
  const http = TestBed.inject(HttpTestingController);
  // The request must be pending once the store exists, since expectOne throws unless exactly one
  // matches. The answer makes the session a signed-out one.
  http.expectOne((request) => request.url.endsWith("signed-in")).flush({ signed_in: false });
  const engine = TestBed.inject(EngineService).engine as unknown as SilentEngineService["engine"];
  // Listening starts when this is called, and Actions doesn't replay what has passed. Call it
  // before the dispatch whose success it should catch, and await the promise afterwards.
  const built = () => firstValueFrom(TestBed.inject(Actions).pipe(ofActionSuccessful(BuildStorySuccess)));
  const getStory = () => store.selectSnapshot(StoryState.getStory);

  return {
    // Reports failures from this call onwards; earlier ones are missed.
    onFailure(listener: (id: string) => void): void {
      const failures = TestBed.inject(Actions).pipe(ofActionSuccessful(LoadFail));
      failures.subscribe(({ id }) => listener(id));
    },
    store,
    http,
    engine,
    loadChapter,
    built,
    /** From now on a chapter loads until its place in `release` is called; `order` holds the ids of those that began. */
    holdLoads() {
      const order: string[] = [];
      const release: (() => void)[] = [];
      // A `function` is needed here, as an arrow function would not receive the loading chapter as
      // `this`. The id and its release are pushed in the same call, so their places agree: if a
      // and then b begin, order is ["a", "b"] and release[1]() lets b finish first.
      loadChapter.mockImplementation(function (this: { id: string }) {
        order.push(this.id);
        return new Promise((resolve) => release.push(() => resolve(undefined as never)));
      } as never);
      return { order, release };
    },
    /** What a request for the document is waiting for, once it has been sent. */
    async request(id: string) {
      store.dispatch(new LoadCurrentStory(id, ExportType.Bookmark));
      // expectOne throws while the request has not been sent, and waitFor tries again until it
      // succeeds or time runs out. The caller gets the request unanswered and decides when and how
      // to flush it.
      return vi.waitFor(() => http.expectOne((request) => request.params.get("be") === id));
    },
    async open(story: Story, id = "abc"): Promise<void> {
      const done = built();
      store.dispatch(new BuildStoryInEngineFromStoryModel(id, normalizeStory(story), ExportType.Bookmark));
      await done;
    },
    /** The open story as it would be saved: through JSON, as it travels. */
    save(): Story {
      // Needs an open story, since getStory() is passed on as if it were there. The JSON round
      // trip drops keys whose value is undefined, so the result has no more in it than a stored
      // file would.
      const chapters = store.selectSnapshot(StoryChaptersState.getStoryChapters);
      const serializer = TestBed.inject(SerializeModuleService);
      const ids = createChapterIdMap(chapters);
      const { story } = serializer.serialize("1.0", {}, new TrimConfig(), false, getStory()!, chapters, ids);
      return JSON.parse(JSON.stringify(story)) as Story;
    },
    /** Everything that a person could see of the open story. */
    look() {
      const nodes = store.selectSnapshot(EngineNodesState.getAllNodeState) ?? {};
      const labels = store.selectSnapshot(LabelsState.getLabels);
      // Differences that don't show are levelled out before comparison: content blocks lose their
      // ids, a missing renderableIndex counts as 0, and absent paint parameters take the values of
      // ORIGINAL_RECIPE. The inner round trip matters for the paint, because a key that is present
      // but undefined would otherwise overwrite its default in the spread.
      return JSON.parse(
        JSON.stringify({
          title: getStory()?.displayName,
          objects: getStory()?.sceneGraph,
          questions: store.selectSnapshot(QuizState.getAllQuestions),
          chapters: store.selectSnapshot(StoryChaptersState.getStoryChapters).map((chapter) => ({
            id: chapter.id,
            title: chapter.displayName,
            text: getContentBlocksText(chapter.contentBlocks),
            blocks: chapter.contentBlocks.map(({ id: _, ...block }) => block),
            camera: chapter.camera,
            background: chapter.background,
            clippingPlanes: chapter.clippingPlanes,
            layers: chapter.visibilityLayers?.layers ?? [],
            legend: chapter.legend,
            nodes: Object.values(nodes[chapter.id] ?? {}).map(({ paint, ...node }) => ({
              ...node,
              // Absent is as good as off.
              paint: { ...ORIGINAL_RECIPE, label: "", ...JSON.parse(JSON.stringify(pickRecipeParameters(paint))) },
            })),
            labels: labels
              .filter(({ chapterId }) => chapterId === chapter.id)
              .map(({ states, contentBlocks, ...label }) => ({
                ...label,
                renderableIndex: label.renderableIndex ?? 0,
                text: getContentBlocksText(contentBlocks),
                opens: states?.[1]?.errands ?? [],
              })),
          })),
        }),
      ) as unknown;
    },
  };
}
