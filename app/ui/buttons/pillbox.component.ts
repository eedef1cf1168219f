import { Component, ViewEncapsulation, input } from "@angular/core";

type Orientation = "horizontal" | "vertical";

/** A floating box of buttons, such as the tools over the 3D view. Draws nothing while it is empty. */
@Component({
  selector: "app-pillbox",
  template: `<div
    class="pillbox theme-light"
    role="group"
    [class.vertical]="orientation() === 'vertical'"
    [attr.aria-label]="name()"
  >
    <ng-content />
  </div>`,
  host: { class: "inline-block align-top" },
  styles: `
    .pillbox {
      display: flex;
      overflow: clip;
      border: 1px solid #d4d9e3;
      border-radius: 4px;
      background: rgb(255 255 255 / 0.95);
      box-shadow: var(--shadow-card);
      /* Usable in a layer that lets the pointer through to the 3D view. */
      pointer-events: auto;
      transition:
        background-color 0.1s,
        box-shadow 0.1s;
    }

    .pillbox:hover {
      background: #fff;
    }

    .vertical {
      flex-direction: column;
      align-items: center;
    }

    .pillbox:not(:has(> *)) {
      border: 0;
      box-shadow: none;
    }
  `,
})
export class PillboxComponent {
  readonly orientation = input<Orientation>("horizontal");
  /** Name of the group for screen readers. */
  readonly name = input<string>();
}

/** A line between the buttons of a pillbox. */
@Component({
  selector: "app-pillbox-divider",
  template: "",
  host: { class: "app-pillbox-divider", role: "separator", "[class.vertical]": "orientation() === 'vertical'" },
  encapsulation: ViewEncapsulation.None,
  styles: `
    .app-pillbox-divider {
      align-self: stretch;
      width: 1px;
      background: #d4d9e3;
    }

    .app-pillbox-divider.vertical {
      width: auto;
      height: 1px;
    }
  `,
})
export class PillboxDividerComponent {
  /** Of the pillbox; the line runs across it. */
  readonly orientation = input<Orientation>("horizontal");
}
