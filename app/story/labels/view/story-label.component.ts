/*
 * Connects one chapter label to the store and to the application's events. From the label's own
 * settings, the selection and the inputs it works out what is folded away. Clicks, keys and
 * reports from the drawn label come in through the handlers: edits and selection are dispatched to
 * the store, while picks, hovers and movements are fired as events. These events go out in pairs,
 * a Hotspots one with the label's key and a Labels one with the bare id, except for display
 * changes, which have only the first.
 */
import { Component, computed, inject, input, signal } from "@angular/core";
import { Store } from "@ngxs/store";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { TextUtils } from "@app/core/util/text-utils";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import { type Label, LabelCollapsedMode, type LabelKey } from "../label";
import { SelectLabel, SetLabel, SetLabelOffset } from "../labels.actions";
import { LabelsService } from "../labels.service";
import { LabelsState } from "../labels.state";
import type { ApplicationEventPayloads } from "@app/core/events/application-event-payloads";
import type { EventData } from "@app/core/events/event-hub";
import { GenericLabelComponent } from "./generic-label.component";
import { InnerScrollDirective } from "./inner-scroll.directive";
import type {
  LabelDisplayEvent,
  LabelHoverEvent,
  LabelOffsetEvent,
  LabelPositionEvent,
  LabelUpdatedEvent,
} from "../label-events";

/**
 * Shared by all instances, so that no two labels on a page get the same element id.
 */
let nextTextId = 0;

/** One label of the chapter on the model: choosing it opens its content. */
@Component({
  selector: "app-story-label",
  imports: [ContentBlocksComponent, GenericLabelComponent, InnerScrollDirective, MarkdownDirective],
  templateUrl: "./story-label.component.html",
  host: { class: "contents" },
})
export class StoryLabelComponent {
  readonly label = input.required<Label>();
  /** Whether the label fires application events for embedding pages and the phone app. */
  readonly emitEvents = input(true);
  readonly collapsedMode = input(LabelCollapsedMode.None);
  readonly collapsed = input(false);
  readonly pinDraggable = input(false);
  readonly tagDraggable = input(false);

  private readonly store = inject(Store);
  private readonly events = inject(ApplicationEventService);
  private readonly labelsService = inject(LabelsService);
  private readonly selectedId = this.store.selectSignal(LabelsState.getSelectedLabelId);
  private readonly chapterLabels = this.store.selectSignal(LabelsState.getChapterLabels);
  protected readonly labelScale = this.store.selectSignal(LabelsState.getLabelScale);

  /**
   * Drives the folding below and decides whether the next toggle selects or clears.
   */
  protected readonly selected = computed(() => this.selectedId() === this.label().id);
  protected readonly hasContent = computed(() => this.labelsService.hasContent(this.label()));
  /**
   * In toggle mode the selected label opens while the others stay folded. In any other mode a
   * collapsed label stays so even when selected.
   */
  protected readonly isCollapsed = computed(
    () => this.collapsed() && !(this.collapsedMode() === LabelCollapsedMode.Toggle && this.selected()),
  );
  /**
   * A label with neither title nor content has nothing to show, so selecting it doesn't open the
   * tag. Otherwise hideTag folds it, unless the label is selected and expandTag is set.
   */
  protected readonly tagCollapsed = computed(() => {
    const { title, hideTag, expandTag } = this.label();
    return (!title && !this.hasContent()) || (hideTag && !(this.selected() && expandTag));
  });
  /**
   * Same pattern as the tag: collapseDescription folds the text, and selecting the label brings it
   * back only if showDescription is set.
   */
  protected readonly descriptionCollapsed = computed(() => {
    const { collapseDescription, showDescription } = this.label();
    return collapseDescription && !(this.selected() && showDescription);
  });
  protected readonly sequence = computed(() => {
    // Letters and numbers move when another label comes or goes.
    this.chapterLabels();
    // A snapshot is not tracked by the computed, which is why the labels are read above: that read
    // alone makes the sequence renew.
    return this.store.selectSnapshot(LabelsState.getLabelSequence(this.label()));
  });
  /**
   * Titles may hold markup, which has no place in a spoken name.
   */
  protected readonly name = computed(() => TextUtils.getPlainTextFromHTML(null, this.label().title));
  /** The tag is hidden from screen readers: what it shows reaches them as the label's name. */
  protected readonly textId = `story-label-${++nextTextId}`;
  /**
   * Follows the latest display report and counts as hidden until the first one arrives.
   */
  protected readonly isShown = signal(false);

  /**
   * The events get just these two fields, not the whole label.
   */
  private get key(): LabelKey {
    const { id, chapterId } = this.label();
    return { id, chapterId };
  }

  /** Keys pressed on links and buttons inside the label's content are left to them. */
  protected handleKey(event: Event): void {
    if (event.target === event.currentTarget) this.toggle(event);
  }

  /** Screen readers click without a pointer event. */
  protected handleClick(event: MouseEvent): void {
    if (event.detail === 0 && event.target === event.currentTarget) this.toggle(event);
  }

  protected toggle(event?: Event): void {
    // Called without an event too, hence the optional calls. Stopping it keeps the same press from
    // reaching handlers further out.
    event?.preventDefault();
    event?.stopPropagation();
    // Choosing the selected label again sends undefined, which clears the selection. The events
    // below are fired in both cases, so they tell of a pick and not of the resulting state.
    this.store.dispatch(new SelectLabel(this.selected() ? undefined : this.label()));
    this.fire(ApplicationEvent.HotspotsPicked, this.key);
    this.fire(ApplicationEvent.LabelsPicked, { labelId: this.key.id });
  }

  protected handleLabelUpdated({ label, shouldPreserve }: LabelUpdatedEvent): void {
    this.store.dispatch(new SetLabel(label, shouldPreserve));
  }

  protected handleOffsetUpdated({ labelId, offset }: LabelOffsetEvent): void {
    this.store.dispatch(new SetLabelOffset(labelId, offset));
  }

  protected handleDisplayUpdated(report: LabelDisplayEvent): void {
    // Kept even when events are switched off, as the signal serves this component itself.
    this.isShown.set(report.shown);
    // The key is spread last, so this label's id and chapter win over fields of the same name in
    // the report.
    this.fire(ApplicationEvent.HotspotsDisplayUpdated, { ...report, ...this.key });
  }

  protected handlePositionUpdated({ positionUpdate, onCanvas }: LabelPositionEvent): void {
    const { id, canvasPos, occluded } = positionUpdate;
    this.fire(ApplicationEvent.HotspotsPositionUpdated, { ...positionUpdate, ...this.key });
    // This event has no field for the canvas, so a label outside it is reported as occluded: with
    // occluded false and onCanvas false it sends true. The event above passes on the update's own
    // value.
    this.fire(ApplicationEvent.LabelsMoved, {
      labelId: id,
      canvasPosition: [canvasPos.x, canvasPos.y],
      occluded: occluded || !onCanvas,
    });
  }

  /**
   * Entering and leaving must name the same label, so both handlers build their events from the
   * same two sources.
   */
  protected handleHoverStart({ labelId }: LabelHoverEvent): void {
    this.fire(ApplicationEvent.HotspotsEntered, this.key);
    this.fire(ApplicationEvent.LabelsEntered, { labelId });
  }

  protected handleHoverEnd({ labelId }: LabelHoverEvent): void {
    this.fire(ApplicationEvent.HotspotsLeft, this.key);
    this.fire(ApplicationEvent.LabelsLeft, { labelId });
  }

  /**
   * The event's name fixes the type of the data that must follow, so a wrong payload fails to
   * compile. With emitEvents off, all events of this label are dropped here, while its dispatches
   * to the store go on.
   */
  private fire<Name extends ApplicationEvent>(event: Name, ...data: EventData<ApplicationEventPayloads[Name]>): void {
    if (this.emitEvents()) this.events.fireEvent(event, ...data);
  }
}
