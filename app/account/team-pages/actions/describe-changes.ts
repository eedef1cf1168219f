/**
 * Builds localized sentences that report what happened to a number of users or invites, as plain
 * strings ready for a message. Singular and plural texts are chosen by a test for exactly 1, so 0
 * takes the plural form, as in "0 users".
 */
export function printCount(count: number, noun: "user" | "invite"): string {
  if (noun === "user") return count === 1 ? $localize`1 user` : $localize`${count}:count: users`;
  return count === 1 ? $localize`1 invite` : $localize`${count}:count: invites`;
}

/** `target` names who has received the members' content, if anybody. */
export function describeRemoval(count: number, success: boolean, target: string | undefined): string {
  if (!success) {
    return count === 1
      ? $localize`1 user has not been removed.`
      : $localize`${count}:count: users have not been removed.`;
  }
  const removed = count === 1 ? $localize`1 user has been removed` : $localize`${count}:count: users have been removed`;
  // The phrase is inserted whole: 3 users and the target Ann give "3 users have been removed from
  // the team and their content transferred to Ann."
  return target === undefined
    ? $localize`${removed}:removed: from the team.`
    : $localize`${removed}:removed: from the team and their content transferred to ${target}:target:.`;
}

/**
 * Only undefined counts as no transfer; an empty string would still be treated as a target.
 */
export function describeTransfer(count: number, target: string | undefined): string {
  if (target === undefined) return $localize`The content of ${printCount(count, "user")}:users: was not transferred`;
  return count === 1
    ? $localize`The content of 1 user has been transferred to ${target}:target:.`
    : $localize`The content of ${count}:count: users has been transferred to ${target}:target:.`;
}
