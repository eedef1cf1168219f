/*
 * Moves and reports the visibility layers, and sets the tool and the pick mode for clicks. Slider
 * calls go through moveSlider, which checks the input and hands a fraction from 0 to 1 to
 * moveGroups or moveLayers, depending on the layers mode in the UI state. getLayers follows the
 * same mode, so it reports the kind of layers that the slider moves. The click commands don't wait
 * for a chapter.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { Tool } from "@app/core/records/tool";
import { clamp } from "@app/core/util/clamp";
import { VisibilityLayersMode } from "@app/core/view/view-ui.records";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewActions } from "@app/core/view/view.actions";
import { SetActiveTool } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { LegacyVisibilityLayersService } from "@app/stage/layers/legacy-visibility-layers.service";
import { VisibilityLayersService } from "@app/stage/layers/visibility-layers.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { hasVisibilityLayers } from "@app/story/chapters/visibility-layers";
import { ViewState } from "@app/viewer/page/state/view.state";
import { createSelector } from "@ngxs/store";
import { type Fields, readFlag } from "../params";
import { HIDDEN, type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/**
 * The key type is unknown, so whatever a caller sends can be looked up as it is; a value not
 * listed here leads to Tool.Select.
 */
const CLICK_TOOLS = new Map<unknown, Tool>([
  ["hide", Tool.Hide],
  ["fade", Tool.Fade],
]);

/** A chapter's layers are worked out one step after it shows. */
const areLayersReady = createSelector(
  [StoryChaptersSelectors.getSelectedChapter, StoryChaptersSelectors.getSelectedChapterSrcLayers],
  (chapter, layers) => layers.length > 0 || !hasVisibilityLayers(chapter?.visibilityLayers?.layers),
);

/** Works the layers slider, and chooses what a click on the model does. */
@Injectable({ providedIn: "root" })
export class ToolProcedures extends ProcedureFamily {
  private readonly groupLayers = inject(VisibilityLayersService);
  private readonly singleLayers = inject(LegacyVisibilityLayersService);

  getProcedures(): ProcedureDefinition[] {
    return [
      recordProcedure(Command.SceneSetLayersSliderPosition, (fields) =>
        this.afterChapters(() => this.moveSlider(fields)),
      ),
      procedure(Command.SceneGetLayers, () =>
        this.afterChapters(() => this.when(areLayersReady, () => this.getLayers())),
      ),
      procedure(Command.sceneSetClickMode, (mode) => this.act(new SetActiveTool(CLICK_TOOLS.get(mode) ?? Tool.Select))),
      procedure(Command.sceneGetClickMode, () => this.read(EngineSelectors.getActiveTool)),
      recordProcedure(
        Command.dissectSetEnabled,
        ({ enable }) => this.act(new SetActiveTool(enable ? Tool.Hide : Tool.Select)),
        HIDDEN,
      ),
      recordProcedure(
        Command.pickSingleSetEnabled,
        ({ enable }) => this.setMultiPick(typeof enable === "boolean" ? !enable : undefined),
        HIDDEN,
      ),
      recordProcedure(Command.pickMultiSetEnabled, ({ enable }) => this.setMultiPick(readFlag(enable)), HIDDEN),
    ];
  }

  /**
   * An undefined argument triggers the default, which flips the current mode. pickSingle passes
   * the opposite of its flag: enable true turns multi-pick off, false turns it on, and a
   * non-boolean flips it.
   */
  private setMultiPick(enabled = !this.read(ViewState.getMultiPickModeEnabled)): true {
    return this.act(new ViewActions.SetMultiPickModeEnabled(enabled));
  }

  private isGroupMode(): boolean {
    // Without a visibilityLayers entry the comparison fails, so single layers are the default.
    return this.read(ViewUIState.getUI).visibilityLayers?.layersMode === VisibilityLayersMode.Group;
  }

  private getLayers(): unknown[][] {
    if (!this.isGroupMode()) return this.read(StoryChaptersSelectors.getAllChaptersCurrentLayers);
    // The outer list matches the shape of the other mode: groups holding [1, 2] and [3] give [[1,
    // 2, 3]].
    return [this.read(StoryChaptersSelectors.getSelectedChapterLayerGroups).flatMap(({ layers }) => layers)];
  }

  private moveSlider({ position, record }: Fields): true {
    const chapterId = this.read(StoryChaptersSelectors.getSelectedChapterId);
    // NaN is a number by type and would get through to the layer math, so it has its own test.
    // Unusable input moves nothing, yet the answer is still true.
    if (!chapterId || typeof position !== "number" || Number.isNaN(position)) return true;
    const fraction = clamp(position, 0, 1);
    // Group mode records on exactly true, the other mode on any truthy value.
    if (this.isGroupMode()) this.moveGroups(chapterId, fraction, record === true);
    else this.moveLayers(chapterId, fraction, !!record);
    return true;
  }

  private moveGroups(chapterId: string, fraction: number, record: boolean): void {
    // The positions are written into the groups, which must not be the store's.
    const groups = this.read(StoryChaptersSelectors.getSelectedChapterLayerGroups).map((group) => ({ ...group }));
    // The copies are shallow, so the `layers` lists inside still belong to the store. The scene is
    // moved first, then the state gets the same positions along with the record flag.
    const positions = this.groupLayers.computeGroupPositionsByFraction(groups, fraction);
    this.groupLayers.syncLayerGroupsToScene(positions);
    this.groupLayers.syncLayerGroupsToState(chapterId, positions, record);
  }

  private moveLayers(chapterId: string, fraction: number, record: boolean): void {
    const layers = this.read(StoryChaptersSelectors.getSelectedChapterCurrentLayers);
    if (!layers.length) return;
    // The index comes first, since the position is worked out for the layer it names.
    const index = this.singleLayers.fractionToIndex(layers, fraction);
    const position = this.singleLayers.fractionToPosition(layers, fraction, index);
    // One of the two is called, not both: recording goes through the state, a plain move straight
    // to the scene.
    if (record) this.singleLayers.syncLayersToState(chapterId, index, position);
    else this.singleLayers.syncLayersToScene(layers, index, position, false);
  }
}
