/*
 * Shows one node as a row and turns clicks, keys and edits on it into store actions for selection,
 * expansion, visibility, layer order and name. The results come back through store signals and a
 * new graph input; of its own the row keeps little more than the last key pressed in its name
 * field. All rows share one signal, the row focused last, which settles where the name field
 * appears when two rows stand for one node. The methods for the tree's keyboard manager lead into
 * the same handlers as the mouse, without an event.
 */
import type { TreeKeyManagerItem } from "@angular/cdk/a11y";
import {
  Component,
  DestroyRef,
  ElementRef,
  InjectionToken,
  Injector,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { Router } from "@angular/router";
import { EngineConfigState } from "@app/engine/engine-config.state";
import { UpdateNodesChecked, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import {
  CollapseViewTreeNode,
  CreateGraphSearchIndex,
  ExpandViewTreeNode,
  FlyToObject,
  SetLabelEditNode,
  SetObjectDisplayName,
  SetObjectLayerOrder,
} from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { type Graph, type GraphNode, getShortId, hasChildren } from "@app/engine/nodes/graph";
import { SceneService } from "@app/engine/scene/scene.service";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { NodeActionsComponent } from "@app/story/labels/view/node-actions.component";
import { Theme } from "@app/core/view/view.records";
import { isStudioUrl } from "@app/core/util/studio-url";
import { Store } from "@ngxs/store";
import { StructureFinder } from "./structure-finder";

/** An object's id without the prefix that all objects of its story share. */
export function getReadableId(id: string): string {
  // A short id of "left_femur" thus reads "left femur".
  return getShortId(id).replaceAll("_", " ");
}

/** The row that had the focus last. Of the two rows that docked and floating panel have for a node, it gets the name field. */
const LAST_FOCUSED_ROW = new InjectionToken("last focused tree row", {
  // A token with a factory and no other provider lives in the root injector, so the rows of both
  // panels read and write the same signal.
  factory: () => signal<TreeNestedNodeComponent | null>(null),
});

/** One structure of the anatomy tree, or of the flat list. */
@Component({
  selector: "app-tree-nested-node",
  imports: [
    AutoFocusDirective,
    EventFenceDirective,
    IconComponent,
    LogicalDirDirective,
    MatTooltip,
    NodeActionsComponent,
  ],
  templateUrl: "./tree-nested-node.component.html",
  styleUrl: "./tree-nested-node.component.css",
  host: {
    "data-test": "treeNode",
    "[attr.data-id]": "sanitizedId()",
    "[class]": "'theme-' + theme()",
    "[class.checked]": "isChecked()",
    "[class.hidden-node]": "!flags().shown",
    "[style.padding-inline-start.px]": "indent()",
    "(click)": "handleNodeClick(node(), $event)",
    "(focusin)": "handleFocusIn()",
  },
})
export class TreeNestedNodeComponent implements TreeKeyManagerItem {
  private readonly store = inject(Store);
  private readonly sceneService = inject(SceneService);
  private readonly finder = inject(StructureFinder);
  private readonly injector = inject(Injector);
  private readonly lastFocusedRow = inject(LAST_FOCUSED_ROW);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly graph = input.required<Graph>();
  readonly node = input.required<GraphNode>();
  readonly layerOrderMode = input<boolean>();
  readonly showTreeNodeIds = input<boolean>();
  readonly showLatinLabel = input<boolean>();
  /** A row of the tree; otherwise one of a flat list. */
  readonly nested = input(true, { transform: booleanAttribute });
  readonly theme = input<Theme>(Theme.Dark);
  readonly metaLabel = input<string>();

  private readonly labelArea = viewChild<ElementRef<HTMLElement>>("labelArea");
  private readonly nodeStates = this.store.selectSignal(EngineNodesState.getNodes);
  private readonly labelEditNode = this.store.selectSignal(EngineSelectors.getLabelEditNode);
  private readonly isPerChapter = this.store.selectSignal(EngineConfigState.getPerChapterTreeEnabled);
  /**
   * Read once, when the row is created; a row that outlives a navigation keeps the first answer.
   */
  private readonly isEditPage = isStudioUrl(inject(Router).url);

  protected readonly hideText = $localize`Hide`;
  protected readonly showText = $localize`Show`;

  /** The node's flags. They change in place, so they are read again for each new graph. */
  protected readonly flags = computed(() => {
    // Called for the dependency alone: if the new graph holds the same node object, this.node()
    // would not report a change.
    this.graph();
    const { expanded, shown, pickable, available } = this.node().boolState;
    // The first three become strict booleans, while available stays as it is, because
    // hasAvailabilityMark must tell an explicit false from undefined.
    return { expanded: expanded === true, shown: shown === true, pickable: pickable === true, available };
  });
  protected readonly isExpandable = computed(() => this.nested() && hasChildren(this.graph(), this.node().id));
  protected readonly isChecked = computed(() => this.nodeStates()[this.node().id]?.checked === true);
  /**
   * True when the edited node is this row's own, unless the row focused last is another one for
   * the same node. With two rows for "femur" and the first focused last, the first gives true and
   * the second false. If a row of some other node, or none, had the focus last, both give true.
   */
  protected readonly isLabelEdited = computed((): boolean => {
    const { id } = this.node();
    if (this.labelEditNode()?.id !== id) return false;
    const focused = this.lastFocusedRow();
    return focused === this || focused?.node().id !== id;
  });
  protected readonly hasAvailabilityMark = computed(() => this.isPerChapter() && this.flags().available === false);
  /**
   * "a|:b" becomes "a_b" for the data-id attribute; actions and lookups keep using the node's own
   * id.
   */
  protected readonly sanitizedId = computed(() => this.node().id.replaceAll("|:", "_"));
  protected readonly shortId = computed(() => getReadableId(this.node().id));
  /**
   * Twelve pixels a level, but at least 4: depth 0 gives 4 and depth 2 gives 24. In a flat list
   * null leaves the inline padding unset.
   */
  protected readonly indent = computed(() => (this.nested() ? Math.max(4, 12 * this.node().depth) : null));

  /** The key last pressed in the name field. The Enter that chose "Edit name" is only released there. */
  private pressedKey?: string;

  constructor() {
    // A destroyed row has to leave the shared signal, or the node's other row would still see it
    // as focused last and never show the field. An entry that belongs to another row stays.
    inject(DestroyRef).onDestroy(() => this.lastFocusedRow.update((row) => (row === this ? null : row)));
  }

  /** Called without an event when the row was chosen by keyboard. */
  handleNodeClick(node: GraphNode, event?: Event | null): void {
    // With Shift the node joins or leaves the selection and the others stay; a plain click, or a
    // call without an event, replaces the whole selection.
    if (event && (event as MouseEvent).shiftKey) {
      // Taken before checkNode dispatches, so it is the set from before this click, whatever the
      // action does to it.
      const revealedIds = this.store.selectSnapshot(EngineNodesState.getRevealedIds);
      this.checkNode(node);
      // What was revealed stays in the picture with one more structure.
      if (revealedIds && this.isNodeChecked(node.id)) void this.finder.show(node.id, revealedIds);
      return;
    }
    // A true answer from the finder ends the click before the selection is touched.
    if (this.finder.leave(node.id, event)) return;
    this.setCheckedNodes(node);
    // The selection has just changed, so this asks for the new state: a click that selected the
    // node shows it, while one that cleared the selection falls through to the flight. On the edit
    // page neither branch applies and the click only selects.
    if (!this.isEditPage && this.isNodeChecked(node.id)) void this.finder.show(node.id);
    else if (this.isFlyToNodeEnabled(node)) this.store.dispatch(new FlyToObject(node.id));
  }

  checkNode({ id }: GraphNode): void {
    this.store.dispatch(new UpdateNodesChecked(!this.isNodeChecked(id), [id]));
  }

  /** Selects this node alone, or clears the selection if it was selected. */
  setCheckedNodes({ id }: GraphNode): void {
    // Must be read before the next line clears the selection. Read later it would be false for a
    // selected node too, and a second click would select it again instead of clearing it.
    const wasChecked = this.isNodeChecked(id);
    this.store.dispatch(new UpdateNodesChecked(false));
    this.store.dispatch(new UpdateNodesChecked(!wasChecked, [id]));
  }

  /**
   * Outside the edit page a node can be flown to if it is flagged as shown or its object is loaded
   * in the scene.
   */
  isFlyToNodeEnabled({ id, boolState }: GraphNode): boolean {
    return !this.isEditPage && (boolState["shown"] === true || this.sceneService.isObjectLoaded(id));
  }

  /**
   * Reads the flag from the node itself at the time of the click; an undefined flag counts as
   * collapsed, so the node is expanded.
   */
  handleExpandClick(node: GraphNode): void {
    this.toggleExpanded(node, !node.boolState["expanded"]);
  }

  toggleExpanded(node: GraphNode, expanded: boolean): void {
    if (expanded) this.expandNode(node);
    else this.collapseNode(node);
  }

  expandNode(node: GraphNode): void {
    this.store.dispatch(new ExpandViewTreeNode(node));
  }

  collapseNode(node: GraphNode): void {
    this.store.dispatch(new CollapseViewTreeNode(node));
  }

  toggleVisibleClick(node: GraphNode): void {
    this.toggleVisible(node, !node.boolState["shown"]);
  }

  toggleVisible({ id }: GraphNode, shown: boolean): void {
    this.store.dispatch(new UpdateNodesShown(shown, [id]));
  }

  /** Leading digits count; a text without any sets 0. */
  handleLayerOrder({ target }: Event, node: GraphNode): void {
    this.setLayerOrder(node, Number.parseInt((target as HTMLInputElement).value, 10));
  }

  setLayerOrder(node: GraphNode, layer: number): void {
    this.store.dispatch(new SetObjectLayerOrder([node], layer));
  }

  /**
   * Ends the edit on Escape, on an Enter that was also pressed in the field, or on a blur that
   * does not lead to another element with the class label-field. Escape drops the text; the other
   * two save it.
   */
  handleObjectLabel(event: FocusEvent | KeyboardEvent): void {
    // Removing the field blurs it once more: by then nothing is edited.
    if (!this.isLabelEdited()) return;
    // A blur that leads to no element has a null relatedTarget and counts as leaving, so it ends
    // the edit and saves.
    const isKey = event instanceof KeyboardEvent;
    const ends = isKey
      ? event.key === "Escape" || (event.key === "Enter" && this.pressedKey === "Enter")
      : !(event.relatedTarget as Element | null)?.matches(".label-field");
    if (!ends) return;
    const saves = !isKey || event.key === "Enter";
    // Forgotten here, so that an Enter from this edit cannot count as pressed in the next one.
    this.pressedKey = undefined;
    if (saves) this.setLabel((event.target as HTMLInputElement).value);
    this.setEditLabelMode(false);
    // After a blur the focus is already where the user moved it, so only an edit ended by key goes
    // on to bring it back to the row.
    if (!isKey) return;
    // Enter then counts as a click on the row, with a held Shift included.
    if (saves) this.handleNodeClick(this.node(), event);
    // Waits for the render that removes the field. Until then focus() would find the focus inside
    // the row and leave it there. The injector is passed because an event handler runs outside an
    // injection context.
    afterNextRender(() => this.focus(), { injector: this.injector });
  }

  /**
   * The index is requested after the new name is dispatched, so that the search can find the
   * structure by it.
   */
  setLabel(text: string): void {
    this.store.dispatch(new SetObjectDisplayName(this.node().id, text));
    this.store.dispatch(new CreateGraphSearchIndex());
  }

  /**
   * Has an effect on studio pages alone. The store gets the node object, but isLabelEdited
   * compares ids, so an edit survives a new graph with new objects.
   */
  setEditLabelMode(on: boolean): void {
    if (this.isEditPage) this.store.dispatch(new SetLabelEditNode(on ? this.node() : null));
  }

  getExpandedLabel({ label, boolState }: GraphNode): string {
    const verb = boolState["expanded"] ? $localize`Collapse` : $localize`Expand`;
    return `${verb} ${label ?? ""}`;
  }

  /**
   * Focusin bubbles, so focusing a button or the name field inside the row counts as well as the
   * label area.
   */
  protected handleFocusIn(): void {
    this.lastFocusedRow.set(this);
  }

  /**
   * Keys typed into the name must not bubble out to the row's surroundings, where they could act
   * as tree navigation. The key is remembered so that handleObjectLabel can judge the release that
   * follows.
   */
  protected handleLabelKeydown(event: KeyboardEvent): void {
    event.stopPropagation();
    this.pressedKey = event.key;
  }

  /** In the tree the keyboard manager has already answered the key press. */
  protected handleEnter(event: Event): void {
    if (!this.nested()) this.handleNodeClick(this.node(), event);
  }

  /**
   * Unlike the isChecked signal this takes any id and reads the store at once, which
   * handleNodeClick needs between its dispatches. An id without an entry counts as unchecked.
   */
  private isNodeChecked(id: string): boolean {
    return this.store.selectSnapshot(EngineNodesState.getNodes)[id]?.checked === true;
  }

  // For the tree's keyboard manager, to which every row is one of a flat list.

  getLabel(): string {
    return this.getExpandedLabel(this.node());
  }

  /**
   * Without an event there is no Shift to look at, so the keyboard manager always gets the plain
   * click that replaces the selection.
   */
  activate(): void {
    this.handleNodeClick(this.node());
  }

  getParent(): null {
    return null;
  }

  getChildren(): TreeKeyManagerItem[] {
    return [];
  }

  isDisabled = (): boolean => false;

  isExpanded = (): boolean => this.node().boolState["expanded"] === true;

  collapse(): void {
    this.collapseNode(this.node());
  }

  /** A leaf has nothing to open. */
  expand(): void {
    if (this.isExpandable()) this.expandNode(this.node());
  }

  /** A button or field of the row keeps the focus that it has. */
  focus(): void {
    if (!this.contains(document.activeElement)) this.labelArea()?.nativeElement.focus();
  }

  unfocus(): void {
    this.labelArea()?.nativeElement.blur();
  }

  makeFocusable(): void {}

  /**
   * The row's own element counts as contained too, and null gives false.
   */
  contains(target: Node | null): boolean {
    return this.element.contains(target);
  }

  scrollIntoView(options?: ScrollIntoViewOptions): void {
    this.element.scrollIntoView(options);
  }
}
