import { ApplicationRef, Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { AuthService } from "@app/auth/auth.service";
import { MessageService } from "@app/core/events/message.service";
import { AuthState } from "@app/auth/auth.state";
import { ProductService } from "@app/auth/product.service";
import { EngineService } from "@app/engine/engine.service";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { Store } from "@ngxs/store";
import {
  type Observable,
  debounceTime,
  defer,
  delay,
  distinctUntilChanged,
  filter,
  first,
  fromEvent,
  map,
  of,
  retry,
  startWith,
  switchMap,
  timer,
} from "rxjs";
import { isHoverSupported } from "@app/core/environment/device";
import { environment } from "@app/core/environment/environment";
import { GlobalActionsService } from "../integrations/global-actions.service";
import { importAgain, injectLazy } from "@app/core/util/lazy-service";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { guardDoubleClicks } from "@app/ui/popup/double-click-guard";
import { LinkedinInsightsService } from "@app/core/analytics/linkedin-insights.service";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { PageAnalyticsService } from "../integrations/page-analytics.service";
import { AccountWatchService } from "./account-watch.service";
import { PageTitleService } from "./page-title.service";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { isConnectFromParent } from "@app/publish/api/client-request";

/** Milliseconds before another attempt to fetch the embed API's code: short at first, as most outages are. */
const getRetryPause = (attempts: number) => Math.min(1000 * 2 ** (attempts - 1), 60_000);

/** Milliseconds. A model's first picture must not share the connection with the code for messages. */
const MESSAGES_DELAY = 4000;

const isSet = <T>(value: T | null | undefined): value is T => !!value;

/** Wires the application to its surroundings, step by step. No step holds up the next. */
@Injectable({ providedIn: "root" })
export class StartUpService {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly storage = inject(StorageService);
  private readonly auth = inject(AuthService);
  private readonly product = inject(ProductService);
  private readonly engine = inject(EngineService);
  private readonly application = inject(ApplicationRef);
  private readonly pageTitle = inject(PageTitleService);
  private readonly pageAnalytics = inject(PageAnalyticsService);
  private readonly linkedinInsights = inject(LinkedinInsightsService);
  private readonly vendorAnalytics = inject(VendorAnalyticsService);
  private readonly globalActions = inject(GlobalActionsService);
  private readonly accountWatch = inject(AccountWatchService);
  private readonly messages = inject(MessageService);

  // Lazy: most visits open no dialog, and the help desk can wait for the first render.
  private readonly getDialogs = injectDialogs();
  private readonly getHelpDesk = injectLazy(() =>
    import("@app/account/support/zendesk.service").then((file) => file.ZendeskService),
  );
  private readonly getOutsideCallers = injectLazy(() =>
    import("../integrations/outside-callers.service")
      .catch(importAgain<typeof import("../integrations/outside-callers.service")>)
      .then((file) => file.OutsideCallersService),
  );

  private readonly userProfile$ = this.store.select(AuthState.getUserProfile);

  start(): void {
    guardDoubleClicks(document, () => this.application.tick());
    this.pageTitle.initialize();
    this.showTeamTour();
    this.linkedinInsights.initialize();
    this.pageAnalytics.initialize();
    void this.engine.initAnalytics(this.product.productType, this.product.productKey);
    this.awaitOutsideCallers();
    timer(MESSAGES_DELAY).subscribe(() => this.messages.prepare());
    if (window.parent === window) this.accountWatch.start();
    this.showRestriction();
    // The application works without the help desk if its chunk fails to load.
    this.startHelpDesk().catch(() => undefined);
    this.startVendorAnalytics();
    this.globalActions.initialize();
    this.rememberPartnerDevice();
  }

  /** The embed API's code is fetched only where somebody can call it: in the phone app, or for a page that connects. */
  private awaitOutsideCallers(): void {
    if (!environment.native && window.parent === window) return;
    const fetched = defer(() => this.getOutsideCallers()).pipe(
      retry({ delay: (_, attempts) => timer(getRetryPause(attempts)) }),
    );
    const callers: Observable<MessageEvent | undefined> = environment.native
      ? of(undefined)
      : fromEvent<MessageEvent>(window, "message").pipe(first(isConnectFromParent));
    callers.pipe(switchMap((connect) => fetched.pipe(map((outside) => outside.start(connect))))).subscribe();
  }

  /** Opens the welcome tour once per browser after a group sign-in. */
  private showTeamTour(): void {
    const isSeen = () => this.storage.getLocalJSON(LocalStorageKey.TeamWelcomeTourSeen) === true;
    this.store
      .select(AuthState.getGroupUserProfile)
      .pipe(first((profile) => isSet(profile) && !isSeen()))
      .subscribe(() => void this.openTeamTour());
  }

  private async openTeamTour(): Promise<void> {
    const [dialogs, { WelcomeTourDialogComponent }, { WelcomeTourUserType, welcomeTourDialogConfig }] =
      await Promise.all([
        this.getDialogs(),
        import("../dialogs/welcome-tour-dialog.component"),
        import("../dialogs/welcome-tour"),
      ]);
    const tour = dialogs.openCustom(
      WelcomeTourDialogComponent,
      welcomeTourDialogConfig(WelcomeTourUserType.NewUser, { width: "640px" }),
    );
    tour.closed.subscribe(() => this.storage.setLocalItem(LocalStorageKey.TeamWelcomeTourSeen, true));
  }

  /** Tells a member whose team limits access by network or address why the team's models are missing. */
  private showRestriction(): void {
    this.userProfile$.pipe(first(isSet), delay(0)).subscribe((profile) => {
      const choice = this.storage.getLocalJSON<{ dontShowDialog?: boolean }>(LocalStorageKey.GroupRestriction);
      const restrictions = this.auth.getProfileRestrictions(profile);
      if (choice?.dontShowDialog === true || !(restrictions.email || restrictions.ip)) return;
      void Promise.all([this.getDialogs(), import("../dialogs/group-restriction-dialog.component")]).then(
        ([dialogs, { GroupRestrictionDialogComponent }]) =>
          dialogs.openCustom(GroupRestrictionDialogComponent, {
            id: DialogId.GroupRestrictionDialog,
            width: "480px",
            height: "auto",
            data: restrictions,
          }),
      );
    });
  }

  private async startHelpDesk(): Promise<void> {
    if (!outsideAddresses.helpDeskAccount) return;
    const helpDesk = await this.getHelpDesk();
    helpDesk.updateFromProfile();
    fromEvent(window, "resize")
      .pipe(startWith(null), debounceTime(100))
      .subscribe(() => helpDesk.setHelpCenterSuggestions({ labels: [isHoverSupported() ? "webhelp" : "mobilehelp"] }));
    this.userProfile$.subscribe((profile) => {
      helpDesk.identify(profile);
      helpDesk.updateFromProfile(profile);
    });
    this.store
      .select(AuthState.getUserLocale)
      .pipe(filter(isSet))
      .subscribe(({ lang }) => helpDesk.setLocale(lang));
  }

  private startVendorAnalytics(): void {
    this.vendorAnalytics.appendScripts();
    this.vendorAnalytics.initialize({}, {});
    this.userProfile$
      .pipe(
        distinctUntilChanged((last, next) => last?.eid === next?.eid),
        filter(isSet),
      )
      .subscribe((profile) =>
        this.vendorAnalytics.identify(
          this.vendorAnalytics.createVisitorData(profile),
          this.vendorAnalytics.createAccountData(profile.organizations?.[0]),
        ),
      );
  }

  /** The partner's display opens the application with `?tovrel=true`; the flag is stored for good. */
  private rememberPartnerDevice(): void {
    this.getQueryParameter("tovrel")
      .pipe(filter((value) => value === "true"))
      .subscribe(() => this.storage.setLocalItem(LocalStorageKey.TovrelDevice, true));
  }

  private getQueryParameter(name: string): Observable<string | null> {
    return this.router.events.pipe(
      startWith(null),
      map(() => this.router.routerState.snapshot.root.queryParamMap.get(name)),
      distinctUntilChanged(),
    );
  }
}
