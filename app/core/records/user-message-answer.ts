import type { UserAlert, UserMessage } from "./auth.records";
import type { Organization } from "./team.records";

/** One message that the web service keeps for the signed-in person. */
export interface UserMessageAnswer {
  /** Sent back once the message was shown. */
  messageSeenId: string | number;
  messageType: UserAlert | string;
  /** Show it now. */
  showUserAlert: boolean;
  /** By message type: a team to join, the version of a tour, or whether the user is new and in a team. */
  messageData?: Organization | string | UserMessage;
}
