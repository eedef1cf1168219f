/*
 * Works through batches of model copies and deletions in the background of the server process.
 * Each batch is a row in the "job" table, and that row is the only link between the loop that does
 * the work and the calls that list or cancel it. The loop reads the row again before each task, so
 * a changed status stops it at the next step. A failed task is recorded and the following ones
 * still run. Rows left "processing" by an earlier process are aborted on construction, so one
 * instance should own the table.
 */
import { randomBytes } from "node:crypto";
import { existsSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import type { User } from "./accounts.ts";
import { organizationsOf } from "./accounts.ts";
import type { Database, Table } from "./database.ts";
import { fileBelow } from "./files.ts";
import { type Translation, translateStory } from "./module-translation.ts";
import { type Collection, newContent } from "./routes/collections.ts";
import { type StoredBookmark, type StoryDocument, canSee, newModelId, readHeading } from "./saved-models.ts";
import { CREATOR } from "./teams.ts";

type JobType = "bookmark_copy" | "bookmark_delete";

interface Task {
  job_task_status: "waiting" | "complete" | "error";
  /**
   * Names for display. They are filled in before the checks that may refuse the task, so a failed
   * one can still say which model it was about.
   */
  job_task_details: { source_content_name?: string; bookmark_name?: string };
  /**
   * The caller's input as it came: a model's id for a deletion, a CopySource for a copy.
   */
  item: unknown;
}

export interface Job {
  job_id: string;
  user: number;
  job_type: JobType;
  /**
   * "error" means that at least one task failed; the others may well have succeeded. Tasks done
   * before an abort stay done.
   */
  job_status: "processing" | "complete" | "error" | "aborted";
  tasks: Task[];
  started: number;
}

/**
 * A content_type of "module" means one of the platform's own models; any other value is looked up
 * among the saved ones.
 */
export interface CopySource {
  content_type?: string;
  content_id?: string;
  lang_code?: string;
  group_access?: { add_to_group?: number; visibility?: number; member_edit?: number; add_to_collections?: unknown };
}

/** Long enough for a person to see the work going on. */
const STEP = 120;

/** Copies and deletes many models, one after another, while the person goes on working. */
export class ModelJobs {
  private readonly db: Database;
  private readonly content: string;
  private readonly jobs: Table<Job>;
  private readonly models: Table<StoredBookmark>;
  private isClosed = false;

  constructor(db: Database, content: string) {
    this.db = db;
    this.content = content;
    this.jobs = db.table<Job>("job");
    this.models = db.table<StoredBookmark>("bookmark");
    // Nobody goes on with what an earlier run left undone.
    for (const job of this.jobs.all()) if (job.job_status === "processing") this.finish(job, "aborted");
  }

  /**
   * Leaves the rows "processing"; the next construction turns them into "aborted". A task that is
   * already running isn't interrupted, but its result is no longer written.
   */
  close() {
    this.isClosed = true;
  }

  /**
   * Returns before any task has begun. An empty list is fine: the first step finds no task and
   * completes the job.
   */
  start(user: User, type: JobType, items: unknown[]): { job_id: string } {
    const tasks = items.map((item): Task => ({ job_task_status: "waiting", job_task_details: {}, item }));
    const job_id = randomBytes(8).toString("hex");
    this.jobs.set(job_id, {
      job_id,
      user: user.id,
      job_type: type,
      job_status: "processing",
      tasks,
      started: Date.now(),
    });
    void this.run(job_id, user);
    return { job_id };
  }

  /** The person's jobs, the newest first. */
  list(user: Pick<User, "id">, id?: string): Job[] {
    return this.jobs
      .all()
      .filter((job) => job.user === user.id && (!id || job.job_id === id))
      .sort((a, b) => b.started - a.started);
  }

  /**
   * True also for a job that has already ended, whose status then stays as it is. False if the
   * user has no such job.
   */
  cancel(user: User, id: string): boolean {
    const [job] = this.list(user, id);
    if (job?.job_status === "processing") this.finish(job, "aborted");
    return !!job;
  }

  private finish(job: Job, status: Job["job_status"]) {
    this.jobs.update(job.job_id, { job_status: status });
  }

  /**
   * Takes one task per step, plus a last step that finds none left and sets the final status:
   * three tasks take four waits, at least 480 ms.
   */
  private async run(id: string, user: User) {
    for (let index = 0; !this.isClosed; index++) {
      // Without unref a waiting job would keep the process from exiting.
      await new Promise((resolve) => setTimeout(resolve, STEP).unref());
      const job = this.isClosed ? undefined : this.jobs.get(id);
      if (job?.job_status !== "processing") return;
      const task = job.tasks[index];
      if (!task) {
        const hasFailed = job.tasks.some(({ job_task_status }) => job_task_status === "error");
        return this.finish(job, hasFailed ? "error" : "complete");
      }
      // Both outcomes become a status, so a rejection neither ends the loop nor goes unhandled.
      // Afterwards only the tasks are written back: writing the whole job would undo a
      // cancellation made in the meantime.
      task.job_task_status = await this.work(job.job_type, task, user).then(
        () => "complete" as const,
        () => "error" as const,
      );
      // It may have been stopped while the task ran.
      if (!this.isClosed) this.jobs.update(id, { tasks: job.tasks });
    }
  }

  private async work(type: JobType, task: Task, user: User) {
    if (type === "bookmark_copy") return this.copy(task, user);
    const model = this.models.get(String(task.item));
    // Deleted elsewhere meanwhile: the user's wish is fulfilled.
    if (!model) return;
    task.job_task_details = { bookmark_name: model.title };
    if (model.owner !== user.id) throw new Error("Only its owner deletes a model.");
    this.models.delete(model.id);
  }

  /**
   * Everything that can refuse the copy, from the source to the team and its collections, is
   * settled before the first write, so a refusal leaves no half-placed model behind.
   */
  private async copy(task: Task, user: User) {
    const { content_type, content_id = "", lang_code, group_access } = task.item as CopySource;
    const source = this.models.get(content_id);
    task.job_task_details = { source_content_name: source?.title ?? content_id };
    const isModule = content_type === "module";
    if (!isModule && !(source && canSee(this.db, source, user))) throw new Error("There is no such model.");
    // The check above guarantees a source for anything but a module.
    const index = isModule ? await this.readModule(content_id, lang_code) : source!.index;
    const title = source?.title ?? (readHeading(index).title || content_id);
    task.job_task_details = { source_content_name: title };
    const id = newModelId();
    const now = new Date().toISOString();
    const { access, collections } = this.findPlace(user, group_access);
    this.models.set(id, {
      id,
      owner: user.id,
      editor: user.id,
      title,
      description: source?.description ?? "",
      index: withOwnPictures(index, isModule ? "modules" : "bookmarks", content_id),
      access,
      isPublic: false,
      isCopy: true,
      kinds: source?.kinds ?? [],
      created: now,
      updated: now,
    });
    // Nothing is awaited between reading these collections and updating them. An await in between
    // could let another request's addition be overwritten by the older list.
    for (const { collection_id, content } of collections) {
      const held = [...content, newContent(this.db, "bookmark", id)];
      this.db.table<Collection>("collection").update(collection_id, { content: held });
    }
  }

  /** The team that sees the copy, and the collections that list it. */
  private findPlace(user: User, wanted: CopySource["group_access"]) {
    // Without a team the copy stays private, and any collections asked for are ignored.
    if (!wanted?.add_to_group) return { access: [], collections: [] };
    const team = organizationsOf(this.db, user.id).find(({ member }) => member.role_id >= CREATOR)?.organization;
    // A copy that stayed private, or out of its collections, would count as added.
    if (!team) throw new Error("Your role in this team doesn't allow that.");
    const { visibility, member_edit, add_to_collections } = wanted;
    const access = { group_id: team.id, group_name: team.name, visible: !!visibility, member_edit: !!member_edit };
    return { access: [access], collections: this.findCollections(team.id, add_to_collections) };
  }

  /**
   * Ids are turned into numbers before duplicates go, so "7" and 7 count once. A single collection
   * that is gone or belongs to another team fails the whole copy.
   */
  private findCollections(team: number, ids: unknown): Collection[] {
    const collections = this.db.table<Collection>("collection");
    return [...new Set(Array.isArray(ids) ? ids.map(Number) : [])].map((id) => {
      const collection = collections.get(id);
      if (collection?.group_id !== team) throw new Error("This collection was deleted.");
      return collection;
    });
  }

  /** In the language, if there is a translation. */
  private async readModule(id: string, language = "en"): Promise<StoryDocument> {
    const made = await this.readContent<StoryDocument>("modules", `${id}.json`);
    // A version saved in the database wins over the file. The file is still needed as the base for
    // translating, so a module that exists only in the database stays untranslated.
    const index = this.db.table<{ index: StoryDocument }>("module").get(id)?.index ?? made;
    if (!index) throw new Error(`"${id}" is no module.`);
    const translation = made && (await this.readContent<Translation>("tr", `${language}/${id}.json`));
    return translation ? translateStory(index, made, translation) : index;
  }

  /**
   * Undefined for a missing file as well as for a path that leads out of the folder. Malformed
   * JSON rejects instead, which fails the task.
   */
  private async readContent<T>(folder: string, path: string): Promise<T | undefined> {
    const file = fileBelow(join(this.content, folder), path);
    return file && existsSync(file) ? (JSON.parse(await readFile(file, "utf8")) as T) : undefined;
  }
}

/** Pictures that lie under the source's id have to be named: the copy's own id leads to none. */
function withOwnPictures(index: StoryDocument, kind: string, sourceId: string): StoryDocument {
  const picture = (size: string, chapter: string) => `/thumbs/${kind}/${sourceId}/${size}/chapters/${chapter}.jpg`;
  // Chapters that already name their pictures keep them. A copy of model "a" points to
  // "/thumbs/bookmarks/a/", and a copy of that copy still does.
  const chapters = index.chapters?.map((chapter) => ({
    ...chapter,
    thumbnails: chapter.thumbnails ?? {
      default: picture("large", chapter.id),
      small: picture("small", chapter.id),
      large: picture("large", chapter.id),
    },
  }));
  return { ...index, chapters };
}
