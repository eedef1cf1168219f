import { Component, inject } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltipModule } from "@angular/material/tooltip";
import { SetPlaybackSpeed } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";

/** Sets the speed of the chapter's animation. */
@Component({
  selector: "app-view-playback-speed",
  imports: [ButtonComponent, IconComponent, MatMenuModule, MatTooltipModule],
  template: `
    <button
      app-button
      type="button"
      buttonType="ghost"
      buttonSize="lg"
      [rounded]="false"
      matTooltip="Playback Speed"
      i18n-matTooltip
      matTooltipPosition="above"
      [matMenuTriggerFor]="menu"
    >
      <span class="cdk-visually-hidden" i18n>Playback Speed</span>
      <span class="tabular-nums">{{ speed() }}x</span>
      <app-icon icon="angle-up" size="xs" />
    </button>
    <mat-menu #menu="matMenu" yPosition="above">
      @for (item of speeds; track item.speed) {
        <button
          mat-menu-item
          [attr.aria-current]="item.speed === speed() || null"
          (click)="setPlaybackSpeed(item.speed)"
        >
          <span [class.font-bold]="item.speed === speed()">{{ item.label }}</span>
        </button>
      }
    </mat-menu>
  `,
  host: { class: "flex" },
})
export class PlaybackSpeedComponent {
  private readonly store = inject(Store);
  protected readonly speed = this.store.selectSignal(EngineSelectors.getPlaybackSpeed);
  protected readonly speeds = [
    { label: $localize`Normal`, speed: 1 },
    { label: "0.5", speed: 0.5 },
    { label: "0.25", speed: 0.25 },
    { label: "0.1", speed: 0.1 },
  ];

  protected setPlaybackSpeed(speed: number): void {
    this.store.dispatch(new SetPlaybackSpeed(speed));
  }
}
