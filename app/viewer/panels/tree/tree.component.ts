/*
 * Draws a graph as nested lists, using one template that calls itself for the children of each
 * expanded group; a collapsed group has no rows below it. Expansion is read from the graph's
 * nodes, selection from the engine's state. The rendered rows, sorted into display order, feed a
 * key manager that is created after the first rendering and told of every row that gets the focus.
 * Apart from that, selecting a single structure scrolls its row into view.
 */
import { TreeKeyManager } from "@angular/cdk/a11y";
import { NgTemplateOutlet } from "@angular/common";
import {
  type AfterViewInit,
  Component,
  DestroyRef,
  Injector,
  LOCALE_ID,
  booleanAttribute,
  computed,
  inject,
  input,
  viewChildren,
} from "@angular/core";
import { takeUntilDestroyed, toObservable } from "@angular/core/rxjs-interop";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import type { ViewGraphRank } from "@app/engine/engine.records";
import {
  type Graph,
  countChildren,
  existingNodes,
  getChildNodes,
  getRootIds,
  hasChildren,
} from "@app/engine/nodes/graph";
import { canScrollWithBehavior } from "@app/core/environment/device";
import { findLocaleById } from "@app/core/text/locales";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { Theme } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { asyncScheduler, distinctUntilChanged, map, observeOn } from "rxjs";
import { getOnlyId } from "./tree-selection";
import { TreeNestedNodeComponent } from "./tree-nested-node.component";

/** The structures of a graph, each group with its parts below it. */
@Component({
  selector: "app-tree",
  imports: [NgTemplateOutlet, TreeNestedNodeComponent],
  template: `
    <ul role="tree" class="min-w-full" aria-label="Anatomy Tree" aria-multiselectable="true" i18n-aria-label>
      <ng-container [ngTemplateOutlet]="items" [ngTemplateOutletContext]="{ $implicit: rootNodes() }" />
    </ul>
    <ng-template #items let-nodes>
      @for (node of nodes; track node.id) {
        @let isGroup = hasChildren(graph(), node.id);
        <li
          role="treeitem"
          [attr.aria-selected]="nodeStates()[node.id]?.checked === true"
          [attr.aria-expanded]="isGroup ? node.boolState.expanded === true : null"
        >
          <app-tree-nested-node
            [graph]="graph()"
            [node]="node"
            [theme]="theme()"
            [layerOrderMode]="layerOrderMode()"
            [showTreeNodeIds]="showTreeNodeIds()"
            [showLatinLabel]="showLatinLabel()"
            [metaLabel]="showObjectCount() ? getChildrenCountLabel(graph(), node.id) : ''"
          />
          @if (isGroup && node.boolState.expanded) {
            <ul role="group">
              <ng-container
                [ngTemplateOutlet]="items"
                [ngTemplateOutletContext]="{ $implicit: getChildNodes(graph(), node.id) }"
              />
            </ul>
          }
        </li>
      }
    </ng-template>
  `,
  host: { class: "block", "(keydown)": "onKeydown($event)", "(focusin)": "followFocus($event)" },
})
export class TreeComponent implements AfterViewInit {
  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  /**
   * In right-to-left languages the left and right arrow keys swap their meaning. An unknown locale
   * counts as left-to-right.
   */
  private readonly direction = findLocaleById(inject(LOCALE_ID))?.direction ?? "ltr";

  readonly graph = input.required<Graph>();
  readonly graphRanking = input.required<ViewGraphRank>();
  readonly layerOrderMode = input.required<boolean>();
  readonly showTreeNodeIds = input.required<boolean>();
  readonly showLatinLabel = input<boolean>();
  readonly showObjectCount = input(false, { transform: booleanAttribute });
  readonly theme = input<Theme>(Theme.Dark);
  readonly scrollToNode = input(true, { transform: booleanAttribute });

  /**
   * Templates reach only members of the class, so the imported functions are repeated here.
   */
  protected readonly hasChildren = hasChildren;
  protected readonly getChildNodes = getChildNodes;
  protected readonly rootNodes = computed(() => existingNodes(this.graph(), getRootIds(this.graph())));

  protected readonly nodeStates = this.store.selectSignal(EngineNodesState.getNodes);

  private readonly renderedRows = viewChildren(TreeNestedNodeComponent);
  /** In display order, since the query appends new rows. */
  private readonly rows = computed(() => {
    // The ranking has to belong to the current graph: a row whose id it lacks gets 0 and moves to
    // the front. `toSorted` leaves the query's own array untouched.
    const { depthFirstRank } = this.graphRanking();
    const rank = (row: TreeNestedNodeComponent) => depthFirstRank.get(row.node().id) ?? 0;
    return this.renderedRows().toSorted((a, b) => rank(a) - rank(b));
  });
  /**
   * Undefined until the view exists, hence the optional calls below.
   */
  private keyManager?: TreeKeyManager<TreeNestedNodeComponent>;

  constructor() {
    // Several selected structures, or none, become undefined and scroll nothing. Going from one
    // structure to two and back scrolls again, because the undefined in between makes the id count
    // as changed. The async scheduler postpones the scrolling to a later task, which gives rows
    // that appear with the selection time to be rendered. `takeUntilDestroyed` without an argument
    // works only in an injection context such as this constructor.
    this.store
      .select(EngineNodesState.getCheckedNodeIds)
      .pipe(map(getOnlyId), distinctUntilChanged(), observeOn(asyncScheduler), takeUntilDestroyed())
      .subscribe((id) => {
        if (id && this.scrollToNode()) this.scrollNodeIntoView(id);
      });
  }

  ngAfterViewInit(): void {
    // This hook runs outside an injection context, so `toObservable` needs the injector
    // explicitly.
    const rows = toObservable(this.rows, { injector: this.injector });
    const manager = new TreeKeyManager<TreeNestedNodeComponent>(rows, {
      horizontalOrientation: this.direction,
      // Rows are compared by id, so a component that is created anew for the same structure still
      // counts as the same item.
      trackBy: (row) => row.node().id,
    });
    this.keyManager = manager;
    // Angular does not know the manager, so its subscriptions must be ended by hand.
    this.destroyRef.onDestroy(() => manager.destroy());
  }

  onKeydown(event: KeyboardEvent): void {
    // Only Enter and the space bar are left to the buttons. Arrow keys pressed on a button still
    // move through the tree, starting from its row.
    const isPress = event.key === "Enter" || event.key === " ";
    // A row's own buttons are pressed like any other.
    if (isPress && (event.target as Element).closest("button")) return;
    this.keyManager?.onKeydown(event);
  }

  getChildrenCountLabel(graph: Graph, id: string): string {
    // Gives "(3)" for a count of three, and an empty text instead of "(0)".
    const count = countChildren(graph, id, true);
    return count > 0 ? `(${count})` : "";
  }

  scrollNodeIntoView(id: string): void {
    if (!canScrollWithBehavior()) return;
    // Read at the time of scrolling, so a changed motion preference applies from the next scroll
    // on.
    const isStill = this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
    // A structure inside a collapsed group has no row, and nothing happens. With "nearest", a row
    // that is already fully visible stays where it is.
    this.rows()
      .find((row) => row.node().id === id)
      ?.scrollIntoView({ block: "nearest", behavior: isStill ? "instant" : "smooth" });
  }

  /** Keys act on the focused row, however it got the focus. */
  protected followFocus({ target }: Event): void {
    // The focus may be on a button within the row, so the row is found by containment. The manager
    // then counts the next arrow key from this row, without reporting a change.
    const row = this.rows().find((one) => one.contains(target as Node));
    if (row) this.keyManager?.focusItem(row, { emitChangeEvent: false });
  }
}
