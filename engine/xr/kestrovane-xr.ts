/*
 * Ties the input sources of an XR session to their visuals in the scene and to grabbers that pick
 * up what they point at. The input collection reports sources as they come and go; one with a
 * visual gets a monitor and a grabber, both keyed by its input source. Each rendered frame updates
 * the inputs and then the grabbers, while the session's select events start and end a grab. The
 * grabbers share one target search and one set of held objects. The owner assigns `session` when a
 * session begins and calls `destroy` at the end.
 */
import type { KestrovaneEngine } from "../kestrovane-engine";
import { KestrovaneGeometry } from "../scene/geometry";
import { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import { UnlitMaterial } from "../scene/materials";
import type { GLTFOptions } from "../scene/gltf/process-gltf";
import { SceneGraphMonitor } from "../scene/scene-graph-monitor";
import type { SceneNode } from "../scene/scene-node";
import { XRGrabber, type GrabTarget } from "./grabber";
import { XRInputCollection, type InputEvent } from "./input-collection";
import type { XRTrackedInput } from "./tracked-input";
import type { KestrovaneRenderer } from "../render/renderer";
import {
  gltfBuildLegacyMaterial,
  gltfBuildPhysicalMaterial,
  gltfBuildUnlitMaterial,
} from "../scene/gltf/gltf-materials";

export interface KestrovaneXROptions {
  renderer: KestrovaneRenderer;
  engine: KestrovaneEngine;
  materialMode?: "unlit" | "physical" | "legacy";
}

/**
 * A material that is marked unlit stays unlit in whichever mode is set. For the others, leaving
 * `mode` undefined gives the same result as "legacy", since only "physical" is tested for.
 */
function materialBuilder(mode: KestrovaneXROptions["materialMode"]): GLTFOptions["makeMaterial"] {
  return (material, textures) => {
    const isUnlit = material.unlit || material.extensions?.KHR_materials_unlit !== undefined;
    if (mode === "unlit" || isUnlit) return gltfBuildUnlitMaterial(material, textures);
    return mode === "physical"
      ? gltfBuildPhysicalMaterial(material, textures)
      : gltfBuildLegacyMaterial(material, textures);
  };
}

/** Shows the controllers and hands of an XR session and lets them carry anatomy objects. */
export class KestrovaneXR {
  private readonly renderer: KestrovaneRenderer;
  private readonly engine: KestrovaneEngine;
  private readonly lineMaterial = new UnlitMaterial({ baseColor: [0.6, 0.6, 0.7], opacity: 0.8 });
  private readonly handMaterial = new UnlitMaterial({ baseColor: [0.6, 0.6, 0.6] });
  private readonly inputs: XRInputCollection;
  /**
   * Filled and emptied together with `monitors`, under the same key, so that a source has either
   * both or neither.
   */
  private readonly grabbers = new Map<XRInputSource, XRGrabber>();
  private readonly monitors = new Map<XRInputSource, SceneGraphMonitor>();
  /**
   * Objects being carried now, by whichever grabber. `findTarget` refuses them, so a second
   * controller can't take an object out of the first one's hold.
   */
  private readonly held = new Set<SceneNode>();
  private current: XRSession | undefined;

  constructor({ renderer, engine, materialMode }: KestrovaneXROptions) {
    this.renderer = renderer;
    this.engine = engine;
    this.inputs = new XRInputCollection({
      sceneRoot: engine.rootNode,
      makeMaterial: materialBuilder(materialMode),
      makeGeometry: (attributes, bounds) => new KestrovaneGeometry(attributes, bounds),
      // `clippable: false` stands before the spread, so it is a default that the caller's options
      // can override.
      makeMeshNode: (geometry, material, options) =>
        new KestrovaneMeshNode(geometry as KestrovaneGeometry, material, { clippable: false, ...options }),
      textureFormats: renderer.textureFormats,
      lineMaterial: this.lineMaterial,
      handMaterial: this.handMaterial,
      renderOpaque: false,
    });
    // The handlers are arrow-function fields: they exist before the constructor body runs, keep
    // their `this`, and are the same reference when they are removed later.
    this.inputs.on("add", this.onInputAdded);
    this.inputs.on("remove", this.onInputRemoved);
    renderer.on("xrframe", this.onFrame);
  }

  get session(): XRSession | undefined {
    return this.current;
  }

  set session(session: XRSession | undefined) {
    // Assigning the same session again must not reach the code below, which would detach and
    // reattach everything. For a new one, the listeners leave the old session before `current`
    // changes, as the reference to it is lost after that.
    if (session === this.current) return;
    this.current?.removeEventListener("selectstart", this.onSelectStart);
    this.current?.removeEventListener("selectend", this.onSelectEnd);
    this.current = session;
    session?.addEventListener("selectstart", this.onSelectStart);
    session?.addEventListener("selectend", this.onSelectEnd);
    this.inputs.session = session;
  }

  /** Controllers and hands can't be carried themselves. */
  isGrabbable(node: SceneNode): boolean {
    // A monitor answers for the visual it was made with, so the ray passes through the models and
    // rays of all tracked inputs, not just the one that points.
    for (const monitor of this.monitors.values()) if (monitor.has(node)) return false;
    return true;
  }

  destroy(): void {
    // Frames stop first, so none can reach inputs that are being torn down. Clearing the session
    // then takes off the select listeners. The two materials go last, because the inputs were
    // given them to draw with.
    this.renderer.off("xrframe", this.onFrame);
    this.session = undefined;
    this.inputs.destroy();
    this.lineMaterial.destroy();
    this.handMaterial.destroy();
  }

  private readonly findTarget = (pose: XRPose): GrabTarget | undefined => {
    const hit = this.engine.rayCast(pose.transform.matrix, { near: 0, filter: (mesh) => this.isGrabbable(mesh) });
    if (!hit) return undefined;
    // A ray hits a single mesh, but the whole anatomy object it belongs to is what gets carried.
    // Without a story, or for a mesh outside the anatomy, the mesh itself is the target. The
    // distance stays that of the mesh hit.
    const object = this.engine.story?.anatomySceneGraph.findAnatomyObject(hit.object)?.sceneNode ?? hit.object;
    return this.held.has(object) ? undefined : { object, distance: hit.distance };
  };

  private readonly onInputAdded = ({ input, visual }: InputEvent): void => {
    // A source without a visual gets no grabber, and the select handlers then do nothing for it.
    if (!visual) return;
    this.monitors.set(input, new SceneGraphMonitor(visual));
    this.grabbers.set(input, this.makeGrabber(visual));
  };

  private makeGrabber(visual: XRTrackedInput): XRGrabber {
    const grabber = new XRGrabber(this.findTarget, visual);
    // Both events must keep `held` in step: an object left in the set could not be grabbed again.
    grabber.on("grab", ({ object }: { object: SceneNode }) => this.held.add(object));
    grabber.on("release", ({ object }: { object: SceneNode }) => this.held.delete(object));
    return grabber;
  }

  private readonly onInputRemoved = ({ input }: InputEvent): void => {
    this.grabbers.get(input)?.destroy();
    this.grabbers.delete(input);
    this.monitors.get(input)?.destroy();
    this.monitors.delete(input);
  };

  private readonly onFrame = ({ frame }: { frame: XRFrame }): void => {
    // Poses can't be asked for without a reference space, so frames before it is set are skipped.
    const space = this.renderer.xrRefSpace;
    if (!space) return;
    // The grabbers were built on these visuals, so the visuals are brought up to date before them.
    this.inputs.update(frame, space);
    for (const grabber of this.grabbers.values()) grabber.update(frame, space);
  };

  private readonly onSelectStart = ({ inputSource }: XRInputSourceEvent): void => {
    this.grabbers.get(inputSource)?.grab();
  };

  private readonly onSelectEnd = ({ inputSource }: XRInputSourceEvent): void => {
    this.grabbers.get(inputSource)?.release();
  };
}
