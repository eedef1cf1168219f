import { DOCUMENT, Injectable, inject } from "@angular/core";
import type { Organization } from "../records/team.records";
import type { UserProfile } from "../records/auth.records";
import { Deploy } from "../environment/deploy";
import { environment } from "../environment/environment";
import { withoutSecretParameters } from "../http/secret-parameters";

export type AnalyticsProperties = Record<string, unknown>;

interface PostHog {
  init(key: string, options: Record<string, unknown>): void;
  capture(event: string, properties?: AnalyticsProperties): void;
  identify(id: string, properties?: AnalyticsProperties): void;
  reset(): void;
}

/** The vendor's script adds the addresses of this page and of earlier ones to every event, at several depths. */
function withoutSecretAddresses(value: unknown): unknown {
  if (typeof value === "string") return /^https?:/.test(value) ? withoutSecretParameters(value) : value;
  if (!value || Object.getPrototypeOf(value) !== Object.prototype) return value;
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, withoutSecretAddresses(member)]));
}

/** Prefix of visitor ids by deployment stage. */
const idPrefixes: Record<Deploy, string> = {
  [Deploy.Local]: "local-",
  [Deploy.QA]: "qa-",
  [Deploy.Staging]: "staging-",
  [Deploy.Production]: "",
};

/**
 * Sends usage events to the product-analytics services. Does nothing in a build without their identifiers. Events
 * name actions and never contain text that the user typed.
 */
@Injectable({ providedIn: "root" })
export class VendorAnalyticsService {
  private readonly document = inject(DOCUMENT);
  private readonly sent = new Set<string>();
  private visitor: AnalyticsProperties = {};
  private account: AnalyticsProperties = {};

  private get postHog(): PostHog | undefined {
    const { posthog } = this.document.defaultView as unknown as { posthog?: PostHog };
    return environment.analyticsEnabled && environment.posthogKey ? posthog : undefined;
  }

  /** Adds the vendors' scripts to the page. */
  appendScripts(): void {
    if (!environment.analyticsEnabled || !environment.posthogKey || !environment.posthogHost) return;
    const script = this.document.createElement("script");
    script.async = true;
    script.src = `${environment.posthogHost}/static/array.js`;
    script.onload = () => {
      this.postHog?.init(environment.posthogKey, {
        api_host: environment.posthogHost,
        autocapture: false,
        capture_pageview: false,
        before_send: withoutSecretAddresses,
      });
      this.identify(this.visitor, this.account);
    };
    this.document.head.append(script);
  }

  initialize(visitor: AnalyticsProperties, account: AnalyticsProperties): void {
    this.visitor = visitor;
    this.account = account;
  }

  identify(visitor: AnalyticsProperties, account: AnalyticsProperties): void {
    this.initialize(visitor, account);
    if (visitor["id"]) this.postHog?.identify(String(visitor["id"]), { ...visitor, account });
  }

  /** Forgets the identity at sign-out, so that the next user's events aren't counted for this one. */
  forgetVisitor(): void {
    // The vendor remembers an identity from earlier visits, also before this one's profile has arrived.
    this.postHog?.reset();
    this.initialize({}, {});
  }

  createVisitorData(profile: Partial<UserProfile>): AnalyticsProperties {
    return {
      id: profile.eid ? `${idPrefixes[environment.deploy]}${profile.eid}` : "",
      accountType: profile.premium_account_type ?? "",
      developer: profile.developer_account ?? false,
    };
  }

  createAccountData(organization: Organization | undefined): AnalyticsProperties {
    return organization ? { id: `${idPrefixes[environment.deploy]}${organization.eid}`, name: organization.name } : {};
  }

  updateVisitorData(profile: Partial<UserProfile>): void {
    this.identify({ ...this.visitor, ...this.createVisitorData(profile) }, this.account);
  }

  updateAccountData(organization: Organization): void {
    this.identify(this.visitor, this.createAccountData(organization));
  }

  track(event: string, properties?: AnalyticsProperties): void {
    this.postHog?.capture(event, properties);
  }

  /** At most once until another page is opened. */
  trackOncePerPage(event: string, properties?: AnalyticsProperties): void {
    this.once(`${this.document.location.pathname} ${event}`, event, properties);
  }

  /** At most once until the page is loaded again. */
  trackOncePerSession(event: string, properties?: AnalyticsProperties): void {
    this.once(event, event, properties);
  }

  trackSignIn(loginType: string): void {
    this.track("Sign In - Success", { type: loginType });
  }

  trackSignUp(loginType: string): void {
    this.track("Sign Up - Success", { type: loginType });
  }

  private once(key: string, event: string, properties?: AnalyticsProperties): void {
    if (this.sent.has(key)) return;
    this.sent.add(key);
    this.track(event, properties);
  }
}
