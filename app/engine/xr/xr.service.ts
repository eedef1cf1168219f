/*
 * Runs WebXR sessions for the engine and reports them to the store. initXR creates one engine
 * object per mode, and their events all lead to update, which sets up the renderer, starts or
 * resets hit tests and dispatches the result. On each XR frame the placement is updated with the
 * viewer's pose. Sessions need initXR first, and destroyXR must run before another engine can be
 * taken.
 */
import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { mat4 } from "gl-matrix";
import { BehaviorSubject, type Observable, of, Subject, switchMap } from "rxjs";
import type { KestrovaneEngine, XR } from "@engine";
import { engineLibrary } from "../engine-library";
import { EngineRendererService } from "../engine-renderer.service";
import type { PickHit } from "../pick-hit";
import { XrPlacement } from "./xr-placement";
import { getChapterView, placeModel, requestFloorSpace } from "./xr-reference-space";
import { XRActions } from "./xr.actions";
import { defaultSupportedModes, XrPlacementState, type XrSessionMode, type XrSupportedModes } from "./xr.records";

const MULTIVIEW = "OCULUS_multiview";
const GREY = 120 / 255;

interface XRFrameEvent {
  frame: XRFrame;
  viewerPose?: XRViewerPose | null;
}

/** Shows the model in headsets and in the real world. */
@Injectable({ providedIn: "root" })
export class XrService {
  private readonly store = inject(Store);
  private readonly rendererService = inject(EngineRendererService);

  private engine?: KestrovaneEngine;
  private modes = new Map<XrSessionMode, XR>();
  /**
   * The mode that has a running session; the session getter and the checks after each wait depend
   * on it.
   */
  private presenting?: XR;
  private tracking = false;
  private supportedModes: XrSupportedModes = { ...defaultSupportedModes };
  /** Undefined without an engine. Subscriptions to its streams outlive the engine. */
  private readonly placement = new BehaviorSubject<XrPlacement | undefined>(undefined);
  private readonly objectSelecting = new Subject<PickHit | undefined>();

  get trackingPose(): boolean {
    return this.tracking;
  }

  get placementState(): XrPlacementState {
    return this.placement.value?.state.value ?? XrPlacementState.Inactive;
  }

  get session(): XRSession | undefined {
    return this.presenting?.session;
  }

  /** Whether the device can find surfaces for the model. */
  get canSelectLocation(): boolean {
    // Both are needed: the browser may know the method while the session wasn't granted the
    // feature. VR doesn't request "hit-test", and for AR it is optional.
    const { session } = this;
    return !!session?.requestHitTestSource && session.enabledFeatures?.includes("hit-test") === true;
  }

  get selectingLocation(): boolean {
    return this.placement.value?.isSelecting ?? false;
  }

  /** Ignored without hit tests: the model is hidden during placement, which could then never end. */
  set selectingLocation(selecting: boolean) {
    if (this.placement.value) this.placement.value.isSelecting = selecting && this.canSelectLocation;
  }

  get selectingLocationVisible(): boolean {
    return this.placement.value?.reticleVisible ?? true;
  }

  set selectingLocationVisible(visible: boolean) {
    if (this.placement.value) this.placement.value.reticleVisible = visible;
  }

  /** What was tapped on the screen in AR; nothing for a miss. */
  getObjectSelecting(): Observable<PickHit | undefined> {
    return this.objectSelecting.asObservable();
  }

  getSelecting(): Observable<boolean> {
    // switchMap moves subscribers to the new placement when the engine changes and gives false
    // while there is none.
    return this.placement.pipe(switchMap((placement) => placement?.selecting ?? of(false)));
  }

  getPlacementState(): Observable<XrPlacementState> {
    return this.placement.pipe(switchMap((placement) => placement?.state ?? of(XrPlacementState.Inactive)));
  }

  initXR(engine: KestrovaneEngine): void {
    // A second call is ignored, even with another engine, until destroyXR has emptied the map.
    if (this.modes.size > 0) return;
    this.engine = engine;
    this.placement.next(new XrPlacement(engine));
    const layers = engine.renderer.extensions.includes(MULTIVIEW) ? ["layers"] : [];
    this.addMode("immersive-vr", { optionalFeatures: ["local-floor", "bounded-floor", "hand-tracking", ...layers] });
    this.addMode("immersive-ar", {
      requiredFeatures: ["local-floor"],
      optionalFeatures: ["dom-overlay", "hit-test", "anchors"],
      domOverlay: { root: document.body },
    });
    engine.renderer.on("xrframe", this.onFrame);
  }

  async enterXR(mode: XrSessionMode = "immersive-vr"): Promise<XRSession> {
    const xr = this.modes.get(mode);
    if (!xr) throw new Error("Cannot enter XR. XR service has been destroyed.");
    return xr.enter();
  }

  async exitXR(): Promise<void> {
    this.placement.value?.destroyReticle();
    await this.presenting?.exit();
  }

  destroyXR(): void {
    // The destroyed modes emit no "exit" any more, and an active session would hide the next model's view and labels.
    if (this.presenting) this.store.dispatch(new XRActions.SetSession(false, null, null, this.supportedModes));
    // Works because onFrame is a field that holds one function, the same that was passed to on.
    this.engine?.renderer.off("xrframe", this.onFrame);
    this.placement.value?.destroyReticle();
    for (const xr of this.modes.values()) xr.destroy();
    this.modes.clear();
    this.presenting = undefined;
    this.engine = undefined;
    this.placement.next(undefined);
  }

  async selectLocation(): Promise<boolean> {
    // False without a placement, without a surface or when no location is being selected.
    // Otherwise the answer comes with the next XR frame.
    return (await this.placement.value?.select()) ?? false;
  }

  /** In AR an anchor places the model; elsewhere it stands before the user. */
  async getRefSpace(session: XRSession, engine: KestrovaneEngine): Promise<XRReferenceSpace> {
    const floor = await requestFloorSpace(session);
    // With hit tests the plain floor is enough, since the anchor's pose is written to the content
    // node. An offset here would shift the model a second time.
    if (this.canSelectLocation) return floor;
    const { eye, look } = getChapterView(engine);
    const { position, orientation } = placeModel(eye, look, engine.bounds, session.interactionMode === "screen-space");
    return floor.getOffsetReferenceSpace(new XRRigidTransform(position, orientation));
  }

  initializeHitTests(): void {
    const { session } = this;
    if (session && this.canSelectLocation) {
      // Not awaited, so a failure only leaves the session without surfaces. Further calls return
      // early once a hit test source exists.
      this.placement.value?.start(session).catch((error: unknown) => console.warn("No places can be found", error));
    } else {
      this.resetHitTests();
    }
  }

  resetHitTests(): void {
    this.placement.value?.reset();
  }

  private addMode(mode: XrSessionMode, options: XRSessionInit): void {
    const xr = new (engineLibrary().XR)(mode, options);
    this.modes.set(mode, xr);
    // One handler serves all five events, as it reads the current state from the mode and not from
    // the event.
    const update = (): void => void this.update(xr, mode);
    for (const event of ["enable", "disable", "enter", "exit", "devicechange"]) xr.on(event, update);
  }

  /** Updates renderer and store after a mode's support or session has changed. */
  private async update(xr: XR, mode: XrSessionMode): Promise<void> {
    const { engine } = this;
    if (!engine) return;
    const { renderer } = engine;
    if (xr.presenting) this.presenting = xr;
    else if (this.presenting === xr) {
      this.presenting = undefined;
      // Only the mode that was presenting may clear these; an event of the other mode must leave a
      // running session alone.
      renderer.xrSession = null;
      renderer.xrRefSpace = null;
      // Undoes the anchor's pose, which would otherwise keep the model displaced in the ordinary
      // view.
      engine.contentNode.setMatrix(mat4.create());
    }
    if (!this.presenting) {
      this.tracking = false;
      this.placement.value?.setState(XrPlacementState.Inactive);
    }
    const isVR = this.presenting?.sessionMode === "immersive-vr";
    // VR gets an opaque grey background. Otherwise it is fully transparent, so that AR shows the
    // real world behind the model.
    if (isVR) renderer.setXRClearColor(GREY, GREY, GREY, 1);
    else renderer.setXRClearColor(0, 0, 0, 0);
    // The renderer's own session marks a finished start, so later events such as "devicechange"
    // don't start it again.
    if (xr.presenting && xr.session && !renderer.xrSession) {
      try {
        await this.startSession(xr, xr.session, engine);
      } catch (error) {
        console.warn("The XR session has no reference space and ends", error);
        // Without a reference space nothing can be drawn in place, so the session is ended and not
        // left running.
        await xr.exit();
      }
    }
    // Comes after the wait above, so it sees whether the session still exists, and resets the
    // placement if it doesn't.
    this.initializeHitTests();
    // Replaces only this mode's entry: when AR turns out to be supported, "immersive-ar" becomes
    // true and "immersive-vr" keeps its value.
    this.supportedModes = { ...this.supportedModes, [mode]: xr.supported };
    const sessionMode = this.presenting?.sessionMode as XrSessionMode | undefined;
    this.store.dispatch(
      new XRActions.SetSession(!!this.presenting, this.presenting?.session, sessionMode, this.supportedModes),
    );
  }

  private async startSession(xr: XR, session: XRSession, engine: KestrovaneEngine): Promise<void> {
    const { renderer } = engine;
    const setSpace = async (): Promise<void> => {
      const space = await this.getRefSpace(session, engine);
      // The session may have ended or been replaced during the wait, and its space must not reach
      // the renderer then.
      if (this.presenting !== xr || xr.session !== session) return;
      renderer.xrRefSpace = space;
      // After a reset the placement is computed anew. Listening once is enough, because the next
      // run adds a listener to its own space.
      space.addEventListener("reset", () => void setSpace(), { once: true });
    };
    await setSpace();
    // setSpace returns quietly when the session is gone, so the same check is repeated before the
    // session is handed over.
    if (this.presenting !== xr || xr.session !== session) return;
    renderer.xrSession = session;
    if (xr.sessionMode === "immersive-ar") session.addEventListener("select", this.onSelect);
  }

  private readonly onSelect = ({ frame, inputSource }: XRInputSourceEvent): void => {
    const space = this.engine?.renderer.xrRefSpace;
    // Only taps on the screen pick objects; rays from tracked controllers or a gaze are passed
    // over.
    if (inputSource.targetRayMode !== "screen" || !space) return;
    const pose = frame.getPose(inputSource.targetRaySpace, space);
    // Without a pose nothing is emitted, whereas a ray that hits nothing still emits its empty
    // result.
    if (pose) this.objectSelecting.next(this.rendererService.pickMatrix(pose.transform.matrix));
  };

  private readonly onFrame = ({ frame, viewerPose }: XRFrameEvent): void => {
    const placement = this.placement.value;
    const space = this.engine?.renderer.xrRefSpace;
    this.tracking = !!viewerPose;
    // Placement needs both a pose and a space. While either is absent the state is Missing, and
    // the reticle and anchor aren't updated.
    if (viewerPose && space) placement?.update(frame, space);
    else placement?.setState(XrPlacementState.Missing);
  };
}
