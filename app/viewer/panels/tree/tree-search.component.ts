/*
 * Runs the anatomy panel. Typed text becomes the query after a pause; query, display mode and
 * current graph, and for the list the filter too, give the results, which serve the list directly
 * and the tree as a graph of matches. These steps are computed signals, so a change in the store
 * or the query is enough to update them, while the constructor sets up side effects such as
 * announcements and scrolling. Mode, filter and graphs lie in the store and are shared with the
 * second panel that this component opens of its own kind; the query belongs to each panel.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Platform } from "@angular/cdk/platform";
import { CdkFixedSizeVirtualScroll, CdkVirtualForOf, CdkVirtualScrollViewport } from "@angular/cdk/scrolling";
import {
  Component,
  DestroyRef,
  ElementRef,
  afterRenderEffect,
  computed,
  effect,
  inject,
  input,
  model,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed, toObservable, toSignal } from "@angular/core/rxjs-interop";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { SetShowUnavailableNodes } from "@app/engine/engine-config.actions";
import { EngineConfigState } from "@app/engine/engine-config.state";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { CollapseAllViewTreeNodes, GetGraphMetadata } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { type Graph, type GraphNode } from "@app/engine/nodes/graph";
import { GraphService } from "@app/engine/nodes/graph.service";
import { SceneService } from "@app/engine/scene/scene.service";
import { canScrollWithBehavior } from "@app/core/environment/device";
import { environment } from "@app/core/environment/environment";
import { Application } from "@app/core/environment/application";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { PopupService } from "@app/ui/popup/popup.service";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { Theme } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { asyncScheduler, debounceTime, distinctUntilChanged, map, observeOn, skip } from "rxjs";
import { CheckedNodesComponent } from "./checked-nodes.component";
import { SelectOnFocusDirective } from "./select-on-focus.directive";
import { TreeActionsComponent } from "./tree-actions.component";
import { TreeComponent } from "./tree.component";
import { TreeNestedNodeComponent } from "./tree-nested-node.component";
import { buildMatchGraph, searchAndSortNodes, searchNodes, sortNodesByRank } from "./tree-search";
import { getOnlyId } from "./tree-selection";
import { TreeToolComponent } from "./tree-tool.component";
import { SetDisplayMode, SetTreeFilter, ShowPopupButton } from "./tree.actions";
import { TreeDisplayMode, type TreeFilter } from "./tree.records";
import { TreeState } from "./tree.state";

/** Milliseconds without typing after which the search begins. */
const TYPING_PAUSE = 300;

/** The anatomy panel: finds structures by their name in the reader's language or in Latin, as a list or in a tree. */
@Component({
  selector: "app-tree-search",
  imports: [
    AutoFocusDirective,
    ButtonComponent,
    CdkFixedSizeVirtualScroll,
    CdkVirtualForOf,
    CdkVirtualScrollViewport,
    CheckedNodesComponent,
    IconComponent,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatTooltip,
    MultipartMenuItemComponent,
    ReactiveFormsModule,
    SelectOnFocusDirective,
    TreeActionsComponent,
    TreeComponent,
    TreeNestedNodeComponent,
    TreeToolComponent,
  ],
  templateUrl: "./tree-search.component.html",
  styleUrl: "./tree-search.component.css",
  host: { "[class]": "'theme-' + theme()" },
})
export class TreeSearchComponent {
  private readonly store = inject(Store);
  private readonly sceneService = inject(SceneService);
  private readonly graphService = inject(GraphService);
  private readonly engineService = inject(EngineService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly popups = inject(PopupService);
  private readonly announcer = inject(LiveAnnouncer);

  readonly theme = input<Theme>(Theme.Light);
  /** The current search text. */
  readonly query = model("");
  /**
   * When false, a changed selection no longer scrolls the list; the start of a name edit still
   * does.
   */
  readonly scrollToNode = input(true);
  /** Lets the parent set the text field, and emits the current search text. */
  readonly searchQuery = model<string>();

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>("field");
  /**
   * Reading ElementRef yields the DOM element even where the reference sits on a component.
   */
  private readonly list = viewChild.required<unknown, ElementRef<HTMLElement>>("list", { read: ElementRef });
  /**
   * Undefined while no virtual list is drawn, so each use has to allow for that.
   */
  private readonly viewport = viewChild(CdkVirtualScrollViewport);

  protected readonly TreeDisplayMode = TreeDisplayMode;
  protected readonly isSafari = inject(Platform).SAFARI;
  protected readonly hasTreePicker = environment.application === Application.Vond;
  /**
   * Keyed by the current mode, while other and tooltip describe the mode to switch to: in tree
   * mode the tooltip is "View as List" and other is List.
   */
  protected readonly displays = {
    [TreeDisplayMode.Tree]: {
      name: $localize`Tree`,
      icon: "folder-tree",
      other: TreeDisplayMode.List,
      tooltip: $localize`View as List`,
      testId: "treeViewAsListButton",
    },
    [TreeDisplayMode.List]: {
      name: $localize`List`,
      icon: "list",
      other: TreeDisplayMode.Tree,
      tooltip: $localize`View as Tree`,
      testId: "treeViewAsTreeButton",
    },
  };
  protected readonly filters: { filter: TreeFilter; label: string }[] = [
    { filter: "all", label: $localize`All` },
    { filter: "leafOnly", label: $localize`Structures only` },
    { filter: "groupOnly", label: $localize`Groups only` },
  ];
  protected readonly searchControl = new FormControl("", { nonNullable: true });
  protected readonly isPopupOpen = signal(false);

  protected readonly displayMode = this.store.selectSignal(TreeState.getDisplayMode);
  protected readonly showLayerOrderMode = this.store.selectSignal(TreeState.getShowLayerOrderMode);
  protected readonly showTreeNodeIds = this.store.selectSignal(TreeState.getShowTreeNodeIds);
  protected readonly showTreeActions = this.store.selectSignal(TreeState.getShowTreeActions);
  protected readonly showLatinLabel = this.store.selectSignal(TreeState.getShowLatinLabel);
  protected readonly showRootNodes = this.store.selectSignal(TreeState.getShowRootNodes);
  protected readonly showPopupButton = this.store.selectSignal(TreeState.getShowPopupButton);
  protected readonly treeFilter = this.store.selectSignal(TreeState.getTreeFilter);
  protected readonly isWholeTree = this.store.selectSignal(EngineConfigState.getShowUnavailableNodes);
  protected readonly graphRanking = this.store.selectSignal(EngineSelectors.getViewGraphRank);

  private readonly wholeGraph = this.store.selectSignal(EngineSelectors.getViewGraph);
  private readonly chapterGraph = this.store.selectSignal(EngineSelectors.getChapterViewGraph);
  private readonly wholeIndex = toSignal(this.sceneService.sceneGraphSearchIndex);
  private readonly chapterIndex = toSignal(this.sceneService.chapterGraphSearchIndex);
  protected readonly viewGraph = computed(() => (this.isWholeTree() ? this.wholeGraph() : this.chapterGraph()));
  /** Undefined until the index of the current graph has loaded; the search works without it. */
  private readonly searchIndex = computed(() => {
    // Index and graph arrive separately, so their sizes are compared to spot an index that belongs
    // to another graph. For a graph of 40 nodes an index of 38 entries is passed over, as is one
    // that has not arrived.
    const index = this.isWholeTree() ? this.wholeIndex() : this.chapterIndex();
    return index?.size() === this.viewGraph().nodes.size ? index : undefined;
  });

  /**
   * Spaces around the query are dropped, so a query of blanks counts as empty. Only the search for
   * the current mode runs, and a switch of mode computes the results anew.
   */
  protected readonly results = computed(() => {
    const query = this.query().trim();
    return this.displayMode() === TreeDisplayMode.Tree ? this.findForTree(query) : this.findForList(query);
  });
  protected readonly searchGraph = computed(() => buildMatchGraph(this.viewGraph(), this.results()));

  /**
   * The init methods have to be called from here, because effect, toObservable and
   * takeUntilDestroyed need an injection context.
   */
  constructor() {
    this.initSearchField();
    this.initAnnouncements();
    this.initLatinNames();
    this.initScrolling();
    this.initNameEditing();
    this.initViewportUpkeep();
  }

  focus(): void {
    this.field().nativeElement.focus();
  }

  setDisplayMode(mode: TreeDisplayMode): void {
    this.store.dispatch(new SetDisplayMode(mode));
    void this.announcer.announce($localize`Display mode changed to ${mode}:mode:`);
  }

  filter(filter: TreeFilter, label: string): void {
    void this.announcer.announce($localize`List filter changed to ${label}:filter:`);
    this.store.dispatch(new SetTreeFilter(filter));
  }

  handleToggleAvailableGraph(show: boolean): void {
    this.store.dispatch(new SetShowUnavailableNodes(show));
  }

  collapseAllNodes(): void {
    this.store.dispatch(new CollapseAllViewTreeNodes());
  }

  /**
   * A missing flag counts as collapsed, and an empty graph gives false.
   */
  someNodesExpanded({ nodes }: Graph): boolean {
    return [...nodes.values()].some(({ boolState }) => boolState["expanded"]);
  }

  /** Opens a second panel that floats over the 3D view. */
  handlePopupTreeClick(): void {
    // The flag lies in the store, so the button's state changes in both panels, this one and the
    // one about to open, until the popup closes and the flag is set back.
    this.store.dispatch(new ShowPopupButton(false));
    // Placed 12 pixels in from the top left corner of the engine's element, or of the page body if
    // there is none. Without a backdrop the view behind it stays usable.
    const popup = this.popups.open(
      {
        origin: this.engineService.getElement() ?? document.body,
        positions: [{ originX: "start", originY: "top", overlayX: "start", overlayY: "top", offsetX: 12, offsetY: 12 }],
        boundary: document.body,
        height: "65vh",
        size: "md",
        padded: true,
        draggable: true,
        hasBackdrop: false,
      },
      { content: TreeSearchComponent, title: $localize`Anatomy` },
    );
    setTimeout(() => this.isPopupOpen.set(true));
    // The popup goes when this panel is destroyed. The returned function takes that callback off
    // again and is called below if the popup closes first, so a closed popup is not held on to.
    const forget = this.destroyRef.onDestroy(() => popup.close());
    popup.afterClosed$.subscribe(() => {
      // When the panel's own destruction closed the popup, the callback has already run and there
      // is nothing to take off.
      if (!this.destroyRef.destroyed) forget();
      setTimeout(() => this.isPopupOpen.set(false));
      this.store.dispatch(new ShowPopupButton(true));
    });
  }

  /**
   * Counts the leaves below a node without the node itself, so a group with three leaves shows
   * "(3)" and a leaf shows nothing instead of "(1)". With the filter for leaves the count is
   * skipped altogether.
   */
  getNodeMetaLabel({ id }: GraphNode): string {
    if (this.treeFilter() === "leafOnly") return "";
    const count = this.graphService.getLeafDescendants(this.viewGraph(), id).filter((leaf) => leaf !== id).length;
    return count > 0 ? `(${count})` : "";
  }

  /**
   * Tracking by id lets the list keep its drawn rows when a new graph brings new objects for the
   * same nodes.
   */
  trackTreeNode(_index: number, { id }: GraphNode): string {
    return id;
  }

  /**
   * The viewport counts in rows, so the node's position in the results is also its scroll index. A
   * node that is not among the results, or a missing viewport, leaves the list where it is.
   */
  scrollNodeIntoView(id: string): void {
    const index = this.results().findIndex((node) => node.id === id);
    if (index < 0 || !canScrollWithBehavior()) return;
    // Readers who prefer reduced motion get a jump instead of an animated scroll.
    const isStill = this.store.selectSnapshot(ReducedMotionState.getPrefersReducedMotion);
    this.viewport()?.scrollToIndex(index, isStill ? "instant" : "smooth");
  }

  /**
   * The filter in the store does not apply to the tree: it searches groups and leaves alike and
   * sorts by label, whatever was chosen for the list.
   */
  private findForTree(query: string): GraphNode[] {
    const byLabel = [{ field: "label", dir: "asc" }];
    return searchAndSortNodes(this.viewGraph(), { query, treeFilter: "all" }, byLabel, this.searchIndex());
  }

  /**
   * Here the chosen filter counts, and the order comes from the graph's ranking and the query
   * instead of the alphabet.
   */
  private findForList(query: string): GraphNode[] {
    const graph = this.viewGraph();
    const options = { query, treeFilter: this.treeFilter() };
    const found = searchNodes(graph, [...graph.nodes.values()], options, this.searchIndex());
    return sortNodesByRank(found, this.graphRanking().initiallyShownRank, query);
  }

  private initSearchField(): void {
    // Each change restarts the wait, so a word typed quickly causes one search. Text set by code
    // through setValue emits here too and waits just as long.
    this.searchControl.valueChanges
      .pipe(debounceTime(TYPING_PAUSE), takeUntilDestroyed())
      .subscribe((text) => this.query.set(text));
    // The first value is the one that query holds at the start; skipping it keeps the panel from
    // reporting a search before there was one.
    toObservable(this.query)
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe((query) => this.searchQuery.set(query));
    effect(() => {
      // This is the one signal the effect tracks. If query were tracked as well, a finished search
      // would run the effect while searchQuery still held the older text, and that text would go
      // back into the field.
      const text = this.searchQuery();
      // The panel's own output must not overwrite text that was typed since.
      if (text !== undefined && text !== untracked(this.query)) this.searchControl.setValue(text);
    });
  }

  /**
   * The count is read when a new query is emitted, and results() is computed from that same query,
   * so the two agree. The first emission is not skipped: the count for the initial query is
   * announced as well.
   */
  private initAnnouncements(): void {
    toObservable(this.query)
      .pipe(takeUntilDestroyed())
      .subscribe(() => void this.announcer.announce($localize`${this.results().length}:count: structures found`));
  }

  private initLatinNames(): void {
    // Waits through tree mode and asks for the metadata when the list is first used, then destroys
    // itself, so later switches do not ask again.
    const latinNames = effect(() => {
      if (this.displayMode() !== TreeDisplayMode.List) return;
      this.store.dispatch(new GetGraphMetadata());
      latinNames.destroy();
    });
  }

  private initScrolling(): void {
    // The best matches come first.
    toObservable(this.query)
      .pipe(skip(1), takeUntilDestroyed())
      .subscribe(() => this.list().nativeElement.scrollTo({ top: 0, behavior: "instant" }));
    // A selection change that leaves the same single id does not scroll again. The async scheduler
    // moves the scroll to a later task, out of the dispatch that changed the selection.
    this.store
      .select(EngineNodesState.getCheckedNodeIds)
      .pipe(map(getOnlyId), distinctUntilChanged(), observeOn(asyncScheduler), takeUntilDestroyed())
      .subscribe((id) => {
        if (id && this.scrollToNode() && this.displayMode() === TreeDisplayMode.List) this.scrollNodeIntoView(id);
      });
  }

  /** A name is edited in its row, which the search may hide and the list only draws when it is in sight. */
  private initNameEditing(): void {
    const edited = this.store.selectSignal(EngineSelectors.getLabelEditNode);
    // Lifts the search and the filter if they hide the edited node. The results are read
    // untracked, so this is decided when an edit starts; were they tracked, a search typed during
    // the edit that hides the row would be wiped at once.
    effect(() => {
      const id = edited()?.id;
      if (!id || untracked(this.results).some((node) => node.id === id)) return;
      this.searchControl.setValue("");
      // Set directly as well, because the control's change would only reach the query after the
      // typing pause.
      this.query.set("");
      this.store.dispatch(new SetTreeFilter("all"));
    });
    // Tracks the results too, so it runs again once the lifted search has brought the node back.
    // With rows 0 to 11 drawn, start is 0 and end is 12: index 35 scrolls, index 5 does not.
    afterRenderEffect(() => {
      const id = edited()?.id;
      const index = id ? this.results().findIndex((node) => node.id === id) : -1;
      // Without a viewport the range reaches to Infinity, so no index lies outside it and nothing
      // is scrolled.
      const { start, end } = untracked(this.viewport)?.getRenderedRange() ?? { start: 0, end: Infinity };
      if (index >= 0 && (index < start || index >= end)) this.scrollNodeIntoView(id!);
    });
  }

  /** A list that was created while hidden has no size, so it is measured again when it becomes visible. */
  private initViewportUpkeep(): void {
    const isInView = signal(false);
    // Runs again whenever the viewport appears, goes or is replaced, and the cleanup stops
    // watching the former element.
    effect((onCleanup) => {
      const element = this.viewport()?.elementRef.nativeElement;
      if (!element) return;
      // Several entries can arrive together in order of time, so the last one tells the present
      // state.
      const observer = new IntersectionObserver((entries) => isInView.set(entries.at(-1)!.isIntersecting));
      observer.observe(element);
      onCleanup(() => observer.disconnect());
    });
    // Measures both when the list comes into view and when its results change while it is there.
    // The timeout puts the measuring after the current work, and the cleanup cancels a pending one
    // when the effect runs again or the panel is destroyed.
    effect((onCleanup) => {
      if (!isInView() || this.results().length === 0) return;
      const timer = setTimeout(() => this.viewport()?.checkViewportSize());
      onCleanup(() => clearTimeout(timer));
    });
  }
}
