import { Component, computed, forwardRef, inject, input } from "@angular/core";
import { Store } from "@ngxs/store";
import { IconComponent } from "@app/ui/icon.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { isSecondClick } from "@app/ui/popup/double-click-guard";
import { hasShownContent } from "@app/story/blocks/content-blocks";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import type { Label } from "../label";
import { LabelsState } from "../labels.state";
import { StudioLabelsService } from "../studio-labels.service";
import { LabelPinComponent } from "./label-pin.component";

/** One label in a list: choosing it here is the same as choosing it on the model. */
@Component({
  selector: "app-label-item",
  // Content blocks can list labels again.
  imports: [forwardRef(() => ContentBlocksComponent), IconComponent, LabelPinComponent, MarkdownDirective],
  template: `
    <button
      type="button"
      class="flex w-full items-center gap-2 rounded px-2 py-1.5 text-start text-sm -outline-offset-2 transition-colors"
      [class]="active() ? 'bg-ink/10 font-medium' : 'hover:bg-ink/5'"
      [attr.aria-current]="active()"
      [attr.aria-expanded]="active()"
      (click)="handleClick($event)"
    >
      <span class="sr-only" i18n>Navigate to description for, </span>
      <app-label-pin
        size="sm"
        [pinType]="label().pinType"
        [labelTheme]="label().theme"
        [sequence]="sequence()"
        [selected]="active()"
        [showOnNone]="true"
        [foregroundColor]="label().themeStyles?.pinForegroundColor"
        [backgroundColor]="label().themeStyles?.pinBackgroundColor"
      />
      @if (label().title) {
        <span class="min-w-0 flex-1 wrap-break-word" [appMarkdown]="label().title"></span>
      }
      @if (unfolds()) {
        <app-icon
          icon="angle-right"
          class="ms-auto text-ink-muted transition-transform rtl:-scale-x-100"
          [class.rotate-90]="active()"
          [class.invisible]="!hasBlocks()"
        />
      }
    </button>
    @if (unfolds() && hasBlocks()) {
      <div class="ps-8 pe-2 pt-1 pb-2" [hidden]="!active()" [attr.aria-hidden]="!active()">
        <app-content-blocks [contentBlocks]="label().contentBlocks ?? []" />
      </div>
    }
  `,
  host: { class: "block" },
})
export class LabelItemComponent {
  readonly label = input.required<Label>();
  /** Whether the label's content unfolds below it. */
  readonly expandable = input(true);

  private readonly store = inject(Store);
  private readonly studioLabels = inject(StudioLabelsService);
  private readonly selectedId = this.store.selectSignal(LabelsState.getSelectedLabelId);
  private readonly chapterLabels = this.store.selectSignal(LabelsState.getChapterLabels);

  /** A label's content may list the label itself: entries inside an entry don't unfold, or the nesting would never end. */
  private readonly isNested: boolean = !!inject(LabelItemComponent, { skipSelf: true, optional: true });

  protected readonly unfolds = computed(() => this.expandable() && !this.isNested);
  protected readonly active = computed(() => this.selectedId() === this.label().id);
  protected readonly hasBlocks = computed(() => hasShownContent(this.label().contentBlocks));
  protected readonly sequence = computed(() => {
    // Letters and numbers move when another label comes or goes.
    this.chapterLabels();
    return this.studioLabels.getLabelSequence(this.label());
  });

  /** The second click of a double click would close the label that the first one has opened. */
  protected handleClick(event: MouseEvent): void {
    if (!isSecondClick(event)) this.studioLabels.selectLabel(this.active() ? undefined : this.label());
  }
}
