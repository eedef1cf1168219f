import type { MotionController } from "@webxr-input-profiles/motion-controllers";
import { quat, vec3 } from "gl-matrix";
import type { SceneNode } from "../scene/scene-node";
import type { TrackedInputOptions } from "./tracked-input";
import { cloneSceneTree, cloneWithMeshes, findSceneNodeByName } from "../scene/scene-tree";
import { loadGLTF } from "../scene/gltf/load-gltf";

/** Holds the controllers' profiles and models; without access to it no controller shows. */
const XR_PROFILES_URL = "https://cdn.jsdelivr.net/npm/@webxr-input-profiles/assets@1.0/dist/profiles";

interface Response {
  value: () => number;
  node: SceneNode;
  parent: SceneNode | undefined;
  /** The poses between which a "transform" moves; without them the value shows and hides. */
  range?: { min: SceneNode; max: SceneNode };
}

const controllerModelCache = new Map<string, Promise<SceneNode>>();

/** Loaded once for the whole program; a model that failed is asked for again. */
function loadModel(path: string, rootName: string, options: TrackedInputOptions): Promise<SceneNode> {
  let model = controllerModelCache.get(path);
  if (!model) {
    model = loadGLTF(path, options).then(({ node }) => findSceneNodeByName(node, rootName) ?? node);
    controllerModelCache.set(path, model);
    model.catch(() => controllerModelCache.delete(path));
  }
  return model;
}

/** The model of a controller, whose buttons and sticks move with the real ones. */
export class ControllerModel {
  private readonly responses: Response[] = [];

  private constructor(
    readonly node: SceneNode,
    private readonly controller: MotionController,
  ) {
    for (const component of Object.values(controller.components)) {
      for (const response of Object.values(component.visualResponses)) {
        const moving = this.find(response.valueNodeName);
        if (!moving) continue;
        const value = (): number => Number(response.value);
        if (response.valueNodeProperty !== "transform") {
          this.responses.push({ node: moving, parent: moving.parent, value });
          continue;
        }
        const min = this.find(response.minNodeName);
        const max = this.find(response.maxNodeName);
        if (min && max) this.responses.push({ node: moving, parent: moving.parent, value, range: { min, max } });
      }
    }
  }

  /** Loads the model of an input source; undefined when its profile has none. */
  static async load(source: XRInputSource, options: TrackedInputOptions): Promise<ControllerModel | undefined> {
    const { MotionController, fetchProfile } = await import("@webxr-input-profiles/motion-controllers");
    const { profile, assetPath } = await fetchProfile(source, XR_PROFILES_URL);
    if (!assetPath) return undefined;
    const controller = new MotionController(source, profile, assetPath);
    const { rootNodeName } = (controller as MotionController & { layoutDescription: { rootNodeName: string } })
      .layoutDescription;
    const model = await loadModel(assetPath, rootNodeName, options);
    if (!model) {
      console.error(`Missing controller root ${rootNodeName}`);
      return undefined;
    }
    return new ControllerModel(cloneSceneTree(model, cloneWithMeshes), controller);
  }

  /** Shows the state that the last frame read, then reads the next one. */
  update(): void {
    for (const { node, parent, value, range } of this.responses) {
      if (range) {
        quat.slerp(node.quaternion, range.min.quaternion, range.max.quaternion, value());
        vec3.lerp(node.position, range.min.position, range.max.position, value());
        node.dirtyMatrix();
      } else {
        node.parent = value() ? parent : undefined;
      }
    }
    this.controller.updateFromGamepad();
  }

  private find(name: string | undefined): SceneNode | undefined {
    const node = name === undefined ? undefined : findSceneNodeByName(this.node, name);
    if (!node) console.warn(`Missing controller visual response object: ${name}`);
    return node ?? undefined;
  }
}
