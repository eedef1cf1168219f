import { DOCUMENT, Injectable, InjectionToken, inject } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { type Observable, defer, from } from "rxjs";
import { exemptEmailDomains } from "./auth-settings";
import { loadScript } from "./load-script";

export const RECAPTCHA_V3_SITE_KEY = new InjectionToken<string>("RECAPTCHA_V3_SITE_KEY", {
  providedIn: "root",
  factory: () => environment.recaptchaV3Key,
});

export const RECAPTCHA_V2_KEY = new InjectionToken<string>("RECAPTCHA_V2_KEY", {
  providedIn: "root",
  factory: () => environment.recaptchaV2Key,
});

/** Where the check's script comes from. */
const RECAPTCHA_SCRIPT = new InjectionToken<string>("RECAPTCHA_SCRIPT", {
  providedIn: "root",
  factory: () => "https://www.google.com/recaptcha/api.js",
});

export interface Recaptcha {
  ready(callback: () => void): void;
  execute(siteKey: string, options: { action: string }): PromiseLike<string>;
  render(element: HTMLElement, options: object): number;
  reset(widget?: number | string): void;
}

/** reCAPTCHA is not configured or failed to load. The message is shown to the user. */
export class RecaptchaMissingError extends Error {}

function missingKeyMessage(): string {
  const missing = $localize`reCAPTCHA is missing in this build, and this address can't be used without it.`;
  const [domain] = exemptEmailDomains;
  return domain ? `${missing} ${$localize`Addresses at ${domain}:domain: need no check.`}` : missing;
}

/** Loads reCAPTCHA on first use and runs its checks. */
@Injectable({ providedIn: "root" })
export class RecaptchaClient {
  private readonly document = inject(DOCUMENT);
  private readonly siteKey = inject(RECAPTCHA_V3_SITE_KEY);
  private readonly script = inject(RECAPTCHA_SCRIPT);
  private loading?: Promise<Recaptcha>;

  /** A token for one action, which the web service then checks. */
  execute(action: string): Observable<string> {
    return defer(() => from(this.load().then((recaptcha) => recaptcha.execute(this.siteKey, { action }))));
  }

  /** Resets the given v2 widget, or the v3 client without one. */
  reset(widget?: number): void {
    try {
      this.current()?.reset(widget ?? this.siteKey);
    } catch {
      // Nothing was shown yet: there is nothing to reset.
    }
  }

  load(): Promise<Recaptcha> {
    this.loading ??= this.append().catch((error: unknown) => {
      this.loading = undefined;
      throw error;
    });
    return this.loading;
  }

  private current(): Recaptcha | undefined {
    return (this.document.defaultView as unknown as { grecaptcha?: Recaptcha }).grecaptcha;
  }

  private async append(): Promise<Recaptcha> {
    if (!this.siteKey) throw new RecaptchaMissingError(missingKeyMessage());
    const recaptcha = await loadScript(`${this.script}?render=${encodeURIComponent(this.siteKey)}`).then(
      () => this.current(),
      () => undefined,
    );
    if (!recaptcha) {
      throw new RecaptchaMissingError(
        $localize`reCAPTCHA could not be loaded. A blocker or the network may keep it away. [What you can do](/login/verify)`,
      );
    }
    return new Promise((resolve) => recaptcha.ready(() => resolve(recaptcha)));
  }
}
