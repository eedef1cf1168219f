/*
 * Runs the saving of the open story and holds the options and values of the save dialog. A save
 * loads the saver, prepares the document with its thumbnails, then stores it and copies states
 * side by side. Whatever happens is turned into an outcome action and dispatched as the answer to
 * the action that began the save. The category actions only fill the option lists from
 * `ModulesService`.
 */
import { Injectable, inject } from "@angular/core";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { ExportType } from "@app/core/environment/environment.types";
import { answer } from "@app/core/events/outcome";
import { toLogged } from "@app/core/http/server-errors";
import { injectLazy } from "@app/core/util/lazy-service";
import { Action, Selector, State, type StateContext, Store, createSelector } from "@ngxs/store";
import {
  type Observable,
  catchError,
  finalize,
  forkJoin,
  from,
  map,
  merge,
  mergeMap,
  of,
  switchMap,
  throwIfEmpty,
} from "rxjs";
import type { SaveModuleRecord } from "./module.records";
import { NewerRevisionError } from "../save/revisions";
import * as actions from "./modules.actions";
import { ModulesService } from "./modules.service";
import { STORY } from "../state-tokens";

export interface ModulesStateModel {
  primaryCategoryOptions: string[];
  secondaryCategoryOptions: string[];
  moduleExists: boolean;
  saveModule: Partial<SaveModuleRecord>;
  storyType: ExportType;
  /** True until a save's thumbnails are uploaded. */
  saving: boolean;
}

type Context = StateContext<ModulesStateModel>;

/** A read-only category: the save dialog doesn't offer it. */
const EXPORTS = "exports";

/** The saving of the open story as platform content. */
@State<ModulesStateModel>({
  name: "modules",
  defaults: {
    primaryCategoryOptions: [],
    secondaryCategoryOptions: [],
    moduleExists: false,
    saveModule: {},
    storyType: ExportType.Module,
    saving: false,
  },
})
@Injectable()
export class ModulesState {
  private readonly store = inject(Store);
  private readonly service = inject(ModulesService);
  private readonly untilSignedOut = injectUntilSignedOut();
  /**
   * The import stands inside the function, so the saver's module is requested only when this
   * function runs.
   */
  private readonly saver = injectLazy(async () => (await import("./module-saver.service")).ModuleSaverService);

  @Selector()
  static getSaveModule({ saveModule }: ModulesStateModel): Partial<SaveModuleRecord> {
    return saveModule;
  }

  /**
   * Makes a selector for the given mode: "read" gets every category, any other value gets the list
   * without the exports.
   */
  static getPrimaryCategoryOptions(mode: string) {
    return createSelector([ModulesState], ({ primaryCategoryOptions }: ModulesStateModel) =>
      primaryCategoryOptions.filter((category) => mode === "read" || category !== EXPORTS),
    );
  }

  @Selector()
  static getSecondaryCategoryOptions({ secondaryCategoryOptions }: ModulesStateModel): string[] {
    return secondaryCategoryOptions;
  }

  @Selector()
  static getSaving({ saving }: ModulesStateModel): boolean {
    return saving;
  }

  @Action(actions.SaveModule)
  saveModule({ patchState, dispatch }: Context, action: actions.SaveModule): Observable<unknown> {
    const { id, saveConfig } = action;
    // Taken before anything asynchronous starts: `storyId` must name the module the story was when
    // the save began, even if another is opened meanwhile.
    const { storyId, opening } = this.store.selectSnapshot(STORY);
    // `prepare` compares this with the opening in the store, and fails if the user has switched to
    // another story by then.
    action.opening = opening;
    // Set by the upload callback during `prepare` and read once the store call has answered, when
    // the uploads are over.
    let lacksPictures = false;
    patchState({ saving: true });
    const outcomes = from(this.saver()).pipe(
      switchMap((saver) =>
        saver.prepare(action, () => (lacksPictures = true)).pipe(map((story) => ({ saver, story }))),
      ),
      finalize(() => patchState({ saving: false })),
      switchMap(({ saver, story }) => {
        // Ends the saving phase as soon as the document is ready, before it is stored. The
        // `finalize` above covers a preparation that fails or is cut off.
        patchState({ saving: false });
        const stored = saver
          .store(id, story, storyId)
          .pipe(
            map((isStored) =>
              isStored
                ? new actions.SaveModuleSuccess(id, story, !!saveConfig.duplicate, lacksPictures)
                : new actions.SaveModuleFailure(id),
            ),
          );
        // Emits nothing when there are no states to copy, and otherwise one outcome for all of
        // them. The error is caught here because it would otherwise end the merged stream and be
        // reported as a failed save.
        const copied = saver.copyStates(saveConfig).pipe(
          map(() => new actions.DuplicateModuleSuccess(id)),
          catchError(() => of(new actions.DuplicateModuleFailure(id))),
        );
        // The two outcomes can arrive in either order. An error from the store call also ends the
        // subscription to the copying.
        return merge(stored, copied);
      }),
    );
    // Signing out may end the stream before it has a value. `throwIfEmpty` turns that silent end
    // into a failure, so the save still gets an answer.
    return this.untilSignedOut(outcomes).pipe(
      throwIfEmpty(() => new Error("The user who was saving is no longer signed in.")),
      catchError((error: unknown) => {
        // A newer revision is an expected refusal and isn't logged; the failure action still
        // carries it.
        if (!(error instanceof NewerRevisionError))
          console.error(`The module "${id}" could not be saved:`, toLogged(error));
        return of(new actions.SaveModuleFailure(id, error));
      }),
      mergeMap((outcome) => dispatch(answer(action, outcome))),
    );
  }

  @Action(actions.SetSaveModule)
  setSaveModule({ patchState }: Context, { module }: actions.SetSaveModule): void {
    // Replaces the whole record, so fields that the action leaves out are gone afterwards.
    patchState({ saveModule: { ...module } });
  }

  @Action(actions.GetPrimaryCategories)
  getModulePrimaryCategories({ patchState }: Context): Observable<void> {
    return this.service
      .getPrimaryCategories()
      .pipe(map((primaryCategoryOptions) => void patchState({ primaryCategoryOptions })));
  }

  /**
   * A new request cancels the one under way, so a slow answer for an earlier category can't
   * overwrite the options of the later one.
   */
  @Action(actions.GetSecondaryCategories, { cancelUncompleted: true })
  getModuleSecondaryCategories(
    { patchState }: Context,
    { primaryCategory }: actions.GetSecondaryCategories,
  ): Observable<void> {
    return this.service
      .getSecondaryCategories(primaryCategory)
      .pipe(map((secondaryCategoryOptions) => void patchState({ secondaryCategoryOptions })));
  }

  @Action(actions.ModulesReset)
  resetModules({ patchState }: Context): Observable<void> {
    // Waits for both lists and writes them in one patch. The empty category yields an empty list,
    // which clears the secondary options.
    return forkJoin([this.service.getPrimaryCategories(), this.service.getSecondaryCategories("")]).pipe(
      map(([primaryCategoryOptions, secondaryCategoryOptions]) =>
        patchState({ primaryCategoryOptions, secondaryCategoryOptions }),
      ),
      map(() => undefined),
    );
  }
}
