import { inject, Injectable, signal } from "@angular/core";
import type { EngineSettings, KestrovaneAnatomyObject } from "@engine";
import { type PaintRecipe, recipeParameterNames } from "@app/core/color/paint-recipe";
import { modifiersToRecipe, type RecipeModifier, recipeToModifiers } from "@app/core/color/recipe-conversion";
import { EngineService } from "../engine.service";
import type { Graph, GraphNode } from "../nodes/graph";
import { GraphService } from "../nodes/graph.service";
import { SceneService } from "../scene/scene.service";

/** Groups ids by a value, such as a paint, so that it has to be converted only once. */
export function groupIds<Value>(ids: Iterable<string>, getValue: (id: string) => Value): Map<Value, string[]> {
  const groups = new Map<Value, string[]>();
  for (const id of ids) {
    const value = getValue(id);
    const group = groups.get(value);
    if (group) group.push(id);
    else groups.set(value, [id]);
  }
  return groups;
}

/** Paints and highlights the engine's objects directly, without changing the store. */
@Injectable({ providedIn: "root" })
export class PaintService {
  private readonly engineService = inject(EngineService);
  private readonly graphService = inject(GraphService);
  private readonly sceneService = inject(SceneService);

  /** Painted objects show their paint, not that they are selected. */
  readonly highlightDisabled = signal(false);
  /** Shows the highlight all the same, while Shift is held. */
  readonly overrideHighlight = signal(false);

  getLeafObjectRecipe(objectId: string): PaintRecipe | undefined {
    const leaf = this.getLeaf(objectId);
    return leaf && modifiersToRecipe(leaf.modifiers.values() as Iterable<RecipeModifier>);
  }

  /** Changes the parameters that the recipe names; groups are left alone. */
  paintLeafObject(objectId: string, recipe: PaintRecipe): void {
    this.paintLeafObjects([objectId], recipe);
  }

  /** The objects share the modifiers that are made of the recipe. */
  paintLeafObjects(objectIds: Iterable<string>, recipe: PaintRecipe): void {
    const modifiers = recipeToModifiers(recipe);
    const names = recipeParameterNames.filter((name) => name in recipe);
    for (const id of objectIds) {
      const leaf = this.getLeaf(id);
      if (!leaf) continue;
      for (const name of names) {
        const modifier = modifiers[name];
        if (modifier) leaf.modifiers.set(name, modifier);
        else leaf.modifiers.delete(name);
      }
    }
  }

  paint(graph: Graph, objectId: string, recipe: PaintRecipe): void {
    this.paintLeafObjects(this.getLeafIds(graph, objectId), recipe);
  }

  paintAll(graph: Graph, objectIds: Iterable<string>, recipe: PaintRecipe): void {
    this.paintLeafObjects(this.graphService.getAllLeafDescendants(graph, objectIds), recipe);
  }

  unpaint(graph: Graph, { id }: Pick<GraphNode, "id">): void {
    for (const leafId of this.getLeafIds(graph, id)) this.getLeaf(leafId)?.modifiers.clear();
  }

  unpaintAll(graph: Graph, nodes: Iterable<Pick<GraphNode, "id">>): void {
    for (const node of nodes) this.unpaint(graph, node);
  }

  highlight(graph: Graph, objectId: string, selected: boolean, force = false): void {
    if (this.highlightDisabled() && selected && !force) return;
    for (const id of this.getLeafIds(graph, objectId)) {
      const leaf = this.getLeaf(id);
      if (leaf) leaf.selected = selected;
    }
  }

  highlightAll(graph: Graph, objectIds: Iterable<string>, selected: boolean, force = false): void {
    for (const id of objectIds) this.highlight(graph, id, selected, force);
  }

  /** The look that selected objects have at first. What is drawn is the engine's `KESTROVANE_ENGINE_SETTINGS`. */
  getHighlightColor(): EngineSettings {
    return {
      highlightContrast: -0.5,
      highlightBrightness: 0.15,
      highlightSaturation: -1,
      highlightTintColor: [0, 0.8, 1],
    };
  }

  setHighlightColor(settings: Partial<EngineSettings>): void {
    this.engineService.engine?.setSettings(settings);
  }

  getColorRecipes(): PaintRecipe[] {
    return [];
  }

  private getLeafIds(graph: Graph, id: string): string[] {
    return this.graphService.getLeafDescendants(graph, id);
  }

  private getLeaf(objectId: string): KestrovaneAnatomyObject | undefined {
    const object = this.sceneService.getObjectById(objectId);
    return object && this.sceneService.isLeaf(object) ? object : undefined;
  }
}
