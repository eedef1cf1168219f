/*
 * Draws the title bar of the drawer and emits an event when pressed. It keeps no open state, so
 * the host has to answer by changing the input. The button's own box holds just the arrow, but its
 * ::after is stretched over the host, which is positioned relative for that purpose; this is also
 * why the focus outline runs around the whole bar.
 */
import { Component, booleanAttribute, input, output } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";

/** The bar on top of the info drawer: all of it is one button, named by the title inside. */
@Component({
  selector: "app-view-drawer-header",
  imports: [IconComponent],
  template: `
    <div class="row" [class.fixed-height]="fixed()" [class.compact]="compact()">
      <div class="title"><ng-content /></div>
      <!-- Lies over the whole bar. Around the title it would take its heading from screen readers. -->
      <button type="button" aria-labelledby="view-title" [attr.aria-expanded]="open()" (click)="toggle.emit()">
        <app-icon icon="angle-down" class="arrow" [class.closed]="!open()" />
      </button>
    </div>
  `,
  host: { class: "relative block" },
  styles: `
    .row {
      display: flex;
      gap: 12px;
      align-items: center;
      max-width: 520px;
      min-height: 40px;
      margin: 0 auto;
      padding: 6px 16px;
      overflow: hidden;
      font-size: 1rem;
      transition:
        min-height 0.15s,
        height 0.15s,
        font-size 0.15s;
    }

    .fixed-height {
      height: 40px;
      font-size: 0.875rem;
    }

    .compact {
      height: 24px;
      min-height: 24px;
      padding-block: 0;
      font-size: 0.75rem;
    }

    .title {
      flex: 1;
      min-width: 0;
    }

    .arrow {
      color: var(--ink-muted);
      font-size: 0.875rem;
      transition: rotate 0.2s;
    }

    .closed {
      rotate: 180deg;
    }

    button {
      flex: none;
      outline: 0;
      cursor: pointer;
    }

    button::after {
      position: absolute;
      inset: 0;
      content: "";
    }

    button:focus-visible::after {
      outline: 2px solid var(--focus);
      outline-offset: -2px;
    }

    @media (prefers-reduced-motion: reduce) {
      .row {
        transition: none;
      }
    }
  `,
})
export class ViewDrawerHeaderComponent {
  /**
   * Sets aria-expanded and the arrow, which points down while open and is turned by 180 degrees
   * while closed.
   */
  readonly open = input(false, { transform: booleanAttribute });
  /**
   * Holds the row at 40px, which is otherwise only its minimum.
   */
  readonly fixed = input(false, { transform: booleanAttribute });
  /**
   * Lowers the row to 24px, including the minimum that would keep it at 40px. Its rule follows the
   * fixed one in the styles, so compact wins when both are set.
   */
  readonly compact = input(false, { transform: booleanAttribute });

  // eslint-disable-next-line @angular-eslint/no-output-native -- the header's only event; its hosts bind it by this name
  readonly toggle = output();
}
