/*
 * Shows a warning with a retry button and leaves the loading itself to the host, which hears of a
 * press through the `retry` output. Content placed inside the element replaces the default
 * sentence.
 */
import { Component, computed, input, output } from "@angular/core";
import { ButtonComponent } from "../buttons/button.component";
import { AlertComponent } from "./alert.component";

/** Stands in for a list, or for what its content names, that couldn't be loaded. */
@Component({
  selector: "app-load-failed",
  imports: [AlertComponent, ButtonComponent],
  template: `
    <app-alert type="warning" [size]="size()">
      <ng-content
        ><ng-container i18n
          >This list couldn't be loaded. Check your connection, then try again.</ng-container
        ></ng-content
      >
      <button
        app-button
        action
        type="button"
        buttonType="secondary"
        [buttonSize]="buttonSize()"
        (click)="retry.emit()"
        i18n
      >
        Try again
      </button>
    </app-alert>
  `,
  host: { class: "block" },
})
export class LoadFailedComponent {
  readonly size = input<"sm" | "lg">("lg");
  readonly retry = output();

  /**
   * The two scales differ: an "lg" alert gets an "md" button, while "sm" stays "sm".
   */
  protected readonly buttonSize = computed(() => (this.size() === "sm" ? "sm" : "md"));
}
