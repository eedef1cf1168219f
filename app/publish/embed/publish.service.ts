/*
 * Turns a model, a page path and viewer options into a widget URL, and wraps that URL in an
 * iframe, an image link or a row of a CSV export. getWidgetURL builds the address without any
 * request; the generate methods first ask the server for an analytic id where one is due and
 * report the publishing, then call it. The export also goes straight to getWidgetURL, with one id
 * for all its rows. No state changes between calls: what a URL says of its publisher comes in as
 * an argument.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { ContentViewService } from "@app/auth/content-view.service";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { environment } from "@app/core/environment/environment";
import { JSON_HEADERS } from "@app/core/http/json-headers";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import type { Bookmark, CollectionRecord } from "@app/story/open/bookmark";
import { Deploy } from "@app/core/environment/deploy";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { type Observable, catchError, firstValueFrom, forkJoin, map, of, switchMap } from "rxjs";
import type { BookmarkExporter } from "@app/bookmarks/bookmark-exporter";
import { MessageService } from "@app/core/events/message.service";
import { OrganizationsService } from "@app/teams/organizations.service";
import { type WidgetRow, getCollectionNames, saveWidgetsCsv, toShortDate } from "../export/widgets-csv";
import { encodeReadably, escapeAttribute } from "../escape";
import { APP_BASE_URL, VIEWER_BASE_URL } from "./base-urls";
import { type ViewerDimensions, ViewerSizeType, WidgetShareType } from "@app/core/view/publish.records";
import type { Publisher } from "./publisher";
import { embedCodeDefaults } from "./screen-presets";
import { extendWidgetOptions, getConfigName } from "@app/core/view/widget-options";
import { type WidgetQuery, addWidgetOptions } from "./widget-query";

export type PublishedModel = Pick<Bookmark, "id" | "type" | "module_name" | "title" | "embed_url_path">;

/**
 * Type and id together name the model a token belongs to; for modules the id is the module name,
 * as getDownloadURLs sent it.
 */
interface DownloadToken {
  type: string;
  id: string;
  token: string;
}

/**
 * Needs a name and a closing slash after "widgets/", anywhere in the path: "widgets/lab/" matches,
 * while "widgets/lab" and "widgets//" don't.
 */
const CUSTOM_WIDGET = /widgets\/[^/]+\//;

/** Makes the addresses and the codes with which a model is shown on other pages. */
@Injectable({ providedIn: "root" })
export class PublishService implements BookmarkExporter {
  private readonly http = inject(HttpClient);
  private readonly contentViews = inject(ContentViewService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly organizations = inject(OrganizationsService);
  private readonly messages = inject(MessageService);
  private readonly appBaseUrl = inject(APP_BASE_URL);
  private readonly viewerBaseUrl = inject(VIEWER_BASE_URL);
  /**
   * One instance serves each call without options, so code that gets it must only read it.
   */
  private readonly defaultOptions = new WidgetOptions();

  readonly extendWidgetOptions = extendWidgetOptions;
  readonly getConfigName = getConfigName;

  /** The address of a widget that somebody publishes now: the publishing is counted first. */
  generateWidgetURL(
    model: PublishedModel,
    path: string,
    options?: WidgetOptions | null,
    camera?: CameraLocation | null,
    shareType?: WidgetShareType | null,
    publisher: Publisher = {},
  ): Observable<string> {
    // A developer app is named by its own key in the URL, so no analytic id is requested for it,
    // nor without a share type. The null still has to be emitted, since forkJoin gives no result
    // if one of its sources completes empty.
    const analyticId = publisher.app || !shareType ? of(null) : this.getUAID(shareType);
    // Both requests run side by side, and an error in either one means that no URL is emitted.
    return forkJoin([analyticId, this.contentViews.trackContentPublish(model.id, model.type)]).pipe(
      map(([id]) => this.getWidgetURL(model, path, options, camera, id, publisher)),
    );
  }

  /**
   * The query is a Map, so parameters stand in the address in the order of the calls below: model,
   * options, camera, publisher. Moving a line changes the published addresses and the order the
   * specs expect.
   */
  getWidgetURL(
    model: PublishedModel,
    path: string,
    options?: WidgetOptions | null,
    camera?: CameraLocation | null,
    analyticId?: string | null,
    { language, app, productAccountId }: Publisher = {},
  ): string {
    const query: WidgetQuery = new Map();
    // Bookmarks are found by id, other types by module name: a module "a/b" gives "m=a/b".
    if (model.type === "bookmark") query.set("id", model.id);
    else query.set("m", model.module_name ?? "");
    // Without it the name means a male model.
    if (model.id.startsWith("production/femaleAdult/")) query.set("s", "female");
    addWidgetOptions(query, options ?? this.defaultOptions, camera);
    // At most one of the two is written, and the app's key wins over an analytic id.
    if (app) query.set("dk", app.app_apikey ?? "");
    else if (analyticId) query.set("uaid", analyticId);
    // English is left out, as is a missing language, so "en" adds nothing and "de" adds "lang=de".
    if (language && language !== "en") query.set("lang", language);
    if (productAccountId) query.set("paid", productAccountId);
    // A model with a custom widget page of its own is shown there, whatever path the caller
    // passed.
    const own = model.embed_url_path ?? "";
    return this.buildWidgetURL(this.isCustomWidget(own) ? own : path, query);
  }

  /**
   * Values are encoded here and must come in raw; keys are written as they are. In a local deploy
   * the path is dropped and the query goes to the viewer's base URL.
   */
  buildWidgetURL(path: string, query: WidgetQuery): string {
    const text = [...query].map(([key, value]) => `${key}=${encodeReadably(value)}`).join("&");
    if (environment.deploy === Deploy.Local) return `${this.viewerBaseUrl}/?${text}`;
    // One slash is cut from either end, because the template below adds its own: "/viewer/"
    // becomes "viewer", and "widgets/lab/" becomes "widgets/lab".
    const page = encodeReadably(path.replace(/^\//, "").replace(/\/$/, ""));
    // A page of its own waits for a click without loading the viewer.
    const isTiny = page === "viewer" && query.get("auto-load") === false;
    // The switch to the tiny page needs the boolean false that addWidgetOptions stores; the text
    // "false" wouldn't match.
    return `${this.appBaseUrl}/${isTiny ? "tiny-viewer" : page}/?${text}`;
  }

  isCustomWidget(path: string): boolean {
    return CUSTOM_WIDGET.test(path);
  }

  /**
   * Takes the same steps as generateWidgetURL, counting included, and wraps the result once it
   * arrives.
   */
  generateWidgetEmbed(
    model: PublishedModel,
    path: string,
    options?: WidgetOptions | null,
    dimensions?: ViewerDimensions | null,
    camera?: CameraLocation | null,
    shareType?: WidgetShareType | null,
    publisher?: Publisher,
  ): Observable<string> {
    return this.generateWidgetURL(model, path, options, camera, shareType, publisher).pipe(
      map((url) => this.getWidgetEmbed(url, dimensions)),
    );
  }

  /**
   * Dimensions without a type count as fixed pixels; only the responsive type reads width and
   * height as a proportion. With 4 and 3 the frame fills its container's width, and 800 pixels of
   * width give 600 of height.
   */
  getWidgetEmbed(url: string, dimensions?: ViewerDimensions | null): string {
    const { width, height, type } = dimensions ?? embedCodeDefaults.dimensions;
    const size =
      type === ViewerSizeType.Responsive
        ? `style="aspect-ratio: ${width} / ${height}; width: 100%"`
        : `width="${width}" height="${height}"`;
    const { id, allowFullScreen } = embedCodeDefaults;
    // Without `allow` readers couldn't copy what they draw on the model.
    return `<iframe id="${id}" frameBorder="0" ${size} allowFullScreen="${allowFullScreen}" loading="lazy" src="${escapeAttribute(url)}" allow="clipboard-write"></iframe>`;
  }

  /** An id under which the visits to a shared address are counted. */
  getUAID(shareType: WidgetShareType): Observable<string> {
    const body = { analytic_type: shareType, analytic_platform: "app" };
    return this.http
      .post<{ id: string }>("/ws/user/analytics", body, { headers: JSON_HEADERS })
      .pipe(map(({ id }) => id));
  }

  /**
   * Resolves to a linked picture of the model. The upload and the URL's requests run at the same
   * time, and if one fails the whole promise rejects.
   */
  async getPublishImageCode(
    model: PublishedModel,
    path: string,
    image: string,
    imageType: string,
    language?: string,
    app?: Publisher["app"],
    options: WidgetOptions = new WidgetOptions(),
    camera?: CameraLocation | null,
  ): Promise<string> {
    const url = this.generateWidgetURL(model, path, options, camera, WidgetShareType.Single, { language, app });
    // The URL's requests start only here, when firstValueFrom subscribes. Tracking is turned off
    // for this upload, so it sends no "image" success event.
    const [widgetUrl, imageUrl] = await Promise.all([firstValueFrom(url), this.saveUserImage(image, imageType, false)]);
    return this.getImageEmbed(model.title, widgetUrl, imageUrl);
  }

  /**
   * Takes raw texts and escapes each one itself; a title escaped beforehand would show its
   * entities to the reader.
   */
  getImageEmbed(title: string, widgetUrl: string, imageUrl: string): string {
    const text = escapeAttribute(`Kestrovane Xandu: ${title}`);
    return `<a href="${escapeAttribute(widgetUrl)}" target="_blank"><img src="${escapeAttribute(imageUrl)}" alt="${text}" title="${text}" /></a>`;
  }

  async saveUserImage(image: string, imageType = "jpeg", track = true): Promise<string> {
    const body = { image_src: image, image_type: imageType };
    const { url } = await firstValueFrom(
      this.http.post<{ url: string }>("/ws/user/image/v1-0", body, { headers: JSON_HEADERS }),
    );
    // Reached only after the upload has succeeded, since a failed request throws above.
    if (track) this.analytics.track("Publish - Success", { type: "image", source: "publish" });
    return url;
  }

  /** Saves a CSV file with each model's widget URL and embed code. */
  exportBookmarks(
    models: Bookmark[],
    organizationId: string | number | undefined,
    collections: CollectionRecord[],
    path: string,
    options: WidgetOptions,
    dimensions: ViewerDimensions | undefined,
    language: string,
    app: Publisher["app"],
    offlineEnabled = false,
    productAccountId = "",
  ): Observable<boolean> {
    // The same publisher goes into every row; an empty account id adds no parameter.
    const publisher = { language, app, productAccountId };
    // Shown as soon as the method is called, while the requests wait for a subscriber.
    void this.messages.show(
      models.length === 1
        ? $localize`Exporting 1 model to CSV...`
        : $localize`Exporting ${models.length}:count: models to CSV...`,
    );
    // The three loads run together and all must finish before a row is built. A failed analytic id
    // fails the export, whereas failed downloads have already become empty links.
    return forkJoin([
      app ? of(null) : this.getUAID(WidgetShareType.Bulk),
      offlineEnabled ? this.getDownloadURLs(models) : of([]),
      getCollectionNames(collections, ({ collection_id }) =>
        this.organizations.getCollectionContent(Number(organizationId), Number(collection_id), "", language),
      ),
    ]).pipe(
      map(([analyticId, downloads, collectionNames]) =>
        models.map((model, index): WidgetRow => {
          // Uses getWidgetURL, not generateWidgetURL, so a large export doesn't send an analytics
          // request and a publish count for each model.
          const url = this.getWidgetURL(model, path, options, null, analyticId, publisher);
          return {
            title: model.title,
            id: model.id,
            collection: collectionNames.get(model.id) ?? "",
            url,
            iframe: this.getWidgetEmbed(url, dimensions),
            author: model.author,
            thumbnail: model.thumbnail_url && this.buildThumbnailURL(model.thumbnail_url),
            created: toShortDate(model.create_date_time),
            updated: toShortDate(model.update_date_time),
            download: downloads[index] ?? "",
          };
        }),
      ),
      switchMap((rows) => saveWidgetsCsv(rows, offlineEnabled)),
    );
  }

  /** The link to each model's offline package, in the models' order; empty where there is none. */
  getDownloadURLs(models: readonly Bookmark[]): Observable<string[]> {
    // Serves both the request and the matching of its answer; if the two used different ids, no
    // token would be found.
    const getId = (model: Bookmark) => (model.type === "module" ? model.module_name : model.id);
    // Favorites and unavailable models aren't reserved, but they keep their place in the result,
    // which exportBookmarks reads by index.
    const content = models
      .filter(({ favorite, unavailable }) => !favorite && !unavailable)
      .map((model) => ({ type: model.type, id: getId(model) }));
    return this.http.post<{ tokens: DownloadToken[] }>("/ws/download/reserve", { content }).pipe(
      map(({ tokens }) =>
        models.map((model) => {
          // Tokens are matched by type and id, not by position, as the answer may hold fewer of
          // them than there are models.
          const token = tokens.find(({ type, id }) => type === model.type && id === getId(model))?.token;
          return token ? this.buildDownloadURL(token) : "";
        }),
      ),
      catchError(() => of(models.map(() => ""))),
    );
  }

  /** The options by their short names, without those that say nothing. */
  getWidgetConfig(options: WidgetOptions): Record<string, unknown> {
    // Only null is dropped; false and 0 are real choices and stay.
    const set = Object.entries(options).filter(([, value]) => value !== null);
    return Object.fromEntries(set.map(([name, value]) => [getConfigName(name), value]));
  }

  /**
   * Nothing is put between the two parts, so the path has to begin with a slash.
   */
  buildThumbnailURL(path: string): string {
    return this.appBaseUrl + path;
  }

  buildDownloadURL(token: string): string {
    return `${this.appBaseUrl}/download?t=${encodeReadably(token)}`;
  }
}
