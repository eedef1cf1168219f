/*
 * Loads the transform and meshes of one structure and carries its state over to them. Loading
 * first places the object and its ancestors, then fetches the meshes of the selected variant and
 * hangs them under the scene node. A setter stores its value, passes it to the meshes loaded so
 * far and then emits "change"; a mesh that arrives later takes the whole current state when it is
 * attached. Destroying sets a flag that pending loads check before they attach anything.
 */
import { EmitterMap } from "../../core/emitter-map";
import { EventEmitter } from "../../core/event-emitter";
import { SceneNode } from "../scene-node";
import { applyTransform, resetTransform } from "./apply-transform";
import { applyPaint, highlight, type ModifierMap, type ModifierRecord } from "./modifiers";
import type { MarkerOcclusion, ObjectState } from "./object-states";
import { loadRenderable, type AnatomyMesh, type AnatomyObjectOptions } from "./renderable";
import type { AnatomyObjectDefinition, RenderableDefinition, TransformRecord } from "./story-document";

/** A renderable of an object, with its mesh once that has loaded. */
export interface Renderable extends RenderableDefinition {
  meshNode?: AnatomyMesh;
}

export type AnatomyObjectProperty = "shown" | "selected" | "layer" | "variant" | "modifier";

export interface AnatomyObjectChange {
  object: KestrovaneAnatomyObject;
  property: AnatomyObjectProperty;
}

/**
 * Explicit variants win over all else. Otherwise there is a single variant, with the object's own
 * geometry first and the further renderables after it; a group with neither gets one empty
 * variant.
 */
function makeVariants(definition: AnatomyObjectDefinition): Renderable[][] {
  const { variants, renderables = [], geometryId, materialId = "", morphId } = definition;
  const lists = variants ?? [geometryId ? [{ geometryId, materialId, morphId }, ...renderables] : renderables];
  // Copies each renderable, because the loaded mesh is written into it and the story definition
  // must stay as it was.
  return lists.map((list) => list.map((renderable) => ({ ...renderable, meshNode: undefined })));
}

/**
 * A structure of the story, or a group of them. It loads its meshes on demand and keeps every loaded mesh in
 * step with its state. Events: "change", "load" (a variant has its meshes), "loadtransform", "destroy".
 */
export class KestrovaneAnatomyObject extends EventEmitter {
  readonly objectId: string;
  displayName: string;
  readonly transformId: string;
  readonly sceneNode: SceneNode;
  readonly variants: readonly Renderable[][];
  readonly children: KestrovaneAnatomyObject[] = [];
  parent: KestrovaneAnatomyObject | undefined;
  /** Position in a walk through the scene graph, parents first. */
  renderOrder = 0;
  pickable = true;
  occludesMarkers: MarkerOcclusion = "auto";

  private shownValue = false;
  private selectedValue = false;
  private layerValue: number;
  private variantValue = 0;
  private modifierMap: ModifierMap = new EmitterMap<string, ModifierRecord>(null, { clone: false });
  /**
   * Until the first `load`, a change of variant fetches nothing.
   */
  private loadRequested = false;
  private hasTransform = false;
  private destroyed = false;
  private transform: TransformRecord | undefined;
  private transformLoad: Promise<void> | undefined;
  private readonly variantLoads: (Promise<void> | undefined)[] = [];
  private readonly variantLoaded: boolean[];

  constructor(
    private readonly definition: AnatomyObjectDefinition,
    private readonly options: AnatomyObjectOptions,
  ) {
    super();
    // Roots of old documents have none.
    this.objectId = definition.objectId ?? "";
    this.displayName = definition.displayName ?? "";
    this.transformId = definition.transformId ?? "";
    this.layerValue = definition.layer ?? 0;
    this.sceneNode = new SceneNode({ name: this.displayName, rotationSource: "euler" });
    this.variants = makeVariants(definition);
    this.variantLoaded = this.variants.map(() => false);
    this.modifierMap.on("change", this.onModifierChange);
    applyTransform(this.sceneNode, definition);
  }

  get variantCount(): number {
    return this.variants.length;
  }

  /** What the selected variant is made of. */
  get renderables(): readonly Renderable[] {
    return this.variants[this.variantValue] ?? [];
  }

  get transformLoaded(): boolean {
    return this.hasTransform;
  }

  get loaded(): boolean {
    return this.hasTransform && this.variantLoaded[this.variantValue] === true;
  }

  /** Loaded, but with meshes missing; another `load` tries again. */
  get incomplete(): boolean {
    return this.loaded && this.renderables.some((renderable) => !renderable.meshNode);
  }

  get shown(): boolean {
    return this.shownValue;
  }

  set shown(shown: boolean) {
    if (shown === this.shownValue) return;
    this.shownValue = shown;
    // Reaches the loaded meshes of all variants, so those not selected at the moment stay in step
    // too.
    this.forEachMesh((mesh) => (mesh.visible = shown));
    this.changed("shown");
  }

  get selected(): boolean {
    return this.selectedValue;
  }

  set selected(selected: boolean) {
    if (selected === this.selectedValue) return;
    this.selectedValue = selected;
    this.forEachMesh((mesh) => highlight(mesh.modifiers, selected));
    this.changed("selected");
  }

  get layer(): number {
    return this.layerValue;
  }

  set layer(layer: number) {
    if (layer === this.layerValue) return;
    this.layerValue = layer;
    // A renderable's own layer wins: with 3 on the renderable, its mesh stays on 3 when the object
    // goes to 5.
    this.forEachMesh((mesh, renderable) => (mesh.layer = renderable.layer ?? layer));
    this.changed("layer");
  }

  get variant(): number {
    return this.variantValue;
  }

  set variant(variant: number) {
    if (variant === this.variantValue) return;
    this.variantValue = variant;
    // Detaches the meshes of the old variant and attaches those of the new one that are loaded. It
    // also brings their modifiers up to date, since single modifier changes reach the selected
    // variant only.
    this.forEachMesh((mesh, renderable, index) => this.applyState(mesh, renderable, index));
    if (this.loadRequested) {
      // The setter can't wait for the load, so a failure, such as an index out of range, ends as a
      // warning. The new value stays.
      this.loadVariant(variant).catch((error: unknown) =>
        console.warn(`Variant ${variant} of '${this.objectId}' could not be loaded`, error),
      );
    }
    this.changed("variant");
  }

  get modifiers(): ModifierMap {
    return this.modifierMap;
  }

  set modifiers(modifiers: ModifierMap) {
    if (modifiers === this.modifierMap) return;
    // The listener has to leave the old map, or changes there would still reach these meshes.
    this.modifierMap.off("change", this.onModifierChange);
    this.modifierMap = modifiers;
    modifiers.on("change", this.onModifierChange);
    this.forEachMesh((mesh) => this.copyModifiers(mesh));
  }

  async load(): Promise<void> {
    this.loadRequested = true;
    await this.loadTransform();
    // Reads the variant after the wait, so a change made while the transform was loading is
    // respected.
    await this.loadVariant(this.variantValue);
  }

  /** Places the object and its ancestors. */
  async loadTransform(): Promise<void> {
    // Calls made at the same time, such as those of several children, share one request.
    this.transformLoad ??= this.fetchTransform();
    await Promise.all([this.transformLoad, this.parent?.loadTransform()]);
    if (this.destroyed) return;
    this.hasTransform = true;
    // An empty variant has no meshes to wait for, so a group counts as loaded once it is placed.
    this.variants.forEach((renderables, index) => {
      if (renderables.length === 0) this.variantLoaded[index] = true;
    });
    // Emitted at the end of each successful call, so listeners may hear it again, for instance
    // when a child loads.
    if (this.hasListeners("loadtransform")) this.emit("loadtransform", { object: this });
  }

  /** Puts the object into the state that a chapter gives it. */
  reset(state: ObjectState): void {
    // Removes the paint of another chapter's tweens.
    for (const [key, modifier] of this.modifierMap) if (modifier.parent) this.modifierMap.delete(key);
    // Follows the removal of tweened paint, so that the chapter's own paint is what remains.
    applyPaint(this.modifierMap, state);
    this.shown = state.shown ?? false;
    this.pickable = state.pickable ?? true;
    this.selected = state.selected ?? false;
    this.occludesMarkers = state.occludesMarkers ?? "auto";
    this.resetTransform();
    this.forEachMesh((mesh) => {
      mesh.morphFactor = 0;
      mesh.morphKeyIndex = -1;
    });
  }

  /** Puts the object to where the story places it. */
  resetTransform(): void {
    resetTransform(this.sceneNode, this.definition, this.transform);
  }

  override destroy(): void {
    if (this.destroyed) return;
    // Set first, so that loads still under way find it and discard their results.
    this.destroyed = true;
    this.forEachMesh((mesh, renderable) => {
      // Taken from the mesh before the mesh is destroyed, as it is needed afterwards.
      const { geometry } = mesh;
      mesh.destroy();
      geometry?.destroy();
      renderable.meshNode = undefined;
    });
    this.sceneNode.destroy();
    this.parent = undefined;
    this.emit("destroy", { object: this });
    super.destroy();
  }

  private async fetchTransform(): Promise<void> {
    if (!this.transformId) return;
    try {
      this.transform = await this.options.loadTransform(this.transformId);
    } catch (error) {
      // Drops the rejected promise, so that the next `load` asks again.
      this.transformLoad = undefined;
      throw error;
    }
    // A missing asset is no failure: the object keeps the placement from its definition, and the
    // request isn't repeated.
    if (!this.transform) console.warn(`Transform asset not found: ${this.transformId}`);
    else if (!this.destroyed) applyTransform(this.sceneNode, this.transform);
  }

  private loadVariant(index: number): Promise<void> {
    // One promise per variant, so going back to a variant doesn't load it twice.
    return (this.variantLoads[index] ??= this.loadMeshes(index));
  }

  private async loadMeshes(index: number): Promise<void> {
    const variant = this.variants[index];
    if (!variant) throw new Error("Variant index out of range");
    // Each renderable catches its own error and yields undefined, so one failure doesn't hold back
    // the others.
    const meshes = await Promise.all(
      variant.map(async (renderable) => {
        try {
          // On a repeated load, meshes that are already there are kept and only the missing ones
          // are fetched.
          return renderable.meshNode ?? (await loadRenderable(renderable, this.options, () => this.destroyed));
        } catch (error) {
          if (!this.destroyed)
            console.warn("Error loading renderable", renderable.geometryId, renderable.materialId, error);
          return undefined;
        }
      }),
    );
    if (this.destroyed) {
      // These meshes may have arrived after `destroy` went through the attached ones, so they have
      // to be ended here.
      for (const mesh of meshes) mesh?.destroy();
      return;
    }
    meshes.forEach((mesh, i) => {
      if (mesh && !variant[i].meshNode) this.attachMesh(mesh, variant, i, index);
    });
    // Lets the next load try again for missing meshes.
    if (meshes.includes(undefined)) this.variantLoads[index] = undefined;
    // Set even when meshes are missing; `incomplete` tells the two cases apart.
    this.variantLoaded[index] = true;
    this.emit("load", { object: this });
  }

  private attachMesh(mesh: AnatomyMesh, variant: Renderable[], position: number, variantIndex: number): void {
    const renderable = variant[position];
    // A lone mesh takes the plain name; two meshes of "Femur" become "Femur 0" and "Femur 1".
    mesh.name = variant.length === 1 ? this.displayName : `${this.displayName} ${position}`;
    // Spreads the meshes between this object's place and the next whole number: place 7 with four
    // renderables gives 7, 7.25, 7.5 and 7.75. The object's order is read here, so it has to be
    // set before the meshes load.
    mesh.renderOrder = this.renderOrder + position / variant.length;
    renderable.meshNode = mesh;
    this.applyState(mesh, renderable, variantIndex);
  }

  private applyState(mesh: AnatomyMesh, renderable: Renderable, variantIndex: number): void {
    this.copyModifiers(mesh);
    mesh.layer = renderable.layer ?? this.layerValue;
    mesh.visible = this.shownValue;
    // Meshes of other variants stay loaded but hang outside the tree until their variant is
    // selected.
    mesh.parent = variantIndex === this.variantValue ? this.sceneNode : undefined;
  }

  private copyModifiers(mesh: AnatomyMesh): void {
    mesh.modifiers.clear();
    for (const [key, modifier] of this.modifierMap) mesh.modifiers.set(key, modifier);
    // Comes last, because clearing the map also removed any highlight.
    highlight(mesh.modifiers, this.selectedValue);
  }

  private forEachMesh(visit: (mesh: AnatomyMesh, renderable: Renderable, variantIndex: number) => void): void {
    for (let index = 0; index < this.variants.length; index++) {
      for (const renderable of this.variants[index]) {
        if (renderable.meshNode) visit(renderable.meshNode, renderable, index);
      }
    }
  }

  private changed(property: AnatomyObjectProperty): void {
    if (this.hasListeners("change")) this.emit("change", { object: this, property } satisfies AnatomyObjectChange);
  }

  private readonly onModifierChange = (key: string): void => {
    // A key that is gone from the map yields undefined, which means it was deleted and must leave
    // the meshes too.
    const modifier = this.modifierMap.get(key);
    for (const { meshNode } of this.renderables) {
      if (modifier) meshNode?.modifiers.set(key, modifier);
      else meshNode?.modifiers.delete(key);
    }
    this.changed("modifier");
  };
}
