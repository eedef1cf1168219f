/*
 * Polls one background job and shows its progress until the job finishes, is no longer reported,
 * or the dialog goes away. Each answer passes through show, which puts the job into the store,
 * prepares its texts and dispatches the outcome. Polls without an answer are counted, and any
 * answer sets that count back to zero. Cancelling only sends a request; the job's new status
 * arrives through the same polling.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import {
  BookmarkBulkDeleteComplete,
  BulkCopyBookmarksComplete,
  BulkCopyBookmarksError,
  BulkDeleteBookmarksError,
  CancelBookmarkJob,
  CancelBookmarkJobFail,
  CancelBookmarkJobSuccess,
  SetBookmarkJobs,
} from "@app/bookmarks/bookmarks.actions";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { injectRequest } from "@app/core/events/inject-request";
import { MarkdownService } from "@app/core/text/markdown.service";
import { TextUtils } from "@app/core/util/text-utils";
import type { BookmarkJob, BookmarkJobType, CopySourceItem } from "@app/story/open/bookmark";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { HtmlComponent } from "@app/ui/html.component";
import { Store } from "@ngxs/store";
import { EMPTY, catchError, concatMap, exhaustMap, takeWhile, timeout, timer } from "rxjs";
import { type JobTexts, formatJobStatus, formatJobText, formatTaskCount, isFinished } from "./job-texts";

export interface BookmarkJobsData {
  jobId: string;
  /**
   * Supplies the entries for the job's texts as well as the size for the polling interval.
   */
  copyBookmarkModels?: CopySourceItem[];
  /**
   * Only its length is used here, to choose the polling interval.
   */
  deleteBookmarkIds?: string[];
}

/** A job that was found running is taken for a large one. */
const UNKNOWN_SIZE = 1000;
/**
 * Milliseconds before an open poll counts as missed. Timer ticks are ignored while a poll is open,
 * so this also limits how long a hanging request can hold up the next one.
 */
const POLL_TIMEOUT = 20_000;
/** After this many unanswered polls in a row the user may leave. */
const MISSES_ALLOWED = 3;

/** Milliseconds between polls. */
export function getPollInterval({ copyBookmarkModels, deleteBookmarkIds }: BookmarkJobsData): number {
  // The copy list takes precedence if both are present. 99 models are polled every second, 100 to
  // 499 every two seconds, and 500 or more every five. Without either list the assumed 1000 also
  // gives five seconds.
  const size = (copyBookmarkModels ?? deleteBookmarkIds)?.length ?? UNKNOWN_SIZE;
  if (size < 100) return 1000;
  return size < 500 ? 2000 : 5000;
}

/** Follows one background job that copies or deletes models, and lets the user stop it. */
@Component({
  selector: "app-bookmark-jobs-dialog",
  imports: [
    AlertComponent,
    ButtonComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    HtmlComponent,
    SpinnerComponent,
  ],
  templateUrl: "./bookmark-jobs-dialog.component.html",
  host: { "(click)": "handleElementClick($event)" },
})
export class BookmarkJobsDialogComponent {
  private readonly store = inject(Store);
  private readonly dialogRef = inject(DialogRef);
  private readonly bookmarks = inject(BookmarksService);
  private readonly markdown = inject(MarkdownService);
  private readonly request = injectRequest();
  private readonly data = inject<BookmarkJobsData>(DIALOG_DATA);
  private readonly misses = signal(0);

  protected readonly job = signal<BookmarkJob | undefined>(undefined);
  protected readonly texts = signal<JobTexts | undefined>(undefined);
  protected readonly cancelling = signal(false);
  /**
   * False before the first answer too, when there is no job yet.
   */
  protected readonly isJobActive = computed(() => !!this.job() && !isFinished(this.job()!));
  protected readonly isUnreachable = computed(() => this.misses() >= MISSES_ALLOWED);
  protected readonly stopLabel = $localize`Stop Job`;
  protected readonly formatJobStatus = formatJobStatus;
  protected readonly formatTaskCount = formatTaskCount;

  constructor() {
    // Has to run in the constructor, because takeUntilDestroyed without an argument needs an
    // injection context.
    this.followJob();
  }

  async cancelJobClick(jobId: string, jobType: BookmarkJobType): Promise<void> {
    // A second click while the first request is pending would send another cancellation.
    if (this.cancelling()) return;
    this.cancelling.set(true);
    // The result is not looked at, as success and failure both merely release the button.
    await this.request(new CancelBookmarkJob(jobId, jobType), CancelBookmarkJobSuccess, CancelBookmarkJobFail);
    this.cancelling.set(false);
  }

  close(): void {
    this.dialogRef.close();
  }

  protected handleElementClick(event: Event): void {
    // The listener sits on the host, so it also catches links inside rendered HTML; closest finds
    // the link when the click lands on an element within it.
    const link = (event.target as Element).closest("a");
    if (!link) return;
    event.preventDefault();
    event.stopImmediatePropagation();
    // Links within the app's origin load as a full page; those to another origin do nothing.
    if (link.origin === location.origin) location.assign(link.href);
  }

  private followJob(): void {
    // The first poll starts at once. The inclusive takeWhile lets the final answer through,
    // whether a finished job or none, before it stops the timer. concatMap shows answers strictly
    // in order, and as it comes after takeUntilDestroyed, a show already under way still completes
    // when the dialog is destroyed.
    timer(0, getPollInterval(this.data))
      .pipe(
        // A service slower than the interval must still be heard.
        exhaustMap(() => this.poll()),
        takeWhile(([job]) => !!job && !isFinished(job), true),
        takeUntilDestroyed(),
        concatMap(([job]) => this.show(job)),
      )
      .subscribe();
  }

  private poll() {
    return this.bookmarks.getBookmarkJobs({ job_id: this.data.jobId, include_job_tasks: 1 }).pipe(
      timeout(POLL_TIMEOUT),
      catchError(() => {
        // Timeouts and failed requests both end up here. Returning EMPTY finishes only this poll;
        // an error passed on would end the whole stream and with it the polling.
        this.misses.update((misses) => misses + 1);
        return EMPTY;
      }),
    );
  }

  private async show(job: BookmarkJob | undefined): Promise<void> {
    // An answer without a job also counts as contact with the service.
    this.misses.set(0);
    this.store.dispatch(new SetBookmarkJobs(job ? [job] : []));
    // The service no longer knows the job, so there is nothing left to follow.
    if (!job) return this.close();
    // Awaited before either signal is set, so that the template does not combine a new job with
    // the texts of the previous one.
    const texts = await formatJobText(job, {
      entries: this.data.copyBookmarkModels ?? [],
      collections: this.store.selectSnapshot(OrganizationsState.getCollections) ?? [],
      toPlainText: (name) => TextUtils.getPlainTextFromMarkdown(undefined, this.markdown, name, true),
    });
    this.job.set(job);
    this.texts.set(texts);
    // Every other job type is treated as a deletion.
    const isCopy = job.job_type === "bookmark_copy";
    // Statuses other than these two dispatch no outcome.
    if (job.job_status === "error") {
      this.store.dispatch(isCopy ? new BulkCopyBookmarksError() : new BulkDeleteBookmarksError());
    } else if (job.job_status === "complete") {
      this.store.dispatch(isCopy ? new BulkCopyBookmarksComplete() : new BookmarkBulkDeleteComplete());
    }
  }
}
