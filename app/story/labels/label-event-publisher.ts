import { DestroyRef, Injectable, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Actions, type ActionType, Store, ofActionDispatched } from "@ngxs/store";
import { ToggleLabels } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { AddLabel, RemoveLabel, SelectLabel, SetAllLabelsShown, SetLabel, SetLabelsShown } from "./labels.actions";

/** Tells embedding pages and the phone app what happens to the labels. */
@Injectable()
export class LabelEventPublisher {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly events = inject(ApplicationEventService);
  private readonly destroyRef = inject(DestroyRef);

  bind(): void {
    const { events } = this;
    const publishSwitch = (show: boolean): void =>
      events.fireEvent(show ? ApplicationEvent.LabelsEnabled : ApplicationEvent.LabelsDisabled);
    this.on(ToggleLabels, ({ show }) =>
      publishSwitch(show ?? !this.store.selectSnapshot(EngineSelectors.getShowLabels)),
    );
    this.on(SetAllLabelsShown, ({ show }) => publishSwitch(show));
    // Deferred, so that listeners find the new label in the store.
    this.on(AddLabel, ({ label }) => setTimeout(() => events.fireEvent(ApplicationEvent.LabelsCreated, label)));
    this.on(SetLabel, ({ label }) => events.fireEvent(ApplicationEvent.LabelsUpdated, label));
    this.on(SetLabelsShown, ({ labels, shown }) => {
      const event = shown ? ApplicationEvent.LabelsShown : ApplicationEvent.LabelsHidden;
      for (const { id } of labels) events.fireEvent(event, { labelId: id });
    });
    this.on(RemoveLabel, ({ label }) => events.fireEvent(ApplicationEvent.LabelsDestroyed, label));
    this.on(SelectLabel, ({ label }) => events.fireEvent(ApplicationEvent.LabelsSelected, { labelId: label?.id }));
  }

  private on<Action>(type: ActionType & (new (...payload: never[]) => Action), act: (action: Action) => unknown): void {
    this.actions
      .pipe(ofActionDispatched(type), takeUntilDestroyed(this.destroyRef))
      .subscribe((action: Action) => act(action));
  }
}
