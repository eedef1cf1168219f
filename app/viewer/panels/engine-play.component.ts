/*
 * Shows one button whose icon, tooltip and hidden label follow the engine's playing state in the
 * store. A click dispatches the opposite of that state and changes nothing locally, so the button
 * turns over only when the store reports the new state.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { PlayAnimation } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ButtonComponent } from "@app/ui/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";

/** Plays and pauses the chapter's animation. */
@Component({
  selector: "app-engine-play",
  imports: [ButtonComponent, IconComponent, MatTooltip],
  template: `
    <button
      app-button
      buttonType="ghost"
      buttonSize="lg"
      square
      [buttonTheme]="theme()"
      [rounded]="rounded()"
      [matTooltip]="text()"
      matTooltipPosition="above"
      (click)="toggle()"
    >
      <app-icon [icon]="isPlaying() ? 'pause' : 'play'" />
      <span class="cdk-visually-hidden">{{ text() }}</span>
    </button>
  `,
})
export class EnginePlayComponent {
  private readonly store = inject(Store);

  readonly theme = input<"light" | "dark">("light");
  readonly rounded = input(false, { transform: booleanAttribute });

  protected readonly isPlaying = this.store.selectSignal(EngineSelectors.getAnimationPlaying);
  /**
   * Names what a click will do, not the current state.
   */
  protected readonly text = computed(() => (this.isPlaying() ? $localize`Pause Animation` : $localize`Play Animation`));

  protected toggle(): void {
    // Read at the moment of the click, so the request is the opposite of what the store holds
    // then: while playing, it is PlayAnimation(false).
    this.store.dispatch(new PlayAnimation(!this.store.selectSnapshot(EngineSelectors.getAnimationPlaying)));
  }
}
