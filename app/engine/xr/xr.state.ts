/*
 * Keeps the store's picture of XR and passes actions on to a service that is loaded on demand.
 * Selectors combine the enabled flag with supported modes, session or platform to tell the page
 * what it can offer. Handlers reach the service through getService, whose first call also
 * subscribes to the service's streams. From then on, changes in selecting and placement arrive
 * without an action, written through the context that ngxsOnInit has saved.
 */
import { Platform } from "@angular/cdk/platform";
import { inject, Injectable } from "@angular/core";
import { Action, type NgxsOnInit, Selector, State, type StateContext } from "@ngxs/store";
import { answer } from "@app/core/events/outcome";
import { injectLazy } from "@app/core/util/lazy-service";
import { NativePlatform } from "@app/ui/native-platform";
import { XR, type XrStateModel } from "./xr-state.model";
import { XRActions } from "./xr.actions";
import { defaultSupportedModes, XrPlacementState, type XrSessionMode, type XrSupportedModes } from "./xr.records";

type Context = StateContext<XrStateModel>;

/** XR support, session and AR placement, as the page shows them. */
@State<XrStateModel>({
  name: XR,
  defaults: {
    enabled: false,
    active: false,
    requesting: false,
    selectingLocation: false,
    error: false,
    supportedModes: defaultSupportedModes,
    platform: NativePlatform.All,
    placementState: XrPlacementState.Inactive,
  },
})
@Injectable()
export class XrState implements NgxsOnInit {
  private readonly platform = inject(Platform);
  /**
   * The dynamic import keeps the service out of the code loaded with this state; a static import
   * would pull it in at once.
   */
  private readonly loadService = injectLazy(async () => (await import("./xr.service")).XrService);
  /**
   * Guards the subscriptions in getService, which runs for many actions but may subscribe only
   * once.
   */
  private isMirroring = false;
  /** Allows changes outside of actions, for updates from the service's streams. */
  private context?: Context;

  @Selector()
  static getXREnabled(state: XrStateModel): boolean {
    return state.enabled;
  }

  @Selector()
  static getXRSupported({ enabled, supportedModes }: XrStateModel): boolean {
    // One supported mode is enough, but only while XR is enabled: with immersive-vr true and
    // enabled false the result is still false.
    return enabled && Object.values(supportedModes).some(Boolean);
  }

  @Selector()
  static getVREnabled({ enabled, supportedModes }: XrStateModel): boolean {
    // A mode missing from the record counts as unsupported, as the strict comparison turns
    // undefined into false.
    return enabled && supportedModes["immersive-vr"] === true;
  }

  @Selector()
  static getAREnabled({ enabled, supportedModes }: XrStateModel): boolean {
    return enabled && supportedModes["immersive-ar"] === true;
  }

  /** iOS shows AR models in its system viewer. */
  @Selector()
  static getNativeAREnabled({ enabled, platform }: XrStateModel): boolean {
    // Goes by the platform alone and ignores supportedModes, so it can be true where getAREnabled
    // is false.
    return enabled && platform === NativePlatform.iOS;
  }

  @Selector()
  static getXRActive(state: XrStateModel): boolean {
    return state.active;
  }

  @Selector()
  static getVRActive({ active, sessionMode }: XrStateModel): boolean {
    // Both tests are needed: setSession stores the mode it is given whatever the value of active.
    return active && sessionMode === "immersive-vr";
  }

  @Selector()
  static getARActive({ active, sessionMode }: XrStateModel): boolean {
    return active && sessionMode === "immersive-ar";
  }

  /** Type of the session's DOM overlay; empty without one. */
  @Selector()
  static getXROverlayType({ session }: XrStateModel): string {
    return session?.domOverlayState?.type ?? "";
  }

  @Selector()
  static getXRSessionMode(state: XrStateModel): XrSessionMode | null | undefined {
    // Undefined until the first SetSession, since the defaults contain no session mode.
    return state.sessionMode;
  }

  @Selector()
  static getXRSupportedModes(state: XrStateModel): XrSupportedModes {
    return state.supportedModes;
  }

  @Selector()
  static getXRError(state: XrStateModel): boolean {
    return state.error === true;
  }

  @Selector()
  static getXRRequesting(state: XrStateModel): boolean {
    return state.requesting;
  }

  @Selector()
  static getXRPlatform(state: XrStateModel): NativePlatform {
    return state.platform;
  }

  @Selector()
  static getSelectingLocation(state: XrStateModel): boolean {
    return state.selectingLocation;
  }

  @Selector()
  static getPlacementState(state: XrStateModel): XrPlacementState {
    return state.placementState;
  }

  /**
   * Saves the context before any handler can call getService, whose subscriptions write through
   * it. The platform is determined once here; a device that is neither Android nor iOS, such as a
   * desktop, gets All.
   */
  ngxsOnInit(ctx: Context) {
    this.context = ctx;
    const { ANDROID, IOS } = this.platform;
    const platform = ANDROID ? NativePlatform.Android : IOS ? NativePlatform.iOS : NativePlatform.All;
    ctx.patchState({ enabled: false, platform });
  }

  @Action(XRActions.SetEnabled)
  async setEnabled(ctx: Context, { enabled }: XRActions.SetEnabled) {
    ctx.patchState({ enabled });
    // The flag is already set at this point, so selectors react at once, while the action
    // completes only after the service has loaded.
    if (enabled) await this.getService();
  }

  @Action(XRActions.SetSession)
  setSession(ctx: Context, { active, session, sessionMode, supportedModes }: XRActions.SetSession) {
    // Modes that the action leaves out go back to their defaults instead of keeping the value of
    // an earlier session.
    const modes = { ...defaultSupportedModes, ...supportedModes };
    // Any session change also clears the error of an earlier failed attempt.
    ctx.patchState({ active, session, sessionMode, supportedModes: modes, error: false });
  }

  @Action(XRActions.SetXRState)
  setState(ctx: Context, { value }: XRActions.SetXRState) {
    // Unlike patchState in the other handlers, setState replaces the whole model, so a plain
    // object passed here has to be complete.
    ctx.setState(value);
  }

  @Action(XRActions.EnterXR)
  async enterXR(ctx: Context, { sessionMode }: XRActions.EnterXR) {
    // Stays true while the service loads and the session is requested; the finally block resets it
    // on success and failure alike.
    ctx.patchState({ requesting: true });
    try {
      await (await this.getService()).enterXR(sessionMode);
      console.info("Enter XR Success");
      ctx.patchState({ error: false });
      // Only a session requested as AR continues with choosing a place for the model. An EnterXR
      // without a mode does not start this step.
      if (sessionMode === "immersive-ar") ctx.dispatch(new XRActions.SetARSelectingLocation(true));
    } catch (error) {
      console.warn("Enter XR Fail", error);
      // The failure ends here as state and is not rethrown, so whoever dispatched the action has
      // to look at getXRError to learn of it.
      ctx.patchState({ error: true });
    } finally {
      ctx.patchState({ requesting: false });
    }
  }

  @Action(XRActions.ExitXR)
  async exitXR(ctx: Context, { closeTab }: XRActions.ExitXR) {
    // Awaited first, because closing the window would cut off the exit from the session.
    await (await this.getService()).exitXR();
    if (closeTab) window.close();
    console.info("Exit XR Success");
  }

  @Action(XRActions.SetARSelectingLocation)
  async setSelectingLocation(ctx: Context, { selectingLocation }: XRActions.SetARSelectingLocation) {
    const service = await this.getService();
    service.selectingLocation = selectingLocation;
    // Stores what the service reports after the assignment, not the value that was asked for.
    ctx.patchState({ selectingLocation: service.selectingLocation });
    ctx.dispatch(new XRActions.SetARSelectingLocationVisible(true));
  }

  @Action(XRActions.SetARSelectingLocationVisible)
  async setSelectingLocationVisible(ctx: Context, { visible }: XRActions.SetARSelectingLocationVisible) {
    // Set on the service alone; nothing is written to the store here.
    (await this.getService()).selectingLocationVisible = visible;
  }

  @Action(XRActions.SetARLocation)
  async setLocation(ctx: Context, action: XRActions.SetARLocation) {
    // Remains false both when selectLocation finds no place and when it throws, so either case is
    // answered with SetARLocationFail and each request gets exactly one answer.
    let placed = false;
    try {
      placed = await (await this.getService()).selectLocation();
    } catch (error) {
      console.warn("The model could not be placed", error);
    }
    ctx.dispatch(answer(action, placed ? new XRActions.SetARLocationSuccess() : new XRActions.SetARLocationFail()));
  }

  /** Loads the service, and from then on copies its placement state into the store. */
  private async getService() {
    const service = await this.loadService();
    if (!this.isMirroring) {
      // Set right after the check with no await between them. Two actions that waited for the same
      // load therefore cannot both subscribe.
      this.isMirroring = true;
      service.getSelecting().subscribe((selectingLocation) => this.context?.patchState({ selectingLocation }));
      service.getPlacementState().subscribe((placementState) => this.context?.patchState({ placementState }));
    }
    return service;
  }
}
