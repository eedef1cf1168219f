import { Component, ElementRef, effect, inject } from "@angular/core";
import { hasShownContent } from "@app/story/blocks/content-blocks";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import type { Label } from "@app/story/labels/label";
import { LabelPinComponent } from "@app/story/labels/view/label-pin.component";
import { LabelsState } from "@app/story/labels/labels.state";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { isSecondClick } from "@app/ui/popup/double-click-guard";
import { ViewService } from "@app/viewer/page/state/view.service";
import { Store } from "@ngxs/store";

/** The chapter's labels. The chosen one shows its content and, in the 3D view, its place. */
@Component({
  selector: "app-view-labels",
  imports: [ContentBlocksComponent, IconComponent, LabelPinComponent, LogicalDirDirective, MarkdownDirective],
  template: `
    <ul class="-mx-2 flex flex-col">
      @for (label of labels(); track label.id) {
        @let isSelected = label.id === selectedId();
        @let hasContent = hasShownContent(label.contentBlocks);
        <li>
          <button
            type="button"
            class="flex min-h-control-lg w-full cursor-pointer items-center gap-3 rounded px-2 py-1.5 text-start hover:bg-gray-900/5"
            [class.font-bold]="isSelected"
            [id]="'label-list-item-' + $index"
            [attr.aria-current]="isSelected"
            [attr.aria-expanded]="isSelected"
            [attr.aria-controls]="hasContent ? 'label-list-content-' + $index : null"
            (click)="handleLabelClick($event, label)"
          >
            <span class="sr-only" i18n>Navigate to description for, </span>
            <app-label-pin
              class="shrink-0"
              [showOnNone]="true"
              [pinType]="label.pinType"
              [labelTheme]="label.theme"
              [sequence]="getSequence(label)"
              [foregroundColor]="label.themeStyles?.pinForegroundColor"
              [backgroundColor]="label.themeStyles?.pinBackgroundColor"
              [selected]="isSelected"
            />
            @if (label.title) {
              <span class="min-w-0 flex-1 text-sm wrap-anywhere" [appMarkdown]="label.title"></span>
            }
            @if (hasContent) {
              <app-icon
                appLogicalDir
                icon="angle-right"
                size="xs"
                class="ms-auto text-ink-muted transition-[rotate]"
                [class.rotate-90]="isSelected"
              />
            }
          </button>
          @if (hasContent) {
            <div
              role="region"
              class="ps-10 pe-2 pt-1 pb-3"
              [id]="'label-list-content-' + $index"
              [attr.aria-labelledby]="'label-list-item-' + $index"
              [hidden]="!isSelected"
            >
              @if (isSelected) {
                <app-content-blocks [contentBlocks]="label.contentBlocks!" />
              }
            </div>
          }
        </li>
      }
    </ul>
  `,
  host: { class: "block" },
})
export class ViewLabelsComponent {
  protected readonly hasShownContent = hasShownContent;
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  protected readonly labels = this.store.selectSignal(LabelsState.getChapterLabels);
  protected readonly selectedId = this.store.selectSignal(LabelsState.getSelectedLabelId);
  private readonly areCollapsed = this.store.selectSignal(LabelsState.getLabelsCollapsed);

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // Labels that are only pins on the model say here alone what they mean.
    effect((onCleanup) => {
      if (!this.selectedId() || !this.areCollapsed()) return;
      // Deferred until the label's content is rendered.
      const timer = setTimeout(() =>
        element.querySelector("[aria-current=true]")?.parentElement?.scrollIntoView({ block: "nearest" }),
      );
      onCleanup(() => clearTimeout(timer));
    });
  }

  protected getSequence(label: Label): string | number | undefined {
    return this.store.selectSnapshot(LabelsState.getLabelSequence(label));
  }

  /** The second click of a double click would close the label that the first one has opened. */
  protected handleLabelClick(event: MouseEvent, label: Label): void {
    if (isSecondClick(event)) return;
    if (label.id === this.selectedId()) this.viewService.clearSelectedLabel();
    else this.viewService.selectLabel(label, true);
  }
}
