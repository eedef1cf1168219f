/*
 * Keeps the label editor in step with the selection in the store. An effect watches the edited
 * label and, in a later turn, opens or closes the editor: a popup over the 3D view or, in inline
 * mode, no popup at all. Control also runs backwards, as closing the popup clears the selection.
 * Both ways meet in `closeEditPanel`, which can therefore run twice for one closing and must bear
 * it. A label that has just been placed also gets its title focused and selected.
 */
import type { CdkDragDrop } from "@angular/cdk/drag-drop";
import {
  Component,
  ElementRef,
  Injector,
  type OnDestroy,
  afterNextRender,
  computed,
  effect,
  inject,
  signal,
} from "@angular/core";
import { Store } from "@ngxs/store";
import { EngineService } from "@app/engine/engine.service";
import { LabelsService } from "@app/story/labels/labels.service";
import { LabelsState } from "@app/story/labels/labels.state";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { UndoService } from "@app/story/undo/undo.service";
import { LabelItemComponent } from "@app/story/labels/view/label-item.component";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import type { PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { DragFeedback } from "../../editors/dragging/drag-feedback";
import { DragListImports } from "../../editors/dragging/drag-list-imports";
import { ConvertLabelsMenuComponent } from "./convert-labels-menu.component";
import { LabelEditActionsComponent } from "./label-edit-actions.component";
import { LabelEditContentComponent } from "./label-edit-content.component";
import { LabelEditStylesComponent } from "./label-edit-styles.component";

/** Read once, when the studio's code is loaded. */
const isInline = new URLSearchParams(location.search).get("label-edit-mode") === "inline";

/** Lists the selected chapter's labels, and keeps the label editor open exactly while one of them is selected. */
@Component({
  selector: "app-labels-panel",
  imports: [
    AlertComponent,
    ConvertLabelsMenuComponent,
    DragListImports,
    LabelEditActionsComponent,
    LabelEditContentComponent,
    LabelEditStylesComponent,
    LabelItemComponent,
    MarkdownDirective,
    TabComponent,
    TabsComponent,
  ],
  templateUrl: "./labels-panel.component.html",
  styleUrl: "../../editors/dragging/drag-list.css",
  host: { class: "block" },
})
export class LabelsPanelComponent implements OnDestroy {
  private readonly store = inject(Store);
  private readonly labelsService = inject(LabelsService);
  private readonly studioLabelsService = inject(StudioLabelsService);
  private readonly undoService = inject(UndoService);
  private readonly popupService = inject(PopupService);
  private readonly engineService = inject(EngineService);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly selectedId = this.store.selectSignal(LabelsState.getSelectedLabelId);
  private readonly injector = inject(Injector);
  /**
   * Set exactly while a popup is open, and always undefined in inline mode.
   */
  private popup?: PopupRef;

  protected readonly inline = isInline;
  protected readonly drag = new DragFeedback(280);
  protected readonly labels = this.store.selectSignal(LabelsState.getChapterLabels);
  /** None when the selected label belongs to another chapter, or was removed. */
  protected readonly editedId = computed(() => this.labels().find(({ id }) => id === this.selectedId())?.id);
  /**
   * Holds the id and not the label, so that `menuLabel` gives the current record, and undefined
   * once the label has left the chapter's list.
   */
  protected readonly menuLabelId = signal<string | undefined>(undefined);
  protected readonly menuLabel = computed(() => this.labels().find(({ id }) => id === this.menuLabelId()));

  constructor() {
    effect((onCleanup) => {
      // Read for tracking alone. The timer's callback runs outside the effect, so its own read
      // would not make the effect run again.
      this.editedId();
      const timer = setTimeout(() => {
        // Read again: a label may have been selected in this very turn.
        const id = this.editedId();
        if (id) this.openEditPanel(id);
        else this.closeEditPanel();
      });
      // Drops a timer that has not fired yet. If the selection goes from one label to another in
      // quick succession, the editor is opened once, for the last.
      onCleanup(() => clearTimeout(timer));
    });
  }

  ngOnDestroy(): void {
    // The effect ends with the component, so nothing else would close the popup or clear the
    // selection.
    this.closeEditPanel();
  }

  protected reorder({ previousIndex, currentIndex }: CdkDragDrop<unknown>): void {
    if (previousIndex !== currentIndex) this.studioLabelsService.updateChapterLabelIndex(previousIndex, currentIndex);
  }

  protected removeMenuLabel(): void {
    // The editor is closed whichever label it shows. The label to remove is looked up afterwards,
    // and nothing is removed if it is no longer in the list.
    this.popup?.close();
    const label = this.menuLabel();
    if (label) this.studioLabelsService.removeLabel(label);
  }

  private openEditPanel(id: string): void {
    // An open popup is kept when another label is selected. Its tabs follow the selection by
    // themselves through EditedLabel.
    if (!this.inline) this.popup ??= this.openPopup();
    this.element
      .querySelector(`[data-id="${CSS.escape(id)}"]`)
      ?.scrollIntoView({ behavior: "smooth", block: "nearest" });
    // The title field exists only after the next render. The injector is passed because this runs
    // from a timer, outside an injection context, where `afterNextRender` would throw.
    if (id === this.labelsService.placedLabelId) afterNextRender(() => this.selectTitle(), { injector: this.injector });
    // Cleared on each opening, so the title is selected once for a placed label and does not take
    // the focus when that label is selected again later.
    this.labelsService.placedLabelId = undefined;
  }

  /** A new label is named after its structure. The author may type another name at once, or undo the label. */
  private selectTitle(): void {
    // Searches the whole document, since the popup's content need not lie inside this component's
    // element.
    const title = document.querySelector<HTMLElement>("app-label-edit-content [role=textbox]");
    if (!title) return;
    // Must be read before `title.focus()`, which changes the active element.
    const former = document.activeElement as HTMLElement | null;
    title.focus();
    // Whoever has placed the label by keyboard goes on in the 3D view.
    this.popup?.afterClosed$.subscribe(() => {
      // The body is active when closing has left the focus nowhere. If the author has moved on to
      // another field, the focus stays there.
      if (document.activeElement === document.body) former?.focus();
    });
    // With the whole title selected, the first character typed replaces it.
    getSelection()?.selectAllChildren(title);
    // Serves one real key press. Ctrl+Z arrives as two events: "Control" is passed over, then "z"
    // removes the handler and undoes through UndoService. If "a" is typed first, the handler is
    // gone and a later Ctrl+Z does not reach UndoService from here.
    title.onkeydown = ({ key, ctrlKey, metaKey }) => {
      if (key === "Control" || key === "Meta") return;
      title.onkeydown = null;
      if (key === "z" && (ctrlKey || metaKey)) void this.undoService.undo();
    };
    title.onblur = () => {
      // The title stays the active element while another window has the focus.
      if (document.activeElement !== title) title.onkeydown = null;
    };
  }

  private openPopup(): PopupRef {
    // Opens in the top right corner of the engine's element, 12 pixels in from both edges, or at
    // this panel if there is no such element. Without a backdrop the author can go on working in
    // the view behind it.
    const popup = this.popupService.open(
      {
        origin: this.engineService.getElement() ?? this.element,
        positions: [{ originX: "end", originY: "top", overlayX: "end", overlayY: "top", offsetX: -12, offsetY: 12 }],
        draggable: true,
        boundary: document.body,
        width: 360,
        padded: true,
        hasBackdrop: false,
      },
      { title: $localize`Content`, content: LabelEditContentComponent },
      { title: $localize`Styles`, content: LabelEditStylesComponent },
      { title: $localize`Interaction`, content: LabelEditActionsComponent },
    );
    popup.afterClosed$.subscribe(() => {
      // Cleared before `closeEditPanel` runs, so that the call does not close the same popup again
      // and the next selection opens a new one.
      this.popup = undefined;
      this.closeEditPanel();
    });
    return popup;
  }

  private closeEditPanel(): void {
    // Pending edits are flushed first, while the popup and the selection are still there.
    this.pendingEdits.flush();
    this.popup?.close();
    // The check makes a repeated call harmless: once the selection is cleared, the service is not
    // called again.
    if (this.store.selectSnapshot(LabelsState.getSelectedLabelId)) this.studioLabelsService.selectLabel();
  }
}
