/*
 * Splits invite results by status and turns them into text for a form or a message. The two
 * filters treat undefined as an empty list, so they can be used before any result exists.
 */
import { getErrorMessage } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import type { InviteResult } from "@app/teams/users.records";
import { printCount } from "../actions/describe-changes";

export const sentInvites = (results: readonly InviteResult[] = []): InviteResult[] =>
  results.filter(({ status }) => status === "success");

export const refusedInvites = (results: readonly InviteResult[] = []): InviteResult[] =>
  results.filter(({ status }) => status === "error");

export const formatEmails = (emails: readonly string[]): string => emails.join(", ");

/** One line for each reason, with the addresses that were refused for it. */
export function formatResponses(failures: readonly InviteResult[]): string[] {
  // The Set holds each reason once, in the order of first appearance. Two addresses refused for
  // the same reason thus share one line, and a third with another reason gets its own.
  return [...new Set(failures.map(({ reason }) => reason))].map((reason) => {
    const emails = failures.filter((failure) => failure.reason === reason).map(({ email }) => email);
    return `"${getErrorMessage(reason)}": ${formatEmails(emails)}`;
  });
}

/** For a message, where no form shows the results. */
export function describeInvites(results: readonly InviteResult[]): string {
  // A single refusal switches to the error text, which then gives the refused addresses and leaves
  // the sent ones unmentioned.
  const refused = refusedInvites(results);
  if (!refused.length) return $localize`${printCount(sentInvites(results).length, "invite")}:invites: have been sent`;
  const failure = $localize`There was an error sending ${refused.length}:INTERPOLATION: invite(s).`;
  return [failure, ...formatResponses(refused)].join(" ");
}

export const describeInviteError = (error: unknown): string =>
  getServiceMessage(error) || $localize`There was an error sending the invites, please try again.`;
