/*
 * Reads and writes modules in the content database over HTTP, and converts between module ids,
 * file paths and categories. Saving a module turns the response into a `ResultStatus`, except for
 * a refused session or version, which is thrown on to the caller. Listings share one private
 * helper that unwraps the server's `contents`. The service also reads the loaded scene's objects
 * to find the states that their assets belong to. It holds no changing state, so its methods can
 * be called in any order.
 */
import { HttpClient, type HttpErrorResponse } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { SceneService } from "@app/engine/scene/scene.service";
import { ResultStatus } from "./result-status";
import { ExportType } from "@app/core/environment/environment.types";
import { JSON_HEADERS } from "@app/core/http/json-headers";
import { type Observable, catchError, defer, map, of } from "rxjs";
import type { Story } from "../open/story.records";
import { isVersionRefused } from "../save/revisions";
import { Bookmark } from "../open/bookmark";
import type { SaveModuleRecord, ScenePath } from "./module.records";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { isSessionRefused } from "@app/core/http/server-errors";
import { encodePath } from "@app/core/util/request-path";

/** Which side wins when two modules hold different things in one place. */
export type MergeOption = "exception" | "vond" | "bridge";

export interface MergeResponse {
  success: boolean;
  merged?: Story;
}

export interface ContentEntry {
  /** Full path of a file of the content database. */
  name: string;
}

const MODULES_PATH = "/content/modules/";

const primaryCategories = [
  "production",
  "client",
  "preview",
  "internal_content",
  "public_preview",
  "demos",
  "social",
  "exports",
  "real_data",
  "vr",
];

/** JSON text in plain ASCII: the content database stores nothing else. */
export function JSONStringify(value: unknown): string {
  return JSON.stringify(value).replace(
    /[\u007f-\uffff]/g,
    (character) => `\\u${character.charCodeAt(0).toString(16).padStart(4, "0")}`,
  );
}

export function formatModulePath(path: string): string {
  return path.endsWith(".json") ? path : `${path}.json`;
}

/**
 * Empty parts are dropped together with their slash: "demos", "" and "a" give "demos/a.json". A
 * complete id passed as the name alone comes back unchanged, and no parts at all give "", which
 * lists the whole directory.
 */
export function generateModulePath(primaryCategory = "", secondaryCategory = "", name = ""): string {
  const file = name && !name.includes(".json") ? `${name}.json` : name;
  return [primaryCategory, secondaryCategory, file].filter(Boolean).join("/");
}

/** Platform content in the web service's content database: modules and the states whose assets they use. */
@Injectable({ providedIn: "root" })
export class ModulesService {
  private readonly http = inject(HttpClient);
  private readonly sceneService = inject(SceneService);

  readonly formatModulePath = formatModulePath;
  readonly generateModulePath = generateModulePath;
  readonly JSONStringify = JSONStringify;

  /** `replaced` is the revision of the stored module, if there is one. */
  saveModule(document: unknown, path: string, replaced?: string): Observable<ResultStatus> {
    // Encoding and serializing run on subscription, so an exception there reaches `catchError`
    // instead of escaping from the call, and subscribing again sends a new request.
    return defer(() => {
      // Without a leading "/": the URL is relative to the page's base.
      const url = `cdb/content/modules/${encodePath(formatModulePath(path))}`;
      // Without a revision nothing is spread in, and the header is left out altogether.
      const headers = { ...JSON_HEADERS, ...(replaced && { "X-Version": replaced }) };
      return this.http.put(url, JSONStringify(document), { headers });
    }).pipe(
      map(() => ResultStatus.Success),
      catchError((error: HttpErrorResponse) => {
        // These two must stay errors: as a plain `Fail` they would pass through the `retryRefused`
        // step of `ModuleSaverService.store` like any other value.
        if (isSessionRefused(error) || isVersionRefused(error)) throw error;
        // A success status means stored, even if the response could not be parsed.
        return of(error.status >= 200 && error.status <= 202 ? ResultStatus.Success : ResultStatus.Fail);
      }),
    );
  }

  /**
   * Takes both ids without their ending, since ".json" is appended in every case.
   */
  mergeModule(vond: string, bridge: string, option: MergeOption = "exception"): Observable<MergeResponse> {
    const body = { vond: `${vond}.json`, bridge: `${bridge}.json`, merge_option: option };
    return this.http.post<MergeResponse>("/cdb/merge/modules", body);
  }

  copyState(sourceStateId: string, newStateId: string): Observable<unknown> {
    // The source travels in a header, the new id in the URL; the body stays empty.
    const headers = { ...JSON_HEADERS, "source-state": sourceStateId };
    return defer(() => this.http.put(`cdb/copy/content/states/${encodePath(newStateId)}`, {}, { headers }));
  }

  /**
   * The literal types tie the flag to the element type, so a caller must pass `true` itself, not a
   * boolean variable, to get bookmarks.
   */
  listContents(primary: string, secondary: string, name: string, asRecords: true): Observable<Bookmark[]>;
  listContents(primary: string, secondary?: string, name?: string, asRecords?: false): Observable<ContentEntry[]>;
  listContents(
    primary: string,
    secondary?: string,
    name?: string,
    asRecords = false,
  ): Observable<ContentEntry[] | Bookmark[]> {
    const path = generateModulePath(primary, secondary, name);
    return this.list(MODULES_PATH, path).pipe(map((contents) => (asRecords ? contents.map(toRecord) : contents)));
  }

  getState(stateId: string): Observable<ContentEntry[]> {
    return this.list("/content/states/", stateId);
  }

  getClients(): Observable<string[]> {
    return this.http.get<{ clients: string[] }>("/search/client").pipe(map(({ clients }) => clients));
  }

  getPrimaryCategories(): Observable<string[]> {
    // A copy, so that a caller who changes the list doesn't change the shared constant.
    return of([...primaryCategories]);
  }

  getSecondaryCategories(primaryCategory: string): Observable<string[]> {
    // Only the clients need a request. The other categories are answered at once, and all but
    // "production" have an empty list.
    if (primaryCategory === "client") return this.getClients();
    return of(primaryCategory === "production" ? ["maleAdult", "femaleAdult"] : []);
  }

  /** Splits a module id into folder and name; undefined for an id without "/". */
  parseScenePath(id: string): ScenePath | undefined {
    // For example, "demos/new/a.json" gives the folder "demos/new" and the name "a.json", with its
    // ending kept.
    const parts = id.split("/");
    if (parts.length === 1) return undefined;
    return {
      fullPath: `${outsideAddresses.qaContent}${MODULES_PATH}${id}`,
      relativePath: parts.slice(0, -1).join("/"),
      sceneName: parts[parts.length - 1],
    };
  }

  /** What the save dialog starts from. */
  generateSaveModule(id: string): SaveModuleRecord {
    // An id without "/" leaves the name and both categories empty.
    const { relativePath = "", sceneName = "" } = this.parseScenePath(id) ?? {};
    // Folders below the second level are not carried over: "client/x/y/a.json" gives "client" and
    // "x".
    const [primaryCategory = "", secondaryCategory = ""] = relativePath.split("/");
    return { id, name: sceneName, primaryCategory, secondaryCategory };
  }

  /** The state that owns the asset named by the record's property; empty without one. */
  getPropertyState(record: object, property: string): string {
    const assetId = (record as Record<string, unknown>)[property];
    // The state is the part before the first slash, so "s1/g2" belongs to "s1".
    return typeof assetId === "string" ? assetId.split("/")[0] : "";
  }

  /** The states whose assets the loaded scene uses. */
  getUsedStates(): string[] {
    const assets = ["morphId", "geometryId", "materialId"];
    const states = new Set<string>();
    // Objects and their renderables may each name assets of their own, so both are searched; a
    // transform is looked up on the object alone. The set keeps a state that many of them share
    // from being listed twice.
    for (const object of this.sceneService.getObjects().values()) {
      for (const property of ["transformId", ...assets]) states.add(this.getPropertyState(object, property));
      for (const renderable of object.renderables ?? []) {
        for (const property of assets) states.add(this.getPropertyState(renderable, property));
      }
    }
    // Each missing asset id has added an empty string, which is no state.
    states.delete("");
    return [...states];
  }

  private list(directory: string, path: string): Observable<ContentEntry[]> {
    // An empty path skips the encoding and lists the directory itself.
    return defer(() =>
      this.http.get<{ contents: ContentEntry[] }>(`/cdb/ls${directory}${path && encodePath(path)}`),
    ).pipe(map(({ contents }) => contents));
  }
}

function toRecord({ name }: ContentEntry): Bookmark {
  // "/content/modules/demos/a.json" becomes the id "demos/a" with the title "a".
  const path = name.replace(MODULES_PATH, "").replace(".json", "");
  return Object.assign(new Bookmark(), { id: path, title: path.split("/").pop(), type: ExportType.Module });
}
