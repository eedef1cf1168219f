import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { PlayAnimation } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { Store } from "@ngxs/store";

/** Plays and pauses the chapter's animation. */
@Component({
  selector: "app-engine-play",
  imports: [PillboxButtonComponent],
  template: `
    <button
      app-pillbox-button
      tooltipPosition="above"
      [icon]="isPlaying() ? 'pause' : 'play'"
      [label]="text()"
      [buttonTheme]="theme()"
      [rounded]="rounded()"
      (click)="toggle()"
    ></button>
  `,
})
export class EnginePlayComponent {
  private readonly store = inject(Store);

  readonly theme = input<"light" | "dark">("light");
  readonly rounded = input(false, { transform: booleanAttribute });

  protected readonly isPlaying = this.store.selectSignal(EngineSelectors.getAnimationPlaying);
  protected readonly text = computed(() => (this.isPlaying() ? $localize`Pause Animation` : $localize`Play Animation`));

  protected toggle(): void {
    this.store.dispatch(new PlayAnimation(!this.store.selectSnapshot(EngineSelectors.getAnimationPlaying)));
  }
}
