export type ProfileType = "user" | "organization";

/** The signed-in profile: of a person, or of the team through which somebody signed in. */
export interface Profile<T = unknown> {
  type: ProfileType;
  data: T;
}

export function createProfile<T>(type: ProfileType, data: T): Profile<T> {
  return { type, data };
}

/** A person's profile has an id (under `eid` in the service's answers) and an address; a team's has neither. */
export function isUserProfile(profile: object | null | undefined): boolean {
  return !!profile && ("id" in profile || "eid" in profile) && "email" in profile;
}
