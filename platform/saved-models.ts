import { randomInt } from "node:crypto";
import { type User, organizationsOf } from "./accounts.ts";
import type { Reader } from "./sessions.ts";
import type { Database } from "./database.ts";
import { ADMIN, CREATOR, roleIn } from "./teams.ts";

export interface GroupAccess {
  group_id: number;
  group_name: string;
  visible: boolean;
  member_edit: boolean;
}

/** What of a story document the platform itself reads. */
export interface StoryDocument {
  displayName?: string;
  tags?: string[];
  chapters?: { id: string; thumbnails?: Record<string, string | undefined> }[];
  [more: string]: unknown;
}

/** A saved model as its author stored it. */
export interface StoredBookmark {
  id: string;
  owner: number;
  title: string;
  description: string;
  /** The story document. */
  index: StoryDocument;
  access: GroupAccess[];
  isPublic: boolean;
  isCopy: boolean;
  /** What the model is: tour, animated, quiz, a view mode. */
  kinds: string[];
  created: string;
  updated: string;
  editor: number;
  /** Names the request that made the model: one that comes again makes no second model. */
  attempt?: string;
}

/** Lists hold the texts of many documents: a longer one counts as missing, like a value that isn't text. */
const LONGEST_TEXT = 2000;
const MOST_TAGS = 100;
const readText = (value: unknown): string => (typeof value === "string" && value.length <= LONGEST_TEXT ? value : "");

/** What lists say of a story document, whatever its author wrote into it: one bad entry mustn't cost the whole list. */
export function readHeading({ displayName, tags, chapters }: StoryDocument) {
  const first = chapters?.[0];
  return {
    title: readText(displayName),
    tags: Array.isArray(tags) ? tags.filter((tag) => readText(tag)).slice(0, MOST_TAGS) : [],
    chapterId: readText(first?.id),
    thumbnail: readText(first?.thumbnails?.small),
  };
}

const ALPHABET = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

/** Too long to be guessed: whoever knows the address of a model may open it. */
export function newModelId(): string {
  return Array.from({ length: 12 }, () => ALPHABET[randomInt(ALPHABET.length)]).join("");
}

export function canSee(db: Database, model: StoredBookmark, user: Reader): boolean {
  return model.isPublic || isOwnOrShared(db, model, user);
}

const isInTeam = (db: Database, { id, team }: Reader, wanted: number, role = 1) =>
  team ? team === wanted : roleIn(db, wanted, id) >= role;

const isOwnOrShared = (db: Database, model: StoredBookmark, user: Reader, role = 1) =>
  model.owner === user.id ||
  model.access.some(({ group_id, visible }) => visible && isInTeam(db, user, group_id, role));

/** An administrator's role edits every model of the team. */
export function isAdministratorOf(db: Database, model: StoredBookmark, user: User): boolean {
  return organizationsOf(db, user.id).some(
    ({ organization, member }) =>
      member.role_id === ADMIN && model.access.some(({ group_id }) => group_id === organization.id),
  );
}

export function canEdit(db: Database, model: StoredBookmark, user: User): boolean {
  if (model.owner === user.id || isAdministratorOf(db, model, user)) return true;
  const teams = organizationsOf(db, user.id).filter(({ member }) => member.role_id > 1);
  return model.access.some(
    ({ group_id, member_edit }) => member_edit && teams.some(({ organization }) => organization.id === group_id),
  );
}

function describePerson(db: Database, id: number, field: "author" | "last_editor", showsEmail: boolean) {
  const { email = "", first_name = "", last_name = "" } = db.table<User>("user").get(id) ?? {};
  return {
    [field]: showsEmail ? email : `${first_name} ${last_name}`.trim(),
    [`${field}_first_name`]: first_name,
    [`${field}_last_name`]: last_name,
  };
}

/** The entry that the library lists. */
export function toListing(db: Database, model: StoredBookmark, user?: Reader) {
  const { tags, chapterId, thumbnail } = readHeading(model.index);
  const isOwner = model.owner === user?.id;
  // What a team may do with its models is nothing to others: they would take those rights for their own.
  const access = model.access.filter(({ group_id }) => isOwner || (user && isInTeam(db, user, group_id)));
  const isShared = access.some(({ visible }) => visible);
  const accessTags = [...(isShared ? ["enterprise"] : []), ...(model.isPublic ? ["public"] : [])];
  // Whoever has a model's link may open it, but its authors' addresses are for them and for whom their team lists them.
  const showsEmail = !!user && !user.team && isOwnOrShared(db, model, user, CREATOR);
  return {
    id: model.id,
    type: "bookmark",
    title: model.title,
    description: model.description,
    ...describePerson(db, model.owner, "author", showsEmail),
    ...describePerson(db, model.editor, "last_editor", showsEmail),
    create_date_time: model.created,
    update_date_time: model.updated,
    thumbnail_url: thumbnail || `/thumbs/bookmarks/${model.id}/small/chapters/${chapterId}.jpg`,
    tags: [...new Set([...model.kinds, ...tags, ...accessTags])],
    cost: 0,
    is_owner: isOwner,
    favorite: false,
    unavailable: false,
    group_access: access,
  };
}
