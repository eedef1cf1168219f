/*
 * Takes the user through joining a team: it loads the join requests, shows the pending one if
 * there is one, and otherwise loads the teams they may ask to join. Loading is a chain of store
 * actions, whose success and error actions come back to handlers registered in the constructor.
 * Sending and cancelling a request are awaited instead, and report failures as messages. The
 * pending request and the team list are kept in two signals, from which the texts and the visible
 * parts are computed.
 */
import { NgTemplateOutlet } from "@angular/common";
import {
  Component,
  type OnInit,
  booleanAttribute,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
} from "@angular/core";
import { GetUserProfile } from "@app/auth/auth.actions";
import { MessageService } from "@app/core/events/message.service";
import { injectFollow } from "@app/core/events/follow";
import { injectRequest } from "@app/core/events/inject-request";
import { injectLoadFailed } from "@app/core/events/load-failed";
import { isOutdated } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import type { JoinRequest, OrganizationSummary } from "@app/core/records/team.records";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { HtmlComponent } from "@app/ui/html.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import * as Users from "../users.actions";
import { UsersState } from "../users.state";

/** A team as its card shows it. */
export interface DisplayOrganization {
  id: number;
  name: string;
  logoUrl?: string;
  members: string;
}

/**
 * Turns a server record into what a card needs. A missing or empty logo address becomes undefined,
 * so the sorting below treats both as no logo. A count of 1 gets its own text; 0 and 5 give "0
 * members" and "5 members".
 */
export function createDisplayOrganization(team: OrganizationSummary): DisplayOrganization {
  const count = team.users_count;
  return {
    id: team.organization_id,
    name: team.organization_name,
    logoUrl: team.group_logos?.default || undefined,
    members: count === 1 ? $localize`1 member` : $localize`${count}:count: members`,
  };
}

/** Teams with a logo come first. */
function createRequestOrganizations(teams: readonly OrganizationSummary[]): DisplayOrganization[] {
  // A team without a logo counts as 1 and one with a logo as 0, so A (none), B (logo), C (none), D
  // (logo) becomes B, D, A, C. The sort is stable, which keeps the given order within both groups,
  // and it works on the new array from map(), so the readonly input stays as it was.
  return teams.map(createDisplayOrganization).sort((a, b) => Number(!a.logoUrl) - Number(!b.logoUrl));
}

/** Lists the teams that accept the user's e-mail domain, sends a join request, and shows or cancels a pending one. */
@Component({
  selector: "app-team-join",
  imports: [ButtonComponent, HtmlComponent, IconComponent, LoadFailedComponent, NgTemplateOutlet, SpinnerComponent],
  templateUrl: "./team-join.component.html",
  host: { class: "block", "[class.text-gray-900]": "theme() === 'light'" },
})
export class TeamJoinComponent implements OnInit {
  readonly readonly = input(false, { transform: booleanAttribute });
  /** Shows only the first team until asked for the rest, without frames and member counts. */
  readonly compact = input(false, { transform: booleanAttribute });
  /** "light" fixes a dark text colour; "dark" inherits the host's. */
  readonly theme = input<"light" | "dark">("dark");
  /** When given, these are listed and nothing is requested. */
  readonly organizations = input<readonly OrganizationSummary[]>([]);
  /** Markdown above a pending request. */
  readonly joinRequestText = input("");
  /** Markdown above the list of teams. */
  readonly requestOrganizationsText = input(
    $localize`It looks like some of your teammates are already using the Kestrovane Xandu.`,
  );

  /**
   * Emits undefined when the requests have loaded and none is pending, so the host can tell that
   * from a load still under way.
   */
  readonly pendingJoinRequestSuccess = output<JoinRequest | undefined>();
  readonly requestOrganizationsSuccess = output<DisplayOrganization[]>();
  /** A load ended without an answer; the host should offer its other ways on. */
  readonly loadFailed = output();

  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly messages = inject(MessageService);
  private readonly requestsFailed = injectLoadFailed(Users.GetJoinRequestsSuccess, Users.GetJoinRequestsError);
  private readonly teamsFailed = injectLoadFailed(
    Users.GetEligibleJoinOrganizationsSuccess,
    Users.GetEligibleJoinOrganizationsError,
  );
  protected readonly requesting = this.store.selectSignal(UsersState.getRequesting);
  protected readonly pendingJoinRequest = signal<JoinRequest | undefined>(undefined);
  /**
   * Linked and not computed, because it has two sources: it starts from the input, and the loaded
   * teams overwrite it. A new input value replaces the list again.
   */
  protected readonly requestOrganizations = linkedSignal(() => createRequestOrganizations(this.organizations()));
  /**
   * Follows `compact` until the user toggles it; a later change of `compact` discards that choice.
   */
  protected readonly showAllOrganizations = linkedSignal(() => !this.compact());
  /** Given teams are shown whatever becomes of other screens' requests. */
  protected readonly hasFailed = computed(
    () => !this.organizations().length && (this.requestsFailed() || (this.teamsFailed() && !this.showPendingRequest())),
  );

  protected readonly pendingJoinOrganization = computed(() => {
    const request = this.pendingJoinRequest();
    return request && createDisplayOrganization(request.request_organization);
  });
  /** Plain text, never Markdown: strangers choose the team's name. */
  protected readonly defaultJoinRequestText = computed(() => {
    // Without a pending request there is no name, and the sentence falls back to the bare word
    // "team".
    const name = this.pendingJoinOrganization()?.name;
    const team = name ? $localize`${name}:name: team` : $localize`team`;
    return $localize`Your request to join the ${team}:team: is pending approval from a team administrator. It will automatically expire in 14 days if not approved.`;
  });
  /**
   * An undefined end makes slice() return the whole list. Otherwise only the first team is left,
   * which has a logo if any team has one.
   */
  protected readonly shownOrganizations = computed(() =>
    this.requestOrganizations().slice(0, this.showAllOrganizations() ? undefined : 1),
  );
  protected readonly showToggle = computed(() => this.compact() && this.requestOrganizations().length > 1);
  /**
   * `hasFailed` can refer to this later field because a computed runs its function only when it is
   * read, not when it is declared.
   */
  protected readonly showPendingRequest = computed(() => !!this.pendingJoinRequest());
  protected readonly showRequestOrganizations = computed(
    () => !this.showPendingRequest() && this.requestOrganizations().length > 0,
  );
  protected readonly toggleText = computed(() =>
    this.showAllOrganizations() ? $localize`Show less` : this.showMoreText(),
  );
  private readonly showMoreText = computed(() => {
    // All teams but the first are hidden: 2 teams give "Show 1 more team" and 4 give "Show 3 more
    // teams". The toggle requires more than one team, so the number is at least 1 whenever it is
    // offered.
    const hidden = this.requestOrganizations().length - 1;
    return hidden === 1 ? $localize`Show 1 more team` : $localize`Show ${hidden}:count: more teams`;
  });

  constructor() {
    // The handlers are registered before ngOnInit sends the first request, so its answer finds
    // them in place.
    this.initEventListeners();
  }

  ngOnInit(): void {
    // Inputs aren't bound yet in the constructor, so this check has to wait until here.
    if (!this.organizations().length) this.load();
  }

  protected load(): void {
    // Asks for the join requests only. The teams follow from the success handler, and only if no
    // request is pending.
    this.store.dispatch(new Users.GetJoinRequests());
  }

  protected async handleRequestJoinClick({ id }: DisplayOrganization): Promise<void> {
    // Joining and cancelling check the same flag, so neither can start while a request is under
    // way.
    if (this.requesting()) return;
    this.messages.hide();
    const { failure, error } = await this.request(
      new Users.PostJoinRequest(id),
      Users.PostJoinRequestSuccess,
      Users.PostJoinRequestError,
    );
    // The service's own message comes first; the general text is used when there is none.
    if (failure)
      void this.messages.show(getServiceMessage(error) || $localize`There was an error with making this request.`);
  }

  protected async handleCancelJoinClick(): Promise<void> {
    if (this.requesting()) return;
    // Needs a pending request, as its key is read without a check. The outcomes below are tested
    // in order: an outdated request has to be recognised before the general failure, or the user
    // would get an error message instead of reloaded data.
    const { succeeded, failure, error } = await this.request(
      new Users.DeleteJoinRequest(this.pendingJoinRequest()!.join_request_key),
      Users.DeleteJoinRequestSuccess,
      Users.DeleteJoinRequestError,
    );
    if (succeeded) void this.messages.show($localize`Join request successfully cancelled.`);
    // Accepted meanwhile, when the profile names the team, or cancelled in another tab.
    else if (isOutdated(error)) this.store.dispatch([new GetUserProfile(), new Users.GetJoinRequests()]);
    else if (failure) void this.messages.show($localize`There was an error with cancelling the request.`);
  }

  protected toggleShowAllOrganizations(): void {
    this.showAllOrganizations.update((showsAll) => !showsAll);
  }

  private handleGetJoinRequestsSuccess(requests: JoinRequest[]): void {
    const pending = UsersState.getPendingJoinRequest(requests);
    this.pendingJoinRequest.set(pending);
    // Teams are requested only when nothing is pending, as the list is hidden during a pending
    // request anyway. The output is emitted in both cases.
    if (!pending) this.store.dispatch(new Users.GetEligibleJoinOrganizations());
    this.pendingJoinRequestSuccess.emit(pending);
  }

  private handleGetEligibleOrganizationsSuccess(teams: OrganizationSummary[]): void {
    this.requestOrganizations.set(createRequestOrganizations(teams));
    // Emitted after the signal is set, so the host receives the sorted card data and not the
    // server's records. An empty result is emitted too.
    this.requestOrganizationsSuccess.emit(this.requestOrganizations());
  }

  private initEventListeners(): void {
    const follow = injectFollow();
    follow(Users.GetJoinRequestsSuccess, ({ joinRequests }) => this.handleGetJoinRequestsSuccess(joinRequests));
    follow(Users.GetEligibleJoinOrganizationsSuccess, ({ eligibleOrganizations }) =>
      this.handleGetEligibleOrganizationsSuccess(eligibleOrganizations),
    );
    // Either failed load leads to the same output, since a failure of the first also means that
    // the second isn't started. What this component itself shows is decided separately, by
    // `hasFailed`.
    follow([Users.GetJoinRequestsError, Users.GetEligibleJoinOrganizationsError], () => this.loadFailed.emit());
  }
}
