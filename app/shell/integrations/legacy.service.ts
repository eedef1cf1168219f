/*
 * Turns window messages from legacy pages into a stream of typed events. One listener, added when
 * the service is first injected, checks the origin, parses the text and passes on what it
 * recognizes; subscribers then pick their events by name. Messages that arrive before the service
 * exists are not heard.
 */
import { DOCUMENT, Injectable, inject } from "@angular/core";
import { type Observable, Subject, filter, fromEvent } from "rxjs";

/**
 * Marks a message as one of ours. It serves both as the quick text search and as the exact
 * comparison after parsing.
 */
const TYPE = "xandu.web.legacy";

/** Event names of the window messages that legacy pages post. */
export enum LegacyMessage {
  ProfileUpdated = "sendUserProfileUpdated",
  ProfileDeleted = "sendUserProfileDeleted",
  UserIsActiveEnterprise = "sendUserIsActiveEnterpriseMessage",
  CloseDialogBoxMessage = "sendUserClosesModalDialogBoxMessage",
  DeveloperAppSelected = "sendDeveloperAppSelected",
  // The application ignores the following.
  UserSignIn = "sendUserSignInMessage",
  UserSignOut = "sendUserSignOutMessage",
  ShowSignInDialog = "popUnderSignInModal",
  ShowSignOutDialog = "popUnderSignOutModal",
  ShowSignUpDialog = "popUnderSignUpModal",
  ShowUpdateProfileDialogSuccess = "popUnderUpdateProfileModal_CompleteProfile",
  ShowUserMyAccountDialog = "popUnderUserMyAccountModal",
  ShowUpdateProfileDialog = "popUnderUpdateProfileModal",
  UserIsNotEnterprise = "sendUserIsNotEnterpriseMessage",
  ShowEnrollDialog = "popUnderEnrollmentModal",
  ShowSettingsDialog = "popUnderSettingsModal",
  ShowEnterpriseDomainDialog = "popUnderEnterpriseDomainModal",
  ShowSelectDevAppDialog = "popUnderSelectDevAppModal",
  ShowSocialShareDialog = "popUnderSocialShareModal",
  ShowUserTourAlertDialog = "popUnderUserTourAlertModal",
  ShowUserGenderToggleDialog = "popUnderUserGenderToggleAlert",
  ShowUserTestAbortAlert = "popUnderUserTestAbortAlert",
}

export interface LegacyEvent {
  type: typeof TYPE;
  eventName: LegacyMessage;
  eventData?: string;
}

/** Receives messages that older pages of the same origin post to this window. */
@Injectable({ providedIn: "root" })
export class LegacyService {
  private readonly page = inject(DOCUMENT).defaultView!;
  /**
   * A plain Subject keeps nothing, so a subscriber gets only the events that come after it
   * subscribed.
   */
  private readonly events = new Subject<LegacyEvent>();

  constructor() {
    fromEvent<MessageEvent<unknown>>(this.page, "message").subscribe(({ origin, data }) => {
      // The origin has to equal this page's own exactly, including scheme and port. Messages from
      // elsewhere aren't even parsed.
      const event = origin === this.page.location.origin ? readLegacyEvent(data) : undefined;
      if (event) this.events.next(event);
    });
  }

  onEvent(name: LegacyMessage): Observable<LegacyEvent> {
    return this.events.pipe(filter(({ eventName }) => eventName === name));
  }
}

function readLegacyEvent(data: unknown): LegacyEvent | undefined {
  // Other code posts messages to the window as well. This cheap test skips objects and unrelated
  // text before any parsing.
  if (typeof data !== "string" || !data.includes(TYPE)) return undefined;
  try {
    // The text "null" or a bare number is valid JSON, too, hence the optional access to the type
    // below.
    const event = JSON.parse(data) as Partial<LegacyEvent> | null;
    return event?.type === TYPE ? (event as LegacyEvent) : undefined;
  } catch {
    return undefined;
  }
}
