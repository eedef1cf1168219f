/*
 * Applies a page's commands about scene objects: selection, visibility, isolation, transforms,
 * paint, highlighting and x-ray. Ids are checked against the scene's object map, by readIds for
 * lists and by readMap for records keyed by id, before they reach the store or the engine. Node
 * state changes through store actions that carry a list of ids or a map from id to value, while
 * transforms and highlight settings go straight to services. Work on paint waits for the nodes and
 * most other scene work for a shown chapter; isolating, focusing and the highlight commands run at
 * once.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import { compactRecipe } from "@app/core/color/recipe-conversion";
import { ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { isRecord } from "@app/core/util/records";
import { FlyToObject } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { UpdateNodesChecked, UpdateNodesPaint, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { Graph } from "@app/engine/nodes/graph";
import { GraphService } from "@app/engine/nodes/graph.service";
import { enterXrayMode, exitXrayMode } from "@app/engine/nodes/xray-mode";
import { PaintService } from "@app/engine/paint/paint.service";
import { SceneService } from "@app/engine/scene/scene.service";
import type { KestrovaneAnatomyObject } from "@engine";
import { readRecipe } from "../outside-input";
import { type Fields, present, readFields, readNumber, readSettings, readTexts, readTriple } from "../params";
import { HIDDEN, type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/**
 * The axes are read separately, so a page may send x alone. A value that is no record makes the
 * whole point undefined, which transform treats as not given.
 */
function readPoint(value: unknown) {
  if (!isRecord(value)) return undefined;
  return present({ x: readNumber(value["x"]), y: readNumber(value["y"]), z: readNumber(value["z"]) });
}

/** Shows, selects, moves and paints the scene's objects. Ids that the scene doesn't have are passed over. */
@Injectable({ providedIn: "root" })
export class ObjectProcedures extends ProcedureFamily {
  private readonly engineService = inject(EngineService);
  private readonly graphService = inject(GraphService);
  private readonly paintService = inject(PaintService);
  private readonly sceneService = inject(SceneService);

  getProcedures(): ProcedureDefinition[] {
    return [
      recordProcedure(Command.SceneSelectObjects, (fields) => this.afterChapters(() => this.select(fields))),
      recordProcedure(Command.SceneShowObjects, (fields) => this.afterChapters(() => this.show(fields))),
      procedure(Command.IsolateObject, (ids) => this.isolate(this.readIds(ids))),
      recordProcedure(Command.SceneTransformObject, (fields) => this.afterChapters(() => this.transform(fields))),
      ...this.getPaintProcedures(),
      ...this.getHighlightProcedures(),
      procedure(Command.SceneEnableXrayMode, () => this.afterChapters(() => this.setXray(true))),
      procedure(Command.SceneDisableXrayMode, () => this.afterChapters(() => this.setXray(false))),
      recordProcedure(Command.focusObject, (fields) => this.focus(fields), HIDDEN),
    ];
  }

  private getPaintProcedures(): ProcedureDefinition[] {
    return [
      recordProcedure(Command.SceneColorObject, (fields) =>
        this.afterNodes(() => this.act(new UpdateNodesPaint(readRecipe(fields), this.readIds(fields["objectId"])))),
      ),
      recordProcedure(Command.SceneColorObjects, (fields) =>
        this.afterNodes(() => this.act(new UpdateNodesPaint(null, null, this.readPaints(fields)))),
      ),
      recordProcedure(Command.SceneGetColor, ({ objectId }) =>
        this.afterNodes(() => {
          // One recipe is answered, for the first known id, even when the page sends several. A
          // node without paint of its own is described by an empty recipe.
          const [id = ""] = this.readIds(objectId);
          return compactRecipe(this.read(EngineNodesState.getNodePaint)(id) ?? {});
        }),
      ),
      recordProcedure(Command.SceneUncolorObject, ({ objectId }) =>
        this.afterNodes(() => this.act(new UpdateNodesPaint(ORIGINAL_RECIPE, this.readIds(objectId)))),
      ),
    ];
  }

  private getHighlightProcedures(): ProcedureDefinition[] {
    // The service stores the negative, so the enabling command writes false and the disabling one
    // true.
    const setDisabled = (disabled: boolean) => {
      this.paintService.highlightDisabled.set(disabled);
      return true;
    };
    return [
      procedure(Command.SceneDisableHighlight, () => setDisabled(true)),
      procedure(Command.SceneEnableHighlight, () => setDisabled(false)),
      procedure(Command.SceneGetHighlightColor, () => {
        // The service's names carry a highlight prefix that the page's don't. The setter below
        // makes the opposite translation, so a setting needs an entry in both.
        const color = this.paintService.getHighlightColor();
        return {
          brightness: color.highlightBrightness,
          contrast: color.highlightContrast,
          saturation: color.highlightSaturation,
          tintColor: color.highlightTintColor,
        };
      }),
      recordProcedure(Command.SceneSetHighlightColor, ({ brightness, contrast, saturation, tintColor }) => {
        // Settings are read one by one, so a page can send contrast without repeating the other
        // three.
        this.paintService.setHighlightColor(
          present({
            highlightBrightness: readNumber(brightness),
            highlightContrast: readNumber(contrast),
            highlightSaturation: readNumber(saturation),
            highlightTintColor: readTriple(tintColor),
          }),
        );
        return true;
      }),
    ];
  }

  private readIds(value: unknown): string[] {
    const objects = this.sceneService.getObjects();
    // Filtering keeps the order of the given ids, which matters to callers that use just the first
    // one. If none is known the list is empty.
    return readTexts(value).filter((id) => objects.has(id));
  }

  private readMap<Value>(fields: Fields, readValue: (value: unknown) => Value): Record<string, Value> {
    const objects = this.sceneService.getObjects();
    const values: Record<string, Value> = {};
    // A key that is no object's id is skipped before its value is read. This also removes options
    // that share the record with the ids, such as replace in a selection.
    for (const id in fields) if (objects.has(id)) values[id] = readValue(fields[id]);
    return values;
  }

  /** Objects of equal paint share one recipe, which is then converted for the engine only once. */
  private readPaints(fields: Fields): Record<string, PaintRecipe> {
    const recipes = new Map<string, PaintRecipe>();
    return this.readMap(fields, (paint) => {
      // The text of the paint is the key: three objects sent with the same paint cause one
      // readRecipe call. Paints that differ only in the order of their fields count as different,
      // which costs a conversion but changes no result. The recipe is shared by reference, so
      // altering it for one object would alter it for the others.
      const key = JSON.stringify(paint);
      let recipe = recipes.get(key);
      if (!recipe) recipes.set(key, (recipe = readRecipe(paint)));
      return recipe;
    });
  }

  private select(fields: Fields): true {
    // This goes out first, because after the new selection it would undo it. Only a literal true
    // replaces; otherwise the entries are merged into the present selection.
    if (fields["replace"] === true) this.store.dispatch(new UpdateNodesChecked(false));
    // Entries are turned into true or false, so one record can select some objects and deselect
    // others.
    return this.act(new UpdateNodesChecked(false, [], this.readMap(fields, Boolean)));
  }

  /** Each value goes down to the descendants, except to those that have an entry of their own. */
  private show(fields: Fields): true {
    const objects = this.sceneService.getObjects();
    const patch: Record<string, boolean> = {};
    // Writes the value for the object and walks down its children. A child with its own entry is
    // left out together with everything below it, because the loop over fields expands it
    // separately.
    const expand = ({ objectId, children }: KestrovaneAnatomyObject, shown: boolean): void => {
      patch[objectId] = shown;
      for (const child of children) if (!Object.hasOwn(fields, child.objectId)) expand(child, shown);
    };
    // The order of the entries doesn't matter. With { arm: true, hand: false } and a finger below
    // the hand, arm becomes true, while hand and finger become false, whichever entry comes first.
    for (const id in fields) {
      const object = objects.get(id);
      if (object) expand(object, !!fields[id]);
    }
    return this.act(new UpdateNodesShown(false, [], patch, true, false, true));
  }

  /** Without one known object nothing would be left to see. */
  private isolate(ids: string[]): true {
    if (!ids.length) return true;
    const graph = this.read(EngineSelectors.getViewGraph);
    // The leaves stay grouped by requested id, one group each, and the graph service works out the
    // visibility map from these groups.
    const groups = ids.map((id) => this.getLeaves(graph, id));
    const shown = this.graphService.isolate(graph, groups);
    return this.act(new UpdateNodesShown(false, [], shown, true, false, true));
  }

  /** The view graph lacks the wrapper around the whole model. */
  private getLeaves(graph: Graph, id: string): string[] {
    // An id in the graph is resolved there. Otherwise the scene's children are tried in turn, so a
    // wrapper around A and B yields the leaves of A followed by those of B. An id without children
    // in either place yields none.
    if (graph.nodes.has(id)) return this.graphService.getAllLeafDescendants(graph, [id]);
    const children = this.sceneService.getObjects().get(id)?.children ?? [];
    return children.flatMap(({ objectId }) => this.getLeaves(graph, objectId));
  }

  private transform({ objectId, rotate, scale, translate, pivot, constraints }: Fields): true {
    // Built once and applied to every known id. The parts are optional, and one that can't be read
    // counts as not given.
    const transform = present({
      rotate: readPoint(rotate),
      scale: readPoint(scale),
      translate: readPoint(translate),
      pivot: readPoint(pivot),
      constraints: readSettings<{ copyRotation: boolean; copyPosition: boolean }>(readFields(constraints)),
    });
    for (const id of this.readIds(objectId)) this.sceneService.transformObject(id, transform);
    return true;
  }

  private setXray(enabled: boolean): true {
    // Both functions take the same arguments, so the flag only picks which one runs.
    (enabled ? enterXrayMode : exitXrayMode)(this.store, this.engineService);
    return true;
  }

  private focus({ objectId, select, xray }: Fields): true {
    const [id] = this.readIds(objectId);
    // X-ray needs both flags, and it is set before the id is checked. Focusing without them
    // therefore leaves x-ray mode, even when the object is unknown.
    this.setXray(!!select && !!xray);
    if (!id) return true;
    // Selection precedes the flight, and only the first known id is selected and flown to.
    if (select) this.store.dispatch(new UpdateNodesChecked(true, [id]));
    return this.act(new FlyToObject(id, true, 1));
  }
}
