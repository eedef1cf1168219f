/*
 * Lets the user choose a folder from two lists or type a path, and emits the matching search
 * config. The config in the store flows into the folder form silently, while edits in either form
 * flow out after a pause. The mode in the store decides which form is shown and read. A change of
 * primary folder also requests its secondary folders through the store.
 */
import { Component, ElementRef, afterRenderEffect, inject, output, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { SearchType, VondSearchConfig } from "@app/bookmarks/search/search.records";
import { GetPrimaryCategories, GetSecondaryCategories } from "@app/story/modules/modules.actions";
import { ModulesState } from "@app/story/modules/modules.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { NavigationPanelComponent } from "@app/ui/containers/navigation-panel.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { Store, select } from "@ngxs/store";
import { debounceTime, distinctUntilChanged, map, merge } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import { GallerySearchMode } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { DEFAULT_FOLDERS, parseModulePath } from "./module-path";

/**
 * Milliseconds without an edit before a search is emitted.
 */
const FORM_PAUSE = 300;

/** The partner edition's folder filter: two lists, or a typed path. */
@Component({
  selector: "app-gallery-filters-vond",
  imports: [ButtonComponent, InputDirective, NavigationPanelComponent, ReactiveFormsModule],
  template: `
    <app-navigation-panel label="Path" i18n-label>
      @if (searchMode() === modes.Query) {
        <form class="flex flex-col gap-2 px-5 pt-1" [formGroup]="folderForm">
          <select #start appInput formControlName="primary" aria-label="Primary folder" i18n-aria-label>
            @for (folder of primaryOptions(); track folder) {
              <option [value]="folder">{{ folder }}</option>
            }
          </select>
          @if (secondaryOptions().length) {
            <select appInput formControlName="secondary" aria-label="Secondary folder" i18n-aria-label>
              @for (folder of secondaryOptions(); track folder) {
                <option [value]="folder">{{ folder }}</option>
              }
            </select>
          }
          <button type="button" app-button buttonType="ghost" (click)="toggleSearchMode(modes.Path)" i18n>
            ...or specify file path
          </button>
        </form>
      } @else {
        <form class="flex flex-col gap-2 px-5 pt-1" [formGroup]="pathForm">
          <input
            appInput
            formControlName="path"
            placeholder="primary/secondary/name"
            aria-label="Path"
            i18n-aria-label
          />
          <button #start type="button" app-button buttonType="ghost" (click)="toggleSearchMode(modes.Query)" i18n>
            Cancel
          </button>
        </form>
      }
    </app-navigation-panel>
  `,
})
export class GalleryFiltersVondComponent {
  readonly configChange = output<VondSearchConfig>();

  private readonly store = inject(Store);
  private readonly forms = inject(NonNullableFormBuilder);
  /**
   * Both modes have a `#start` element, the primary list or the Cancel button, and this finds the
   * one rendered now.
   */
  private readonly start = viewChild<string, ElementRef<HTMLElement>>("start", { read: ElementRef });

  protected readonly modes = GallerySearchMode;
  protected readonly searchMode = select(GalleryState.getSearchMode);
  protected readonly primaryOptions = select(ModulesState.getPrimaryCategoryOptions("read"));
  protected readonly secondaryOptions = select(ModulesState.getSecondaryCategoryOptions);
  protected readonly folderForm = this.forms.group(DEFAULT_FOLDERS);
  protected readonly pathForm = this.forms.group({ path: "" });

  constructor() {
    const { primary, secondary } = this.folderForm.controls;
    this.store.dispatch(new GetPrimaryCategories());
    // The lists follow the search, also when Back or a typed path changes it.
    this.store
      .select(GalleryState.getSearchConfig)
      .pipe(
        map((config) => (config?.type === SearchType.Vond ? config : DEFAULT_FOLDERS)),
        distinctUntilChanged((a, b) => a.primary === b.primary && a.secondary === b.secondary),
        takeUntilDestroyed(),
      )
      .subscribe((folders) => {
        // Without `emitEvent: false` the handlers below would take this for an edit and, after the
        // pause, emit the search that has just come in.
        this.folderForm.patchValue(folders, { emitEvent: false });
        // The silent patch doesn't reach the handler of the primary list, so the secondary folders
        // are requested here as well.
        this.store.dispatch(new GetSecondaryCategories(folders.primary));
      });
    primary.valueChanges.pipe(takeUntilDestroyed()).subscribe((folder) => {
      // The old secondary folder belongs to the former primary one. Both changes fall into the
      // same pause, so a single config goes out, with the new primary folder and an empty
      // secondary one.
      secondary.setValue("");
      this.store.dispatch(new GetSecondaryCategories(folder));
    });
    // The forms share one pause, so a path typed without a break leads to one emission.
    merge(this.folderForm.valueChanges, this.pathForm.valueChanges)
      .pipe(debounceTime(FORM_PAUSE), takeUntilDestroyed())
      .subscribe(() => {
        // Read when the pause ends and not taken from the event, so the mode at that moment
        // decides which form counts. Without a usable config nothing is emitted, and the current
        // search stays.
        const config = this.getQuery();
        if (config) this.configChange.emit(config);
      });
    // Runs again when `start` finds another element, which moves the focus into the new form after
    // a switch. It also takes the focus when the component first appears.
    afterRenderEffect(() => this.start()?.nativeElement.focus());
  }

  /**
   * Takes the mode to switch to. Neither form is changed, so the switch alone emits no search, and
   * a typed path is still there on return.
   */
  toggleSearchMode(mode: GallerySearchMode): void {
    this.store.dispatch(new GalleryActions.SetSearchMode(mode));
  }

  /**
   * Gives undefined when there is nothing to search for: a path that can't be split, such as
   * "heart", or an empty primary folder. An empty secondary folder is allowed.
   */
  getQuery(): VondSearchConfig | undefined {
    if (this.searchMode() === GallerySearchMode.Path) return parseModulePath(this.pathForm.getRawValue().path);
    const { primary, secondary } = this.folderForm.getRawValue();
    return primary ? new VondSearchConfig(primary, secondary) : undefined;
  }
}
