/*
 * Shows one developer app with its platforms, API key and domains, and reports clicks without
 * changing the selection itself. The parent passes `selected` in and acts on two outputs: one for
 * a click on the card, one for a click on the badge that a selected card carries. Both handlers
 * stop the event, so one click leads to one output.
 */
import { Component, booleanAttribute, computed, input, output } from "@angular/core";
import { AppPlatformType, type DeveloperApp } from "@app/core/records/auth.records";
import { BadgeComponent } from "@app/ui/feedback/badge.component";

/** The card of one developer app. A click anywhere selects it; for the keyboard, its name is a button. */
@Component({
  selector: "app-account-app",
  imports: [BadgeComponent],
  template: `
    <div class="flex min-h-6 items-center justify-between gap-3">
      <button
        type="button"
        class="min-w-0 cursor-pointer truncate rounded-sm font-semibold"
        [attr.aria-pressed]="selected()"
      >
        {{ app().app_name }}
      </button>
      @if (selected()) {
        <button type="button" class="flex cursor-pointer rounded-full" (click)="handleAppToggleClick($event)">
          <app-badge theme="blue" icon="circle-check" label="Default" i18n-label />
        </button>
      }
    </div>
    <p class="text-xs text-ink-muted">{{ formatPlatforms() }}</p>
    <dl class="mt-3 grid text-xs" [class]="compact() ? '[&_dd+dt]:mt-2' : 'grid-cols-[20%_80%] gap-y-1.5'">
      <dt class="text-ink-muted" i18n>API Key</dt>
      <dd class="cursor-text font-mono break-all">{{ app().app_apikey }}</dd>
      <dt class="text-ink-muted">{{ formatPlatformTypes() }}</dt>
      <dd class="break-words">{{ formatDomains() }}</dd>
    </dl>
  `,
  host: {
    class: "block cursor-pointer rounded-md border transition-colors",
    "[class]": "selected() ? 'border-blue-600 ring-1 ring-blue-600' : 'border-line hover:border-gray-400'",
    "[class.p-3]": "compact()",
    "[class.p-4]": "!compact()",
    "(click)": "handleSelectAppClick($event)",
  },
})
export class AccountAppComponent {
  readonly app = input.required<DeveloperApp>();
  /**
   * `booleanAttribute` lets the bare attribute count as true, so `selected` works in a template
   * without a binding.
   */
  readonly selected = input(false, { transform: booleanAttribute });
  readonly compact = input(false, { transform: booleanAttribute });
  readonly appSelected = output<DeveloperApp>();
  /** The "Default" badge was clicked. */
  readonly appToggleSelected = output<DeveloperApp>();

  /**
   * Without a platform list the whole chain gives undefined, and the line shows as blank.
   */
  protected readonly formatPlatforms = computed(() =>
    this.app()
      .app_platform?.map(({ display_name }) => display_name)
      .join(", "),
  );
  protected readonly formatDomains = computed(() =>
    this.app()
      .app_domains?.map(({ value }) => value)
      .join(", "),
  );
  /**
   * The label follows the platforms in their order: a web platform followed by a mobile one gives
   * "Domains, API Bundle IDs".
   */
  protected readonly formatPlatformTypes = computed(() =>
    this.app()
      .app_platform?.map(({ type }) =>
        type === AppPlatformType.Mobile ? $localize`API Bundle IDs` : $localize`Domains`,
      )
      .join(", "),
  );

  /**
   * Bound to the host, so it also receives clicks on the name button, which has no handler of its
   * own. Pressing Enter or Space there produces a click that bubbles up to here; stopping it at
   * the button would take selection away from keyboard users.
   */
  protected handleSelectAppClick(event: Event): void {
    event.stopPropagation();
    this.appSelected.emit(this.app());
  }

  protected handleAppToggleClick(event: Event): void {
    // The badge lies inside the host. Without this the click would go on to `handleSelectAppClick`
    // and emit `appSelected` as well.
    event.stopPropagation();
    this.appToggleSelected.emit(this.app());
  }
}
