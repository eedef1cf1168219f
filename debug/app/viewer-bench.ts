// The application as it ships, with handles by which the benchmark changes the open story.
import { bootstrap } from "@app/bootstrap";
import { UpdateNodesChecked, UpdateNodesPaint, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineService } from "@app/engine/engine.service";
import { SceneService } from "@app/engine/scene/scene.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { RecipePriority } from "@app/core/color/paint-recipe";
import { recipeToModifiers } from "@app/core/color/recipe-conversion";
import { BLUE_RECIPE, GREEN_RECIPE } from "@app/core/color/recipe-presets";
import { Store } from "@ngxs/store";

const CHANGED = 500;

async function start(): Promise<void> {
  const { injector } = await bootstrap();
  const store = injector.get(Store);
  const scene = injector.get(SceneService);
  const engineService = injector.get(EngineService);

  /** Ends when the next picture is drawn and the page has followed. */
  function drawn(): Promise<void> {
    const { renderer } = engineService.engine!;
    return new Promise((resolve) => {
      const end = () => {
        renderer.off("update", end);
        setTimeout(resolve);
      };
      renderer.on("update", end);
    });
  }

  function getChanges() {
    const leaves = scene.getLeaves();
    const objects = leaves.filter((_, index) => index % Math.floor(leaves.length / CHANGED) === 0);
    const ids = objects.map(({ objectId }) => objectId);
    const getRecipe = (isOn: boolean) => (isOn ? BLUE_RECIPE : GREEN_RECIPE);
    return {
      paint: {
        store: (isOn: boolean) => store.dispatch(new UpdateNodesPaint(getRecipe(isOn), ids)),
        engine(isOn: boolean) {
          const modifiers = Object.values(recipeToModifiers(getRecipe(isOn))).filter((modifier) => !!modifier);
          for (const object of objects) for (const one of modifiers) object.modifiers.set(one.applyTo, one);
        },
      },
      visibility: {
        store: (isOn: boolean) => store.dispatch(new UpdateNodesShown(isOn, ids)),
        engine(isOn: boolean) {
          for (const object of objects) object.shown = isOn;
        },
      },
    };
  }

  const bench = {
    /** Changes 500 objects there and back, a frame each. */
    async change(what: "paint" | "visibility", way: "store" | "engine", times: number): Promise<void> {
      const apply = getChanges()[what][way];
      for (let step = 0; step < times; step++) {
        const done = drawn();
        apply(step % 2 === 1);
        await done;
      }
    },

    /** One move of a slider that sets the opacity of the whole model. */
    async fade(value: number): Promise<void> {
      const done = drawn();
      const roots = scene.getRootObjects().map(({ objectId }) => objectId);
      store.dispatch(
        new UpdateNodesPaint({ opacity: { priority: RecipePriority.Opacity, value } }, roots, null, false),
      );
      await done;
    },

    /** Selects the whole model for the studio's paint panel. */
    checkAll(): void {
      store.dispatch(
        new UpdateNodesChecked(
          true,
          scene.getRootObjects().map(({ objectId }) => objectId),
        ),
      );
    },

    /** Clicks a chapter in the list, and ends when it is drawn. */
    async clickChapter(index: number): Promise<void> {
      const { id } = store.selectSnapshot(StoryChaptersSelectors.getStoryChapters)[index];
      document.querySelectorAll("app-chapter-list-item")[index].querySelector<HTMLElement>("[aria-current]")!.click();
      do await drawn();
      while (engineService.engine!.story?.activeChapter?.id !== id);
    },

    countLoadedChapters(): number {
      const chapters = store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
      return chapters.filter(({ readyState }) => readyState.model).length;
    },

    /** When the model was first drawn, and how many chapters had loaded by then. */
    firstPicture: new Promise((resolve) => {
      engineService.engineCreated$.subscribe((engine) =>
        engine.renderer.on("update", () => {
          if (engine.story?.activeChapter) resolve({ time: performance.now(), chapters: bench.countLoadedChapters() });
        }),
      );
    }),
  };
  Object.assign(window, { bench });
}

start().catch((error: unknown) => console.error(error));
