/*
 * Turns clicks on the tool, undo, redo and reset buttons into work done elsewhere. A tool goes to
 * the store as an action, undo and redo go to the undo service, and reset goes to the edit
 * service. The component keeps no state of its own: which button is active or disabled is read
 * back from the store, so a tool chosen in another place is highlighted here as well.
 */
import { Component, inject } from "@angular/core";
import { Tool } from "@app/core/records/tool";
import { SetActiveTool } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { UndoService } from "@app/story/undo/undo.service";
import { UndoState } from "@app/story/undo/undo.state";
import { PillboxButtonComponent, injectTooltipPosition } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { Store } from "@ngxs/store";
import { EditService } from "../state/edit.service";

/** The tools over the studio's 3D view, with undo, redo and reset. */
@Component({
  selector: "app-studio-tools-pillbox",
  imports: [PillboxButtonComponent, PillboxComponent],
  template: `
    <app-pillbox orientation="vertical" name="Studio Tools" i18n-name>
      @for (entry of tools; track entry.tool) {
        <button
          app-pillbox-button
          [label]="entry.label"
          [icon]="entry.icon"
          [iconSize]="entry.iconSize"
          [tooltipPosition]="tooltipPosition"
          [active]="activeTool() === entry.tool"
          [attr.aria-pressed]="activeTool() === entry.tool"
          (click)="handleSelectTool(entry.tool)"
        ></button>
      }
    </app-pillbox>
    <app-pillbox orientation="vertical" name="Undo Tools" i18n-name>
      <button
        app-pillbox-button
        data-test="undo-btn"
        label="Undo"
        i18n-label
        icon="undo"
        custom
        directional
        [tooltipPosition]="tooltipPosition"
        [disabled]="!canUndo()"
        (click)="handleUndoClick()"
      ></button>
      <button
        app-pillbox-button
        data-test="redo-btn"
        label="Redo"
        i18n-label
        icon="redo"
        custom
        directional
        [tooltipPosition]="tooltipPosition"
        [disabled]="!canRedo()"
        (click)="handleRedoClick()"
      ></button>
      <button
        app-pillbox-button
        data-test="reset-btn"
        label="Reset"
        i18n-label
        icon="rotate-left"
        directional
        [tooltipPosition]="tooltipPosition"
        [disabled]="!canUndo()"
        (click)="handleResetClick()"
      ></button>
    </app-pillbox>
  `,
  styles: `
    @container (max-height: 330px) {
      :host {
        flex-direction: row;
      }
    }
  `,
  host: { class: "flex flex-col items-start gap-2" },
})
export class StudioToolsPillboxComponent {
  private readonly store = inject(Store);
  private readonly editService = inject(EditService);
  private readonly undoService = inject(UndoService);

  protected readonly tooltipPosition = injectTooltipPosition();
  protected readonly activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
  /**
   * Governs two buttons: Reset is disabled together with Undo when there is nothing to undo.
   */
  protected readonly canUndo = this.store.selectSignal(UndoState.canUndo);
  protected readonly canRedo = this.store.selectSignal(UndoState.canRedo);
  /**
   * The order here is the order on screen. The template tracks entries by `tool`, so a tool may be
   * listed only once.
   */
  protected readonly tools = [
    { tool: Tool.Select, label: $localize`Select`, icon: "mouse-pointer", iconSize: "lg" },
    { tool: Tool.Hide, label: $localize`Hide`, icon: "eye-slash", iconSize: "md" },
    { tool: Tool.Paint, label: $localize`Paint`, icon: "paintbrush", iconSize: "lg" },
    { tool: Tool.Label, label: $localize`Label`, icon: "tag", iconSize: "lg" },
  ];

  protected handleSelectTool(tool: Tool): void {
    // Nothing is marked as active here; the highlight moves when the store reports the new active
    // tool.
    this.store.dispatch(new SetActiveTool(tool));
  }

  protected handleUndoClick(): void {
    // Not awaited: the buttons follow canUndo and canRedo in the store and don't depend on this
    // call's result. Redo works the same way.
    void this.undoService.undo();
  }

  protected handleRedoClick(): void {
    void this.undoService.redo();
  }

  protected handleResetClick(): void {
    // A snapshot is enough, as the chapter matters only at the moment of the click. Reset concerns
    // this one chapter, and without a selected chapter the click does nothing.
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
    if (chapter) this.editService.resetChapter(chapter);
  }
}
