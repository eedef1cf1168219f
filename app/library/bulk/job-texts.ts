/*
 * Turns a bookmark job and its context into a title and a Markdown body. formatJobText picks the
 * copy or the delete branch by the job's type; the branch counts the tasks by their status and
 * then chooses the wording by the status of the job, with separate sentences for one model and for
 * several. Names of models and collections pass through toLiteral before they are put into the
 * Markdown, so they can't alter its structure.
 */
import type { OrganizationCollection } from "@app/core/records/team.records";
import { TextUtils } from "@app/core/util/text-utils";
import type { BookmarkJob, CopySourceItem } from "@app/story/open/bookmark";

export interface JobTexts {
  headerText: string;
  bodyMarkdownText: string;
}

export interface JobContext {
  /** What was sent; empty for a job that was found running, whose destination isn't known. */
  entries: readonly CopySourceItem[];
  collections: readonly OrganizationCollection[];
  /** Names may hold Markdown. */
  toPlainText: (markdown: string) => Promise<string>;
}

/**
 * Any other status counts as still under way, just as it falls into the default branches of the
 * texts below.
 */
export const isFinished = ({ job_status }: BookmarkJob): boolean =>
  ["aborted", "complete", "error"].includes(job_status);

/**
 * A job without a task list yields an empty array, so counts taken from it are 0.
 */
const getTasks = (job: BookmarkJob, status: string) =>
  (job.job_tasks ?? []).filter((task) => task.job_task_status === status);

/** "in_progress" becomes "In Progress". */
export const formatJobStatus = ({ job_status }: BookmarkJob): string =>
  TextUtils.toTitleCase(job_status.replaceAll("_", " "));

/**
 * Complete tasks over listed ones, such as "1/3". The second number comes from the list and not
 * from job_tasks_count, so a job without a list shows "0/0".
 */
export const formatTaskCount = (job: BookmarkJob): string =>
  `${getTasks(job, "complete").length}/${job.job_tasks?.length ?? 0}`;

/** The title and the Markdown text for a job in its present state. */
export async function formatJobText(job: BookmarkJob, context: JobContext): Promise<JobTexts> {
  const [headerText, bodyMarkdownText] = await (job.job_type === "bookmark_delete" ? getDeleteTexts : getCopyTexts)(
    job,
    context,
  );
  return { headerText, bodyMarkdownText };
}

/**
 * total prefers the job's own count and falls back to the length of the list. stopped is whatever
 * isn't complete, failed tasks included: with 1 task complete, 1 failed and 1 waiting, done is 1,
 * failed is 1 and stopped is 2.
 */
function count(job: BookmarkJob) {
  const total = job.job_tasks_count ?? job.job_tasks?.length ?? 0;
  const done = getTasks(job, "complete").length;
  return { total, done, failed: getTasks(job, "error").length, stopped: total - done };
}

/**
 * The first entry decides for all of them; without entries the general name has to do.
 */
function getLibraryName({ entries: [entry] }: JobContext): string {
  if (!entry) return $localize`My Library`;
  return entry.group_access?.add_to_group ? $localize`Team - All Models` : $localize`Private - All Models`;
}

/**
 * Finished jobs are described by their done, failed or stopped tasks, any other job by its total,
 * since its tasks are still being worked on.
 */
async function getCopyTexts(job: BookmarkJob, context: JobContext): Promise<[string, string]> {
  const { total, done, failed, stopped } = count(job);
  const collections = await getFormattedCollectionNames(context);
  // inline is empty when no collection was asked for or none of the ids is known; the library's
  // name in bold then takes its place.
  const target = collections.inline || `**${getLibraryName(context)}**`;
  switch (job.job_status) {
    case "aborted": {
      // With nothing done there are no names to list, so the text ends after the stopped count.
      if (!done) return [$localize`Task Stopped`, getStoppedText(stopped)];
      const text =
        done === 1
          ? $localize`The following model has been added to ${target}:target::`
          : $localize`The following ${done}:done: models have been added to ${target}:target::`;
      return [
        $localize`Task Stopped`,
        `${getStoppedText(stopped)} ${text}\n${await getFormattedContentNames(job, "complete", context)}`,
      ];
    }
    case "error": {
      const added =
        done === 1
          ? $localize`1 model was added successfully to ${target}:target:.`
          : $localize`${done}:done: models were added successfully to ${target}:target:.`;
      const text =
        failed === 1
          ? $localize`**The following model was unable to be added**:`
          : $localize`**The following ${failed}:failed: models were unable to be added**:`;
      const names = await getFormattedContentNames(job, "error", context);
      // The success sentence is left out when nothing was done, because it would speak of 0
      // models.
      return [$localize`Task Error`, `${done ? added : ""} ${text}\n${names}`];
    }
    case "complete":
      return [
        $localize`Added Successfully`,
        done === 1
          ? $localize`1 model has been added to ${target}:target:.`
          : $localize`${done}:done: models have been added to ${target}:target:.`,
      ];
    default: {
      const listIntroduction =
        total === 1
          ? $localize`Please wait while 1 model is added to:`
          : $localize`Please wait while ${total}:total: models are added to:`;
      const sentence =
        total === 1
          ? $localize`Please wait while 1 model is added to ${target}:target:.`
          : $localize`Please wait while ${total}:total: models are added to ${target}:target:.`;
      // The list carries plain names below an introduction that ends in a colon; without
      // collections the sentence names the library instead.
      const text = collections.list ? `${listIntroduction}\n${collections.list}` : sentence;
      // The blank line ends the list. Without it Markdown would read the hint as part of the last
      // item.
      return [$localize`Adding Models to My Library`, `${text}\n\n${getStopHint()}`];
    }
  }
}

async function getDeleteTexts(job: BookmarkJob, context: JobContext): Promise<[string, string]> {
  const { total, done, failed, stopped } = count(job);
  // Serves a complete job as its whole text and a failed job as the part that did succeed.
  const deleted =
    done === 1
      ? $localize`1 model was deleted successfully from all My Library locations.`
      : $localize`${done}:done: models were deleted successfully from all My Library locations.`;
  switch (job.job_status) {
    case "aborted": {
      if (!done) return [$localize`Task Stopped`, getStoppedText(stopped)];
      const text =
        done === 1
          ? $localize`The following model has been deleted:`
          : $localize`The following ${done}:done: models have been deleted:`;
      return [
        $localize`Task Stopped`,
        `${getStoppedText(stopped)} ${text}\n${await getFormattedContentNames(job, "complete", context)}`,
      ];
    }
    case "error": {
      const text =
        failed === 1
          ? $localize`The following model was unable to be deleted:`
          : $localize`The following ${failed}:failed: models were unable to be deleted:`;
      const names = await getFormattedContentNames(job, "error", context);
      return [$localize`Task Error`, `${done ? deleted : ""} ${text}\n${names}`];
    }
    case "complete":
      return [$localize`Deleted Successfully`, deleted];
    default: {
      const text =
        total === 1
          ? $localize`Deleting 1 model may take a few moments.`
          : $localize`Deleting ${total}:total: models may take a few moments.`;
      return [$localize`Deleting Models from My Library`, `${text} ${getStopHint()}`];
    }
  }
}

const getStoppedText = (stopped: number) =>
  stopped === 1 ? $localize`1 model has been stopped.` : $localize`${stopped}:stopped: models have been stopped.`;

const getStopHint = () => $localize`Stopping this task will only affect models left in the queue.`;

/** A name as Markdown that shows it literally: it can't end the link or the list that it stands in.
 * Character references, because a backslash before a bracket would start a formula. */
async function toLiteral(name: string | undefined, { toPlainText }: JobContext): Promise<string> {
  const plain = await toPlainText(name ?? "");
  // White space is collapsed first, since a line break would end the list item. The four ranges
  // cover the ASCII punctuation, so "A [x]" becomes "A &#91;x&#93;" while letters, digits and
  // spaces stay. One pass does it all; a second would escape the ampersands that the first has put
  // in.
  return plain
    .replace(/\s+/g, " ")
    .trim()
    .replace(/[!-/:-@[-`{-~]/g, (mark) => `&#${mark.charCodeAt(0)};`);
}

async function getFormattedContentNames(job: BookmarkJob, status: string, context: JobContext): Promise<string> {
  // The source's name is preferred to the bookmark's; a task without details is passed on as an
  // empty name.
  const names = getTasks(job, status).map(({ job_task_details: details }) =>
    toLiteral(details?.source_content_name ?? details?.bookmark_name, context),
  );
  // Promise.all keeps the order of the tasks, whichever name is converted first.
  return (await Promise.all(names)).map((name) => `- ${name}`).join("\n");
}

/** The receiving collections as a sentence's part with links, and as a list without. */
async function getFormattedCollectionNames(context: JobContext): Promise<{ inline: string; list: string }> {
  // Several entries may name the same collection; the Set keeps each id once, in the order of its
  // first appearance.
  const ids = new Set(context.entries.flatMap(({ group_access }) => group_access?.add_to_collections ?? []));
  // The ids set the order, and an id without a known collection disappears here.
  const collections = [...ids].flatMap((id) => context.collections.filter(({ collection_id }) => collection_id === id));
  const names = await Promise.all(collections.map(({ collection_name }) => toLiteral(collection_name, context)));
  const links = collections.map(
    ({ group_id, collection_id }, index) =>
      `**[${names[index]}](/results/bookmarks?organizationId=${group_id}&collectionId=${collection_id}&type=Collection)**`,
  );
  // Taking the last link off leaves the others for the commas: three give "A, B and C", one stands
  // alone, and none gives an empty string, on which getCopyTexts relies for its fallback.
  const last = links.pop() ?? "";
  return {
    inline: links.length ? $localize`${links.join(", ")}:first: and ${last}:last:` : last,
    list: names.map((name) => `- ${name}\n`).join(""),
  };
}
