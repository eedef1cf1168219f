/*
 * Signs the current user out when the frame opens, and subscribes to what tells of a new session
 * only after that has succeeded. From then on a successful sign-in leads either to a redirect that
 * the routing service works out or to a notice, when no session or profile follows. The route data
 * and query of the page inside the frame are copied into signals after each navigation, and
 * artwork, theme and back address are computed from them.
 */
import {
  Component,
  DOCUMENT,
  DestroyRef,
  type ElementRef,
  type OnInit,
  computed,
  inject,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute, type Data, NavigationEnd, Router, RouterLink, RouterOutlet } from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { injectFollow } from "@app/core/events/follow";
import { injectRequest } from "@app/core/events/inject-request";
import {
  ClearOrganizationProfile,
  GetOrganizationProfile,
  GetOrganizationProfileFail,
} from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import type { Organization } from "@app/core/records/team.records";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Actions, Store, ofActionCompleted, ofActionDispatched } from "@ngxs/store";
import { debounceTime, filter, fromEvent, map, merge, startWith, switchMap, take } from "rxjs";
import {
  CheckSession,
  GetUserProfile,
  GetUserProfileFailure,
  LoginFailure,
  LoginSuccess,
  Logout,
  LogoutFailure,
  LogoutSuccess,
  SetDeveloperReferral,
  SignUpSuccess,
  VerifyProfileSuccess,
} from "../auth.actions";
import type { AuthRedirect } from "../auth-routing.service";
import { AuthRoutingService } from "../auth-routing.service";
import { AuthService } from "../auth.service";
import { searchEngineHosts } from "../auth-settings";
import { AuthState } from "../auth.state";
import { toInsideAddress } from "../return-address";
import { ServerErrorId, getErrorId } from "@app/core/http/server-errors";
import { FlagInternalDirective } from "./flag-internal.directive";
import { LoginArt, LoginArtComponent } from "./login-art.component";
import { LoginOverlayComponent } from "./login-overlay.component";

/** What the frame itself has to say, above the form. */
type Notice = "verified" | "unconfirmed";

/**
 * Milliseconds without another resize or navigation before the window is measured: dragging its
 * edge leads to one measurement after the last event, not to one for each.
 */
const RESIZE_PAUSE = 50;

/** The frame of every sign-in screen: ends the old session, then takes users on once they have a new one. */
@Component({
  selector: "app-login-master",
  imports: [
    AlertComponent,
    ButtonComponent,
    FlagInternalDirective,
    IconComponent,
    LoginArtComponent,
    LoginOverlayComponent,
    RouterLink,
    RouterOutlet,
    SpinnerComponent,
  ],
  templateUrl: "./login-master.component.html",
  host: { class: "block", "[style.--vh]": "windowHeight()" },
})
export class LoginMasterComponent implements OnInit {
  private readonly actions = inject(Actions);
  private readonly auth = inject(AuthService);
  private readonly routing = inject(AuthRoutingService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly follow = injectFollow();
  private readonly request = injectRequest();
  private readonly document = inject(DOCUMENT);
  private readonly messages = inject(MessageService);
  private readonly route = inject(ActivatedRoute);
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  /**
   * Has to stay above `windowHeight`, whose initial value reads it, because fields are initialized
   * in order.
   */
  private readonly window = this.document.defaultView!;
  private readonly column = viewChild<ElementRef<HTMLElement>>("column");
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);
  private readonly loggedIn$ = this.store.select(AuthState.getLoggedIn);
  private readonly profile$ = this.store.select(AuthState.getUserProfile);
  private readonly routeData = signal<Data>({});
  private readonly query = signal<Record<string, string | undefined>>({});

  protected readonly organizationLoading = this.store.selectSignal(OrganizationsState.getLoading);
  protected readonly loginArt = computed<LoginArt>(() => this.routeData()["loginArt"] ?? LoginArt.login);
  protected readonly loginThemed = computed<boolean>(() => this.routeData()["loginThemed"] ?? false);
  protected readonly returnToEnabled = computed<boolean>(() => this.routeData()["returnToEnabled"] ?? false);
  /**
   * Counts only where the route data allows it: `?returnTo=/explore` gives "/explore" on a page
   * with `returnToEnabled`, and an empty string on the others.
   */
  protected readonly returnTo = computed(() => (this.returnToEnabled() ? (this.query()["returnTo"] ?? "") : ""));
  /**
   * As long as the breakpoint is unknown, it counts as `XSmall`.
   */
  protected readonly logoSrc = computed(() =>
    (this.breakpoint() ?? HorizontalBreakpoint.XSmall) <= HorizontalBreakpoint.Small
      ? "./assets/shared/images/logo-color.svg"
      : "./assets/shared/images/kestrovane-logo.svg",
  );
  /**
   * Worked out once, when the frame is created. Navigating with the router doesn't change it.
   */
  protected readonly showSearchOverlay = searchEngineHosts.has(this.getReferringSite() ?? "");
  protected readonly overflow = signal(false);
  protected readonly windowHeight = signal(`${this.window.innerHeight}px`);
  /**
   * Cleared by each navigation and each retry. While it is set, `isUnderWay` is false.
   */
  protected readonly notice = signal<Notice | undefined>(undefined);
  protected readonly signOutStatus = signal<"running" | "failed" | "done">("running");
  protected readonly isSignedIn = this.store.selectSignal(AuthState.getLoggedIn);
  /** Out of the former session, or on to the first page of the new one. */
  protected readonly isUnderWay = computed(
    () => this.isSignedIn() && this.signOutStatus() !== "failed" && !this.notice(),
  );

  /**
   * The route comes first, so that the signals are filled before the first rendering. The sign-out
   * isn't awaited, and the frame is therefore rendered with the status "running".
   */
  ngOnInit(): void {
    this.followRoute();
    this.followWindow();
    this.follow(GetOrganizationProfileFail, () => this.store.dispatch(new ClearOrganizationProfile()));
    void this.initAutoLogout();
  }

  /** Signs out first and reads the query afterwards, because the sign-out resets the store. */
  async initAutoLogout(): Promise<void> {
    // A call after a failure starts with the status "failed", which would otherwise stay on screen
    // during the new attempt.
    this.signOutStatus.set("running");
    const { succeeded } = await this.request(new Logout(), LogoutSuccess, LogoutFailure);
    // The frame may be gone by the time the answer arrives, and must not subscribe to anything
    // then.
    if (this.destroyRef.destroyed) return;
    // The forms wait: the store still holds what belongs to the user.
    this.signOutStatus.set(succeeded ? "done" : "failed");
    // With the old session still in the store, the listeners below would load its profile at once
    // and redirect. Leaving here also lets a later attempt register them for the first time. After
    // a success the method must not run again, or each listener would exist twice.
    if (!succeeded) return;
    this.initLoginListeners();
    // Emits the current query on subscribing, and again whenever it changes, so that the team
    // follows the address.
    this.follow(this.route.queryParams, () => this.initGroupConfig());
    const isReferral = this.route.snapshot.queryParams["ref"] === "developer_portal";
    this.store.dispatch(new SetDeveloperReferral(isReferral));
  }

  /**
   * Two paths lead on from a sign-in. The response of `LoginSuccess` may name a target itself;
   * otherwise the new session loads the profile, and the profile decides.
   */
  initLoginListeners(): void {
    this.follow(this.loggedIn$.pipe(filter(Boolean)), () => this.store.dispatch(new GetUserProfile()));
    // Whoever signs in again, since the account couldn't be loaded, was signed in before.
    this.follow(this.actions.pipe(ofActionCompleted(LoginSuccess)), () => this.notice() && this.retry());
    this.follow(this.profile$.pipe(filter((profile) => !!profile)), ({ organizations }) =>
      this.explainOtherTeam(organizations),
    );

    // `switchMap` drops the lookup for an earlier profile when a newer one arrives, so that only
    // the latest redirects.
    this.follow(
      this.profile$.pipe(
        filter((profile) => !!profile),
        switchMap(({ email, account_verification: verification }) =>
          this.routing.checkRedirectURL({
            user_email: email,
            verification_required: verification?.verification_required,
            verification_jwt: verification?.verification_jwt,
          }),
        ),
      ),
      (target) => {
        // Having no target is no obstacle here: `redirect` then falls back to `returnUrl`. Only
        // external targets are left out on this path.
        if (target?.type !== "external") this.redirect(target);
      },
    );

    // Reacts to the dispatch, not to the completion, and so doesn't wait for the store to finish
    // handling the action.
    this.follow(
      this.actions.pipe(
        ofActionDispatched(LoginSuccess),
        switchMap(({ response }) => this.routing.checkRedirectURL(response)),
      ),
      (target) => {
        // Without a target the response gives no reason to go elsewhere, and the path through the
        // profile takes over.
        if (target) this.redirect(target);
      },
    );

    // A sign-in that fails because a session is active already counts as a success: the user goes
    // on to `returnUrl`. Other failures are left to the page with the form.
    this.follow(
      this.actions.pipe(
        ofActionDispatched(LoginFailure),
        filter(({ error }) => getErrorId(error) === ServerErrorId.ActiveSession),
      ),
      () => {
        console.warn("A user session is already active, redirecting...");
        this.redirect();
      },
    );

    this.initSilentEnds();
  }

  /** Loads the public profile of the team that the query names. */
  initGroupConfig(): void {
    const { groupCode, groupInviteKey, groupQuenOsptok } = this.auth.getGroupConfigFromRoute(this.route);
    const request = {
      group_code: groupCode,
      group_invite_key: groupInviteKey,
      group_quen_osptok: groupQuenOsptok,
    };
    // One filled value is enough: a `group_code` alone loads the profile. When all three are
    // empty, the team of the previous query is cleared instead.
    const hasTeam = Object.values(request).some(Boolean);
    this.store.dispatch(hasTeam ? new GetOrganizationProfile(request) : new ClearOrganizationProfile());
  }

  /**
   * Without a target the query's `returnUrl` decides, but only as an address inside the
   * application: "/view?id=a%20b" stays as it is, while "//a.b" becomes "/".
   */
  redirect(target?: AuthRedirect): void {
    const url = toInsideAddress(this.router, this.route.snapshot.queryParams["returnUrl"]);
    this.routing.navigateByRedirectURL(target ?? { type: "internal", url });
  }

  handleBackClick(): void {
    this.routing.navigateByRedirectURL({ type: "internal", url: toInsideAddress(this.router, this.returnTo()) });
  }

  /**
   * Loads the document anew instead of using the router, so that `showSearchOverlay` is worked out
   * again from the new referrer. The query is passed on, and with it a team or a return address.
   */
  handleOverlaySignIn(): void {
    this.document.location.href = `/login${this.document.location.search}`;
  }

  handleOverlaySignUp(): void {
    this.document.location.href = `/login/create${this.document.location.search}`;
  }

  getReferringSite(): string | undefined {
    return /:\/\/([^/]*)/.exec(this.document.referrer)?.[1];
  }

  /**
   * Only a missing session brings the notice back from here. A session whose profile can't be
   * loaded is reported by `initSilentEnds`.
   */
  protected retry(): void {
    this.notice.set(undefined);
    this.store.dispatch(new CheckSession()).subscribe(() => {
      if (!this.isSignedIn()) this.notice.set("unconfirmed");
    });
  }

  /** Whoever is in a team is signed in all the same, but doesn't join the one that the query names. */
  private explainOtherTeam(own: Organization[] = []): void {
    // Teams are compared by name. For a member of "A" and "B", an invitation to "B" shows nothing
    // and one to "C" shows the message. Without an invitation or a team of one's own there is
    // nothing to explain.
    const invited = this.store.selectSnapshot(OrganizationsState.getOrganizationProfile);
    if (!invited || !own.length || own.some(({ name }) => name === invited.name)) return;
    void this.messages.show($localize`You are in a team already. Leave it before you join another one.`);
  }

  /** Shows a notice when a sign-in succeeds but no session or profile follows. */
  private initSilentEnds(): void {
    // After the success it waits for the next completed session check, and emits if the user is
    // still signed out. `take(1)` keeps later checks, such as those of `retry`, from counting for
    // the same success.
    const leftWithoutSession = (success: typeof SignUpSuccess | typeof VerifyProfileSuccess) =>
      this.actions.pipe(
        ofActionDispatched(success),
        switchMap(() => this.actions.pipe(ofActionCompleted(CheckSession), take(1))),
        filter(() => !this.isSignedIn()),
      );

    // A sign-in whose response asks for verification is left out, because having no session is
    // expected there.
    merge(
      this.actions.pipe(ofActionDispatched(GetUserProfileFailure)),
      this.actions.pipe(
        ofActionCompleted(LoginSuccess),
        filter(({ action }) => !this.isSignedIn() && !action.response?.verification_required),
      ),
      leftWithoutSession(SignUpSuccess),
    )
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.notice.set("unconfirmed"));

    // The notice is set after the navigation, because `followRoute` clears it whenever one ends.
    // Set any earlier, it would vanish at once.
    leftWithoutSession(VerifyProfileSuccess)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => void this.router.navigateByUrl("/login").then(() => this.notice.set("verified")));
  }

  /**
   * Reads the page in the outlet, one level below the frame, and falls back to the frame's own
   * route when there is none.
   */
  private followRoute(): void {
    this.navigated().subscribe(() => {
      const { data, queryParams } = this.route.snapshot.firstChild ?? this.route.snapshot;
      this.routeData.set(data);
      this.query.set(queryParams);
      this.notice.set(undefined);
    });
  }

  /**
   * A navigation counts like a resize, because another page can change the height of the column.
   */
  private followWindow(): void {
    const resized = fromEvent(this.window, "resize");
    merge(this.navigated(), resized)
      .pipe(debounceTime(RESIZE_PAUSE), takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.windowHeight.set(`${this.window.innerHeight}px`);
        // A column of 750px in a window of 600px overflows. A column that isn't rendered counts as
        // 0 high and doesn't.
        this.overflow.set(this.window.innerHeight < (this.column()?.nativeElement.scrollHeight ?? 0));
      });
  }

  /**
   * Emits on subscribing and after each finished navigation, so that subscribers need no separate
   * first run. The `DestroyRef` is passed along because the callers run in `ngOnInit`, outside an
   * injection context.
   */
  private navigated() {
    return this.router.events.pipe(
      filter((event) => event instanceof NavigationEnd),
      map(() => undefined),
      startWith(undefined),
      takeUntilDestroyed(this.destroyRef),
    );
  }
}
