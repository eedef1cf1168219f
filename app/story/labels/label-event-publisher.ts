/*
 * Turns label actions into application events. Once `bind` has run, the followed actions are
 * mapped to events whose payload is the label, its id or nothing. ToggleLabels and
 * SetAllLabelsShown end in the same enabled or disabled event.
 */
import { Injectable, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { injectFollow } from "@app/core/events/follow";
import { ToggleLabels } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { AddLabel, RemoveLabel, SelectLabel, SetAllLabelsShown, SetLabel, SetLabelsShown } from "./labels.actions";

/** Tells embedding pages and the phone app what happens to the labels. */
@Injectable()
export class LabelEventPublisher {
  private readonly store = inject(Store);
  private readonly events = inject(ApplicationEventService);
  private readonly follow = injectFollow();

  bind(): void {
    const { events } = this;
    const publishSwitch = (show: boolean): void =>
      events.fireEvent(show ? ApplicationEvent.LabelsEnabled : ApplicationEvent.LabelsDisabled);
    // An action that names no `show` is published as the opposite of the flag in the store: if
    // that reads true at this moment, LabelsDisabled goes out.
    this.follow(ToggleLabels, ({ show }) =>
      publishSwitch(show ?? !this.store.selectSnapshot(EngineSelectors.getShowLabels)),
    );
    this.follow(SetAllLabelsShown, ({ show }) => publishSwitch(show));
    // Deferred, so that listeners find the new label in the store.
    this.follow(AddLabel, ({ label }) => setTimeout(() => events.fireEvent(ApplicationEvent.LabelsCreated, label)));
    this.follow(SetLabel, ({ label }) => events.fireEvent(ApplicationEvent.LabelsUpdated, label));
    this.follow(SetLabelsShown, ({ labels, shown }) => {
      const event = shown ? ApplicationEvent.LabelsShown : ApplicationEvent.LabelsHidden;
      // Listeners get one event per label, and an empty list fires none.
      for (const { id } of labels) events.fireEvent(event, { labelId: id });
    });
    // Only the id is sure to be there; the action's other label fields are optional.
    this.follow(RemoveLabel, ({ label }) => events.fireEvent(ApplicationEvent.LabelsDestroyed, label));
    // Clearing the selection is published too, with an undefined `labelId`.
    this.follow(SelectLabel, ({ label }) => events.fireEvent(ApplicationEvent.LabelsSelected, { labelId: label?.id }));
  }
}
