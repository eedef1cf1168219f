/*
 * Manages a team's join domains next to a text field that the parent form owns. The list is loaded
 * on creation, and the component gives the field a local check for form and duplicates and a
 * remote one for forbidden domains. Adding sends the text and reloads the list on success, while
 * removing takes the entry out of a local copy. The loading, adding and removing flags from the
 * store keep these operations from overlapping.
 */
import { Component, type OnInit, inject, input, linkedSignal, signal } from "@angular/core";
import { type FormControl, type ValidationErrors, ReactiveFormsModule } from "@angular/forms";
import { MessageService } from "@app/core/events/message.service";
import { injectRequest } from "@app/core/events/inject-request";
import { injectLoadFailed } from "@app/core/events/load-failed";
import { getServiceMessage } from "@app/core/http/service-message";
import type { JoinDomain } from "@app/core/records/team.records";
import * as Teams from "@app/teams/organizations.actions";
import { OrganizationsService } from "@app/teams/organizations.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { type Observable, catchError, map, of, switchMap, timer } from "rxjs";
import { isDomain } from "./team-form";

/**
 * Milliseconds without typing before the service is asked about a domain.
 */
const CHECK_DELAY = 300;

/** Lists, adds and removes the e-mail domains whose users may ask to join the team. */
@Component({
  selector: "app-team-join-domains",
  imports: [ButtonComponent, IconComponent, InputDirective, LoadFailedComponent, ReactiveFormsModule, SpinnerComponent],
  template: `
    @let field = control();
    <div class="flex gap-2">
      <input
        appInput
        class="min-w-0"
        placeholder="e.g. example.com"
        i18n-placeholder
        aria-label="Email domain"
        i18n-aria-label
        autocapitalize="off"
        spellcheck="false"
        aria-describedby="team-domain-help"
        [attr.aria-invalid]="field.invalid"
        [formControl]="field"
        (keydown.enter)="$event.preventDefault(); handleAddDomainClick()"
      />
      <button
        type="button"
        app-button
        buttonType="primary"
        buttonSize="lg"
        [disabled]="!canAdd()"
        (click)="handleAddDomainClick()"
      >
        @if (field.pending || adding()) {
          <app-spinner size="sm" color="white" />
        }
        <ng-container i18n>Add Domain</ng-container>
      </button>
    </div>
    <p id="team-domain-help" class="mt-1 text-xs text-red-700" aria-live="polite">
      @if (field.errors?.["invalidDomainPattern"]) {
        <ng-container i18n>Please enter a valid domain format.</ng-container>
      } @else if (field.errors?.["duplicateDomain"]) {
        <ng-container i18n>You've already added this domain.</ng-container>
      } @else if (field.errors?.["forbiddenDomain"]) {
        <ng-container i18n>You cannot use this domain.</ng-container>
      }
    </p>
    @if (loadFailed() && !loading()) {
      <app-load-failed class="mt-2" (retry)="load()" />
    }
    <ul class="mt-2 divide-y divide-line">
      @for (domain of joinDomains(); track domain.join_domain_id) {
        <li class="flex items-center justify-between gap-3 py-1">
          <span class="truncate">{{ domain.email_domain }}</span>
          <button
            type="button"
            app-button
            buttonType="ghost"
            square
            [attr.aria-label]="getRemoveLabel(domain)"
            [disabled]="removing() || loading()"
            (click)="handleRemoveDomainClick(domain)"
          >
            @if (domain.join_domain_id === domainIdToRemove()) {
              <app-spinner size="sm" color="blue" />
            } @else {
              <app-icon icon="trash" />
            }
          </button>
        </li>
      }
    </ul>
  `,
  host: { class: "block" },
})
export class TeamJoinDomainsComponent implements OnInit {
  /** The field of the domain to add. It belongs to the team form; this component gives it its validators. */
  readonly control = input.required<FormControl<string>>();

  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly organizationsService = inject(OrganizationsService);
  protected readonly loadFailed = injectLoadFailed(Teams.GetJoinDomainsSuccess, Teams.GetJoinDomainsError);
  protected readonly loading = select(OrganizationsState.getLoadingJoinDomains);
  protected readonly adding = select(OrganizationsState.getAddingJoinDomains);
  protected readonly removing = select(OrganizationsState.getRemovingJoinDomains);
  /**
   * A writable copy that follows the store: a removal edits it directly, and the next list from
   * the store replaces it.
   */
  protected readonly joinDomains = linkedSignal(select(OrganizationsState.getJoinDomains));
  /**
   * Marks the row that shows the spinner; undefined while nothing is being removed.
   */
  protected readonly domainIdToRemove = signal<number | undefined>(undefined);

  constructor() {
    // Field initializers run before this body, so `loadFailed` is already set up when the first
    // request goes out.
    this.load();
  }

  /**
   * A required input can't be read in the constructor, so the validators are attached here.
   * Angular starts the asynchronous one only after the other has passed, so malformed or duplicate
   * domains aren't sent to the service.
   */
  ngOnInit(): void {
    this.control().setValidators(({ value }) => this.checkDomain(value));
    this.control().setAsyncValidators(({ value }) => this.checkDomainAllowed(value));
  }

  protected load(): void {
    this.store.dispatch(new Teams.GetJoinDomains());
  }

  protected getRemoveLabel({ email_domain }: JoinDomain): string {
    return $localize`Remove ${email_domain}:domain:`;
  }

  protected canAdd(): boolean {
    // A control with a running check is pending, not valid, so adding has to wait for the answer.
    // The first test is needed because an empty field passes both validators.
    return !!this.control().value && this.control().valid && !this.loading() && !this.adding() && !this.removing();
  }

  protected async handleAddDomainClick(): Promise<void> {
    // The Enter key reaches this method even while the button is disabled.
    if (!this.canAdd()) return;
    this.messages.hide();
    const field = this.control();
    // Kept before the reset, which empties the field at once so that the next domain can be typed.
    const domain = field.value;
    field.reset();
    const { succeeded, failure, error } = await this.request(
      new Teams.PostJoinDomains([domain]),
      Teams.PostJoinDomainsSuccess,
      Teams.PostJoinDomainsFail,
    );
    // The list is fetched again rather than extended here, because removing an entry needs the id
    // that comes with it.
    if (succeeded) return this.load();
    // Gives the text back for another try, unless the user has typed something else in the
    // meantime.
    if (!field.value) field.setValue(domain);
    // A request that ends as neither a success nor a failure shows no message.
    if (failure)
      void this.messages.show(getServiceMessage(error) || $localize`There was an error adding the email domain.`);
  }

  protected async handleRemoveDomainClick({ join_domain_id: id }: JoinDomain): Promise<void> {
    // One removal at a time, as `domainIdToRemove` has room for a single row.
    if (this.removing()) return;
    this.messages.hide();
    this.domainIdToRemove.set(id!);
    const { succeeded, failure } = await this.request(
      new Teams.DeleteJoinDomains([id!]),
      Teams.DeleteJoinDomainsSuccess,
      Teams.DeleteJoinDomainsFail,
    );
    // Cleared after either outcome, so that the row gets its trash icon back if it stays.
    this.domainIdToRemove.set(undefined);
    if (succeeded) this.removeDomain(id!);
    else if (failure) void this.messages.show($localize`There was an error removing the email domain.`);
  }

  private removeDomain(id: number): void {
    this.joinDomains.update((domains) => domains.filter(({ join_domain_id }) => join_domain_id !== id));
    // The form doesn't notice changes to the list. If the removed domain is also in the field, its
    // duplicate error would stay until the next keystroke without this new check.
    this.control().updateValueAndValidity();
  }

  /**
   * An empty field counts as valid and shows no error. When either test fails both keys are
   * returned, and the template goes by their values: `{ invalidDomainPattern: false,
   * duplicateDomain: true }` shows the duplicate message.
   */
  private checkDomain(domain: string): ValidationErrors | null {
    const invalidDomainPattern = !!domain && !isDomain(domain);
    const duplicateDomain = this.joinDomains().some(({ email_domain }) => email_domain === domain);
    return invalidDomainPattern || duplicateDomain ? { invalidDomainPattern, duplicateDomain } : null;
  }

  /** A check that fails counts as passed: the web service checks again when the domain is added. */
  private checkDomainAllowed(domain: string): Observable<ValidationErrors | null> {
    if (!domain) return of(null);
    // Angular drops the running check when the value changes, so the timer acts as a debounce:
    // typing three letters within 300 ms leads to one request, for the last text. One domain is
    // sent, so the first element of the reply is its answer.
    return timer(CHECK_DELAY).pipe(
      switchMap(() => this.organizationsService.checkJoinDomains([domain])),
      map(([isForbidden]) => (isForbidden ? { forbiddenDomain: true } : null)),
      catchError(() => of(null)),
    );
  }
}
