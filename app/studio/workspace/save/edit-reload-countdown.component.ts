/*
 * Shows a full-screen layer with a message and a progress display while the edit page waits for
 * its reload. It neither counts nor reloads: the parent raises count, and the template sets it
 * against total. The focus trap holds Tab within the layer, and keys pressed on the message don't
 * bubble to handlers further up.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import { Component, input } from "@angular/core";
import { ProgressComponent } from "@app/ui/feedback/progress.component";

/** Time that the server is given to copy content states. */
export const RELOAD_SECONDS = 90;

/** Covers the edit page until it reloads. */
@Component({
  selector: "app-edit-reload-countdown",
  imports: [CdkTrapFocus, ProgressComponent],
  template: `
    <div class="flex size-100 flex-col justify-center gap-4 text-center" cdkTrapFocus cdkTrapFocusAutoCapture>
      <app-progress theme="light" size="large" [total]="total" [value]="count()" />
      <p class="font-semibold outline-0" role="status" tabindex="0" (keydown)="$event.stopPropagation()" i18n>
        Duplicating states on the server.
      </p>
      <small class="text-xs" i18n
        >This page will automatically reload in 90 seconds. You may reload it sooner at your own risk, however it's
        possible not all states will have completed duplicating.</small
      >
    </div>
  `,
  host: { class: "fixed inset-0 z-50 flex items-center justify-center bg-black/75 text-white backdrop-blur-sm" },
})
export class EditReloadCountdownComponent {
  /** Seconds elapsed. */
  readonly count = input(0);

  /**
   * A field, because a template reads class members and not module constants.
   */
  protected readonly total = RELOAD_SECONDS;
}
