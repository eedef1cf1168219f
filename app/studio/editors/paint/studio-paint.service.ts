/*
 * Connects the active tool, the pointer and the keyboard to the paint of scene objects.
 * `initialize` starts a watcher for each of the two tools, which adds or drops that tool's own
 * group of subscriptions as the tool is switched on or off; `destroy` ends them. A click leads to
 * `paintObjects` in paint mode, and in eyedropper mode to `sampleNodeRecipe` and then
 * `setCurrentRecipe`. Committed paint travels as store actions, while previews go straight to
 * `PaintService`. Highlighting depends on two signals of that service, `highlightDisabled` and
 * `overrideHighlight`, which the methods here set.
 */
import { type EffectRef, Injectable, Injector, computed, effect, inject, linkedSignal, untracked } from "@angular/core";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { Subscription, distinctUntilChanged, filter, firstValueFrom, fromEvent, map, merge } from "rxjs";
import {
  LegacyRecipePriority,
  type PaintRecipe,
  RecipePriority,
  mergeRecipe,
  recipeHasParameters,
} from "@app/core/color/paint-recipe";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { SampleNodePaint } from "@app/core/color/studio-paint.token";
import { Tool } from "@app/core/records/tool";
import { deepCopy } from "@app/core/util/deep-copy";
import { ClickNode, HoverNode, SetActiveTool } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { UpdateNodesChecked, UpdateNodesPaint } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";
import { PaintService } from "@app/engine/paint/paint.service";
import { DialogService } from "@app/ui/dialog/dialog.service";
import type { PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { SetView } from "../../workspace/state/edit.actions";
import { EditView } from "../../workspace/state/edit.records";
import { withoutStaleLabel } from "./recipe-texts";
import { openRecipeTooltip } from "./recipe-tooltip-trigger.directive";
import { StudioPaintPaletteService } from "./studio-paint-palette.service";
import { SetColorRecipe } from "./studio-paint.actions";
import { StudioPaintState } from "./studio-paint.state";

/** The paint tool and the eyedropper: paints clicked or checked objects, and samples an object's recipe. */
@Injectable({ providedIn: "root" })
export class StudioPaintService {
  /**
   * Must stay above the fields that use it: the selected signals and `watchTool` read `this.store`
   * while the instance is still being built.
   */
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly injector = inject(Injector);
  private readonly paintService = inject(PaintService);
  private readonly studioPaintPaletteService = inject(StudioPaintPaletteService);
  private readonly dialogService = inject(DialogService);
  private readonly popupService = inject(PopupService);

  readonly activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
  readonly chapterNodes = this.store.selectSignal(EngineNodesState.getNodes);
  /** The current recipe, or what it will be once the dragged control is released. */
  readonly draftCurrentRecipe = linkedSignal(this.store.selectSignal(StudioPaintState.getCurrentRecipe));
  readonly isPaintMode = computed(() => this.activeTool() === Tool.Paint);
  readonly isEyeDropperMode = computed(() => this.activeTool() === Tool.Eyedropper);
  readonly hasLegacyColors = computed(() => this.checkLegacyColors(this.chapterNodes()));
  readonly isPaintMode$ = this.watchTool(Tool.Paint);
  readonly isEyeDropperMode$ = this.watchTool(Tool.Eyedropper);

  private subscriptions = new Subscription();
  /**
   * Separate from `subscriptions`, because the listeners of a tool come and go with it while the
   * tool watchers live until `destroy`.
   */
  private samplingSubscriptions = new Subscription();
  private paintingSubscriptions = new Subscription();
  private shiftDown = false;
  private highlightEffect?: EffectRef;
  private nodeRecipeTooltipRef?: PopupRef;

  initialize(): void {
    const { highlightDisabled, overrideHighlight } = this.paintService;
    // Shift brings the highlight back after painting has hidden it: with `highlightDisabled` true
    // the result is false, and it turns true once `overrideHighlight` is set. The injector is
    // passed in because this method does not run in an injection context.
    this.highlightEffect = effect(
      () => {
        const highlight = !highlightDisabled() || overrideHighlight();
        // Untracked, so that signals read during highlighting do not become triggers of this
        // effect.
        untracked(() => this.applyHighlight(highlight));
      },
      { injector: this.injector },
    );
    const { actions, subscriptions } = this;
    // The watcher emits at once on subscribing, so with another tool active this first runs
    // `disablePainting`, which resets the Shift and highlight flags.
    subscriptions.add(this.isPaintMode$.subscribe((on) => (on ? this.enablePainting() : this.disablePainting())));
    subscriptions.add(this.isEyeDropperMode$.subscribe((on) => (on ? this.enableSampling() : this.disableSampling())));
    subscriptions.add(
      actions.pipe(ofActionDispatched(UpdateNodesChecked)).subscribe(() => highlightDisabled.set(false)),
    );
    // Picks up an object's recipe like an eyedropper click, but by id and from any tool. It leaves
    // the checked objects alone and opens the paint view as well.
    subscriptions.add(
      actions.pipe(ofActionDispatched(SampleNodePaint)).subscribe(({ objectId }) => {
        this.setCurrentRecipe(this.sampleNodeRecipe(objectId), true, false);
        this.store.dispatch(new SetView(EditView.Paint));
      }),
    );
    this.studioPaintPaletteService.initialize();
  }

  /**
   * The highlight effect goes first, so the flags that `disablePainting` resets no longer start a
   * highlight pass. Both subscription groups are replaced by fresh ones, which lets `initialize`
   * be called again later.
   */
  destroy(): void {
    this.highlightEffect?.destroy();
    this.studioPaintPaletteService.destroy();
    this.disableSampling();
    this.disablePainting();
    this.destroySubscriptions();
  }

  /** Without `dispatch` the recipe is only a draft, and the checked objects only preview it. */
  setCurrentRecipe(recipe: PaintRecipe, dispatch: boolean, paintChecked: boolean): void {
    // Even a draft switches to the paint tool. For an eyedropper click this means that one pick
    // ends the sampling.
    if (!this.isPaintMode()) this.store.dispatch(new SetActiveTool(Tool.Paint));
    this.draftCurrentRecipe.set(recipe);
    if (dispatch) this.store.dispatch(new SetColorRecipe(recipe));
    if (paintChecked)
      this.paintObjects(recipe, this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds), dispatch);
  }

  /** With `dispatch` this is one undo step; without, only the engine's objects change, as a preview. */
  paintObjects(recipe: PaintRecipe, objectIds: readonly string[], dispatch: boolean): void {
    // With nothing to paint, the recent recipes and the highlight stay untouched too.
    if (!objectIds.length) return;
    if (dispatch) {
      this.store.dispatch(new UpdateNodesPaint(recipe, objectIds));
      this.studioPaintPaletteService.addToRecentRecipes(recipe);
    } else {
      // Merging drops undefined parameters, which must stay unchanged on the objects.
      this.paintService.paintLeafObjects(objectIds, mergeRecipe({}, recipe));
    }
    // Hides the highlight so that the new paint can be seen. It returns when the checked objects
    // change, when Shift is held or when the paint tool is left.
    this.paintService.highlightDisabled.set(true);
  }

  /**
   * An object with no paint, or with paint that sets no parameters, yields `ORIGINAL_RECIPE`, so
   * callers always get a recipe they can apply.
   */
  sampleNodeRecipe(objectId: string): PaintRecipe {
    const paint = this.store.selectSnapshot(EngineNodesState.getNodePaint)(objectId);
    return paint && recipeHasParameters(paint) ? withoutStaleLabel(paint) : ORIGINAL_RECIPE;
  }

  async confirmUpdateChapterColors(): Promise<boolean | undefined> {
    const data = {
      titleText: $localize`Update Color Appearance`,
      bodyText: $localize`Are you sure you want to update to the new paint appearance? Updating may alter the appearance of your colors and effects.`,
      confirmText: $localize`Update`,
    };
    const confirmed = await firstValueFrom(this.dialogService.openConfirmDialog({ maxWidth: "480px", data }).closed);
    // The nodes are read after the dialog has closed, so changes made to the chapter in the
    // meantime are included.
    if (confirmed) this.updateColors(this.chapterNodes());
    return confirmed;
  }

  clearChapterPaint(): void {
    // Goes to the store directly and not through `paintObjects`, so clearing adds no recent recipe
    // and does not hide the highlight.
    this.store.dispatch(new UpdateNodesPaint(ORIGINAL_RECIPE, Object.keys(this.chapterNodes())));
  }

  /** Whether any object has a legacy tint, which is applied before the saturation. */
  checkLegacyColors(nodes: ChapterNodeStates): boolean {
    // Typed as a plain number so that it can be compared with a priority that is declared with a
    // different enum.
    const legacy: number = LegacyRecipePriority.TintColor;
    return Object.values(nodes).some(({ paint }) => paint.tintColor && paint.tintColor.priority === legacy);
  }

  updateColors(nodes: ChapterNodeStates): void {
    const patch: Record<string, PaintRecipe> = {};
    for (const [id, { paint }] of Object.entries(nodes)) {
      // The copy keeps the recipe held in the store unchanged while `updateNodeColor` edits it in
      // place. Objects without a tint get no entry in the patch.
      if (paint.tintColor) this.updateNodeColor((patch[id] = deepCopy(paint)));
    }
    // Recipe and ids are null because the patch gives each object its own recipe. One action
    // carries the whole chapter.
    this.store.dispatch(new UpdateNodesPaint(null, null, patch));
  }

  /**
   * Changes its argument, so pass a copy. A recipe with a tint and a saturation of 0.4 ends with
   * the saturation replaced by -1 and the same tint under its current priority.
   */
  private updateNodeColor(recipe: PaintRecipe): void {
    if (!recipe.tintColor) return;
    recipe.saturation = { priority: RecipePriority.Saturation, value: -1 };
    recipe.tintColor.priority = RecipePriority.TintColor;
  }

  /**
   * Emits the present state on subscribing and then only real changes. For the paint tool, the
   * sequence Quiz, Paint, Eyedropper, Quiz gives false, true, false; the last false is dropped as
   * a repeat.
   */
  private watchTool(tool: Tool) {
    return this.store.select(EngineSelectors.getActiveTool).pipe(
      map((active) => active === tool),
      distinctUntilChanged(),
    );
  }

  private enablePainting(): void {
    // Starts from an empty group, so that a repeated call cannot leave two click handlers that
    // would each paint.
    this.destroyPaintingSubscriptions();
    const shiftKey = merge(fromEvent<KeyboardEvent>(window, "keydown"), fromEvent<KeyboardEvent>(window, "keyup")).pipe(
      // The browser's autofill sends key events without a key.
      filter(({ key }) => key?.toLowerCase() === "shift"),
      map(({ type }) => type === "keydown"),
    );
    // A key released in another window fires no event here.
    const focusLost = fromEvent(window, "blur").pipe(map(() => false));
    this.paintingSubscriptions.add(merge(shiftKey, focusLost).subscribe((down) => this.setShiftDown(down)));
    this.paintingSubscriptions.add(
      this.actions.pipe(ofActionDispatched(ClickNode)).subscribe(({ node, event }) => {
        // The click carries the true Shift state, which corrects the flag if the key was pressed
        // before these listeners existed or while another window had the focus.
        if (event instanceof MouseEvent) this.setShiftDown(event.shiftKey);
        // A Shift click and a click on empty space paint nothing and leave the checked objects as
        // they are.
        if (!node || this.shiftDown) return;
        this.store.dispatch(new UpdateNodesChecked(false));
        // Uses the committed recipe, not the draft, and paints just the object that was hit.
        this.paintObjects(this.store.selectSnapshot(StudioPaintState.getCurrentRecipe), [node.id], true);
      }),
    );
  }

  private disablePainting(): void {
    this.destroyPaintingSubscriptions();
    // The key listeners are gone by now, so a Shift still held would otherwise stay recorded as
    // down.
    this.setShiftDown(false);
    this.paintService.highlightDisabled.set(false);
  }

  private setShiftDown(down: boolean): void {
    this.shiftDown = down;
    this.paintService.overrideHighlight.set(down);
  }

  private enableSampling(): void {
    const { actions, samplingSubscriptions } = this;
    // Relies on `disableSampling` having put an open `Subscription` in place, since a closed one
    // ends at once whatever is added to it.
    samplingSubscriptions.add(
      actions.pipe(ofActionDispatched(ClickNode)).subscribe(({ node }) => {
        if (!node) return;
        this.store.dispatch(new UpdateNodesChecked(false));
        this.setCurrentRecipe(this.sampleNodeRecipe(node.id), true, false);
      }),
    );
    samplingSubscriptions.add(
      actions.pipe(ofActionDispatched(HoverNode)).subscribe(({ node, event }) => {
        // Closes the previous tooltip first, also when the pointer has left all objects, so at
        // most one is open.
        this.destroyNodeRecipeTooltipRef();
        if (node && event instanceof MouseEvent) this.createNodeRecipeTooltip(node.id, event);
      }),
    );
    samplingSubscriptions.add(
      fromEvent<PointerEvent>(window, "pointermove").subscribe(({ clientX: x, clientY: y }) =>
        this.nodeRecipeTooltipRef?.updateOrigin({ x, y }),
      ),
    );
  }

  private disableSampling(): void {
    this.samplingSubscriptions.unsubscribe();
    this.samplingSubscriptions = new Subscription();
    this.destroyNodeRecipeTooltipRef();
  }

  private applyHighlight(highlight: boolean): void {
    // Graph and checked ids are snapshots taken at this moment; a change in them does not by
    // itself run the highlight again.
    const graph = this.store.selectSnapshot(EngineSelectors.getViewGraph);
    this.paintService.highlightAll(
      graph,
      this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds),
      highlight,
      true,
    );
  }

  private createNodeRecipeTooltip(objectId: string, { clientX: x, clientY: y }: MouseEvent): void {
    this.nodeRecipeTooltipRef = openRecipeTooltip(
      this.popupService,
      this.sampleNodeRecipe(objectId),
      { x, y },
      { originX: "start", originY: "top", overlayX: "start", overlayY: "top", offsetX: 12 },
    );
  }

  private destroyNodeRecipeTooltipRef(): void {
    this.nodeRecipeTooltipRef?.close();
    this.nodeRecipeTooltipRef = undefined;
  }

  private destroySubscriptions(): void {
    this.subscriptions.unsubscribe();
    // An unsubscribed `Subscription` cannot be used again, hence the new one.
    this.subscriptions = new Subscription();
  }

  private destroyPaintingSubscriptions(): void {
    this.paintingSubscriptions.unsubscribe();
    this.paintingSubscriptions = new Subscription();
  }
}
