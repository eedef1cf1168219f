/*
 * Builds the menu for one scene object as plain data, nested groups of labelled entries, and turns
 * a chosen entry into a store action, a node service call or a clipboard write. What is offered
 * depends on the router's address, on the application named by the environment and on the node's
 * current flags. Flags are read while the groups are built, and each entry closes over the node
 * and the state it should set. The small methods behind the entries therefore only pass on what
 * they are given and never look at the flags again.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Component, computed, inject, input, output, viewChild } from "@angular/core";
import { MatMenuModule, type MatMenuTrigger } from "@angular/material/menu";
import { MatTooltipModule } from "@angular/material/tooltip";
import { Router } from "@angular/router";
import { EngineConfigState } from "@app/engine/engine-config.state";
import {
  CopyNodesPaint,
  UpdateNodesAvailable,
  UpdateNodesChecked,
  UpdateNodesPickable,
  UpdateNodesShown,
} from "@app/engine/nodes/engine-nodes.actions";
import { ExpandViewTreeNode, FlyToObject, SetLabelEditNode } from "@app/engine/engine.actions";
import { type GraphNode, getShortId } from "@app/engine/nodes/graph";
import { NodeService } from "@app/engine/nodes/node.service";
import { ClipboardService } from "@app/ui/clipboard.service";
import { SampleNodePaint } from "@app/core/color/studio-paint.token";
import { environment } from "@app/core/environment/environment";
import { MessageService } from "@app/core/events/message.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { Application } from "@app/core/environment/application";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { isStudioUrl } from "@app/core/util/studio-url";
import { Store } from "@ngxs/store";

/** Does something, or opens a menu of its own, whose groups have lines between them. */
interface MenuEntry {
  label: string;
  /**
   * Entries made by the two helpers below carry either this or groups, never both, so the presence
   * of one tells which kind an entry is.
   */
  run?: () => void;
  groups?: MenuEntry[][];
}

const item = (label: string, run: () => void): MenuEntry => ({ label, run });
/**
 * Each further argument is one group, so passing `[a], [b, c]` gives a menu with a line between a
 * and b.
 */
const subMenu = (label: string, ...groups: MenuEntry[][]): MenuEntry => ({ label, groups });

/** A menu of what can be done with one object of the scene. */
@Component({
  selector: "app-node-actions",
  imports: [ButtonComponent, IconComponent, MatMenuModule, MatTooltipModule],
  templateUrl: "./node-actions.component.html",
  host: { class: "inline-flex" },
})
export class NodeActionsComponent {
  readonly node = input.required<GraphNode>();
  readonly theme = input<Theme>("dark");
  readonly eventCategory = input("");
  readonly nodeActionsClosed = output();

  /** Lets a host open the menu itself. */
  readonly nodeActionsTrigger = viewChild.required<MatMenuTrigger>("nodeActionsTrigger");

  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly clipboardService = inject(ClipboardService);
  private readonly messages = inject(MessageService);
  private readonly nodeService = inject(NodeService);

  private readonly perChapterTreeEnabled = this.store.selectSignal(EngineConfigState.getPerChapterTreeEnabled);
  private readonly chapters = this.store.selectSignal(StoryChaptersSelectors.getStoryChapters);
  private readonly selectedId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);

  /**
   * A node without a label gives the empty text, so the copy entries still have a string to work
   * with.
   */
  protected readonly label = computed(() => this.node().label ?? "");

  /** Read anew while the menu is open: a node's flags change in place. */
  protected getGroups(): MenuEntry[][] {
    // Read once, so that all entries of this build act on the same node even if the input changes
    // while the menu is open.
    const node = this.node();
    // The entries pass on the opposite of this flag: for a hidden node, shown is false, the text
    // is "Show this" and choosing it sends true.
    const { shown } = node.boolState;
    const zoom = item($localize`Zoom to`, () => this.flyToNode(node));
    const show = subMenu($localize`Show / Hide`, [
      item(shown ? $localize`Hide this` : $localize`Show this`, () => this.toggleVisible(node, !shown)),
      item($localize`Show only this`, () => this.hideInverse(node)),
    ]);
    const fade = subMenu($localize`Fade`, [
      item($localize`Fade this`, () => this.fadeNode(node)),
      item($localize`Fade everything else`, () => this.fadeInverseNodes(node)),
    ]);
    // Outside the studio the menu stops here, with entries that only change what is seen.
    // Selecting, flags, names and paint are offered on studio addresses alone.
    if (!isStudioUrl(this.router.url)) return [[zoom], [show, fade]];
    const select = subMenu($localize`Select`, [
      item($localize`Select this`, () => this.checkNode(node, true)),
      item($localize`Select everything else`, () => this.checkInverse(node)),
    ]);
    // The flag menus are spread into the middle group, while the edit groups are spread as groups
    // of their own and so get their own lines.
    return [[zoom], [select, show, fade, ...this.getFlagMenus(node)], ...this.getEditGroups(node)];
  }

  private getFlagMenus(node: GraphNode): MenuEntry[] {
    const { pickable, available } = node.boolState;
    // Both entries pass the flag that this node is to get, and the second gives all the others the
    // opposite. With pickable false it reads "Set everything else as unselectable" and passes
    // true: the others become unselectable and this node selectable.
    const selectability = subMenu($localize`Selectability`, [
      item(pickable ? $localize`Set as unselectable` : $localize`Set as selectable`, () =>
        this.togglePickable(node, !pickable),
      ),
      item(
        pickable ? $localize`Set everything else as selectable` : $localize`Set everything else as unselectable`,
        () => this.toggleEverythingElsePickable(node, !pickable),
      ),
    ]);
    // Availability needs both the Vond application and the tree kept per chapter; if either is
    // lacking, selectability stands alone.
    if (environment.application !== Application.Vond || !this.perChapterTreeEnabled()) return [selectability];
    // The menu's own title tells the present state, while the entry inside it tells the change.
    const availability = subMenu(available ? $localize`Available` : $localize`Unavailable`, [
      item(available ? $localize`Set as unavailable` : $localize`Set as Available`, () =>
        this.toggleAvailable(node, !available),
      ),
    ]);
    return [selectability, availability];
  }

  private getEditGroups(node: GraphNode): MenuEntry[][] {
    const edit = item($localize`Edit name`, () => this.editNodeLabel(node));
    // The text to copy is fixed when the groups are built, not when the entry is chosen.
    const copyItem = (label: string, text: string) => item(label, () => this.copy(text));
    const sample = [item($localize`Sample paint`, () => this.samplePaint(node))];
    if (environment.application === Application.Studio)
      return [[edit, copyItem($localize`Copy name`, this.label())], sample];
    // Applications other than Studio and Vond can only rename.
    if (environment.application !== Application.Vond) return [[edit]];
    const copy = subMenu(
      $localize`Copy`,
      [copyItem($localize`Short ID`, getShortId(node.id)), copyItem($localize`Full ID`, node.id)],
      [copyItem($localize`Object Name`, this.label())],
    );
    // A node that is not available in the chapter gets no paint menu, but can still be renamed and
    // copied.
    if (!node.boolState["available"]) return [[edit, copy]];
    // Returning an empty array makes flatMap drop the selected chapter, yet the index still counts
    // it, so the numbers stay those of the full list. With three chapters and the second selected,
    // the entries name chapters 1 and 3.
    const paints = this.chapters().flatMap(({ id }, index) =>
      id === this.selectedId()
        ? []
        : item($localize`Apply chapter ${index + 1}:INTERPOLATION: paint`, () => this.copyChapterPaint(node, id)),
    );
    // With no other chapter the second group is left out altogether, since an empty one would
    // still count as a group.
    return [[edit, copy], [subMenu($localize`Paint`, sample, ...(paints.length ? [paints] : []))]];
  }

  private flyToNode({ id }: GraphNode): void {
    // The announcement waits for the dispatch to report back, so a screen reader hears of the end
    // of the flight action and not of its start.
    this.store
      .dispatch(new FlyToObject(id, true))
      .subscribe(() => void this.announcer.announce($localize`Fly to complete`));
  }

  private checkNode({ id }: GraphNode, checked: boolean): void {
    this.store.dispatch(new UpdateNodesChecked(checked, [id]));
  }

  private checkInverse({ id }: GraphNode): void {
    // The order matters: the action without ids covers all nodes, and the second takes this one
    // out again. Swapped, the broad action would check this node too.
    this.store.dispatch(new UpdateNodesChecked(true));
    this.store.dispatch(new UpdateNodesChecked(false, [id]));
  }

  private toggleVisible({ id }: GraphNode, shown: boolean): void {
    this.store.dispatch(new UpdateNodesShown(shown, [id]));
  }

  private hideInverse({ id }: GraphNode): void {
    void this.nodeService.hideInverse([id]);
  }

  private fadeNode({ id }: GraphNode): void {
    this.nodeService.fade([id]);
  }

  private fadeInverseNodes({ id }: GraphNode): void {
    this.nodeService.fadeInverse([id]);
  }

  private togglePickable({ id }: GraphNode, pickable: boolean): void {
    this.store.dispatch(new UpdateNodesPickable(pickable, [id]));
  }

  /**
   * The flag is the one meant for this node; the others get its opposite. The broad action has to
   * go first, or it would overwrite what was just set on this node.
   */
  private toggleEverythingElsePickable({ id }: GraphNode, pickable: boolean): void {
    this.store.dispatch(new UpdateNodesPickable(!pickable));
    this.store.dispatch(new UpdateNodesPickable(pickable, [id]));
  }

  private toggleAvailable({ id }: GraphNode, available: boolean): void {
    this.store.dispatch(new UpdateNodesAvailable(available, [id]));
  }

  private editNodeLabel(node: GraphNode): void {
    this.store.dispatch(new ExpandViewTreeNode(node));
    this.store.dispatch(new SetLabelEditNode(node));
  }

  private copy(text: string): void {
    // A message appears only when the service reports success. The word between the colons names
    // the placeholder for translators and is not shown.
    this.clipboardService.copyToClipboard(text, "text").subscribe((copied) => {
      if (copied) void this.messages.show($localize`Copied ${text}:text: to clipboard.`);
    });
  }

  private samplePaint({ id }: GraphNode): void {
    this.store.dispatch(new SampleNodePaint(id));
  }

  private copyChapterPaint({ id }: GraphNode, chapterId: string): void {
    this.store.dispatch(new CopyNodesPaint([id], chapterId));
  }
}
