import { HttpErrorResponse } from "@angular/common/http";
import { environment } from "../environment/environment";
import { outsideAddresses } from "../environment/outside-addresses";

export enum ServerErrorId {
  /** A session is active already. */
  ActiveSession = "SIH01.00002",
}

/** The reCAPTCHA check failed. */
export class RecaptchaError extends Error {
  constructor() {
    super($localize`reCAPTCHA error. Please complete the form to continue.`);
    this.name = "RecaptchaError";
  }
}

/** The service can't say which version of a model is stored, and replaces none unseen. */
export class UnknownVersionError extends Error {
  constructor() {
    super($localize`The stored version could not be read. Try again in a few minutes.`);
    this.name = "UnknownVersionError";
  }
}

/** The service's texts for keys that it refuses. */
export enum ApiKeyErrorMessage {
  InvalidUAID = "analytic id does not exist",
  InvalidDeveloperId = "Client id invalid",
  InvalidProductKey = "app product key",
  MissingUAID = "analytic id missing",
  WebOnlyAPI = "Api key only compatible with Web Widget",
  AndroidOnlyAPI = "Api key only compatible with Mobile Widget SDK for Android",
  IOSOnlyAPI = "Api key only compatible with Mobile Widget SDK for iOS",
  MixedAPIKeys = "Use of both an app product key and an app api key not allowed",
  ProductKeyNotRegistered = 'App product key "xxx" has not been registered or is incorrect.  Ensure it has been registered by the system admin',
  ProductKeyInvalidAppBundleID = 'The app product key "xxx" has not been authorized to be used for app bundle id "yyy".  Confirm the correct values are being used from the system admin',
  ProductKeyBundleIDWhitelist = 'Use of app product key "xxx" requires the affiliated app bundle id (app_domain) to be white-listed.  Ensure the system admin has white-listed "yyy"',
  ImproperProductKeyUsage = 'Improper use of app product key "xxx" detected. Contact the system admin if issue continues',
  InvalidPlatformSource = "Invalid platform source",
  MissingSource = "Missing source",
  MissingPlatform = "Missing platform",
  MissingAppDomain = "Missing app domain",
  APIKeyMissing = "Api key missing",
  APIKeyInvalid = "Api key invalid",
  DeveloperDeactivated = "Developer account for api key is deactivated",
  BundleIDNotAllowed = "App bundle id not allowed",
  BundleIDUnregistered = "App bundle id unregistered",
}

export interface ErrorMessageParams {
  limit?: number | string;
  /** Support address of the partner that the person signs in through. */
  link?: string;
}

/** Address that members of a partner's institution write to. */
export const PARTNER_SUPPORT_ADDRESS = outsideAddresses.partnerSupportEmail || environment.supportEmail;

const BREAK = " \n      ";

/** Ids are a prefix for the request that failed and a number for the reason. */
const withPrefixes = (number: string, prefixes: string[]) => prefixes.map((prefix) => `${prefix}.${number}`);
const ALL = ["OPPH01", "SUH01", "SIH01", "FSH01", "GSH01"];

const noAccount = new Set(withPrefixes("00122", ALL));
const severalAccounts = new Set(withPrefixes("00123", ALL));
const noInformation = new Set([
  ...["00124", "00110", "00111", "00112"].flatMap((number) => withPrefixes(number, ALL)),
  ...withPrefixes("00125", ["OPPH01", "FSH01"]),
]);

/** The message for a known error id, else the empty text. The sign-in screens show it as Markdown. */
export function getErrorMessageForId(id: string, params: ErrorMessageParams = {}): string {
  if (id === "1003")
    return $localize`Unsupported video length. Please upload a video ${params.limit}:limit: secs or less.`;
  if (id === "OPPH01.00126" || id === "SUH01.00040") {
    return $localize`This invite code is invalid or has expired. Please reach out to your administrator for a new code.`;
  }
  if (id === "OPPH01.00131") return $localize`You are in a team already. Leave it before you join another one.`;
  const link = `mailto:${params.link ?? PARTNER_SUPPORT_ADDRESS}`;
  const contact = $localize`Please contact your administrator [here](${link}:link:) and provide this error ID: ${id}:id:.`;
  if (noAccount.has(id)) {
    return $localize`We were unable to find an account associated with your institution.` + BREAK + contact;
  }
  if (severalAccounts.has(id)) {
    return $localize`There are multiple team accounts associated with your institution.` + BREAK + contact;
  }
  if (noInformation.has(id)) {
    const retry = $localize`Please try again or contact your administrator [here](${link}:link:) and provide this error ID: ${id}:id:.`;
    return $localize`There was an issue with retrieving information from your institution.` + BREAK + retry;
  }
  if (id === "OSIH01.00111" || id === "OSIH01.00112") {
    return $localize`We were unable to load this page due to an invalid Quen token`;
  }
  return "";
}

const TOO_LARGE = $localize`It is too large.`;

/** Refusals that the service explains in English, for people who read another language. */
const explanations: Record<string, string | undefined> = {
  "The e-mail address or the password is wrong.": $localize`The e-mail address or the password is wrong.`,
  "There is an account with this address already.": $localize`There is an account with this address already.`,
  "This isn't an e-mail address.": $localize`This isn't an e-mail address.`,
  "The password needs at least 8 characters.": $localize`The password needs at least 8 characters.`,
  "This link has expired. Ask for a new one on the sign-in page.": $localize`This link has expired. Ask for a new one on the sign-in page.`,
  "This code is wrong. Check the letters, or ask for a new one.": $localize`This code is wrong. Check the letters, or ask for a new one.`,
  "This code has expired. Ask for a new one.": $localize`This code has expired. Ask for a new one.`,
  "The current password is wrong.": $localize`The current password is wrong.`,
  "Sign in first.": $localize`Sign in first.`,
  "Somebody else has signed in meanwhile. Sign in again.": $localize`Somebody else has signed in meanwhile. Sign in again.`,
  "An administrator has to invite you to this team.": $localize`An administrator has to invite you to this team.`,
  "A team can only add domains at which one of its administrators has an address.": $localize`A team can only add domains at which one of its administrators has an address.`,
  "This person is in the team already.": $localize`This person is in the team already.`,
  "You can't give a higher role than your own.": $localize`You can't give a higher role than your own.`,
  "This person is invited with a higher role already.": $localize`This person is invited with a higher role already.`,
  "Only an administrator can give this person that role.": $localize`Only an administrator can give this person that role.`,
  "This team takes no requests from your address.": $localize`This team takes no requests from your address.`,
  "You are no longer in this team.": $localize`You are no longer in this team.`,
  "This person has left the team.": $localize`This person has left the team.`,
  "Your role in this team doesn't allow that.": $localize`Your role in this team doesn't allow that.`,
  "The team needs an administrator. Give that role to somebody else first.": $localize`The team needs an administrator. Give that role to somebody else first.`,
  "This request was denied meanwhile.": $localize`This request was denied meanwhile.`,
  "This request was accepted meanwhile.": $localize`This request was accepted meanwhile.`,
  "This request was withdrawn, or its sender has joined another team.": $localize`This request was withdrawn, or its sender has joined another team.`,
  "This team is full.": $localize`This team is full.`,
  "This model was deleted.": $localize`This model was deleted.`,
  "A chosen model was deleted or made private meanwhile.": $localize`A chosen model was deleted or made private meanwhile.`,
  "This model belongs to somebody else. Save a copy of your own.": $localize`This model belongs to somebody else. Save a copy of your own.`,
  "Only its owner and the team's administrators decide who may see and edit a model.": $localize`Only its owner and the team's administrators decide who may see and edit a model.`,
  "Only the platform's own administrators save platform content.": $localize`Only the platform's own administrators save platform content.`,
  "Request body is too large": TOO_LARGE,
};

/** The first non-empty value of a field on the error or on the errors inside it. */
function findOnChain(error: unknown, field: string): unknown {
  let link = error;
  for (let depth = 0; depth < 4 && typeof link === "object" && link !== null; depth++) {
    const record = link as Record<string, unknown>;
    if (record[field]) return record[field];
    link = record["error"];
  }
  return undefined;
}

/** The web service's id of what went wrong, or the empty text. */
export function getErrorId(error: unknown): string {
  return error instanceof Error ? "" : String(findOnChain(error, "error_id") ?? "");
}

/** The team is full, its invitation isn't valid any more, or it takes the user by invitation only. */
const TEAM_REFUSALS = new Set(["OPPH01.00130", "OPPH01.00126", "OPPH01.00132", "SUH01.00040"]);

/** Whether only the team refuses the user, who gets in without it. */
export const isTeamRefusal = (error: unknown): boolean => TEAM_REFUSALS.has(getErrorId(error));

/** The message to display for any error; empty when the error carries none. */
export function getErrorMessage(error: unknown, params?: ErrorMessageParams): string {
  if (typeof error === "string") return explanations[error] ?? error;
  const inner = (error as { error?: { error?: unknown } } | null | undefined)?.error?.error;
  const body = isServerBody(inner) ? inner : undefined;
  const id = body?.error_id ?? getErrorId(error);
  const text = unwrap(String(body?.message ?? findOnChain(error, "message") ?? ""));
  return getErrorMessageForId(id, params) || (explanations[text] ?? text);
}

/** What the console is told of an error: browsers would name a failed request by its class, which a build shortens. */
export const toLogged = (error: unknown): unknown => (error instanceof HttpErrorResponse ? error.message : error);

/** Whether the service has judged the request, and not just failed to answer it. */
export const isRefused = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && error.status >= 400 && error.status < 500;

/** Whether the service refused the request because what it was about has changed meanwhile. */
export const isOutdated = (error: unknown): boolean =>
  error instanceof HttpErrorResponse && [403, 404, 409].includes(error.status);

/** As `getErrorMessage`, with a plain sentence in place of the browser's technical text about a failed request. */
export function getPlainErrorMessage(error: unknown): string {
  const message = getErrorMessage(error);
  const isTechnical = error instanceof TypeError || (error instanceof HttpErrorResponse && message === error.message);
  if (!isTechnical) return message;
  const own = error instanceof HttpErrorResponse && getErrorId(error) ? getErrorMessage(error.error) : "";
  return own || $localize`The service gave no usable answer. Check your connection, then try again.`;
}

/** Whether the service refused for want of a session, or because the session is somebody else's. */
export function isSessionRefused(error: unknown): boolean {
  return error instanceof HttpErrorResponse && (error.status === 401 || error.status === 403);
}

/** Answers that stay the same however often a request is sent: no right to it, deleted, changed meanwhile. */
const LASTING = new Set([403, 404, 409, 410]);

function getRefusal(error: unknown): string {
  if (error instanceof UnknownVersionError) return error.message;
  if (!(error instanceof HttpErrorResponse)) return "";
  // A server in front of the service may refuse what is too large, with a page of its own.
  if (error.status === 413) return TOO_LARGE;
  const reason = LASTING.has(error.status) ? getErrorMessage(error) : "";
  return reason === error.message ? "" : reason;
}

/** Why no second try can save the model, and what users can do; empty for failures that may pass. */
export function describeRefusedSave(title: string, error: unknown): string {
  const reason = getRefusal(error);
  if (reason) return $localize`Unable to save "${title}:title:". ${reason}:reason:`;
  return isSessionRefused(error)
    ? $localize`Unable to save "${title}:title:". Sign in to your account in another tab, then save again.`
    : "";
}

function isServerBody(body: unknown): body is { error_id?: string; message?: string } {
  const { error_id: id, message } = (typeof body === "object" && body !== null ? body : {}) as Record<string, unknown>;
  return typeof id === "string" || typeof message === "string";
}

/** The service sends some messages as a list of one quoted text. */
function unwrap(text: string): string {
  const list = /^\[([\s\S]*)\]$/.exec(text)?.[1] ?? text;
  return /^'([\s\S]*)'$/.exec(list)?.[1] ?? list;
}
