/*
 * Draws a title row with an arrow and lays one button over its whole area. It holds no open state
 * of its own: a click only emits toggle, and the arrow and aria-expanded turn once the parent has
 * changed the open input. The button has no text, so an element with the id view-title has to be
 * on the page to name it.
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
      <app-icon icon="angle-down" class="arrow" [class.closed]="!open()" />
    </div>
    <!-- Beside the title and not around it, so that the title stays a heading for screen readers. -->
    <button type="button" aria-labelledby="view-title" [attr.aria-expanded]="open()" (click)="toggle.emit()"></button>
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
      flex: none;
      color: var(--ink-muted);
      font-size: 0.875rem;
      transition: rotate 0.2s;
    }

    .closed {
      rotate: 180deg;
    }

    button {
      position: absolute;
      inset: 0;
      cursor: pointer;
    }

    button:focus-visible {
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
   * The transform lets a parent write the bare attribute, which arrives as an empty string and
   * counts as true.
   */
  readonly open = input(false, { transform: booleanAttribute });
  /**
   * Without it 40px is only the minimum and a long title makes the row higher; with it the excess
   * is cut off.
   */
  readonly fixed = input(false, { transform: booleanAttribute });
  /**
   * Wins when fixed is set as well, because its rule stands later in the styles: the row is then
   * 24px high, not 40px.
   */
  readonly compact = input(false, { transform: booleanAttribute });

  readonly toggle = output();
}
