/*
 * Collects a path for the open story and, if wanted, new names for its states, and checks both
 * against the content database as the form changes. Each change sets a status to null, waits,
 * asks, and puts the answer into a signal and onto the controls as errors; canSave reads both.
 * Saving sends a SaveModule action and awaits its outcome, which closes the dialog or, when a
 * newer revision is stored, leads to the question whether to replace it.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, computed, inject, signal } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ReactiveFormsModule, Validators } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { describeRefusedSave } from "@app/core/http/server-errors";
import { MessageService } from "@app/core/events/message.service";
import * as modules from "@app/story/modules/modules.actions";
import { ModulesService, formatModulePath, generateModulePath } from "@app/story/modules/modules.service";
import { ModulesState } from "@app/story/modules/modules.state";
import { ReplaceTheStory } from "@app/story/open/story.actions";
import type { Opening } from "@app/story/open/story.records";
import { StoryState } from "@app/story/open/story.state";
import { NewerRevisionError } from "@app/story/save/revisions";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { injectFollow } from "@app/core/events/follow";
import { injectRequest } from "@app/core/events/inject-request";
import { Store } from "@ngxs/store";
import {
  type Observable,
  catchError,
  defaultIfEmpty,
  firstValueFrom,
  forkJoin,
  map,
  merge,
  of,
  switchMap,
  timer,
} from "rxjs";
import {
  NAME_PATTERN,
  SaveModuleOptions,
  createSaveModuleForm,
  createStateRow,
  prependPrefix,
  replacePrefix,
} from "./save-module-form";

/** Milliseconds after the last change at which names are checked. */
const CHECK_DELAY = 300;

/** "unknown": the content database didn't answer. */
type NameStatus = "free" | "exists" | "invalid" | "unknown";

/** Saves the open story as a file of the content database. Closes with true once it is stored. */
@Component({
  selector: "app-save-module-dialog",
  imports: [
    AlertComponent,
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    FormFieldComponent,
    IconComponent,
    InputDirective,
    MatTooltip,
    ReactiveFormsModule,
    SpinnerComponent,
  ],
  templateUrl: "./save-module-dialog.component.html",
  styles: `
    .choice {
      display: flex;
      width: fit-content;
      align-items: center;
      gap: 8px;
      padding-block: 4px;
      cursor: pointer;
    }

    [type="checkbox"] {
      width: 16px;
      height: 16px;
      flex-shrink: 0;
      accent-color: var(--color-blue-600);
    }
  `,
})
export class SaveModuleDialogComponent {
  private readonly store = inject(Store);
  private readonly messages = inject(MessageService);
  private readonly dialogService = inject(DialogService);
  private readonly modulesService = inject(ModulesService);
  private readonly follow = injectFollow();
  private readonly request = injectRequest();
  protected readonly dialogRef = inject<DialogRef<true>>(DialogRef);
  /**
   * Fills the form at the start, and later lets checkName accept the open module's own name where
   * it doesn't fit the pattern.
   */
  private readonly openId = inject<{ id: string }>(DIALOG_DATA).id;

  protected readonly form = createSaveModuleForm();
  /**
   * Takes the raw value, since valueChanges emits an object that lacks disabled controls.
   */
  protected readonly value = toSignal(this.form.valueChanges.pipe(map(() => this.form.getRawValue())), {
    initialValue: this.form.getRawValue(),
  });
  protected readonly primaryOptions = this.store.selectSignal(ModulesState.getPrimaryCategoryOptions("write"));
  protected readonly secondaryOptions = this.store.selectSignal(ModulesState.getSecondaryCategoryOptions);

  /**
   * Set by checkName once the delay is over, and used by save. Until then it holds the path of an
   * earlier name, which is one reason why saving waits for nameStatus.
   */
  protected readonly modulePath = signal("");
  /** Null while the check runs. */
  protected readonly nameStatus = signal<NameStatus | null>(null);
  /**
   * One status for each row, in the order of the form's states; null while the check runs.
   */
  protected readonly stateStatuses = signal<NameStatus[] | null>(null);
  protected readonly saving = signal(false);
  protected readonly moduleExists = computed(() => this.nameStatus() === "exists");
  /**
   * An empty list counts as checked, so a story without states doesn't block saving.
   */
  protected readonly validating = computed(() => !this.nameStatus() || !this.stateStatuses());

  protected readonly replacePrefix = replacePrefix;
  protected readonly prependPrefix = prependPrefix;

  /**
   * The rule and both checks subscribe before the form is filled, because filling it starts the
   * first checks. The other way round, the statuses could stay null, and canSave false, until the
   * user changed something.
   */
  constructor() {
    this.store.dispatch(new modules.ModulesReset());
    this.initSecondaryCategoryRule();
    this.initNameCheck();
    this.initStateCheck();
    const { name, primaryCategory, secondaryCategory } = this.modulesService.generateSaveModule(this.openId);
    // patchValue goes through the keys in this order. A new primaryCategory clears the secondary
    // one through the rule above, so secondaryCategory has to come after it or it would be lost.
    this.form.patchValue({
      primaryCategory: primaryCategory && primaryCategory !== "exports" ? primaryCategory : "preview",
      secondaryCategory,
      name,
      duplicateStates: false,
    });
    // Each push restarts the state check, and the delay turns them into one round of requests.
    for (const state of this.modulesService.getUsedStates()) this.form.controls.states.push(createStateRow(state));
  }

  /**
   * A name that exists doesn't prevent saving by itself: without duplicated states, the form stays
   * valid and the file may be replaced.
   */
  protected canSave(): boolean {
    return this.form.valid && !this.validating() && !this.saving();
  }

  /**
   * Renames every row, included or not.
   */
  protected renameStates(rename: (name: string, prefix: string) => string, prefix: string): void {
    for (const { controls } of this.form.controls.states.controls) {
      controls.newState.setValue(rename(controls.newState.value, prefix));
    }
  }

  /**
   * Turns "left heart" into "leftheart"; a value without whitespace isn't assigned again.
   */
  protected removeBlanks(field: HTMLInputElement): void {
    if (/\s/.test(field.value)) field.value = field.value.replace(/\s/g, "");
  }

  protected save(): void {
    if (!this.canSave()) return;
    this.saving.set(true);
    // The dialog reports the outcome.
    this.dialogRef.disableClose = true;
    const { duplicateStates, states, trimUnavailable, trimHidden, trimClipped } = this.form.getRawValue();
    const included = states.filter(({ include }) => include);
    // Excluded rows are left out: with "a" to "x" included and "b" to "y" not, the map is { a: "x"
    // }.
    const namespaceMap = Object.fromEntries(included.map(({ oldState, newState }) => [oldState, newState]));
    // The map goes along with duplication alone. Otherwise the options are empty, whatever the
    // rows contain.
    const options = new SaveModuleOptions(duplicateStates ? { duplicate: true, namespaceMap } : {});
    const graph = { unavailable: trimUnavailable, hidden: trimHidden, clipped: trimClipped };
    void this.send(new modules.SaveModule(this.modulePath(), options, { graph }));
  }

  private async send(save: modules.SaveModule): Promise<void> {
    const { id } = save;
    const { succeeded, failure, error } = await this.request(
      save,
      modules.SaveModuleSuccess,
      modules.SaveModuleFailure,
    );
    // Has to come before the close, because the question needs the dialog open to save again or to
    // take another name.
    if (error instanceof NewerRevisionError) return this.askToReplace(error, save.opening);
    // False becomes undefined, so the opener gets either true or nothing.
    this.dialogRef.close(succeeded || undefined);
    if (failure) {
      void this.messages.show(describeRefusedSave(id, error) || $localize`There was an error saving "${id}:id:".`);
    }
  }

  /**
   * Openings are compared by identity, once before the question and once after it, since the user
   * may go to another story while it is open.
   */
  private async askToReplace({ revision }: NewerRevisionError, opening?: Opening): Promise<void> {
    const isLeft = () => opening !== this.store.selectSnapshot(StoryState.getOpening);
    // Going back closes the dialog, but not the save.
    if (isLeft()) return;
    const data = {
      titleText: $localize`This model has changed`,
      bodyText: $localize`It was saved in another tab or by somebody else after you opened it. Replacing it discards those changes; another name keeps both versions.`,
      confirmText: $localize`Replace`,
      confirmColor: "warn",
    };
    const replaces = await firstValueFrom(this.dialogService.openConfirmDialog({ data }).closed);
    // Unlocks the dialog before the return below, so that after a refusal the user can enter
    // another name. The save at the end would also do nothing while saving is true.
    this.saving.set(false);
    this.dialogRef.disableClose = false;
    // Read after the question, so that it is the story as it stands now which gets the revision.
    const open = this.store.selectSnapshot(StoryState.getStory);
    if (!replaces || !open || isLeft()) return;
    // The author has agreed to replace this revision, but none that is saved after it.
    this.store.dispatch(new ReplaceTheStory({ ...open, revision }));
    // Passes canSave again and sends a new action. If yet another revision has been stored by
    // then, the question comes back.
    this.save();
  }

  private initSecondaryCategoryRule(): void {
    const { primaryCategory, secondaryCategory } = this.form.controls;
    this.follow(primaryCategory.valueChanges, (category) => {
      const isRequired = category === "production" || category === "client";
      // setValidators doesn't validate by itself; the setValue below does. With "production" the
      // form is therefore invalid until a folder is chosen.
      secondaryCategory.setValidators(isRequired ? Validators.required : null);
      // The folder of another category would stay in the path while the select shows nothing.
      secondaryCategory.setValue("");
      this.store.dispatch(new modules.GetSecondaryCategories(category));
    });
  }

  private initNameCheck(): void {
    const { primaryCategory, secondaryCategory, name, duplicateStates } = this.form.controls;
    const checks = merge(
      primaryCategory.valueChanges,
      secondaryCategory.valueChanges,
      name.valueChanges,
      duplicateStates.valueChanges,
    ).pipe(
      switchMap(() => {
        // Set at once and not after the delay, so that nothing is saved on the status of the
        // previous name.
        this.nameStatus.set(null);
        // switchMap drops the wait or the request of an older change, so a late answer can't judge
        // a newer name.
        return timer(CHECK_DELAY).pipe(switchMap(() => this.checkName()));
      }),
    );
    this.follow(checks, (status) => {
      // "exists" passes while duplicateStates is off and is refused while it is on. The same goes
      // for "unknown", so duplicating needs a name that is known to be free.
      const isRefused = status === "invalid" || (duplicateStates.value && status !== "free");
      // setErrors doesn't emit valueChanges, so the check doesn't set itself off again.
      name.setErrors(isRefused ? { invalid: true } : null);
      name.markAsDirty();
      this.nameStatus.set(status);
    });
  }

  private checkName(): Observable<NameStatus> {
    const { primaryCategory, secondaryCategory, name } = this.form.getRawValue();
    this.modulePath.set(generateModulePath(primaryCategory, secondaryCategory, name));
    // Modules of the platform may have other names than authors can give.
    const isOpen = this.modulePath() === formatModulePath(this.openId);
    // Decided without a request.
    if (!isOpen && !NAME_PATTERN.test(name)) return of("invalid");
    return toStatus(this.modulesService.listContents(primaryCategory, secondaryCategory, name));
  }

  private initStateCheck(): void {
    const { states, duplicateStates } = this.form.controls;
    const checks = merge(states.valueChanges, duplicateStates.valueChanges).pipe(
      switchMap(() => {
        this.stateStatuses.set(null);
        return timer(CHECK_DELAY).pipe(switchMap(() => this.checkStates()));
      }),
    );
    this.follow(checks, (statuses) => {
      // Statuses belong to rows by index. That holds because a change to the rows restarts the
      // check.
      states.controls.forEach(({ controls: { newState } }, index) => {
        newState.setErrors(statuses[index] === "free" ? null : { stateTaken: true });
        newState.markAsDirty();
      });
      this.stateStatuses.set(statuses);
    });
  }

  private checkStates(): Observable<NameStatus[]> {
    const { states, duplicateStates } = this.form.getRawValue();
    const checks = states.map(({ include, newState }, index): Observable<NameStatus> => {
      // Rows that won't be copied count as free, whatever their names.
      if (!duplicateStates || !include) return of("free");
      if (!NAME_PATTERN.test(newState)) return of("invalid");
      // Two states copied to one name would overwrite each other.
      const isRepeated = states.slice(0, index).some((row) => row.include && row.newState === newState);
      // The comparison covers earlier rows: of two included rows named "rest", the first is looked
      // up in the database and the second is "exists".
      return isRepeated ? of("exists") : toStatus(this.modulesService.getState(newState));
    });
    // forkJoin waits for every row and keeps their order. Without rows it completes with no value,
    // and the default supplies the empty list that ends the check.
    return forkJoin(checks).pipe(defaultIfEmpty([]));
  }
}

/**
 * One entry is enough to make a name taken. Errors are caught here, on the inner stream: passed
 * on, they would end the check itself, and later changes would go unchecked.
 */
function toStatus(listing: Observable<unknown[]>): Observable<NameStatus> {
  return listing.pipe(
    map((entries): NameStatus => (entries.length ? "exists" : "free")),
    catchError(() => of<NameStatus>("unknown")),
  );
}
