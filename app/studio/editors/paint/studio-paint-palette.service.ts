/*
 * Offers the fixed, custom and derived palettes as signals and keeps the user's changes in both
 * the NGXS state and local storage. Creating, updating or deleting a custom palette reloads the
 * stored list, alters it, dispatches it and writes it back. A flag for each stored list remembers
 * whether its last write succeeded; after a failure the state is the only complete copy, so the
 * list isn't reloaded before a change until a write works again. initialize loads the lists and
 * the selection and subscribes to engine actions, and destroy ends these subscriptions.
 */
import { Injectable, computed, inject, signal } from "@angular/core";
import { toObservable } from "@angular/core/rxjs-interop";
import { Actions, Store, ofActionCompleted, ofActionDispatched, ofActionSuccessful } from "@ngxs/store";
import { Subscription, firstValueFrom } from "rxjs";
import { type PaintRecipe, recipeHasParameters, recipesEqual } from "@app/core/color/paint-recipe";
import { uniqueSortedRecipes } from "@app/core/color/recipe-sort";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { saveFile } from "@app/core/util/save-file";
import { InitNodes, UpdateNodesPaint } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { ChapterNodeStates, NodeStates } from "@app/engine/nodes/node-state";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MessageService } from "@app/core/events/message.service";
import { ClipboardService } from "@app/ui/clipboard.service";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { EditImportPaletteDialogComponent } from "./edit-import-palette-dialog.component";
import { EditPaletteDialogComponent, type EditPaletteDialogData } from "./edit-palette-dialog.component";
import {
  type Palette,
  createPalette,
  readRecipe,
  readStoredList,
  readStoredPalette,
  serializePalette,
} from "./palette";
import { withoutStaleLabel } from "./recipe-texts";
import {
  ResetPaint,
  SetCustomPalettes,
  SetRecentRecipes,
  SetStoryChapterRecipes,
  SetStoryRecipes,
} from "./studio-paint.actions";
import { StudioPaintState } from "./studio-paint.state";
import * as presets from "@app/core/color/recipe-presets";

const MAX_RECENT_RECIPES = 14;
const DIALOG_WIDTH = "480px";
const FILE_TYPE = "text/plain;charset=utf-8";

/** The fixed palettes and the user's own, which are kept in local storage. */
@Injectable({ providedIn: "root" })
export class StudioPaintPaletteService {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly storageService = inject(StorageService);
  private readonly dialogService = inject(DialogService);
  private readonly clipboardService = inject(ClipboardService);
  private readonly messages = inject(MessageService);
  private subscriptions = new Subscription();
  /**
   * True at first, so that the first change already starts from the stored list. While it is
   * false, a reload would throw away changes that exist only in the state.
   */
  private arePalettesStored = true;
  private areRecentsStored = true;

  readonly customPalettes = this.store.selectSignal(StudioPaintState.getCustomPalettes);
  readonly recentRecipes = this.store.selectSignal(StudioPaintState.getRecentRecipes);
  readonly storyRecipes = this.store.selectSignal(StudioPaintState.getUniqueStoryRecipes);
  readonly currentChapterRecipes = this.store.selectSignal(StudioPaintState.getCurrentChapterRecipes);

  /**
   * Has an explicit id because the selected id is stored: a generated one would no longer match
   * after the page is loaded again.
   */
  readonly kestrovanePalette = createPalette(
    "Kestrovane",
    [
      presets.ORIGINAL_RECIPE,
      presets.GRAYSCALE_RECIPE,
      presets.DESATURATE_RECIPE,
      presets.GLASS_RECIPE,
      presets.GREEN_RECIPE,
      presets.CYAN_RECIPE,
      presets.BLUE_RECIPE,
      presets.YELLOW_RECIPE,
      presets.ORANGE_RECIPE,
      presets.RED_RECIPE,
    ],
    "kv-system-kestrovane",
  );
  /**
   * The computed palettes have constant ids too, so the selection holds while their recipes
   * change.
   */
  readonly recentRecipesPalette = computed<Palette>(() => ({
    id: "kv-system-recent-recipes",
    label: $localize`Recents`,
    recipes: this.recentRecipes(),
  }));
  readonly currentChapterRecipesPalette = computed<Palette>(() => ({
    id: "kv-system-current-chapter-recipes",
    label: $localize`This chapter`,
    recipes: this.currentChapterRecipes() ?? [],
  }));
  readonly storyRecipesPalette = computed<Palette>(() => ({
    id: "kv-system-story-recipes",
    label: $localize`All chapters`,
    recipes: this.storyRecipes(),
  }));
  /**
   * The custom palettes directly follow the single fixed one. With three of them they take
   * positions 1 to 3, so their number is also the position of the last.
   */
  readonly palettes = computed(() => [
    this.kestrovanePalette,
    ...this.customPalettes(),
    this.recentRecipesPalette(),
    this.currentChapterRecipesPalette(),
    this.storyRecipesPalette(),
  ]);

  readonly currentPaletteId = signal(this.kestrovanePalette.id);
  /**
   * Undefined if no palette has the selected id, for instance when the stored id belongs to a
   * palette that is gone.
   */
  readonly currentPalette = computed(() => this.palettes().find(({ id }) => id === this.currentPaletteId()));
  /**
   * toObservable needs an injection context, so it is called in a field initializer and not when
   * subscribing.
   */
  readonly currentPaletteId$ = toObservable(this.currentPaletteId);

  /**
   * The stored selection has to be loaded before the subscriptions start: currentPaletteId$ may
   * replay at once, and its handler would then overwrite the stored id with the default one.
   */
  initialize(): void {
    this.initializeRecentRecipes();
    this.initializeCustomPalettes();
    this.initializeCurrentPaletteIndex();
    this.initializeSubscriptions();
  }

  destroy(): void {
    this.subscriptions.unsubscribe();
    // A closed Subscription at once unsubscribes whatever is added to it, so a later initialize
    // needs a new one.
    this.subscriptions = new Subscription();
  }

  addToRecentRecipes(recipe: PaintRecipe): void {
    if (!recipeHasParameters(recipe)) return;
    // Another tab may have stored colours of its own by now.
    if (this.areRecentsStored) this.initializeRecentRecipes();
    // Taken after the reload, so that it includes the colours of the other tab.
    const recents = this.store.selectSnapshot(StudioPaintState.getRecentRecipes);
    // A colour that is already listed keeps its place and isn't moved to the front.
    if (recents.some((recent) => recipesEqual(recent, recipe))) return;
    // A full list of 14 grows to 15 for a moment, and slice then drops the last entry.
    const recentRecipes = [recipe, ...recents].slice(0, MAX_RECENT_RECIPES);
    this.store.dispatch(new SetRecentRecipes(recentRecipes));
    this.areRecentsStored = this.storageService.setLocalItem(LocalStorageKey.RecentRecipes, recentRecipes);
  }

  /**
   * Replaces the recipes of the whole story at once, with chapter ids as keys. After that,
   * setStoryChapterRecipes refreshes just the selected chapter.
   */
  setStoryRecipes(nodeStates: NodeStates): void {
    const entries = Object.entries(nodeStates).map(([id, nodes]) => [id, this.buildChapterRecipes(nodes)] as const);
    this.store.dispatch(new SetStoryRecipes(Object.fromEntries(entries)));
  }

  /**
   * Files the nodes of the engine state under the selected chapter. With no chapter selected there
   * is no key for them, so nothing is dispatched.
   */
  setStoryChapterRecipes(): void {
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    const nodes = this.store.selectSnapshot(EngineNodesState.getNodes);
    if (chapterId) this.store.dispatch(new SetStoryChapterRecipes(chapterId, this.buildChapterRecipes(nodes)));
  }

  /**
   * The Set removes repeated instances by identity, and uniqueSortedRecipes then compares only
   * what is left: 500 objects painted with 3 instances give it 3 recipes.
   */
  buildChapterRecipes(nodes: ChapterNodeStates): PaintRecipe[] {
    // Most objects share the same recipe instance, so deep comparisons are rarely needed.
    return uniqueSortedRecipes([...new Set(Object.values(nodes).map(({ paint }) => paint))].map(withoutStaleLabel));
  }

  createCustomPalette(palette: Palette): Promise<Palette[]> {
    return this.updateCustomPalettes([...this.readCustomPalettes(), palette]);
  }

  async updateCustomPalette(palette: Palette): Promise<Palette | undefined> {
    const palettes = this.readCustomPalettes();
    const index = palettes.findIndex(({ id }) => id === palette.id);
    // An unknown id gives index -1, which with() would take as the last palette, so the list is
    // passed on as it is and the lookup at -1 yields undefined. with() copies the array, so the
    // one in the state isn't altered.
    return (await this.updateCustomPalettes(index < 0 ? palettes : palettes.with(index, palette)))[index];
  }

  /**
   * An unknown id removes nothing, but the list is still written.
   */
  deleteCustomPalette(paletteId: string): Promise<Palette[]> {
    return this.updateCustomPalettes(this.readCustomPalettes().filter(({ id }) => id !== paletteId));
  }

  addRecipeToCustomPalette(recipe: PaintRecipe, palette: Palette): Promise<Palette | undefined> {
    return this.editCustomPalette(palette, [{ ...recipe }]);
  }

  /** Resolves with the stored palette, or with undefined when the user cancels the dialog. */
  async editCustomPalette(palette: Palette, added: PaintRecipe[] = []): Promise<Palette | undefined> {
    // Another tab may have changed the palette itself by now.
    const latest = this.readCustomPalettes().find(({ id }) => id === palette.id) ?? palette;
    // A new object with a new recipe list, so that the palette in the state stays as it is if the
    // user cancels.
    const extended = { ...latest, recipes: [...latest.recipes, ...added] };
    const edited = await this.openEditPaletteDialog({ palette: extended, mode: "edit", showRecipes: true });
    // Reads the stored list once more, because it may have changed while the dialog was open.
    return edited && this.updateCustomPalette(edited);
  }

  async updateCustomPalettes(palettes: Palette[]): Promise<Palette[]> {
    // Awaited so that the snapshot returned at the end holds the new list.
    await firstValueFrom(this.store.dispatch(new SetCustomPalettes(palettes)));
    this.arePalettesStored = this.storageService.setLocalItem(LocalStorageKey.PaintPalettes, palettes);
    if (!this.arePalettesStored) {
      // Not awaited, since callers need the updated list and not the end of the message.
      void this.messages.show(
        $localize`The browser doesn't store your palettes. This change is lost when you leave this model.`,
      );
    }
    return this.getCustomPalettes();
  }

  /** Shows the message, unless the palettes' last change is lost with the page: the user has read that instead. */
  async reportStored(message: string): Promise<void> {
    if (this.arePalettesStored) await this.messages.show(message);
  }

  /**
   * Relies on closed emitting a value on cancel too, because firstValueFrom rejects when a stream
   * completes without one.
   */
  openImportPaletteDialog(): Promise<Palette | undefined> {
    return firstValueFrom(
      this.dialogService.openCustom<Palette>(EditImportPaletteDialogComponent, { width: DIALOG_WIDTH }).closed,
    );
  }

  openEditPaletteDialog(data: EditPaletteDialogData): Promise<Palette | undefined> {
    return firstValueFrom(
      this.dialogService.openCustom<Palette>(EditPaletteDialogComponent, { width: DIALOG_WIDTH, data }).closed,
    );
  }

  /**
   * Copies the same text that downloadPalette saves, so parsePalette can read either.
   */
  async copyPaletteToClipboard(palette: Palette): Promise<void> {
    const copied = await firstValueFrom(this.clipboardService.copyToClipboard(serializePalette(palette), "text"));
    await this.messages.show(
      copied ? $localize`Successfully copied palette to clipboard.` : $localize`Failed to copy palette to clipboard.`,
    );
  }

  downloadPalette(palette: Palette): void {
    const file = new Blob([serializePalette(palette)], { type: FILE_TYPE });
    // The label "Skin" gives skin.json, and an empty label gives palette.json.
    saveFile(file, `${palette.label.toLocaleLowerCase() || "palette"}.json`);
  }

  /**
   * Carries out the deletion as well, so a caller that gets true must not delete again. An answer
   * of false or undefined leaves the palette in place.
   */
  async confirmDeletePalette({ id, label }: Palette): Promise<boolean | undefined> {
    const data = {
      titleText: $localize`Delete Palette`,
      bodyText: $localize`Are you sure you want to remove the "${label}:label:" palette? This action will remove this palette from Studio, and cannot be undone. `,
      confirmText: $localize`Delete`,
    };
    const answer = await firstValueFrom(this.dialogService.openConfirmDialog({ maxWidth: DIALOG_WIDTH, data }).closed);
    if (answer === true) await this.deleteCustomPalette(id);
    return answer;
  }

  private getCustomPalettes(): Palette[] {
    return this.store.selectSnapshot(StudioPaintState.getCustomPalettes);
  }

  /** Another tab may have stored palettes of its own by now. */
  private readCustomPalettes(): Palette[] {
    if (this.arePalettesStored) this.initializeCustomPalettes();
    return this.getCustomPalettes();
  }

  private initializeRecentRecipes(): void {
    const stored = this.storageService.getLocalJSON(LocalStorageKey.RecentRecipes);
    // readRecipe drops labels, so reloaded recents are titled by their tint, while recipes in
    // custom palettes keep their names.
    this.store.dispatch(new SetRecentRecipes(readStoredList(stored, readRecipe)));
  }

  private initializeCustomPalettes(): void {
    const stored = this.storageService.getLocalJSON(LocalStorageKey.PaintPalettes);
    this.store.dispatch(new SetCustomPalettes(readStoredList(stored, readStoredPalette)));
  }

  private initializeCurrentPaletteIndex(): void {
    const id = this.storageService.getLocalItem(LocalStorageKey.CurrentPaletteId);
    // With nothing stored, the fixed palette stays selected.
    if (id) this.currentPaletteId.set(id);
  }

  private initializeSubscriptions(): void {
    const { actions, subscriptions } = this;
    // Reacts as soon as the action is dispatched, because the nodes come from the action itself
    // and not from the state.
    subscriptions.add(
      actions.pipe(ofActionDispatched(InitNodes)).subscribe(({ nodeState }) => this.setStoryRecipes(nodeState)),
    );
    // Waits for completion, because setStoryChapterRecipes reads the nodes from the state, which
    // must hold the new paint by then.
    subscriptions.add(actions.pipe(ofActionCompleted(UpdateNodesPaint)).subscribe(() => this.setStoryChapterRecipes()));
    subscriptions.add(
      this.currentPaletteId$.subscribe(() =>
        this.storageService.setLocalItem(LocalStorageKey.CurrentPaletteId, this.currentPaletteId()),
      ),
    );
    // If the lists in the state were emptied, the next write would delete the stored ones.
    subscriptions.add(
      actions.pipe(ofActionSuccessful(ResetPaint)).subscribe(() => {
        // Runs after the reset has succeeded, since lists loaded any earlier could be emptied by
        // it.
        this.initializeRecentRecipes();
        this.initializeCustomPalettes();
      }),
    );
  }
}
