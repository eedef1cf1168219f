/*
 * Checks the wording for copy and delete jobs and the interval at which jobs are polled. The
 * rendering tests pass the Markdown through MarkdownService and look at the resulting elements, so
 * the escaping of names is tested together with the parser that has to undo it.
 */
import { TestBed } from "@angular/core/testing";
import { MarkdownService } from "@app/core/text/markdown.service";
import type { BookmarkJob, BookmarkJobType } from "@app/story/open/bookmark";
import { expect, it } from "vitest";
import { getPollInterval } from "./bookmark-jobs-dialog.component";
import { type JobContext, formatJobText } from "./job-texts";

/**
 * Unescaped, the bracket and parenthesis would end a link's text, the dollar signs could start a
 * formula and the tag would become an element.
 */
const HOSTILE = "x](https://evil.example) $a$ <b>";

/**
 * One complete task, one failed and one waiting without details. With a count of 3 this gives 1
 * done, 1 failed and 2 stopped, the numbers behind the expected texts.
 */
const job = (job_type: BookmarkJobType, job_status: string): BookmarkJob => ({
  job_id: "j",
  job_type,
  job_status,
  job_status_pct: 0.5,
  job_tasks_count: 3,
  job_tasks: [
    { job_task_status: "complete", job_task_details: { bookmark_name: "Heart" } },
    { job_task_status: "error", job_task_details: { bookmark_name: HOSTILE } },
    { job_task_status: "waiting" },
  ],
});

/** Without `ids` the job was found running. */
const context = (ids?: number[]): JobContext => ({
  entries: ids
    ? [
        {
          content_type: "module",
          content_id: "a",
          lang_code: "en",
          group_access: { add_to_group: 1, visibility: 1, member_edit: 0, add_to_collections: ids },
        },
      ]
    : [],
  collections: ["A", "B", HOSTILE].map((collection_name, collection_id) => ({
    group_id: 7,
    collection_id,
    collection_name,
  })),
  // Returns the name unchanged, so only the escaping in formatJobText stands between HOSTILE and
  // the parser.
  toPlainText: async (name) => name,
});

async function render(type: BookmarkJobType, status: string, ids?: number[]): Promise<HTMLElement> {
  const { bodyMarkdownText } = await formatJobText(job(type, status), context(ids));
  const element = document.createElement("div");
  element.innerHTML = await TestBed.inject(MarkdownService).parse(bodyMarkdownText);
  return element;
}

// The id 99 matches no collection, so the text falls back to the library's name. The ids [1, 0]
// give "B A", because their order decides and not that of the collections.
it.each<[BookmarkJobType, string, number[] | undefined, string]>([
  ["bookmark_copy", "complete", [99], "1 model has been added to Team - All Models."],
  ["bookmark_copy", "complete", undefined, "1 model has been added to My Library."],
  [
    "bookmark_copy",
    "running",
    [1, 0],
    "Please wait while 3 models are added to: B A Stopping this task will only affect models left in the queue.",
  ],
  [
    "bookmark_copy",
    "error",
    [0],
    `1 model was added successfully to A. The following model was unable to be added: ${HOSTILE}`,
  ],
  ["bookmark_delete", "aborted", [], "2 models have been stopped. The following model has been deleted: Heart"],
])("describes a %s job that is %s", async (type, status, ids, text) => {
  // Paragraphs and list items leave line breaks in the text content, which are collapsed to
  // compare a single line.
  expect((await render(type, status, ids)).textContent.replace(/\s+/g, " ").trim()).toBe(text);
});

it("doesn't count what was never done", async () => {
  const texts = [];
  for (const type of ["bookmark_copy", "bookmark_delete"] as const) {
    for (const status of ["aborted", "error"]) {
      // Leaving out the first task removes the only complete one while job_tasks_count stays 3, so
      // 0 are done and 3 count as stopped.
      const { job_tasks = [], ...rest } = job(type, status);
      const { bodyMarkdownText } = await formatJobText({ ...rest, job_tasks: job_tasks.slice(1) }, context([]));
      // The names follow on later lines. The error text starts with a space when no success
      // sentence precedes it, hence the trimming.
      texts.push(bodyMarkdownText.split("\n")[0].trim());
    }
  }
  expect(texts).toEqual([
    "3 models have been stopped.",
    "**The following model was unable to be added**:",
    "3 models have been stopped.",
    "The following model was unable to be deleted:",
  ]);
});

it("links every receiving collection, whatever its name holds", async () => {
  const body = await render("bookmark_copy", "complete", [0, 1, 2]);
  expect(body.textContent).toContain(`A, B and ${HOSTILE}.`);
  // A name that broke out of its link would change the number of links or one of the addresses.
  expect([...body.querySelectorAll("a")].map((link) => link.getAttribute("href"))).toEqual(
    [0, 1, 2].map((id) => `/results/bookmarks?organizationId=7&collectionId=${id}&type=Collection`),
  );
});

it("polls larger jobs less often", () => {
  // The undefined size leaves deleteBookmarkIds undefined, and such a job is expected to be polled
  // as slowly as one with 500 ids.
  const intervals = [99, 100, 500, undefined].map((size) =>
    getPollInterval({ jobId: "j", deleteBookmarkIds: size ? Array<string>(size).fill("a") : undefined }),
  );
  expect(intervals).toEqual([1000, 2000, 5000, 5000]);
});
