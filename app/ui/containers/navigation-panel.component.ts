/*
 * Shows a titled section whose body is in the DOM only while it is open. A click or Enter on the
 * labelled header reaches `handleToggle`, which flips `shown`, and that signal drives the arrow,
 * the ARIA state and the body. Opening and closing run one keyframe animation forwards and in
 * reverse, with Angular holding the leaving element until it ends.
 */
import { Component, booleanAttribute, input, linkedSignal } from "@angular/core";
import { IconComponent } from "../icon.component";

/** A section of a navigation column; with a label and `collapsible` its title opens and closes it. */
@Component({
  selector: "app-navigation-panel",
  imports: [IconComponent],
  template: `
    <div
      class="border-b border-line"
      [class.navigation-panel--open]="shown()"
      [class.navigation-panel--collapsible]="collapsible()"
    >
      @if (showHeader()) {
        @if (label(); as text) {
          <div
            class="flex min-h-12 items-center justify-between gap-2 px-5 text-sm font-semibold -outline-offset-2 select-none"
            role="button"
            tabindex="0"
            aria-description="Toggle Panel"
            i18n-aria-description
            [class.cursor-default]="!collapsible()"
            [attr.aria-expanded]="shown()"
            (click)="handleToggle()"
            (keyup.enter)="handleToggle()"
          >
            {{ text }}
            @if (collapsible()) {
              <app-icon
                class="transition-transform duration-150"
                icon="angle-right"
                [class.rotate-90]="shown()"
                [class.rtl:rotate-180]="!shown()"
              />
            }
          </div>
        } @else {
          <div class="flex w-full"><ng-content select="[app-navigation-panel-title]" /></div>
        }
      }
      @if (shown()) {
        <div
          class="grid grid-rows-[1fr]"
          [attr.aria-hidden]="!shown()"
          [animate.enter]="'navigation-panel-open'"
          [animate.leave]="'navigation-panel-close'"
        >
          <div class="min-h-0 overflow-hidden" [class.pb-6]="bottomPadding()"><ng-content /></div>
        </div>
      }
    </div>
  `,
  styles: `
    .navigation-panel-open {
      animation: navigation-panel 250ms ease-in-out;
    }

    .navigation-panel-close {
      animation: navigation-panel 250ms ease-in-out reverse;
    }

    @keyframes navigation-panel {
      from {
        grid-template-rows: 0fr;
      }
    }
  `,
  host: { class: "block" },
})
export class NavigationPanelComponent {
  /**
   * Without a label, or with an empty one, the projected title takes the header's place; it has no
   * click handler here, so the section then follows `open` alone.
   */
  readonly label = input<string>();
  readonly collapsible = input(false, { transform: booleanAttribute });
  /**
   * A toggle by the user isn't written back here. It lasts until this input changes, and binding
   * the same value again doesn't undo it.
   */
  readonly open = input(true, { transform: booleanAttribute });
  /**
   * False hides the label and the projected title alike.
   */
  readonly showHeader = input(true, { transform: booleanAttribute });
  readonly bottomPadding = input(true, { transform: booleanAttribute });

  /** Starts from `open` and follows its later changes. */
  protected readonly shown = linkedSignal(() => this.open());

  /**
   * The labelled header calls this even when the panel isn't collapsible, so the check here is
   * what keeps a fixed section open.
   */
  handleToggle(): void {
    if (this.collapsible()) this.shown.update((shown) => !shown);
  }
}
