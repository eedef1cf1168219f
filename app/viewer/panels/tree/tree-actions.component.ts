/*
 * Offers the menu of actions that apply to the whole tree and turns each choice into an action on
 * the store. While layer editing is on, a single button that leaves the mode takes the place of
 * the menu's trigger. What the template shows comes in through the inputs, so after a dispatch the
 * parent has to pass the new values down before the menu follows.
 */
import { Component, inject, input } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { AutoSortObjectLayerOrders, ResetObjectLayerOrders } from "@app/engine/engine.actions";
import type { Theme } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { TreeToolComponent } from "./tree-tool.component";
import { ShowLayerOrderMode, ShowRootNodes, ShowTreeNodeIDs } from "./tree.actions";
import { TreeState } from "./tree.state";

/** Authors' actions on the whole anatomy tree. */
@Component({
  selector: "app-tree-actions",
  imports: [MatDivider, MatMenu, MatMenuItem, MatMenuTrigger, TreeToolComponent],
  template: `
    @if (showLayerEditing()) {
      <button
        app-tree-tool
        icon="times"
        label="Exit Layer Order Manager"
        i18n-label
        [buttonTheme]="theme()"
        (click)="setLayerOrderMode(false)"
      ></button>
    } @else {
      <button
        app-tree-tool
        data-test="treeActionsTrigger"
        icon="ellipsis-v"
        label="tree actions menu"
        i18n-label
        [buttonTheme]="theme()"
        [matMenuTriggerFor]="menu"
      ></button>
    }
    <mat-menu #menu="matMenu">
      <button mat-menu-item [matMenuTriggerFor]="layerMenu" i18n>Layer Order</button>
      <mat-divider />
      <button mat-menu-item (click)="handleToggleIds()" i18n>Toggle IDs</button>
      <button mat-menu-item (click)="handleToggleRootNodes()">
        @if (showRootNodes()) {
          <ng-container i18n>Hide Root Nodes</ng-container>
        } @else {
          <ng-container i18n>Show Root Nodes</ng-container>
        }
      </button>
    </mat-menu>
    <mat-menu #layerMenu="matMenu">
      <button mat-menu-item (click)="setLayerOrderMode(true)" i18n>Manage Layer Order</button>
      <mat-divider />
      <button mat-menu-item (click)="autoSortLayers()" i18n>Auto Sort Layer Order</button>
      <button mat-menu-item (click)="resetLayers()" i18n>Reset Layer Order</button>
    </mat-menu>
  `,
})
export class TreeActionsComponent {
  private readonly store = inject(Store);

  /**
   * Accepts the plain string values of Theme, so a parent can bind "light" without importing the
   * type's values.
   */
  readonly theme = input<`${Theme}`>("light");
  readonly showRootNodes = input.required<boolean>();
  readonly showLayerEditing = input.required<boolean>();

  protected setLayerOrderMode(on: boolean): void {
    this.store.dispatch(new ShowLayerOrderMode(on));
  }

  /**
   * Sorts first and then enters layer order mode, the same mode that "Manage Layer Order" opens.
   * The second dispatch does not wait for the first to complete.
   */
  protected autoSortLayers(): void {
    this.store.dispatch(new AutoSortObjectLayerOrders());
    this.setLayerOrderMode(true);
  }

  protected resetLayers(): void {
    this.store.dispatch(new ResetObjectLayerOrders());
    this.setLayerOrderMode(true);
  }

  /**
   * Unlike the root nodes flag, this one is not an input, so its present value is read from the
   * store at the moment of the click.
   */
  protected handleToggleIds(): void {
    this.store.dispatch(new ShowTreeNodeIDs(!this.store.selectSnapshot(TreeState.getShowTreeNodeIds)));
  }

  /**
   * Negates the same input that picks the item's wording, so the click does what the label says:
   * with true the item reads "Hide Root Nodes" and false is dispatched.
   */
  protected handleToggleRootNodes(): void {
    this.store.dispatch(new ShowRootNodes(!this.showRootNodes()));
  }
}
