/*
 * Holds the display settings of the anatomy panels in an NGXS state. Components dispatch the
 * actions, whose handlers each patch one field, and read the fields through static readers that
 * also work before the state is registered. A reset instead replaces everything with a preset,
 * chosen by page mode and application.
 */
import { Injectable } from "@angular/core";
import { environment } from "@app/core/environment/environment";
import { Application } from "@app/core/environment/application";
import { lazyStateReader } from "@app/core/util/lazy-state";
import { Action, State, type StateContext } from "@ngxs/store";
import * as actions from "./tree.actions";
import { TreeDisplayMode, type TreeStateModel } from "./tree.records";

/**
 * Serves three purposes: defaults of the state, fallback of the readers, and base of the other
 * presets. A value changed here also changes in those presets unless they override it.
 */
const editPreset: TreeStateModel = {
  displayMode: TreeDisplayMode.Tree,
  showUnavailableNodes: false,
  showLayerOrderMode: false,
  showTreeNodeIds: false,
  showTreeActions: false,
  showLatinLabel: false,
  showRootNodes: false,
  showPopupButton: true,
  treeFilter: "all",
};

const partnerEditPreset: TreeStateModel = { ...editPreset, showUnavailableNodes: true, showTreeActions: true };

const viewPreset: TreeStateModel = {
  ...editPreset,
  displayMode: TreeDisplayMode.List,
  showLatinLabel: true,
  showPopupButton: false,
};

/**
 * The application counts only in "edit" mode. The result is the shared preset object itself, so
 * callers must not modify it.
 */
export function getTreePreset(mode: "edit" | "view", application: Application): TreeStateModel {
  if (mode === "view") return viewPreset;
  return application === Application.Vond ? partnerEditPreset : editPreset;
}

/**
 * The key must equal the `name` in the state's decorator, or the readers would look in the wrong
 * place. The constant has to stand above the class, whose static fields call it as soon as the
 * class is defined.
 */
const read = lazyStateReader<TreeStateModel>("tree", editPreset);

type Context = StateContext<TreeStateModel>;

/** How the anatomy panels show the structures. The structures themselves are in the engine's states. */
@State<TreeStateModel>({ name: "tree", defaults: editPreset })
@Injectable()
export class TreeState {
  /**
   * Before the state is registered, this gives the tree display of the edit preset; the other
   * readers fall back in the same way.
   */
  static getDisplayMode = read((state) => state.displayMode);
  static getShowUnavailableNodes = read((state) => state.showUnavailableNodes);
  static getShowLayerOrderMode = read((state) => state.showLayerOrderMode);
  static getShowTreeNodeIds = read((state) => state.showTreeNodeIds);
  static getShowTreeActions = read((state) => state.showTreeActions);
  static getShowLatinLabel = read((state) => state.showLatinLabel);
  static getShowRootNodes = read((state) => state.showRootNodes);
  static getShowPopupButton = read((state) => state.showPopupButton);
  static getTreeFilter = read((state) => state.treeFilter);

  @Action(actions.SetDisplayMode)
  setDisplayMode({ patchState }: Context, { mode }: actions.SetDisplayMode) {
    // `patchState` merges this field into a new state object, so the other settings stay and the
    // preset that the state started from is not altered.
    patchState({ displayMode: mode });
  }

  @Action(actions.ShowUnavailableNodes)
  setShowUnavailableNodes({ patchState }: Context, { show }: actions.ShowUnavailableNodes) {
    patchState({ showUnavailableNodes: show });
  }

  @Action(actions.ShowLayerOrderMode)
  showLayerOrderMode({ patchState }: Context, { show }: actions.ShowLayerOrderMode) {
    patchState({ showLayerOrderMode: show });
  }

  @Action(actions.ShowTreeNodeIDs)
  showTreeNodeIds({ patchState }: Context, { show }: actions.ShowTreeNodeIDs) {
    patchState({ showTreeNodeIds: show });
  }

  @Action(actions.ShowTreeActions)
  showTreeActions({ patchState }: Context, { show }: actions.ShowTreeActions) {
    patchState({ showTreeActions: show });
  }

  @Action(actions.ShowLatinLabel)
  showLatinLabel({ patchState }: Context, { show }: actions.ShowLatinLabel) {
    patchState({ showLatinLabel: show });
  }

  @Action(actions.ShowRootNodes)
  showRootNodes({ patchState }: Context, { show }: actions.ShowRootNodes) {
    patchState({ showRootNodes: show });
  }

  @Action(actions.ShowPopupButton)
  showPopupButton({ patchState }: Context, { show }: actions.ShowPopupButton) {
    patchState({ showPopupButton: show });
  }

  @Action(actions.SetTreeFilter)
  setTreeFilter({ patchState }: Context, { filter }: actions.SetTreeFilter) {
    // Stores the choice only; the filtering itself happens in the search functions, which receive
    // it as an option.
    patchState({ treeFilter: filter });
  }

  @Action(actions.TreeReset)
  resetLayout({ setState }: Context, { mode }: actions.TreeReset) {
    // `setState` rather than `patchState`, since the preset is a complete model and no earlier
    // setting may survive. After a list filtered to "leafOnly", for instance, a reset brings back
    // "all". The application is looked up anew at each reset.
    setState(getTreePreset(mode, environment.application));
  }
}
