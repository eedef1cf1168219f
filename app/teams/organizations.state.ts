/*
 * Turns the team actions into web service calls and keeps their results for the views. A request
 * handler gives reportOutcome the service's observable, functions that build the Success and the
 * Error or Fail action, and usually the name of a busy flag; separate handlers then patch the
 * state or track an analytics event. SetOrganizations feeds in the teams and derives the widget
 * and feature settings from the first. Adding, removing or renaming a collection doesn't alter the
 * stored list, which changes through GetCollectionsSuccess, a reorder, a change of team or a
 * reset.
 */
import { Injectable, inject } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { ProductService } from "@app/auth/product.service";
import { injectUntilSignedOut } from "@app/auth/until-signed-out";
import { SetWidgetURL } from "@app/publish/embed/publish.actions";
import { extendWidgetOptions } from "@app/core/view/widget-options";
import { newestOnly } from "@app/core/http/newest-only";
import { reportOutcome } from "@app/core/http/report-outcome";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import * as Teams from "./organizations.actions";
import { OrganizationsService, getOrganizationAttribute } from "./organizations.service";
import { OrganizationsXrDevicesService } from "./organizations-xr-devices.service";
import {
  ExternalAccountProvider,
  type GroupAttribute,
  type JoinDomain,
  type Organization,
  type OrganizationCollection,
  type OrganizationPublicProfile,
  type UserRole,
  type XrDevicesSettings,
} from "@app/core/records/team.records";

export interface OrganizationsStateModel {
  /**
   * Undefined until the first SetOrganizations, which stores an empty list for a user without
   * teams.
   */
  organizations?: Organization[];
  /** The team in use: the first one. */
  organization?: Organization;
  /**
   * The team picked through SelectOrganization, which may differ from the one in use. Null or
   * undefined means that none is picked.
   */
  selectedOrganization?: Organization | null;
  selectedCollection?: OrganizationCollection | null;
  /** Public profile of the team that the visitor is about to join. */
  organizationProfile?: OrganizationPublicProfile;
  /**
   * Undefined means not read yet, or dropped because the team in use changed; an empty array means
   * that the team has none.
   */
  collections?: OrganizationCollection[];
  joinDomains: JoinDomain[];
  /** Path of the team's own widget page. */
  widgetURL?: string;
  /**
   * Undefined before the teams are set, null when the team in use has no widget parameters.
   */
  widgetOptions?: WidgetOptions | null;
  appFeatures?: Record<string, unknown>;
  isTovrelAccount: boolean;
  /**
   * Apart from a reset, no handler here sets this flag or the ones below. Their names are passed
   * to reportOutcome as text, so a renamed field has to be renamed in that call too.
   */
  loading: boolean;
  creating: boolean;
  updating: boolean;
  deleting: boolean;
  loadingJoinDomains: boolean;
  addingJoinDomains: boolean;
  removingJoinDomains: boolean;
  generatingGroupCode: boolean;
  loadingCollections: boolean;
  addingCollection: boolean;
  reorderingCollections: boolean;
  removingCollection: boolean;
  updatingCollection: boolean;
  /**
   * The collection whose name is being edited, or null. A successful rename doesn't clear it here;
   * SetCollectionRenameMode does.
   */
  collectionRenaming: OrganizationCollection | null;
}

/** Every optional field named, so that a reset empties it. */
const defaults: OrganizationsStateModel = {
  organizations: undefined,
  organization: undefined,
  selectedOrganization: undefined,
  selectedCollection: undefined,
  organizationProfile: undefined,
  collections: undefined,
  joinDomains: [],
  widgetURL: undefined,
  widgetOptions: undefined,
  appFeatures: undefined,
  isTovrelAccount: false,
  loading: false,
  creating: false,
  updating: false,
  deleting: false,
  loadingJoinDomains: false,
  addingJoinDomains: false,
  removingJoinDomains: false,
  generatingGroupCode: false,
  loadingCollections: false,
  addingCollection: false,
  reorderingCollections: false,
  removingCollection: false,
  updatingCollection: false,
  collectionRenaming: null,
};

type Context = StateContext<OrganizationsStateModel>;

/** The signed-in user's teams, the one in use with its collections, and what follows from its settings. */
@State<OrganizationsStateModel>({ name: "organizations", defaults })
@Injectable()
export class OrganizationsState {
  private readonly organizations = inject(OrganizationsService);
  private readonly devices = inject(OrganizationsXrDevicesService);
  private readonly product = inject(ProductService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly untilSignedOut = injectUntilSignedOut();
  /**
   * One wrapper for each kind of read, kept for the life of the state. With a single shared one, a
   * read of join domains could count as newer than a read of collections, though neither replaces
   * the other.
   */
  private readonly newest = {
    collections: newestOnly(),
    joinDomains: newestOnly(),
    publicProfile: newestOnly(),
  };

  @Selector()
  static getOrganizations(state: OrganizationsStateModel) {
    return state.organizations;
  }

  @Selector()
  static getOrganization(state: OrganizationsStateModel) {
    return state.organization;
  }

  /**
   * Each step of the path may be missing; an empty string then stands for no logo.
   */
  @Selector()
  static getOrganizationLogo({ organization }: OrganizationsStateModel): string {
    return organization?.group_logos?.xandu_app?.default?.logo_url ?? "";
  }

  @Selector()
  static getSelectedOrganization(state: OrganizationsStateModel) {
    return state.selectedOrganization;
  }

  /**
   * Reads the team in use, not selectedOrganization.
   */
  @Selector()
  static getSelectedOrganizationProductAccountId({ organization }: OrganizationsStateModel): string {
    return organization?.product_acctid ?? "";
  }

  @Selector()
  static getOrganizationProfile(state: OrganizationsStateModel) {
    return state.organizationProfile;
  }

  /**
   * Builds on getOrganization, so it is worked out again when the team changes rather than on each
   * change of the state. The selectors that start from this list needn't check for a missing team.
   */
  @Selector([OrganizationsState.getOrganization])
  static getOrganizationGroupAttributes(organization: Organization | undefined): GroupAttribute[] {
    return organization?.group_attributes ?? [];
  }

  /**
   * Gives one small record per setting: an attribute named "account_purpose" with the value
   * "Education" becomes { account_purpose: { value: "Education" } }. That is the shape in which
   * getContactProfileParams reads the settings of a user.
   */
  @Selector([OrganizationsState.getOrganizationGroupAttributes])
  static getOrganizationAccountSettings(attributes: GroupAttribute[]): Record<string, { value: unknown }>[] {
    return attributes
      .filter(({ type }) => type === "account_settings")
      .map(({ name, value }) => ({ [name]: { value } }));
  }

  /**
   * Searches by name alone, whatever the attribute's type. Without such an attribute, or when its
   * value is null or undefined, the system's default role applies.
   */
  @Selector([OrganizationsState.getOrganizationGroupAttributes, AuthState.getSystemDefaultRole])
  static getDefaultUserRole(attributes: GroupAttribute[], systemDefault: UserRole): UserRole {
    const attribute = attributes.find(({ name }) => name === "default_user_role");
    return (attribute?.value as UserRole | undefined) ?? systemDefault;
  }

  /**
   * An empty string covers both a missing team and a team without a code.
   */
  @Selector()
  static getOrganizationGroupCode({ organization }: OrganizationsStateModel): string {
    return organization?.group_code ?? "";
  }

  @Selector()
  static getCollections(state: OrganizationsStateModel) {
    return state.collections;
  }

  @Selector()
  static getSelectedCollection(state: OrganizationsStateModel) {
    return state.selectedCollection;
  }

  @Selector()
  static getCollectionsLoading(state: OrganizationsStateModel) {
    return state.loadingCollections;
  }

  @Selector()
  static getReorderingCollections(state: OrganizationsStateModel) {
    return state.reorderingCollections;
  }

  @Selector()
  static getAddingCollection(state: OrganizationsStateModel) {
    return state.addingCollection;
  }

  @Selector()
  static getRemovingCollection(state: OrganizationsStateModel) {
    return state.removingCollection;
  }

  /**
   * Follows the renaming of a collection; adding, removing and reordering have flags of their own.
   */
  @Selector()
  static getUpdatingCollection(state: OrganizationsStateModel) {
    return state.updatingCollection;
  }

  @Selector()
  static getCollectionRenaming(state: OrganizationsStateModel) {
    return state.collectionRenaming;
  }

  @Selector()
  static getGeneratingGroupCode(state: OrganizationsStateModel) {
    return state.generatingGroupCode;
  }

  @Selector()
  static getWidgetURL(state: OrganizationsStateModel) {
    return state.widgetURL;
  }

  @Selector()
  static getWidgetOptions(state: OrganizationsStateModel) {
    return state.widgetOptions;
  }

  @Selector()
  static getAppFeatures(state: OrganizationsStateModel) {
    return state.appFeatures;
  }

  @Selector()
  static getCreating(state: OrganizationsStateModel) {
    return state.creating;
  }

  @Selector()
  static getUpdating(state: OrganizationsStateModel) {
    return state.updating;
  }

  @Selector()
  static getDeleting(state: OrganizationsStateModel) {
    return state.deleting;
  }

  @Selector()
  static getLoading(state: OrganizationsStateModel) {
    return state.loading;
  }

  @Selector()
  static getLoadingJoinDomains(state: OrganizationsStateModel) {
    return state.loadingJoinDomains;
  }

  @Selector()
  static getAddingJoinDomains(state: OrganizationsStateModel) {
    return state.addingJoinDomains;
  }

  @Selector()
  static getRemovingJoinDomains(state: OrganizationsStateModel) {
    return state.removingJoinDomains;
  }

  @Selector()
  static getJoinDomains(state: OrganizationsStateModel) {
    return state.joinDomains;
  }

  /**
   * False before the teams have arrived as well as for a user who has none. To tell the two apart,
   * use getOrganizations, which gives undefined in the first case and an empty list in the second.
   */
  @Selector()
  static hasOrganization({ organization }: OrganizationsStateModel): boolean {
    return (organization ?? null) !== null;
  }

  @Selector()
  static getExternalAccount({ organization }: OrganizationsStateModel) {
    return organization?.external_account;
  }

  @Selector()
  static isTovrelAccount(state: OrganizationsStateModel) {
    return state.isTovrelAccount;
  }

  @Selector()
  static getOrganizationXRDevicesSettings({ organization }: OrganizationsStateModel) {
    return organization?.xr_devices;
  }

  @Action(Teams.SetOrganizations)
  setOrganizations({ getState, patchState, dispatch }: Context, action: Teams.SetOrganizations) {
    const organizations = action.organizations ?? [];
    // For an empty list this is undefined, and the steps below carry that through: no attribute is
    // found, the widget path is undefined and isTovrelAccount is false.
    const [organization] = organizations;
    // Reads from the team just received, because the state still holds the earlier one until the
    // patch.
    const attribute = (type: string, name: string) =>
      getOrganizationAttribute(organization?.group_attributes, type, name)?.value;
    const params = attribute("widget_settings", "widget_url_params") as Record<string, unknown> | undefined;
    // The || turns an empty path into undefined, which leaves a single value for a team without a
    // page of its own.
    const widgetURL = (attribute("widget_settings", "widget_custom_url_path") as string | undefined) || undefined;
    // One patch for everything, so that no selector sees the new team with the old widget
    // settings. The collections are kept when the team's id is the same, since the && then gives
    // false, which spreads to nothing. Setting team 5 again keeps them, while going from team 5 to
    // team 8 drops them. Two missing ids count as the same.
    patchState({
      organizations,
      organization,
      // Those of another team can't be used here.
      ...(organization?.id !== getState().organization?.id && { collections: undefined }),
      widgetURL,
      widgetOptions: params ? extendWidgetOptions(new WidgetOptions(), params) : null,
      appFeatures: {
        ...getState().appFeatures,
        ...(attribute("app_settings", "web_app_features") as object | undefined),
      },
      isTovrelAccount: organization?.external_account?.external_account_provider === ExternalAccountProvider.Tovrel,
    });
    // Comes after the patch and is skipped when there is no team to describe.
    if (organization) this.analytics.updateAccountData(organization);
    // Returning the dispatch keeps SetOrganizations running until SetWidgetURL has been handled.
    // It is sent even with an undefined path, so that its handlers also hear of a team without
    // one.
    return dispatch(new SetWidgetURL(widgetURL));
  }

  @Action(Teams.SelectOrganization)
  selectOrganization({ patchState, dispatch }: Context, { organization }: Teams.SelectOrganization) {
    // The collection chosen earlier belongs to the previous selection, so it is cleared at once
    // and not when the new list arrives.
    patchState({ selectedOrganization: organization, selectedCollection: null });
    // Returned so that the action lasts until GetCollections is done. The state isn't asked for
    // the id, as the action brings the team itself.
    return organization ? dispatch(new Teams.GetCollections(organization.id)) : undefined;
  }

  @Action(Teams.SelectCollection)
  selectCollection({ getState, patchState }: Context, { collection }: Teams.SelectCollection) {
    const { selectedOrganization, organization } = getState();
    // When no team has been picked, the team in use becomes the selected one, so that a selected
    // collection has its team beside it. A team picked earlier is kept.
    patchState({ selectedOrganization: selectedOrganization ?? organization, selectedCollection: collection });
  }

  @Action(Teams.GetCollections)
  getCollections(context: Context, action: Teams.GetCollections) {
    const { organizationId } = action;
    // Asks by team id alone, so the service's default sort order applies and no content is
    // requested. The observable passes through untilSignedOut first and then through the wrapper
    // for collections, whose single instance sees each of these reads.
    return reportOutcome(
      context,
      action,
      this.newest.collections(this.untilSignedOut(this.organizations.getCollections({ group_id: organizationId }))),
      (collections) => new Teams.GetCollectionsSuccess(collections),
      (error) => new Teams.GetCollectionsError(error),
      "loadingCollections",
    );
  }

  @Action(Teams.GetCollectionsSuccess)
  getCollectionsSuccess({ patchState }: Context, { collections }: Teams.GetCollectionsSuccess) {
    // Overwrites the list, including an order that reorderCollectionsSuccess put in place.
    patchState({ collections });
  }

  @Action(Teams.AddCollection)
  addCollection(context: Context, action: Teams.AddCollection) {
    const { organizationId, collectionName } = action;
    // The Success action takes its name from the request, since the reply is dropped. A new
    // collection shows up in the state only after another GetCollections.
    return reportOutcome(
      context,
      action,
      this.organizations.addCollection(organizationId, collectionName),
      () => new Teams.AddCollectionSuccess(organizationId, collectionName),
      (error) => new Teams.AddCollectionError(error),
      "addingCollection",
    );
  }

  @Action(Teams.RemoveCollection)
  removeCollection(context: Context, action: Teams.RemoveCollection) {
    const { collection } = action;
    // The record is passed on to the Success action, so that listeners know which collection was
    // removed.
    return reportOutcome(
      context,
      action,
      this.organizations.removeCollection(collection),
      () => new Teams.RemoveCollectionSuccess(collection),
      (error) => new Teams.RemoveCollectionError(error),
      "removingCollection",
    );
  }

  @Action(Teams.SetCollectionRenameMode)
  setCollectionRenameMode({ patchState }: Context, { collection }: Teams.SetCollectionRenameMode) {
    patchState({ collectionRenaming: collection });
  }

  @Action(Teams.RenameCollection)
  renameCollection(context: Context, action: Teams.RenameCollection) {
    const { collection, collectionName } = action;
    // The flag is updatingCollection. The stored list keeps the old name until it is read again.
    return reportOutcome(
      context,
      action,
      this.organizations.renameCollection(collection, collectionName),
      () => new Teams.RenameCollectionSuccess(collection, collectionName),
      (error) => new Teams.RenameCollectionError(error),
      "updatingCollection",
    );
  }

  @Action(Teams.ReorderCollections)
  reorderCollections(context: Context, action: Teams.ReorderCollections) {
    const { organizationId, collections } = action;
    // The one change here that goes through untilSignedOut. Its Success handler stores the
    // requested collections when the state holds none, so a late reply could otherwise fill a
    // state that a sign-out has just emptied.
    return reportOutcome(
      context,
      action,
      this.untilSignedOut(this.organizations.reorderCollections(organizationId, collections)),
      () => new Teams.ReorderCollectionsSuccess(organizationId, collections),
      (error) => new Teams.ReorderCollectionsError(error),
      "reorderingCollections",
    );
  }

  @Action(Teams.ReorderCollectionsSuccess)
  reorderCollectionsSuccess({ getState, patchState }: Context, { collections }: Teams.ReorderCollectionsSuccess) {
    // The list may have been read again meanwhile, with other names and collections.
    const places = new Map(collections.map(({ collection_id }, place) => [collection_id, place]));
    // Collections that weren't in the request share the place after the last. With a request of 3,
    // 1, 2 and a current list of 1, 2, 3, 4, the places are 1, 2, 0 and 3, which gives 3, 1, 2, 4.
    // The sort is stable, so several unknown collections keep their order among themselves.
    const getPlace = ({ collection_id }: OrganizationCollection) => places.get(collection_id) ?? places.size;
    // With no list in the state, the requested one is taken and comes out in its own order.
    const current = getState().collections ?? collections;
    // toSorted returns a new array, whereas sort would reorder the one held in the store.
    patchState({ collections: current.toSorted((one, other) => getPlace(one) - getPlace(other)) });
  }

  @Action(Teams.OrganizationsReset)
  reset({ setState }: Context) {
    // setState replaces the whole slice, while patchState would keep fields that aren't named. The
    // same defaults object serves each reset, so no handler may change the state in place.
    setState(defaults);
  }

  @Action(Teams.CreateOrganization)
  createOrganization(context: Context, action: Teams.CreateOrganization) {
    const { organization } = action;
    // The reply is dropped, so the new team isn't added to the state here; it arrives with the
    // next SetOrganizations.
    return reportOutcome(
      context,
      action,
      this.organizations.createOrganization(organization),
      () => new Teams.CreateOrganizationSuccess(),
      (error) => new Teams.CreateOrganizationFail(error),
      "creating",
    );
  }

  @Action(Teams.UpdateOrganization)
  updateOrganization(context: Context, action: Teams.UpdateOrganization) {
    const { organization } = action;
    return reportOutcome(
      context,
      action,
      this.organizations.updateOrganization(organization),
      () => new Teams.UpdateOrganizationSuccess(),
      (error) => new Teams.UpdateOrganizationFail(error),
      "updating",
    );
  }

  @Action(Teams.DeleteOrganization)
  deleteOrganization(context: Context, action: Teams.DeleteOrganization) {
    const { organization } = action;
    // The service needs the id alone, but the Success action carries the record, so that listeners
    // still know which team is gone.
    return reportOutcome(
      context,
      action,
      this.organizations.deleteOrganization(organization.id),
      () => new Teams.DeleteOrganizationSuccess(organization),
      (error) => new Teams.DeleteOrganizationFail(error),
      "deleting",
    );
  }

  @Action(Teams.GetOrganizationProfile)
  getOrganizationProfile(context: Context, action: Teams.GetOrganizationProfile) {
    const { request } = action;
    // Uses the general loading flag. Unlike the reads of collections and join domains, this one
    // isn't wrapped in untilSignedOut: the team is identified by the request's codes, not by the
    // user's own teams.
    return reportOutcome(
      context,
      action,
      this.newest.publicProfile(this.organizations.getPublicProfile(request)),
      (profile) => new Teams.GetOrganizationProfileSuccess(profile),
      (error) => new Teams.GetOrganizationProfileFail(error),
      "loading",
    );
  }

  @Action(Teams.GetOrganizationProfileSuccess)
  getOrganizationProfileSuccess({ patchState }: Context, { organizationProfile }: Teams.GetOrganizationProfileSuccess) {
    patchState({ organizationProfile });
  }

  @Action(Teams.ClearOrganizationProfile)
  clearOrganizationProfile({ patchState }: Context) {
    // The field has to be named with undefined, because patchState leaves fields that it isn't
    // given as they are.
    patchState({ organizationProfile: undefined });
  }

  @Action(Teams.GetJoinDomains)
  getJoinDomains(context: Context, action: Teams.GetJoinDomains) {
    const { params } = action;
    // The reply is an object around the list, and only its email_domains go on to the Success
    // action.
    return reportOutcome(
      context,
      action,
      this.newest.joinDomains(this.untilSignedOut(this.organizations.getJoinDomains(params))),
      (reply) => new Teams.GetJoinDomainsSuccess(reply.email_domains),
      (error) => new Teams.GetJoinDomainsError(error),
      "loadingJoinDomains",
    );
  }

  @Action(Teams.GetJoinDomainsSuccess)
  getJoinDomainsSuccess({ patchState }: Context, { joinDomains }: Teams.GetJoinDomainsSuccess) {
    patchState({ joinDomains });
  }

  @Action(Teams.PostJoinDomains)
  postJoinDomains(context: Context, action: Teams.PostJoinDomains) {
    const { emailDomains } = action;
    // The stored domains stay unchanged. Their ids come with a read, so GetJoinDomains has to run
    // again before the new ones can be deleted by id.
    return reportOutcome(
      context,
      action,
      this.organizations.postJoinDomains(emailDomains),
      () => new Teams.PostJoinDomainsSuccess(emailDomains),
      (error) => new Teams.PostJoinDomainsFail(error),
      "addingJoinDomains",
    );
  }

  @Action(Teams.DeleteJoinDomains)
  deleteJoinDomains(context: Context, action: Teams.DeleteJoinDomains) {
    const { joinDomainIds } = action;
    // The ids are repeated in the Success action; the stored list keeps these entries until it is
    // read again.
    return reportOutcome(
      context,
      action,
      this.organizations.deleteJoinDomains(joinDomainIds),
      () => new Teams.DeleteJoinDomainsSuccess(joinDomainIds),
      (error) => new Teams.DeleteJoinDomainsFail(error),
      "removingJoinDomains",
    );
  }

  @Action(Teams.GenerateGroupCode)
  generateGroupCode(context: Context, action: Teams.GenerateGroupCode) {
    const { groupId } = action;
    return reportOutcome(
      context,
      action,
      this.organizations.generateGroupCode(groupId),
      (reply) => new Teams.GenerateGroupCodeSuccess(reply.group_code),
      (error) => new Teams.GenerateGroupCodeFail(error),
      "generatingGroupCode",
    );
  }

  @Action(Teams.GenerateGroupCodeSuccess)
  generateGroupCodeSuccess({ getState, patchState }: Context, { groupCode }: Teams.GenerateGroupCodeSuccess) {
    const { organization } = getState();
    // The reply can arrive after a reset, when no team is left to hold the code; it is then
    // ignored. Otherwise the team is copied with the new code, which gives
    // getOrganizationGroupCode a new object to read from.
    if (organization) patchState({ organization: { ...organization, group_code: groupCode } });
  }

  @Action(Teams.GenerateXRDeviceRegistrationCode)
  generateXrDeviceRegistrationCode(context: Context, action: Teams.GenerateXRDeviceRegistrationCode) {
    const { organizationId } = action;
    // Passes no busy flag, as the model has none for this call. The request goes through the
    // devices service, but the result is kept here because xr_devices is part of the team.
    return reportOutcome(
      context,
      action,
      this.devices.generateRegistrationCode(organizationId),
      (response) => new Teams.GenerateXRDeviceRegistrationCodeSuccess(response),
      (error) => new Teams.GenerateXRDeviceRegistrationCodeFail(error),
    );
  }

  @Action(Teams.GenerateXRDeviceRegistrationCodeSuccess)
  generateXrDeviceRegistrationCodeSuccess(
    { getState, patchState }: Context,
    { response }: Teams.GenerateXRDeviceRegistrationCodeSuccess,
  ) {
    const { organization } = getState();
    if (!organization) return;
    // The order of the spreads matters: fields from the reply replace the stored ones, and the
    // flag comes last so that it ends up false even if either of them says true. A team without
    // xr_devices adds nothing, so the result then holds just the reply and the flag.
    const settings = { ...organization.xr_devices, ...response, device_registration_code_is_expired: false };
    patchState({ organization: { ...organization, xr_devices: settings as XrDevicesSettings } });
  }

  /**
   * From here on the handlers only send analytics events and leave the state alone.
   */
  @Action(Teams.AddCollectionSuccess)
  addCollectionSuccess() {
    this.trackSuccess("Add Collection - Success");
  }

  /**
   * The unused context has to stay as the first parameter, because NGXS passes the action second.
   */
  @Action(Teams.AddCollectionError)
  addCollectionError(_: Context, { error }: Teams.AddCollectionError) {
    this.trackFailure("Add Collection - Failure", error, "There was an error with collection creation.");
  }

  @Action(Teams.RemoveCollectionSuccess)
  removeCollectionSuccess() {
    this.trackSuccess("Remove Collection - Success");
  }

  @Action(Teams.RemoveCollectionError)
  removeCollectionError(_: Context, { error }: Teams.RemoveCollectionError) {
    this.trackFailure("Remove Collection - Failure", error, "There was an error with collection removal.");
  }

  @Action(Teams.RenameCollectionSuccess)
  renameCollectionSuccess() {
    this.trackSuccess("Rename Collection - Success");
  }

  @Action(Teams.RenameCollectionError)
  renameCollectionError(_: Context, { error }: Teams.RenameCollectionError) {
    this.trackFailure("Rename Collection - Failure", error, "There was an error with collection renaming.");
  }

  @Action(Teams.CreateOrganizationSuccess)
  createOrganizationSuccess() {
    this.trackSuccess("Team Creation - Success");
  }

  @Action(Teams.CreateOrganizationFail)
  createOrganizationFail(_: Context, { error }: Teams.CreateOrganizationFail) {
    this.trackFailure("Team Creation - Failure", error, "There was an error with team creation.");
  }

  /**
   * Success events carry the product type; failures carry a message instead.
   */
  private trackSuccess(event: string): void {
    this.analytics.track(event, { platform: this.product.productType });
  }

  private trackFailure(event: string, response: unknown, fallback: string): void {
    // For a failed request, HttpClient's error property holds the reply's body, which may in turn
    // hold an error object with a message. A failure of { error: { error: { message: "Name taken"
    // } } } is thus tracked as "Name taken". The cast checks nothing at run time, so the optional
    // chaining has to cope with failures of another shape.
    const body = (response as { error?: { error?: { message?: string } } } | undefined)?.error;
    // With || rather than ??, an empty message gives way to the fallback too.
    this.analytics.track(event, { error: body?.error?.message || fallback });
  }
}
