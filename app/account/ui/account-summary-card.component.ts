import { Component } from "@angular/core";

/** A bordered box with the slots `card-header` and `card-content`. */
@Component({
  selector: "app-account-summary-card",
  template: `
    <div class="text-sm font-semibold has-[*]:mb-1.5"><ng-content select="[card-header]" /></div>
    <div class="text-xs leading-relaxed"><ng-content select="[card-content]" /></div>
  `,
  host: { class: "block rounded-md border border-line p-4 break-words" },
})
export class AccountSummaryCardComponent {}
