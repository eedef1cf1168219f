import { InjectionToken } from "@angular/core";

/** What the contact form is filled in with: the signed-in person and the current team. */
export interface ContactProfile {
  /** Names, address and account answers, in the order in which the form takes them. */
  getParams(): Record<string, unknown>;
  getOrganizationId(): string | number | undefined;
}

/** Provided by the account area; without it the form opens empty. */
export const ContactProfile = new InjectionToken<ContactProfile>("ContactProfile");
