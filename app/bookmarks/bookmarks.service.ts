/*
 * Talks to the web service about saved models: it lists, saves, deletes, copies and translates
 * them, and follows the jobs that bulk actions start. List replies are turned into normalized
 * `Bookmark` records, then filtered or joined here where the service's own query isn't narrow
 * enough. A change of a stored model goes through `changeStored`, which reads the record, then the
 * document, and passes the result to `saveBookmark` with the version it replaces. `saveBookmark`
 * reads the record back afterwards and builds one itself when that fails. The class keeps no
 * models between calls; the rest of it derives tags, categories, showcases and access from records
 * that callers pass in.
 */
import { HttpClient, HttpErrorResponse } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { canEditItem, findGroupAccess } from "@app/auth/permissions";
import { ProductService } from "@app/auth/product.service";
import { UnknownVersionError, getErrorMessage, isOutdated } from "@app/core/http/server-errors";
import { JSON_HEADERS } from "@app/core/http/json-headers";
import { AuthState } from "@app/auth/auth.state";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { type GalleryCategory, getCategories, getCategoryGroup } from "./search/category-tree";
import { normalizeContentItem } from "@app/core/records/content-item";
import { ExportType } from "@app/core/environment/environment.types";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { TovrelRestriction } from "@app/core/records/team.records";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { injectLazy } from "@app/core/util/lazy-service";
import { idWithPrefix } from "@app/core/util/ids";
import { normalizeModelId } from "@app/core/util/model-id";
import { Store } from "@ngxs/store";
import {
  type Observable,
  catchError,
  defaultIfEmpty,
  forkJoin,
  from,
  map,
  of,
  retry,
  startWith,
  switchMap,
  throwError,
  timer,
} from "rxjs";
import {
  Bookmark,
  type BookmarkEntry,
  type BookmarkJob,
  type CopySourceItem,
  type GroupAccess,
  MAX_TITLE_LENGTH,
  type SavedModel,
  type Showcase,
} from "@app/story/open/bookmark";
import type { Story } from "@app/story/open/story.records";
import {
  TourKind,
  getGroupAccess,
  getNormalizeGroupAccess,
  getNormalizedBookmarkEntry,
  getNormalizedBool,
} from "./bookmark-entry";
import { createMockBookmark, createMockBookmarks } from "./bookmark-placeholders";
import { renewRevision, retryRefused } from "@app/story/save/revisions";
import { retryOrEnd } from "@app/core/util/retry";

export type BookmarkListKind = "private" | "enterprise" | "public";

/**
 * The story is required here, because `changeStored` hands it back together with the saved record.
 */
type StoryEntry = BookmarkEntry & { index: Story };

interface Organization {
  id?: string | number;
  eid?: string;
  name?: string;
}

/** Query parameters of the list requests. */
interface ListQuery {
  q: string;
  page_size: number;
  ol: string;
  /**
   * Left out of the request when the caller doesn't ask for one side, so owned and shared models
   * both come.
   */
  is_owner?: "1" | "0";
}

/**
 * No method asks for a second page, so this is also the upper limit of a list before it is
 * filtered here.
 */
const PAGE_SIZE = 10000;
const SHOWCASE_SIZE = 10;
const VERSION = 1;
const PARTNER_DEVICE_TAG = "tovrel";
const PARTNER_DEVICE_NAME = "Tovrel";

/**
 * Fields that the record lacks keep the defaults of a new `Bookmark`; a field that is present wins
 * even when it is null.
 */
function toBookmark(record: object): Bookmark {
  return normalizeContentItem(Object.assign(new Bookmark(), record));
}

/** Whether a list has any models. One that is still on its way, or can't be read, has none. */
export const hasAny = (models: Observable<unknown[]>): Observable<boolean> =>
  models.pipe(
    map(({ length }) => length > 0),
    startWith(false),
    catchError(() => of(false)),
  );

/**
 * The factory makes the error on subscription, so each retry gets its own.
 */
function toError(message: string) {
  return throwError(() => new Error(message));
}

/** The web service's client for saved models and for the platform content that people and teams own. */
@Injectable({ providedIn: "root" })
export class BookmarksService {
  private readonly http = inject(HttpClient);
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);
  private readonly product = inject(ProductService);
  private readonly untilSignedOut = injectUntilSignedOut();
  // Only changes of a stored model read its story.
  private readonly storyService = injectLazy(async () => (await import("@app/story/open/story.service")).StoryService);

  readonly getGroupAccess = getGroupAccess;
  readonly getNormalizeGroupAccess = getNormalizeGroupAccess;
  readonly getNormalizedBool = getNormalizedBool;
  readonly createMockBookmark = createMockBookmark;
  readonly createMockBookmarks = createMockBookmarks;

  /** Ends without a record when the service gives none. */
  getBookmarkModel(id: string): Observable<Bookmark> {
    return this.readRecord(id).pipe(retryOrEnd());
  }

  /**
   * Errors of the request and of reading its reply both pass through `retryOrEnd`, so the list can
   * end without a value. Callers that combine lists have to reckon with that.
   */
  getUserBookmarks(
    kind: BookmarkListKind,
    query = "",
    pageSize = PAGE_SIZE,
    lang = "en",
    isOwner?: boolean,
  ): Observable<Bookmark[]> {
    const params: ListQuery = { q: query, page_size: pageSize, ol: lang };
    // `false` and `undefined` differ: `false` sends "0", while `undefined` sends no such
    // parameter.
    if (isOwner !== undefined) params.is_owner = isOwner ? "1" : "0";
    // The spread turns the `ListQuery` interface, which has no index signature, into a plain
    // object type that `HttpClient` accepts.
    return this.http.get<{ results: object[] }>(`/ws/search/bookmarks/${kind}`, { params: { ...params } }).pipe(
      map(({ results }) => results.map(toBookmark)),
      retryOrEnd(),
    );
  }

  /**
   * Sends the same request for each kind and picks the wanted level from the reply, so `pageSize`
   * limits what is fetched, not what is returned. Unlike the bookmark lists, a failure here
   * reaches the caller as an error.
   */
  getUserConditions(
    kind: BookmarkListKind,
    query = "",
    lang = "en",
    organizationId?: string | number,
    pageSize = PAGE_SIZE,
  ): Observable<Bookmark[]> {
    const level = { private: "user", enterprise: "group", public: "" }[kind];
    // Ids are compared as strings, so 7 matches "7". Without an organization id the level alone
    // decides.
    const isWanted = ({ module_accessor_level, module_accessor_id }: Bookmark) =>
      module_accessor_level === level && (!organizationId || String(module_accessor_id) === String(organizationId));
    const params = { q: query, page_size: pageSize, ol: lang };
    return this.http
      .get<{ results: Bookmark[] }>("/ws/search/conditions/private", { params })
      .pipe(map(({ results }) => results.filter(isWanted).map((item) => normalizeContentItem(item))));
  }

  /**
   * Asks for owned models only; the private list would otherwise bring those that others share
   * with the user too.
   */
  getPrivateBookmarks(query = "", lang = "en", pageSize = PAGE_SIZE): Observable<Bookmark[]> {
    return this.getUserBookmarks("private", query, pageSize, lang, true);
  }

  getPrivateConditions(query = "", lang = "en"): Observable<Bookmark[]> {
    return this.getUserConditions("private", query, lang);
  }

  getPrivateContent(query = "", lang = "en"): Observable<Bookmark[]> {
    return this.join(this.getPrivateBookmarks(query, lang), this.getPrivateConditions(query, lang));
  }

  getOrganizationBookmarks(
    organizationId: string | number,
    query = "",
    pageSize = PAGE_SIZE,
    lang = "en",
  ): Observable<Bookmark[]> {
    // Shared models come in the private list, so that one is asked for without the ownership
    // parameter and cut down here. Both conditions are needed: the tag marks a shared model, and
    // the group access says that it is shared with this organization. Fewer than `pageSize` models
    // may remain.
    const isShared = (item: Bookmark) => item.tags.includes("enterprise") && !!findGroupAccess(item, organizationId);
    return this.getUserBookmarks("private", query, pageSize, lang).pipe(map((items) => items.filter(isShared)));
  }

  getOrganizationConditions(organizationId: string | number, query = "", lang = "en"): Observable<Bookmark[]> {
    return this.getUserConditions("enterprise", query, lang, organizationId);
  }

  getOrganizationContent(organizationId: string | number, query = "", lang = "en"): Observable<Bookmark[]> {
    return this.join(
      this.getOrganizationBookmarks(organizationId, query, PAGE_SIZE, lang),
      this.getOrganizationConditions(organizationId, query, lang),
    );
  }

  getPublicBookmarks(query = "", lang = "en"): Observable<Bookmark[]> {
    return this.getUserBookmarks("public", query, PAGE_SIZE, lang);
  }

  /** Saves the model and yields its record as the library now lists it. */
  saveBookmark(entry: BookmarkEntry): Observable<Bookmark> {
    // The id alone decides between replacing a model and making a new one.
    const url = `/ws/user/bookmark/v4/${entry.id ? "update" : "save"}`;
    // A copy, because the headers added below must not end up in the shared `JSON_HEADERS`.
    const headers: Record<string, string> = { ...JSON_HEADERS };
    // Browsers silently repeat a request when its connection breaks.
    if (!entry.id) headers["Idempotency-Key"] = entry.attempt ?? idWithPrefix();
    // Lets the service refuse the save when the stored record is no longer this one;
    // `changeStored` relies on that to start over.
    if (entry.replacedVersion) headers["X-Version"] = entry.replacedVersion;
    return this.http.post<{ id?: string }>(url, this.getNormalizedBookmarkEntry(entry), { headers }).pipe(
      switchMap((reply) => {
        // A reply can be null or carry an error although its status is a success, so only an id
        // counts as proof that the model was stored.
        const id = reply?.id;
        if (!id) return toError("The service did not say under which id it saved the model.");
        // The model is stored: when its record can't be read back, saving again would make a second one.
        return this.getBookmarkModel(id).pipe(defaultIfEmpty(this.createRecord(id, entry)));
      }),
    );
  }

  /** Errors with the message to show to the user. */
  deleteBookmark(id: string): Observable<void> {
    const params = { eid: id, ...this.productFields };
    return this.http.delete("/ws/user/bookmark/v4/delete", { params }).pipe(
      map(() => undefined),
      catchError((error: HttpErrorResponse) =>
        // Deleted elsewhere meanwhile: the user's wish is fulfilled.
        error.status === 404 ? of(undefined) : throwError(() => getErrorMessage(error)),
      ),
    );
  }

  /**
   * The reply names a job, not a result: the copying goes on after it. `getBookmarkJobs` tells how
   * far the job is, and `cancelBookmarkJob` takes the same id.
   */
  bulkCopyBookmarks(items: CopySourceItem[]): Observable<{ job_id: string }> {
    return this.post("/ws/user/bookmark/bulk/copy", { source_content: items });
  }

  bulkDeleteBookmarks(ids: string[]): Observable<{ job_id: string }> {
    return this.post("/ws/user/bookmark/bulk/delete", { eids: ids });
  }

  /**
   * Parameters of the caller come last and so override the version and product fields. A reply
   * without jobs yields an empty list.
   */
  getBookmarkJobs(params: Record<string, string | number> = {}): Observable<BookmarkJob[]> {
    return this.http
      .get<{ jobs?: BookmarkJob[] }>("/ws/user/jobs", {
        params: { version: VERSION, ...this.productFields, ...params },
      })
      .pipe(map(({ jobs }) => jobs ?? []));
  }

  cancelBookmarkJob(jobId: string): Observable<unknown> {
    return this.post("/ws/user/jobs/cancel", { job_id: jobId });
  }

  /**
   * Replaces the stored document by what `change` makes of it: the only way to do so. When somebody else saves meanwhile,
   * the service refuses, and `change` gets the newer document. Ends without a model when the user signs out.
   */
  changeStored(id: string, change: (story: Story, stored: Bookmark) => StoryEntry): Observable<SavedModel> {
    // A retry subscribes to this chain again. The service was loaded once and its promise is
    // reused, but the record and the document are read anew.
    const changed = from(this.storyService()).pipe(
      switchMap((service) =>
        // The record comes first: a document that is newer than its record could hide a save.
        this.readVersion(id).pipe(
          switchMap((stored) => service.getStory(id, ExportType.Bookmark).pipe(map((story) => ({ stored, story })))),
        ),
      ),
      switchMap(({ stored, story }) => {
        // This runs once per attempt, so `change` must work from the arguments it gets and not
        // from what an earlier attempt left behind.
        const entry = change(story, stored);
        // `id` and `replacedVersion` stand after the spread so that an entry can't redirect the
        // save or name another version. The version comes from the record of the same attempt:
        // after a refusal, the next save names the newer one.
        return this.saveBookmark({ ...entry, id, replacedVersion: stored.update_date_time }).pipe(
          map((bookmark) => ({ bookmark, story: entry.index })),
        );
      }),
      retryRefused(),
    );
    // Wraps the whole chain, so that a sign-out also stops the reads and the retries, not just the
    // final save.
    return this.untilSignedOut(changed);
  }

  /** Puts the source's translation into the saved model; without one the model stays as it is. Yields its id. */
  translateBookmark(
    bookmarkId: string,
    sourceId: string,
    sourceType: ExportType,
    lang: string,
    viewMode?: Bookmark["viewMode"],
  ): Observable<string> {
    // The translation is fetched once, outside `changeStored`. When a save is refused, the same
    // texts are applied to the newer story.
    return from(this.storyService()).pipe(
      switchMap((service) =>
        service.getStoryTranslation(normalizeModelId(sourceId), sourceType, lang).pipe(
          switchMap((translation) =>
            this.changeStored(bookmarkId, (story, stored) => {
              const index = service.translateStory(story, translation);
              renewRevision(index);
              // The title follows the translated name, cut to the limit because a translation can
              // be longer than its source.
              const title = (index.displayName ?? "").slice(0, MAX_TITLE_LENGTH);
              // `isOwner` has to be set for flags to be sent at all. The view mode is one of them,
              // so it is taken from the stored record unless the caller gives another.
              return { title, isOwner: true, viewMode: viewMode ?? stored.viewMode, index };
            }),
          ),
        ),
      ),
      map(({ bookmark }) => bookmark.id),
      catchError((error: unknown) =>
        error instanceof HttpErrorResponse && error.status === 404 ? of(bookmarkId) : throwError(() => error),
      ),
    );
  }

  getNormalizedBookmarkEntry(entry: BookmarkEntry) {
    return getNormalizedBookmarkEntry(entry, this.product);
  }

  /**
   * With no tags the two modes are opposites: `all` keeps every item, since nothing is left to
   * fail, and the default keeps none. For the tags "a" and "b", an item tagged only "a" passes by
   * default but not with `all`.
   */
  filterByTags<T extends { tags: string[] }>(items: readonly T[], tags: readonly string[], all = false): T[] {
    return items.filter((item) =>
      all ? tags.every((tag) => item.tags.includes(tag)) : tags.some((tag) => item.tags.includes(tag)),
    );
  }

  /** The short marks on a model's card. */
  getTags(item?: Bookmark | null): string[] {
    if (!item) return [];
    // Only saved models are marked so; for other types the question of editing isn't asked.
    const isViewOnly =
      item.type === ExportType.Bookmark && !canEditItem(this.store.selectSnapshot(AuthState.getUserRole), item);
    // Conditions that don't hold leave `false` or another non-string behind, which the filter
    // drops. The order here is the order of the result.
    return [
      this.isTovrelModel(item) && PARTNER_DEVICE_NAME,
      isViewOnly && $localize`View Only`,
      item.animated && $localize`Animated`,
      item.tour && $localize`Tour`,
      item.quiz && $localize`Quiz`,
    ].filter((tag) => typeof tag === "string");
  }

  /**
   * The result follows the order of the item's tags, not of the category tree. A category that
   * occurs in two of the given groups comes out twice, as does one whose tag is repeated.
   */
  getCategories(item: Bookmark, lang = "en", groups?: readonly string[]): GalleryCategory[] {
    if (item.type !== ExportType.Module) return [];
    const categories = groups ? groups.flatMap((group) => getCategoryGroup(group, lang)) : getCategories(lang);
    return item.tags.flatMap((tag) => categories.filter(({ id }) => id === tag));
  }

  isTovrelModel(item: { tags?: unknown }): boolean {
    return Array.isArray(item.tags) && item.tags.includes(PARTNER_DEVICE_TAG);
  }

  /** Models for the partner's display open only on that display, and in the partner edition. */
  getTovrelRestriction(): TovrelRestriction {
    const isOpen = environment.application === Application.Vond || this.isTovrelDevice();
    return isOpen ? TovrelRestriction.None : TovrelRestriction.Device;
  }

  /**
   * Local storage holds strings, so the flag is compared as text; any other value, or none, means
   * no.
   */
  isTovrelDevice(): boolean {
    return this.storage.getLocalItem(LocalStorageKey.TovrelDevice) === "true";
  }

  getShowcase(
    profile?: { type: string } | null,
    organization?: Organization | null,
    lang = "en",
  ): Observable<Showcase[]> {
    const showcases: Observable<Showcase>[] = [];
    if (profile?.type === "user") showcases.push(this.getUserShowcase(lang));
    if (organization) showcases.push(this.getOrganizationShowcase(organization, lang));
    // `forkJoin` of an empty array completes without a value, so the empty case is answered
    // separately. With two showcases nothing is emitted before both are there, and if one ends
    // without a value, so does the whole.
    return showcases.length ? forkJoin(showcases) : of([]);
  }

  getUserShowcase(lang = "en", title = $localize`Pick up where you left off`): Observable<Showcase> {
    const url = "/results/bookmarks?type=Private";
    // The service picks the owned models itself here, so it can also do the cutting to
    // `SHOWCASE_SIZE`.
    return this.getPrivateBookmarks("", lang, SHOWCASE_SIZE).pipe(
      map((bookmarks) => ({ title, description: "", url, bookmarks })),
    );
  }

  getOrganizationShowcase(organization: Organization, lang = "en"): Observable<Showcase> {
    const id = getOrganizationId(organization);
    // The list holds the user's private models too, so it is cut only after those are filtered out.
    return this.getOrganizationBookmarks(id, "", PAGE_SIZE, lang).pipe(
      map((bookmarks) => bookmarks.slice(0, SHOWCASE_SIZE)),
      map((bookmarks) => ({
        title: $localize`Recently added to ${organization.name}:TEAM:`,
        description: $localize`Recently added models to your Team library.`,
        url: `/results/bookmarks?organizationId=${encodeURIComponent(id)}&type=Organization`,
        bookmarks,
      })),
    );
  }

  getOrganizationBookmarkGroup(item: Bookmark, organization: Organization): GroupAccess | undefined {
    return findGroupAccess(item, getOrganizationId(organization));
  }

  /**
   * Makes a single attempt. Its callers decide what a failure means: `getBookmarkModel` ends
   * without a record, while `readVersion` must report an error, since a save depends on it.
   */
  private readRecord(id: string): Observable<Bookmark> {
    // A reply without a record becomes an error, so that the callers' retries cover it like a
    // failed request.
    return this.http
      .get<{ bookmark_info?: object }>("/ws/search/bookmarks", { params: { eid: id } })
      .pipe(
        switchMap(({ bookmark_info }) =>
          bookmark_info ? of(toBookmark(bookmark_info)) : toError(`The service has no record of the model "${id}".`),
        ),
      );
  }

  /** The record that a save has to name. The service takes no save without one, so there is no point in trying. */
  private readVersion(id: string): Observable<Bookmark> {
    // Makes up to three attempts, one second apart. An error that `isOutdated` recognizes gains
    // nothing from waiting: the delay itself fails with it, which ends the retrying at once, and
    // it is passed on unchanged. Whatever else remains after the last attempt is reported as an
    // unknown version.
    return this.readRecord(id).pipe(
      retry({ count: 2, delay: (error) => (isOutdated(error) ? throwError(() => error) : timer(1000)) }),
      catchError((error: unknown) => throwError(() => (isOutdated(error) ? error : new UnknownVersionError()))),
    );
  }

  private get productFields() {
    return { app_producttype: this.product.productType, app_productkey: this.product.productKey };
  }

  /**
   * Fields of the caller come last, so one of the same name replaces the version or a product
   * field.
   */
  private post<T>(url: string, fields: object): Observable<T> {
    return this.http.post<T>(url, { version: VERSION, ...this.productFields, ...fields }, { headers: JSON_HEADERS });
  }

  /**
   * Keeps the order of the arguments, whichever reply comes first. If one list ends without a
   * value, the joined one does too, rather than showing half of the content as if it were
   * everything.
   */
  private join(...lists: Observable<Bookmark[]>[]): Observable<Bookmark[]> {
    return forkJoin(lists).pipe(map((parts) => parts.flat()));
  }

  /** The record that the service would list for a model that was just saved. */
  private createRecord(id: string, entry: BookmarkEntry): Bookmark {
    // Flags are worked out for owners only, so ownership is assumed for this step; the record
    // below still gets the entry's own value.
    const { flags = {} } = this.getNormalizedBookmarkEntry({ ...entry, isOwner: true });
    // Flags become the tags that a listed record would carry, from which the normalizing derives
    // its fields: "1" for a user-generated tour gives the tag "tour", and the record then has
    // `tour` set to true.
    const tags = [
      flags[TourKind.UserGeneratedTour] === "1" && "tour",
      flags[TourKind.Animated] === "1" && "animated",
      flags[TourKind.Quiz] === "1" && "quiz",
    ].filter((tag) => typeof tag === "string");
    const { title, description, viewMode, isOwner } = entry;
    return toBookmark({ id, title, description, viewMode, is_owner: !!isOwner, tags });
  }
}

/**
 * The numeric id goes before `eid`. An id of 0 is kept as "0", since `??` skips only null and
 * undefined.
 */
function getOrganizationId({ id, eid }: Organization): string {
  return String(id ?? eid ?? "");
}
