/*
 * Opens as a welcome card, where the user can choose the input device, start the tour or decline
 * it, and then gives way to the steps for that device. Which of these appears depends on two
 * values in the store: the tutorial's page index tells whether the tour has started, and the input
 * mode picks the touch steps or the desktop ones. The methods here only pass the user's choices
 * on, and the view follows when the store changes. The dialog lets pointer events through to the
 * model behind it, because the user has to practise on that; controls that need clicks switch them
 * on again for themselves.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import { Component, computed, inject } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { InputMode } from "@app/core/records/input-mode";
import { mayTakeFocus } from "@app/core/util/may-take-focus";
import { AnimationPresets } from "@app/ui/animation-presets";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { closeOnBack } from "@app/core/view/cover-history";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { ViewTourDesktopComponent } from "./view-tour-desktop.component";
import { ViewTourMobileComponent } from "./view-tour-mobile.component";

/** Teaches how to rotate, zoom, pan and explore the model, in the 3D view itself. */
@Component({
  selector: "app-view-tour",
  imports: [
    ButtonComponent,
    CdkTrapFocus,
    IconComponent,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    ViewTourDesktopComponent,
    ViewTourMobileComponent,
  ],
  template: `
    <div
      class="pointer-events-none fixed inset-0 z-50 flex justify-center p-4"
      role="dialog"
      aria-label="Getting Started Tutorial"
      i18n-aria-label
      cdkTrapFocus
      [cdkTrapFocusAutoCapture]="takesFocus"
      [class]="tourStarted() ? 'items-end pb-6' : 'items-center'"
    >
      <div
        class="theme-dark w-full max-w-lg rounded-lg bg-gray-900/90 text-white shadow-popup backdrop-blur-sm"
        [animate.enter]="presets.slideTransition"
      >
        @if (!tourStarted()) {
          <div class="flex flex-col items-center gap-4 px-6 py-8 text-center sm:px-10">
            <h1 class="text-xl font-semibold" i18n>Getting Started</h1>
            <p class="leading-relaxed">
              <ng-container i18n
                >Welcome! This tutorial will teach you how to navigate and explore in 3D using your</ng-container
              >&ngsp;
              <button
                type="button"
                class="pointer-events-auto inline-flex cursor-pointer items-center gap-1.5 border-b border-dashed border-white/60 font-semibold hover:border-white"
                [attr.aria-label]="inputModeText()"
                [matMenuTriggerFor]="inputMenu"
              >
                {{ inputModeText() }} <app-icon icon="chevron-down" size="xs" />
              </button>
            </p>
            <div class="pointer-events-auto mt-2 flex flex-wrap justify-center gap-3">
              <button
                app-button
                buttonType="secondary"
                buttonTheme="dark"
                buttonSize="lg"
                aria-label="No, Thanks."
                i18n-aria-label
                (click)="close()"
                i18n
              >
                No, Thanks
              </button>
              <button app-button buttonType="primary" buttonSize="lg" (click)="start()" i18n>Start Tutorial</button>
            </div>
          </div>
        } @else if (inputMode() === InputMode.Touch) {
          <app-view-tour-mobile />
        } @else {
          <app-view-tour-desktop />
        }
      </div>
    </div>
    <mat-menu #inputMenu="matMenu">
      @for (mode of modes; track mode) {
        <button mat-menu-item (click)="setInputMode(mode)">{{ modeTexts[mode] }}</button>
      }
    </mat-menu>
  `,
  host: { "(window:keyup.escape)": "close()" },
})
export class ViewTourComponent {
  private readonly store = inject(Store);
  private readonly viewService = inject(ViewService);

  /**
   * Read once on creation, as it only decides whether the focus trap takes the focus when the
   * dialog opens.
   */
  protected readonly takesFocus = mayTakeFocus();
  protected readonly presets = AnimationPresets;
  /**
   * The template can reach only members of the class, so the enum is repeated here for its
   * comparison with Touch.
   */
  protected readonly InputMode = InputMode;
  /**
   * The choices in the menu, in this order. A new mode has to be added here as well as to the
   * texts.
   */
  protected readonly modes = [InputMode.Mouse, InputMode.Touch];
  /**
   * The Record type demands a text for each input mode, so a mode without one fails to compile.
   */
  protected readonly modeTexts: Record<InputMode, string> = {
    [InputMode.Mouse]: $localize`mouse, trackpad, or keyboard`,
    [InputMode.Touch]: $localize`touchscreen`,
  };

  protected readonly inputMode = this.store.selectSignal(ViewState.getInputMode);
  protected readonly inputModeText = computed(() => this.modeTexts[this.inputMode()]);
  private readonly tutorial = this.store.selectSignal(ViewState.getTutorial);
  /**
   * An index of -1 means the welcome card; from 0 on, a step is showing. The steps register their
   * page count only once they are rendered, so this must not wait for a page size.
   */
  protected readonly tourStarted = computed(() => this.tutorial().pageIndex > -1);

  constructor() {
    // Opening the dialog is enough to mark the tutorial as seen, even if the user declines it.
    this.store.dispatch(new ViewActions.TutorialSeen(true));
    // Going back closes the tour through the same method as Escape and the button that declines
    // it.
    closeOnBack(() => this.close());
  }

  /**
   * The desktop steps are the fallback: only Touch selects the other ones. The menu is offered on
   * the welcome card alone, so the choice is made before the first step.
   */
  protected setInputMode(mode: InputMode): void {
    this.store.dispatch(new ViewActions.SetInputMode(mode));
  }

  /**
   * Leaves the welcome card once the store reports an index above -1. Only then are the steps
   * created, and they in turn report how many pages there are.
   */
  protected start(): void {
    this.store.dispatch(new ViewActions.StartTutorial(false));
  }

  protected close(): void {
    this.viewService.toggleTutorial(false);
  }
}
