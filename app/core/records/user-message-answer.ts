import type { UserAlert, UserMessage } from "./auth.records";
import type { Organization } from "./team.records";

/** One message that the web service keeps for the signed-in person. */
export interface UserMessageAnswer {
  /** Sent back once the message was shown. */
  messageSeenId: string | number;
  messageType: UserAlert | string;
  /** Show it now. */
  showUserAlert: boolean;
  /** A team to join, the version of a tour, or what is known of the person, by type. */
  messageData?: Organization | string | UserMessage;
}
