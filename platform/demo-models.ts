/*
 * Turns a table of rows into stored bookmarks, each a copy of a library story with a new id,
 * title, owner and age. An owner is looked up by email and a story is read from the content
 * folder, so the people and the organization must be stored before this runs. A row that lacks its
 * owner or its story file is passed over silently. The caller gets back just the records that
 * carry a grant.
 */
import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { DEMO_DOMAIN, type Organization, findUser } from "./accounts.ts";
import type { Database } from "./database.ts";
import { type StoredBookmark, type StoryDocument, newModelId } from "./saved-models.ts";

const DAY = 86_400_000;
/** Tags that say where the library shows a model, which a copy doesn't inherit. */
const LIBRARY_TAGS = ["featured", "new"];

type Access = "private" | "view" | "edit" | "public";

/** Who saved it, who else may have it, days ago, the library's model that it began as, its title and description. */
const MODELS: readonly (readonly [string, Access, number, string, string, string])[] = [
  ["creator", "edit", 1, "knee_joint", "Knee: Lab Demonstration", "For the first ten minutes of the joints lab."],
  ["creator", "view", 3, "skull_quiz", "Skull Check, Week 3", "To be done before the seminar on the head."],
  ["creator", "private", 0, "brachial_plexus", "Brachial Plexus (draft)", "The cords still need their labels."],
  ["creator", "public", 12, "digestion_tour", "Where Does Lunch Go?", "A short tour for school visits."],
  ["admin", "view", 6, "heart_four_chambers", "Chambers for the Lecture", "The section shown in lecture 5."],
  ["admin", "edit", 9, "skeletal_system_tour", "Skeleton: Opening Lecture", "Everybody may add a chapter."],
  ["admin", "private", 2, "abdomen_quiz", "Exam Questions: Abdomen", "Not to be shared before the exam."],
  ["admin", "public", 20, "lumbar_spine", "Your Lower Back", "A picture for talks with patients."],
  ["noor", "edit", 4, "rotator_cuff", "Shoulder Clinic: Rotator Cuff", "What to palpate, and where."],
  ["noor", "public", 15, "sciatica", "Why the Leg Hurts", "Sciatica explained to patients."],
  ["tomas", "view", 7, "lungs", "Lobes for Auscultation", "Which lobe lies under the stethoscope."],
  ["viewer", "private", 5, "carpal_bones", "Carpal Bones to Learn", "For Friday's test."],
];

/** Saves the demo people's models; gives those that the team sees. Models whose source isn't there are left out. */
export function fillDemoModels(db: Database, team: number, content: string): StoredBookmark[] {
  const group_name = db.table<Organization>("organization").get(team)?.name ?? "";
  const saved = MODELS.flatMap(([person, access, age, source, title, description]) => {
    const path = `production/maleAdult/${source}`;
    const file = join(content, "modules", `${path}.json`);
    const owner = findUser(db, `${person}@${DEMO_DOMAIN}`)?.id;
    if (!owner || !existsSync(file)) return [];
    const story = JSON.parse(readFileSync(file, "utf8")) as StoryDocument;
    // Pictures stay under the source's path, not the new id: "small" for a chapter of knee_joint
    // starts with /thumbs/modules/production/maleAdult/knee_joint/small/chapters/.
    const picture = (size: string, chapter: string) => `/thumbs/modules/${path}/${size}/chapters/${chapter}.jpg`;
    const chapters = story.chapters?.map((chapter) => ({
      ...chapter,
      thumbnails: { small: picture("small", chapter.id), large: picture("large", chapter.id) },
    }));
    const tags = story.tags?.filter((tag) => !LIBRARY_TAGS.includes(tag)) ?? [];
    // Goes only into "view" and "edit" rows, where member_edit tells the two apart. "private" and
    // "public" rows get an empty access list, and "public" sets isPublic instead.
    const grant = { group_id: team, group_name, visible: true, member_edit: access === "edit" };
    const id = newModelId();
    // `set` hands the record back, which is how it reaches `saved`. With an age of 0 the model was
    // created 6 days ago and updated 0.1 days, or 2.4 hours, ago, so neither date lies in the
    // future.
    return db.table<StoredBookmark>("bookmark").set(id, {
      id,
      owner,
      editor: owner,
      title,
      description,
      index: { ...story, displayName: title, tags, chapters },
      access: access === "view" || access === "edit" ? [grant] : [],
      isPublic: access === "public",
      isCopy: false,
      kinds: ["Tour", "Animated", "Quiz"].filter((kind) => tags.includes(kind)).map((kind) => kind.toLowerCase()),
      created: new Date(Date.now() - (age + 6) * DAY).toISOString(),
      updated: new Date(Date.now() - (age + 0.1) * DAY).toISOString(),
    });
  });
  // An empty list has length 0 and drops out, so public models are stored but not returned: of the
  // twelve rows, at most six come back.
  return saved.filter(({ access }) => access.length);
}
