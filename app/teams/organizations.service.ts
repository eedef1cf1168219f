/*
 * Wraps the web service's team endpoints and holds a few pure helpers for reading team attributes.
 * Reading, adding, renaming and removing collections share one address, where the HTTP method and
 * the fields of the body tell them apart. Collections that are read go through
 * normalizeCollectionModel before a caller sees them, and getCollectionContent builds on
 * getCollections to search within one. The observables are cold: nothing is sent until someone
 * subscribes, and each subscription sends again.
 */
import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import type { UserProfile } from "@app/core/records/auth.records";
import { ProductService } from "@app/auth/product.service";
import { normalizeContentItem } from "@app/core/records/content-item";
import { mergeObjects } from "@app/core/util/records";
import { Bookmark } from "@app/story/open/bookmark";
import { toQueryString } from "@app/core/util/query-string";
import { type Observable, map } from "rxjs";
import type { OrganizationRequest, PublicProfileRequest } from "./organization-request";
import type {
  GroupAttribute,
  JoinDomain,
  OrganizationCollection,
  OrganizationPublicProfile,
} from "@app/core/records/team.records";

/** Sort keys of the collection list; "+" sorts ascending. */
export enum CollectionSortOrder {
  IdAsc = "+collection_id",
  IdDesc = "-collection_id",
  NameAsc = "+collection_name",
  NameDesc = "-collection_name",
  UpdateDateAsc = "+collection_updatedate",
  UpdateDateDesc = "-collection_updatedate",
  CreateDateAsc = "+collection_createdate",
  CreateDateDesc = "-collection_createdate",
  CustomAsc = "+custom_sort_order",
  CustomDesc = "-custom_sort_order",
}

/** The team's own order first, then names from Z to A. */
const defaultSortOrder = [CollectionSortOrder.CustomAsc, CollectionSortOrder.NameDesc];

/**
 * Without sort_order, getCollections puts in the default order. An empty array counts as given, so
 * it is passed on unchanged.
 */
export interface CollectionsQuery {
  group_id?: number | null;
  collection_id?: number | null;
  content_type?: string | null;
  /** Only the collections that hold this model. */
  content_id?: string | null;
  include_content?: 0 | 1 | null;
  ol?: string | null;
  sort_order?: CollectionSortOrder[];
}

export interface CollectionAddition {
  collection_id: number | string;
  content_list: { content_type: string; content_id: string }[];
}

/**
 * Refers to entries by their collection content ids, not by the type and content_id pair that an
 * addition uses.
 */
export interface CollectionRemoval {
  collection_id: number | string;
  collection_content_id_list: (number | string)[];
}

export interface ContactProfileParams {
  first_name?: string;
  last_name?: string;
  email: string;
  company: string;
  website: string;
  purpose: string;
  role: string;
  program_type: string;
  program_size: string;
  industry: string;
}

const collectionUrl = "/ws/organization/collection";
const joinDomainsUrl = "/ws/organization/join/domains";

/** The first attribute of that type and name. */
export function getOrganizationAttribute(
  attributes: readonly GroupAttribute[] | null | undefined,
  type: string,
  name: string,
): GroupAttribute | undefined {
  return attributes?.find((attribute) => attribute.type === type && attribute.name === name);
}

/** Query parameters that prefill the contact form. */
export function getContactProfileParams(profile: UserProfile): ContactProfileParams {
  const team = profile.organizations?.[0];
  // The settings come as a list of records keyed by setting name; merging them into one allows the
  // lookup by name below.
  const settings = mergeObjects<Record<string, { value?: string } | undefined>>(profile.account_settings ?? []);
  const own = (name: string) => settings[name]?.value ?? "";
  // Team settings are attributes of type account_settings. String turns a value such as 50 into
  // "50", and a missing team, attribute or value gives an empty string.
  const ofTeam = (name: string) =>
    String(getOrganizationAttribute(team?.group_attributes, "account_settings", name)?.value ?? "");
  // Decides the industry as well: "Education" gives "Academia", while another purpose repeats
  // account_field, the value that program_type also gets.
  const purpose = own("account_purpose");
  return {
    first_name: profile.first_name,
    last_name: profile.last_name,
    email: profile.email,
    company: team?.name ?? "",
    website: ofTeam("account_company_website"),
    purpose,
    role: own("account_role"),
    program_type: own("account_field"),
    program_size: ofTeam("account_company_size"),
    industry: purpose === "Education" ? "Academia" : own("account_field"),
  };
}

/**
 * Both undefined and null count as no id; an id of 0 is still an id, so that domain isn't new.
 */
export const isNewJoinDomain = (domain: JoinDomain): boolean => (domain.join_domain_id ?? null) === null;

/** HTTP client for teams, their collections and join domains. Stateless; errors reach the caller. */
@Injectable({ providedIn: "root" })
export class OrganizationsService {
  private readonly http = inject(HttpClient);
  private readonly product = inject(ProductService);

  /**
   * These let code that has the injected service call the helpers without importing them. The
   * functions use no instance state.
   */
  readonly getOrganizationAttribute = getOrganizationAttribute;
  readonly getContactProfileParams = getContactProfileParams;
  readonly isNewJoinDomain = isNewJoinDomain;

  /**
   * Product fields for the deletion of a team and for the join domain and group code calls.
   * Creating or updating a team and the collection calls go out without them.
   */
  private get base() {
    return { version: 1, app_productkey: this.product.productKey, app_producttype: this.product.productType };
  }

  createOrganization(organization: OrganizationRequest): Observable<unknown> {
    return this.http.post("/ws/organization/create", organization);
  }

  updateOrganization(organization: OrganizationRequest): Observable<unknown> {
    return this.http.post("/ws/organization/update", organization);
  }

  deleteOrganization(groupId: number): Observable<unknown> {
    return this.http.delete("/ws/organization/delete", { body: { ...this.base, group_id: groupId } });
  }

  getCollections(query: CollectionsQuery): Observable<OrganizationCollection[]> {
    // Copies the query instead of writing the default order into the caller's object.
    const record = query.sort_order ? query : { ...query, sort_order: defaultSortOrder };
    return this.http
      .get<OrganizationCollection[]>(collectionUrl + toQueryString(record))
      .pipe(map((collections) => collections.map((collection) => this.normalizeCollectionModel(collection))));
  }

  /** The available models of one collection whose titles hold every word of the search text. */
  getCollectionContent(groupId: number, collectionId: number, search = "", language = "en"): Observable<Bookmark[]> {
    // The search "red heart" gives two words that may stand anywhere in a title, in either order.
    // An empty search gives one empty word, which every title contains, so it filters nothing out.
    // An entry without a title passes whatever the search is.
    const words = search.toLocaleLowerCase().split(" ");
    return this.getCollections({
      group_id: groupId,
      collection_id: collectionId,
      include_content: 1,
      ol: language,
    }).pipe(
      map(([collection]) => {
        // The query names one id, so only the first collection is read. An empty answer becomes an
        // error of the observable, which lets callers tell a missing collection from one without
        // models.
        if (!collection) throw new Error(`The collection ${collectionId} isn't in the answer.`);
        // Each entry is copied onto a new Bookmark, so callers get instances of the class rather
        // than plain records. Only an unavailable flag of exactly true drops an entry; a missing
        // flag keeps it.
        return (collection.collection_content ?? [])
          .map((entry) => Object.assign(new Bookmark(), entry))
          .filter(({ title }) => !title || words.every((word) => title.toLocaleLowerCase().includes(word)))
          .filter(({ unavailable }) => unavailable !== true);
      }),
    );
  }

  /**
   * The body has no collection_id; renameCollection posts to the same address with one.
   */
  addCollection(groupId: number, name: string): Observable<unknown> {
    return this.http.post(collectionUrl, { group_id: groupId, collection_name: name });
  }

  removeCollection({ group_id, collection_id }: OrganizationCollection): Observable<unknown> {
    return this.http.delete(collectionUrl, { body: { group_id, collection_id } });
  }

  renameCollection({ group_id, collection_id }: OrganizationCollection, name: string): Observable<unknown> {
    return this.http.post(collectionUrl, { group_id, collection_id, collection_name: name });
  }

  /**
   * Sends the ids alone, in the order given: collections 5, 2 and 9 go out as [5, 2, 9].
   */
  reorderCollections(groupId: number, collections: readonly OrganizationCollection[]): Observable<unknown> {
    return this.http.post(`${collectionUrl}/sort-order`, {
      group_id: groupId,
      collection_id_sort_list: collections.map((collection) => collection.collection_id),
    });
  }

  /**
   * One request carries additions and removals together, and each list can cover several
   * collections.
   */
  updateCollectionContent(
    groupId: number | string,
    additions: CollectionAddition[],
    removals: CollectionRemoval[],
  ): Observable<unknown> {
    const body = { group_id: groupId, add_content: additions, remove_content: removals };
    return this.http.post(`${collectionUrl}/content`, body);
  }

  getPublicProfile(request: PublicProfileRequest): Observable<OrganizationPublicProfile> {
    // The request is spread last, so that its values replace the empty ones.
    const params = { group_code: "", group_invite_key: "", group_quen_osptok: "", ...request };
    return this.http.get<OrganizationPublicProfile>("/ws/organization/public/profile", { params });
  }

  /** Emits one flag per domain: true when it is blacklisted. */
  checkJoinDomains(domains: string[]): Observable<boolean[]> {
    // The reply is a record keyed by domain. Walking through the argument instead keeps the
    // caller's order, so the first flag belongs to domains[0]. The reply must hold an entry for
    // each domain, spelled as it was sent; otherwise the map throws and the observable fails.
    return this.http
      .post<{ email_domains_checked: Record<string, { is_blacklisted: boolean }> }>(
        "/ws/organization/join/domain/check",
        { ...this.base, email_domains: domains },
      )
      .pipe(map((reply) => domains.map((domain) => reply.email_domains_checked[domain]!.is_blacklisted)));
  }

  getJoinDomains(params?: Record<string, unknown>): Observable<{ email_domains: JoinDomain[] }> {
    return this.http.get<{ email_domains: JoinDomain[] }>(joinDomainsUrl + toQueryString({ ...this.base, ...params }));
  }

  postJoinDomains(domains: string[]): Observable<unknown> {
    return this.http.post(joinDomainsUrl, { ...this.base, email_domains: domains });
  }

  deleteJoinDomains(ids: number[]): Observable<unknown> {
    return this.http.delete(joinDomainsUrl, { body: { ...this.base, join_domain_ids: ids } });
  }

  generateGroupCode(groupId: number): Observable<{ group_code: string }> {
    const body = { ...this.base, group_id: groupId };
    return this.http.post<{ group_code: string }>("/ws/organization/generate/groupcode", body);
  }

  /**
   * Changes the entries in place and returns the same object; what normalizeContentItem returns
   * isn't used. A collection read without content passes through unchanged.
   */
  normalizeCollectionModel(collection: OrganizationCollection): OrganizationCollection {
    collection.collection_content?.forEach((entry) => normalizeContentItem(entry));
    return collection;
  }
}
