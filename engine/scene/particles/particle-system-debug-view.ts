/*
 * Draws an outline for each position creator of a chapter that has a known shape and a placement.
 * Assigning `chapter` rebuilds the outlines from the story's definitions; `update` then copies
 * onto them whatever has been set on the running systems since. The outline meshes share a few
 * geometries and two materials, which belong to the view and live until `destroy`. Showing and
 * hiding only attaches or detaches the root node.
 */
import { KESTROVANE_SCENE_SCALE } from "../../core/constants";
import { KestrovaneMeshNode } from "../kestrovane-mesh-node";
import { UnlitMaterial } from "../materials";
import { MultiKeyMap } from "../../core/multi-key-map";
import { SceneNode } from "../scene-node";
import type { KestrovaneChapter } from "../story/chapter";
import { boxOutline, cylinderOutline, sphereOutline } from "./outlines";
import type { ParticleComponentDefinition, ParticleSystem } from "./particle-system";

type Vector = [number, number, number];

const RADIANS = Math.PI / 180;

/**
 * Definitions give angles in degrees, while nodes take radians: 90 becomes about 1.571.
 */
const toRadians = (degrees: readonly number[]): Vector => degrees.map((angle) => angle * RADIANS) as Vector;

/** Outlines where a chapter's particles are born. */
export class ParticleSystemDebugView {
  static readonly creatorColor = [0, 1, 0];
  /** For creators whose position a later one of the same system replaces. */
  static readonly warningColor = [1, 1, 0];

  /**
   * Outlines take positions unchanged from the definitions; the scale of this common parent brings
   * them to scene size.
   */
  readonly rootNode = new SceneNode({
    name: "KestrovaneEngine particle system debug view",
    scale: [KESTROVANE_SCENE_SCALE, KESTROVANE_SCENE_SCALE, KESTROVANE_SCENE_SCALE],
    rotationSource: "euler",
  });
  readonly parentNode: SceneNode;
  private readonly gizmos = new MultiKeyMap<KestrovaneMeshNode, [string, string | undefined]>();
  private readonly creatorMaterial = new UnlitMaterial({ baseColor: ParticleSystemDebugView.creatorColor });
  private readonly warningMaterial = new UnlitMaterial({ baseColor: ParticleSystemDebugView.warningColor });
  private readonly sphere = sphereOutline();
  private readonly cylinder = cylinderOutline();
  private readonly box = boxOutline();
  /**
   * A point is drawn as a sphere too. Creator types that are not listed get no outline.
   */
  private readonly shapes = new Map([
    ["PointPosition", this.sphere],
    ["SpherePosition", this.sphere],
    ["CylinderPosition", this.cylinder],
    ["CubePosition", this.box],
  ]);
  private shownChapter: KestrovaneChapter | undefined;

  constructor(engine: { rootNode: SceneNode }) {
    // Must be set before `enabled`, whose setter reads it.
    this.parentNode = engine.rootNode;
    this.enabled = true;
  }

  get enabled(): boolean {
    return this.rootNode.parent !== undefined;
  }

  set enabled(enabled: boolean) {
    this.rootNode.parent = enabled ? this.parentNode : undefined;
  }

  get size(): number {
    return this.rootNode.children.size;
  }

  get chapter(): KestrovaneChapter | undefined {
    return this.shownChapter;
  }

  set chapter(chapter: KestrovaneChapter | undefined) {
    if (chapter === this.shownChapter) return;
    // Walks a copy, because destroying a node takes it out of `children`. The nodes are used
    // rather than `gizmos`, where creators without an id share one key.
    for (const gizmo of [...this.rootNode.children]) gizmo.destroy();
    this.gizmos.clear();
    this.shownChapter = chapter;
    if (chapter) for (const id of chapter.particleSystemIds) this.addGizmos(chapter, id);
  }

  /** Moves the outlines to where the running systems' creators have been set. */
  update(): void {
    // Nothing is lost while hidden: the systems keep the last values set, and the next update
    // after showing reads them.
    if (!this.enabled) return;
    this.gizmos.forEach((gizmo, systemId, creatorId) => {
      const system = this.shownChapter?.particleSystems.get(systemId);
      if (system && creatorId !== undefined) follow(gizmo, system, creatorId);
    });
  }

  destroy(): void {
    this.enabled = false;
    // Destroys the outline meshes before the materials and geometries that they share.
    this.chapter = undefined;
    for (const material of [this.creatorMaterial, this.warningMaterial]) material.destroy();
    for (const outline of [this.sphere, this.cylinder, this.box]) outline.destroy();
    this.rootNode.destroy();
  }

  private addGizmos(chapter: KestrovaneChapter, systemId: string): void {
    const creators = chapter.story.particleSystemDefs.get(systemId)?.creators ?? [];
    let last: KestrovaneMeshNode | undefined;
    for (const creator of creators) {
      const gizmo = this.makeGizmo(creator);
      if (!gizmo) continue;
      last = gizmo;
      this.gizmos.set(systemId, creator.id, gizmo);
      this.rootNode.add(gizmo);
    }
    // Outlines start in the warning colour; only the last one drawn for the system, whose position
    // counts, changes to the creator colour.
    if (last) last.material = this.creatorMaterial;
  }

  private makeGizmo(creator: ParticleComponentDefinition): KestrovaneMeshNode | undefined {
    const outline = this.shapes.get(creator.type);
    const { translate, position, rotate, scale } = creator as unknown as Record<string, Vector | undefined>;
    if (!outline || !(translate ?? position)) return undefined;
    // Rotation and scale go with `translate` only; a creator placed by `position` gets neither.
    const placement = translate ? { position: translate, rotation: rotate && toRadians(rotate), scale } : { position };
    return new KestrovaneMeshNode(outline, this.warningMaterial, placement);
  }
}

function follow(gizmo: KestrovaneMeshNode, system: ParticleSystem, creatorId: string): void {
  // The same preference for `translate` as in `makeGizmo`. Values that were not set leave the
  // outline as it is.
  const position = system.get(creatorId, "translate") ?? system.get(creatorId, "position");
  const rotate = system.get(creatorId, "rotate");
  const scale = system.get(creatorId, "scale");
  if (Array.isArray(position)) copyNumbers(gizmo.position, position);
  if (Array.isArray(rotate)) copyNumbers(gizmo.rotation, rotate, RADIANS);
  if (Array.isArray(scale)) copyNumbers(gizmo.scale, scale);
  if (position ?? rotate ?? scale) gizmo.dirtyMatrix();
}

function copyNumbers(out: Record<number, number>, values: readonly (number | undefined)[], factor = 1): void {
  // An undefined entry keeps the old number: [2, undefined, 3] writes the first and third axes
  // only.
  values.forEach((value, i) => {
    if (value !== undefined) out[i] = value * factor;
  });
}
