import { DOCUMENT, Injectable, inject } from "@angular/core";
import { environment } from "../environment/environment";
import { hasSecretParameters } from "../http/secret-parameters";

declare const KV_SETTINGS: { linkedinConversions?: Record<string, string> } | undefined;

const SCRIPT = "https://snap.licdn.com/li.lms-analytics/insight.min.js";
const PIXEL = "https://px.ads.linkedin.com/collect/";
/** Ids of the conversions "Sign in" and "Sign up" in the installation's own account there. */
const conversions = new Map(
  Object.entries((typeof KV_SETTINGS === "undefined" ? undefined : KV_SETTINGS?.linkedinConversions) ?? {}),
);

/** Reports page visits, sign-ins and sign-ups. */
@Injectable({ providedIn: "root" })
export class LinkedinInsightsService {
  private readonly document = inject(DOCUMENT);
  private initialized = false;

  initialize(): void {
    if (!environment.analyticsEnabled || !environment.linkedinId || this.initialized) return;
    // The tag always reports the full URL, tokens included.
    if (hasSecretParameters(this.document.location.href)) return;
    this.initialized = true;
    const page = this.document.defaultView as unknown as Record<string, unknown>;
    page["_linkedin_partner_id"] = environment.linkedinId;
    const ids = (page["_linkedin_data_partner_ids"] ??= []) as string[];
    ids.push(environment.linkedinId);
    const script = this.document.createElement("script");
    script.async = true;
    script.src = SCRIPT;
    this.document.scripts[0]?.before(script);
  }

  /** Adds the pixel of a conversion; other events have none. */
  track(event: string): void {
    const conversionId = conversions.get(event);
    if (!conversionId || !environment.linkedinId) return;
    const query = new URLSearchParams({ pid: environment.linkedinId, conversionId, fmt: "gif" });
    const pixel = this.document.createElement("img");
    Object.assign(pixel, { width: 1, height: 1, alt: "", src: `${PIXEL}?${query}` });
    pixel.style.display = "none";
    this.document.body.append(pixel);
  }
}
