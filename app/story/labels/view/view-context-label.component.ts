/*
 * Shows the name of one node above the buttons that act on it. The parent passes in the node id
 * and the title, while the shown state is derived from the store's view graph, so the toggle's
 * caption follows the store and not the last click. Changes to the node go through `NodeService`;
 * closing dispatches an action, since the component keeps no open or closed flag of its own.
 */
import { Component, computed, inject, input, LOCALE_ID } from "@angular/core";
import { Store } from "@ngxs/store";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { NodeService } from "@app/engine/nodes/node.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { AudioPlayerDirective } from "@app/media/audio-player.directive";
import { canReadAloud } from "@app/media/text-to-speech";
import { RemoveContextLabel } from "../labels.actions";

/** The context label of an AR session: the clicked node's name and its actions. */
@Component({
  selector: "app-view-context-label",
  imports: [AudioPlayerDirective, ButtonComponent, IconComponent],
  template: `
    <header class="flex items-center gap-1">
      @if (isSpoken) {
        <button
          #player="audioPlayer"
          appAudioPlayer
          app-button
          buttonType="ghost"
          square
          type="button"
          [audioText]="title()"
          [audioLocale]="locale"
          [disabled]="player.loading()"
          [attr.aria-label]="player.playing() ? pauseName : playName"
          (click)="player.replay()"
        >
          <app-icon icon="volume-up" />
        </button>
      }
      <span class="min-w-0 flex-1 font-semibold wrap-break-word">{{ title() }}</span>
      <button app-button buttonType="ghost" square type="button" aria-label="Close" i18n-aria-label (click)="close()">
        <app-icon icon="times" />
      </button>
    </header>
    <div class="mt-2 grid grid-cols-3 gap-2">
      <button app-button buttonType="secondary" type="button" (click)="handleToggleShownClick(nodeId(), nodeShown())">
        @if (nodeShown()) {
          <ng-container i18n>Hide</ng-container>
        } @else {
          <ng-container i18n>Show</ng-container>
        }
      </button>
      <button app-button buttonType="secondary" type="button" (click)="nodeService.fade([nodeId()])" i18n>Fade</button>
      <button app-button buttonType="secondary" type="button" (click)="nodeService.hideInverse([nodeId()])" i18n>
        Isolate
      </button>
    </div>
  `,
  host: { class: "theme-light block w-72 max-w-full rounded bg-white p-3 text-sm shadow-popup" },
})
export class ViewContextLabelComponent {
  /**
   * A required input can't be read before the parent has bound it. `nodeShown` reads it inside a
   * lazy `computed`, so creating the fields doesn't touch it.
   */
  readonly nodeId = input.required<string>();
  readonly title = input("");

  private readonly store = inject(Store);
  protected readonly nodeService = inject(NodeService);
  protected readonly isSpoken = canReadAloud();
  protected readonly locale = inject(LOCALE_ID);
  protected readonly playName = $localize`Play Audio`;
  protected readonly pauseName = $localize`Pause Audio`;
  private readonly viewGraph = this.store.selectSignal(EngineSelectors.getViewGraph);
  /**
   * A node that the graph doesn't hold, or whose "shown" is unset, counts as hidden, and the
   * button then offers Show.
   */
  protected readonly nodeShown = computed(() => this.viewGraph().nodes.get(this.nodeId())?.boolState["shown"] === true);

  /**
   * `nodeShown` is the state from before the click, so its opposite is what gets requested.
   */
  protected handleToggleShownClick(nodeId: string, nodeShown: boolean): void {
    this.nodeService.show(!nodeShown, nodeId);
    // Tests the argument and not the signal, which the call above may already have changed.
    // Showing a node leaves the label open.
    if (nodeShown) this.close();
  }

  protected close(): void {
    this.store.dispatch(new RemoveContextLabel());
  }
}
