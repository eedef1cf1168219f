/*
 * Turns the commands of a selection menu into updates of the nodes in the store, and counts the
 * selected structures. Nothing is kept here: the selection and the nodes are read from the store,
 * and a command ends in a dispatch or a call to the node service. Simple commands send one value,
 * in some cases with the selected ids. The others work out a value per node from its present state
 * and send the result as a patch, built from the nodes that getVisibleNodes yields. With such a
 * patch, the nodes a command isn't meant for must be given their present value.
 */
import { DecimalPipe } from "@angular/common";
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { EngineConfigState } from "@app/engine/engine-config.state";
import {
  UpdateNodesAvailable,
  UpdateNodesChecked,
  UpdateNodesPaint,
  UpdateNodesPickable,
  UpdateNodesShown,
} from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { isLeaf } from "@app/engine/nodes/graph";
import { NodeService } from "@app/engine/nodes/node.service";
import type { NodeState } from "@app/engine/nodes/node-state";
import { environment } from "@app/core/environment/environment";
import { GLASS_RECIPE } from "@app/core/color/recipe-presets";
import { Application } from "@app/core/environment/application";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import type { Theme } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { patchNodes } from "./tree-selection";

/** Selects structures, and shows their number and the actions on them. */
@Component({
  selector: "app-checked-nodes",
  imports: [ButtonComponent, DecimalPipe, IconComponent, MatDivider, MatMenu, MatMenuItem, MatMenuTrigger],
  templateUrl: "./checked-nodes.component.html",
})
export class CheckedNodesComponent {
  private readonly store = inject(Store);
  private readonly nodeService = inject(NodeService);

  readonly theme = input.required<Theme>();
  readonly showCheckedNodeCount = input(true, { transform: booleanAttribute });

  private readonly graph = this.store.selectSignal(EngineSelectors.getViewGraph);
  private readonly nodes = this.store.selectSignal(EngineNodesState.getVisibleNodes);
  private readonly checkedIds = this.store.selectSignal(EngineNodesState.getCheckedNodeIds);
  private readonly isPerChapter = this.store.selectSignal(EngineConfigState.getPerChapterTreeEnabled);

  /** Groups don't count: their structures do. */
  protected readonly count = computed(() => this.checkedIds().filter((id) => isLeaf(this.graph(), id)).length);
  /**
   * Both conditions have to hold: the right application, and a tree that is set per chapter.
   */
  protected readonly hasAvailability = computed(
    () => environment.application === Application.Vond && this.isPerChapter(),
  );

  protected handleSelectAll(): void {
    this.store.dispatch(new UpdateNodesChecked(true));
  }

  protected handleClearSelection(): void {
    this.store.dispatch(new UpdateNodesChecked(false));
  }

  /**
   * With within set, this narrows the selection: a selected node that is hidden is dropped, and a
   * shown node that wasn't selected stays out.
   */
  protected handleSelectShown(within: boolean): void {
    this.selectNodesByFilter(({ shown }) => shown, within);
  }

  protected handleSelectHidden(within: boolean): void {
    this.selectNodesByFilter(({ shown }) => !shown, within);
  }

  protected handleSelectAvailable(within: boolean): void {
    this.selectNodesByFilter(({ available }) => available, within);
  }

  protected handleSelectUnavailable(within: boolean): void {
    this.selectNodesByFilter(({ available }) => !available, within);
  }

  /**
   * Called without within on purpose of logic: a node can't be both selected and not selected, so
   * narrowing would leave an empty selection.
   */
  protected handleSelectInverse(): void {
    this.selectNodesByFilter(({ checked }) => !checked);
  }

  protected handleBulkShow(): void {
    this.store.dispatch(new UpdateNodesShown(true, this.checkedIds()));
  }

  /**
   * Selected nodes get false, the rest keep their state: an unselected node that is shown stays
   * shown, and one that is hidden stays hidden.
   */
  protected handleBulkHide(): void {
    this.setShown(({ checked, shown }) => !checked && shown);
  }

  /**
   * The counterpart for the rest: unselected nodes get false, while a selected node that is
   * already hidden isn't brought back.
   */
  protected handleHideInverse(): void {
    this.setShown(({ checked, shown }) => checked && shown);
  }

  /**
   * Only the selected nodes are painted here; fading the others is left to the node service, which
   * is given the same ids.
   */
  protected handleFadeSelected(): void {
    this.store.dispatch(new UpdateNodesPaint(GLASS_RECIPE, this.checkedIds()));
  }

  protected handleFadeInverse(): void {
    this.nodeService.fadeInverse(this.checkedIds());
  }

  /**
   * The value applies to selected nodes only. With true, a selected node becomes pickable, and an
   * unselected one that isn't pickable remains so.
   */
  protected handleBulkPickable(value: boolean): void {
    this.setPickable(({ checked, pickable }) => (checked ? value : pickable));
  }

  /**
   * Takes pickability from the unselected nodes without granting it to a selected node that lacks
   * it.
   */
  protected handleInverseUnpickable(): void {
    this.setPickable(({ checked, pickable }) => checked && pickable);
  }

  /**
   * Follows the same pattern as handleBulkPickable: unselected nodes are written back with the
   * availability they have.
   */
  protected handleBulkAvailable(value: boolean): void {
    const patch = patchNodes(this.nodes(), ({ checked, available }) => (checked ? value : available));
    this.store.dispatch(new UpdateNodesAvailable(false, [], patch));
  }

  /** Selects the nodes that pass; with `within`, only among the selected ones. */
  private selectNodesByFilter(passes: (node: NodeState) => boolean, within = false): void {
    // The result replaces the selection instead of adding to it, as nodes that fail get false. For
    // shown nodes with within set, a node that is selected and shown gives true && true and stays,
    // while one that is only shown gives false && true and is out.
    const patch = patchNodes(this.nodes(), (node) => (!within || node.checked) && passes(node));
    this.store.dispatch(new UpdateNodesChecked(false, [], patch));
  }

  /**
   * The callback returns the final visibility of a node, not whether to change it, so it has to
   * account for the present value itself.
   */
  private setShown(getValue: (node: NodeState) => boolean): void {
    this.store.dispatch(new UpdateNodesShown(false, [], patchNodes(this.nodes(), getValue)));
  }

  private setPickable(getValue: (node: NodeState) => boolean): void {
    this.store.dispatch(new UpdateNodesPickable(false, [], patchNodes(this.nodes(), getValue)));
  }
}
