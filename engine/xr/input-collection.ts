/*
 * Follows the input sources of an XR session and keeps a scene object for each tracked pointer
 * that has a gamepad. Setting the session drops the old sources and takes in those already
 * present; afterwards the session's change event drives the same add and remove steps. Listeners
 * hear of each source, with its visual if it has one.
 */
import { EventEmitter } from "../core/event-emitter";
import type { SceneNode } from "../scene/scene-node";
import { XRTrackedInput, type TrackedInputOptions } from "./tracked-input";

export interface InputCollectionOptions extends TrackedInputOptions {
  sceneRoot: SceneNode;
}

export interface InputEvent {
  input: XRInputSource;
  visual?: XRTrackedInput;
}

/** The input sources of a session; tracked pointers with buttons stand in the scene. Events: "add", "remove". */
export class XRInputCollection extends EventEmitter {
  /** The tracked inputs that are present. */
  readonly controllers = new Set<XRTrackedInput>();
  private readonly visuals = new Map<XRInputSource, XRTrackedInput>();
  /**
   * Holds every known source, also those without a visual, such as a gaze input.
   */
  private readonly sources = new Set<XRInputSource>();
  private current: XRSession | undefined;

  constructor(private readonly options: InputCollectionOptions) {
    super();
  }

  get session(): XRSession | undefined {
    return this.current;
  }

  set session(session: XRSession | undefined) {
    if (session === this.current) return;
    this.current?.removeEventListener("inputsourceschange", this.onSourcesChange);
    // Runs while current is still the old session, so listeners to "remove" see that one.
    this.remove([...this.sources]);
    this.current = session;
    if (!session) return;
    session.addEventListener("inputsourceschange", this.onSourcesChange);
    // The event reports changes, so sources that are already there must be added by hand.
    this.add([...session.inputSources]);
  }

  get(input: XRInputSource): XRTrackedInput | undefined {
    return this.visuals.get(input);
  }

  update(frame: XRFrame, referenceSpace: XRReferenceSpace): void {
    for (const controller of this.controllers) controller.update(frame, referenceSpace);
  }

  override destroy(): void {
    // Goes through the setter, so "remove" is emitted for each source before the emitter itself is
    // destroyed.
    this.session = undefined;
    super.destroy();
  }

  private add(inputs: readonly XRInputSource[]): void {
    for (const input of inputs) {
      if (this.sources.has(input)) continue;
      this.sources.add(input);
      const isTracked = input.targetRayMode === "tracked-pointer" && Boolean(input.gamepad);
      // The visual is registered before the event goes out, so get(input) already works in a
      // listener.
      this.emit("add", { input, visual: isTracked ? this.makeVisual(input) : undefined } satisfies InputEvent);
    }
  }

  private makeVisual(input: XRInputSource): XRTrackedInput {
    const { sceneRoot, ...options } = this.options;
    const visual = new XRTrackedInput(input, options);
    // Not awaited: the input is usable at once, and a failed model leaves it working with a
    // warning.
    visual.load().catch((error: unknown) => console.warn("The model of an XR controller could not be loaded", error));
    this.visuals.set(input, visual);
    this.controllers.add(visual);
    sceneRoot.add(visual);
    return visual;
  }

  private remove(inputs: readonly XRInputSource[]): void {
    for (const input of inputs) {
      // An unknown source is skipped without an event.
      if (!this.sources.delete(input)) continue;
      const visual = this.visuals.get(input);
      this.visuals.delete(input);
      if (visual) {
        this.controllers.delete(visual);
        visual.parent = undefined;
      }
      // Listeners get the visual already out of the scene but not yet destroyed.
      this.emit("remove", { input, visual } satisfies InputEvent);
      visual?.destroy();
    }
  }

  /**
   * An arrow function in a field keeps its this and stays the same function, which
   * removeEventListener needs.
   */
  private readonly onSourcesChange = ({ added, removed }: XRInputSourcesChangeEvent): void => {
    this.remove(removed);
    this.add(added);
  };
}
