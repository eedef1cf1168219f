/*
 * Adds drawing state, morph state and paint modifiers to a mesh node, and reports each change
 * through the inherited `changed`. Setters ignore a value equal to the present one, so listeners
 * hear of real changes only. The modifiers live in an emitter map that the node watches. From the
 * map it works out which parent nodes to follow, and a movement of one of them counts as a changed
 * modifier value. The subscriptions move along when the map is replaced and end in `destroy`.
 */
import { EmitterMap } from "../core/emitter-map";
import type { KestrovaneGeometry } from "./geometry";
import type { Material } from "./materials";
import { MeshNode, type MeshNodeOptions } from "./mesh-node";
import type { SceneNode } from "./scene-node";

/** A paint modifier; one with a `range` and a `parent` makes the mesh follow that node's movements. */
export interface MeshModifier {
  /**
   * Only whether it is set matters here; its content is not read.
   */
  range?: unknown;
  parent?: SceneNode;
}

export interface KestrovaneMeshNodeOptions extends MeshNodeOptions {
  layer?: number;
  visible?: boolean;
  depthMask?: boolean;
  renderOrder?: number;
  clippable?: boolean;
}

/** The mesh node of anatomy objects. */
export class KestrovaneMeshNode<M extends object = MeshModifier> extends MeshNode<KestrovaneGeometry> {
  private layerValue: number;
  private visibleValue: boolean;
  private clippableValue: boolean;
  private depthMaskValue: boolean;
  private renderOrderValue: number;
  private morphKeyIndexValue = -1;
  private morphFactorValue = 0;
  private modifierMap = new EmitterMap<string, M>(null, { clone: false });
  /**
   * The nodes that carry the `onParentMoved` listener at present. Being a set, it lists a node
   * once even if several modifiers share it.
   */
  private followed = new Set<SceneNode>();

  constructor(geometry?: KestrovaneGeometry, material?: Material, options: KestrovaneMeshNodeOptions = {}) {
    // The default comes after the spread, so a `rotationSource` passed as undefined also becomes
    // "euler".
    super(geometry, material, { ...options, rotationSource: options.rotationSource ?? "euler" });
    // The private fields are written directly, so the initial values are not reported as changes.
    this.layerValue = options.layer ?? 0;
    this.visibleValue = options.visible ?? true;
    this.clippableValue = options.clippable ?? true;
    this.depthMaskValue = options.depthMask ?? true;
    this.renderOrderValue = options.renderOrder ?? 0;
    this.watchModifiers();
  }

  get layer(): number {
    return this.layerValue;
  }

  set layer(layer: number) {
    if (layer === this.layerValue) return;
    this.layerValue = layer;
    this.changed("layer");
  }

  get visible(): boolean {
    return this.visibleValue;
  }

  set visible(visible: boolean) {
    if (visible === this.visibleValue) return;
    this.visibleValue = visible;
    this.changed("visible");
  }

  get clippable(): boolean {
    return this.clippableValue;
  }

  set clippable(clippable: boolean) {
    if (clippable === this.clippableValue) return;
    this.clippableValue = clippable;
    this.changed("clippable");
  }

  get depthMask(): boolean {
    return this.depthMaskValue;
  }

  set depthMask(depthMask: boolean) {
    if (depthMask === this.depthMaskValue) return;
    this.depthMaskValue = depthMask;
    this.changed("depthMask");
  }

  get renderOrder(): number {
    return this.renderOrderValue;
  }

  set renderOrder(renderOrder: number) {
    if (renderOrder === this.renderOrderValue) return;
    this.renderOrderValue = renderOrder;
    this.changed("renderOrder");
  }

  /** Index of the morph key that the mesh stands at; −1 means the base shape. */
  get morphKeyIndex(): number {
    return this.morphKeyIndexValue;
  }

  /**
   * Index and factor are reported separately. When both are set in turn, a listener can see the
   * new index together with the old factor.
   */
  set morphKeyIndex(index: number) {
    if (index === this.morphKeyIndexValue) return;
    this.morphKeyIndexValue = index;
    this.changed("morphKeyIndex");
  }

  /** How far the mesh has moved on to the next morph key, 0 to 1. */
  get morphFactor(): number {
    return this.morphFactorValue;
  }

  set morphFactor(factor: number) {
    if (factor === this.morphFactorValue) return;
    this.morphFactorValue = factor;
    this.changed("morphFactor");
  }

  get modifiers(): EmitterMap<string, M> {
    return this.modifierMap;
  }

  set modifiers(modifiers: EmitterMap<string, M>) {
    const previous = this.modifierMap;
    if (modifiers === previous) return;
    // Has to run before the assignment, because it takes the listeners off whatever map the field
    // holds. The followed nodes are kept and compared with the new map in `watchModifiers`.
    this.unwatchModifiers();
    this.modifierMap = modifiers;
    this.watchModifiers();
    // Swapping one empty map for another changes nothing that is drawn, so it goes unreported.
    if (previous.size > 0 || modifiers.size > 0) this.changed("modifier");
  }

  override destroy(): void {
    this.unwatchModifiers();
    // The followed nodes can outlive this mesh and would go on calling it.
    for (const node of this.followed) node.off("dirty", this.onParentMoved);
    this.followed.clear();
    super.destroy();
  }

  private watchModifiers(): void {
    const { modifierMap } = this;
    modifierMap.on("add", this.onModifierSet);
    modifierMap.on("delete", this.onModifierSet);
    modifierMap.on("change", this.onModifierChange);
    // The map may hold modifiers already, for which no event will come.
    this.followParents();
  }

  private unwatchModifiers(): void {
    const { modifierMap } = this;
    modifierMap.off("add", this.onModifierSet);
    modifierMap.off("delete", this.onModifierSet);
    modifierMap.off("change", this.onModifierChange);
  }

  private followParents(): void {
    // Spares meshes without modifiers a new set. With nodes still followed the work has to go on,
    // so that their listeners come off.
    if (this.modifierMap.size === 0 && this.followed.size === 0) return;
    const parents = new Set<SceneNode>();
    for (const modifier of this.modifierMap.values()) {
      const { range, parent } = modifier as MeshModifier;
      if (range && parent) parents.add(parent);
    }
    // Only the difference is touched. If A and B are followed and the modifiers now name B and C,
    // C gains the listener, A loses it and B keeps the one it has.
    for (const node of parents) if (!this.followed.has(node)) node.on("dirty", this.onParentMoved);
    for (const node of this.followed) if (!parents.has(node)) node.off("dirty", this.onParentMoved);
    this.followed = parents;
  }

  /**
   * These handlers are arrow fields, so `on` and `off` get the same function and `this` stays
   * bound.
   */
  private readonly onModifierSet = (): void => this.changed("modifier");

  private readonly onModifierChange = (): void => {
    this.followParents();
    this.changed("modifier", "value");
  };

  private readonly onParentMoved = (): void => this.changed("modifier", "value");
}
