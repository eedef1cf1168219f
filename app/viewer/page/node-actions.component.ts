/*
 * The logic behind a menu for one object of the scene. The node comes in as an input, and most
 * entries turn into store actions that carry its id; hiding the others and fading go through the
 * node service, and copying text through the clipboard service. The component keeps no state of
 * its own about the object, so what the menu shows has to come back through the node input and the
 * store's signals.
 */
import { LiveAnnouncer } from "@angular/cdk/a11y";
import { ChangeDetectionStrategy, Component, computed, inject, input, output, viewChild } from "@angular/core";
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
} from "@app/engine/engine-nodes.actions";
import { ExpandViewTreeNode, FlyToObject, SetLabelEditNode } from "@app/engine/engine.actions";
import type { GraphNode } from "@app/engine/graph";
import { NodeService } from "@app/engine/node.service";
import { ClipboardService } from "@app/publish/clipboard.service";
import { environment } from "@app/shell/environment";
import { MessageService } from "@app/story/message.service";
import { StoryChaptersSelectors } from "@app/story/story-chapters.selectors";
import { Application } from "@app/studio/workspace/application";
import { ButtonComponent } from "@app/ui/button.component";
import type { Theme } from "@app/ui/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";

/** Object ids begin with the id of the state that they were made for. */
export function getShortId(id: string): string {
  // "7-42" gives "42", and "42" without a dash gives itself. Only exactly two pieces lead to the
  // second one; any other number of pieces gives the first.
  const pieces = id.split("-");
  return pieces.length === 2 ? pieces[1] : pieces[0];
}

/** A menu of what can be done with one object of the scene. */
@Component({
  selector: "app-node-actions",
  imports: [ButtonComponent, IconComponent, MatMenuModule, MatTooltipModule],
  templateUrl: "./node-actions.component.html",
  host: { class: "inline-flex" },
  changeDetection: ChangeDetectionStrategy.OnPush,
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

  /**
   * The application is fixed by the environment, so this and the next flag are plain values and
   * not signals.
   */
  protected readonly isVond = environment.application === Application.Vond;
  protected readonly isStudio = environment.application === Application.Studio;
  protected readonly perChapterTreeEnabled = this.store.selectSignal(EngineConfigState.getPerChapterTreeEnabled);
  private readonly chapters = this.store.selectSignal(StoryChaptersSelectors.getStoryChapters);
  private readonly selectedId = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterId);

  protected readonly shortId = computed(() => getShortId(this.node().id));
  /**
   * Only a missing label becomes empty text.
   */
  protected readonly label = computed(() => this.node().label ?? "");
  /**
   * Positions are given before the selected chapter is filtered out, so they match the story: with
   * the second of three selected, the others are 1 and 3, not 1 and 2.
   */
  protected readonly otherChapters = computed(() =>
    this.chapters()
      .map(({ id }, index) => ({ id, position: index + 1 }))
      .filter(({ id }) => id !== this.selectedId()),
  );

  /**
   * A getter, because the router's url is no signal; it is read afresh each time the template is
   * checked.
   */
  protected get isStudioEdit(): boolean {
    return this.router.url.includes("/studio/edit");
  }

  /**
   * The announcement for screen readers waits until the dispatched action has completed.
   */
  protected flyToNode({ id }: GraphNode): void {
    this.store.dispatch(new FlyToObject(id, true)).subscribe(() => void this.announcer.announce("Fly to complete"));
  }

  /**
   * The flag is the state that is wanted, not a request to flip the present one; the same holds
   * for the other methods here that take a flag.
   */
  protected checkNode({ id }: GraphNode, checked: boolean): void {
    this.store.dispatch(new UpdateNodesChecked(checked, [id]));
  }

  /**
   * Checks everything but this object, in two steps: first the change without ids, for all, then
   * the exception.
   */
  protected checkInverse({ id }: GraphNode): void {
    this.store.dispatch(new UpdateNodesChecked(true));
    // Has to come second; the change for all would otherwise check this object again.
    this.store.dispatch(new UpdateNodesChecked(false, [id]));
  }

  protected toggleVisible({ id }: GraphNode, shown: boolean): void {
    this.store.dispatch(new UpdateNodesShown(shown, [id]));
  }

  protected hideInverse({ id }: GraphNode): void {
    // The result isn't awaited; the menu has nothing to do afterwards.
    void this.nodeService.hideInverse([id]);
  }

  protected fadeNode({ id }: GraphNode): void {
    this.nodeService.fade([id]);
  }

  protected fadeInverseNodes({ id }: GraphNode): void {
    this.nodeService.fadeInverse([id]);
  }

  protected togglePickable({ id }: GraphNode, pickable: boolean): void {
    this.store.dispatch(new UpdateNodesPickable(pickable, [id]));
  }

  /**
   * The flag speaks of this object, and the others get the opposite. With true, everything is
   * first made unpickable and then this object pickable again; with false it is the other way
   * round.
   */
  protected toggleEverythingElsePickable({ id }: GraphNode, pickable: boolean): void {
    this.store.dispatch(new UpdateNodesPickable(!pickable));
    // Last for the same reason as in checkInverse: the change for all includes this object.
    this.store.dispatch(new UpdateNodesPickable(pickable, [id]));
  }

  protected toggleAvailable({ id }: GraphNode, available: boolean): void {
    this.store.dispatch(new UpdateNodesAvailable(available, [id]));
  }

  /**
   * Asks the tree to expand to the object before its label is put into editing.
   */
  protected editNodeLabel(node: GraphNode): void {
    this.store.dispatch(new ExpandViewTreeNode(node));
    this.store.dispatch(new SetLabelEditNode(node));
  }

  /**
   * The message appears only if the clipboard service reports success; otherwise nothing is shown.
   * The text itself is part of the message, through a named placeholder that translations can
   * move.
   */
  protected copy(text: string): void {
    this.clipboardService.copyToClipboard(text, "text").subscribe((copied) => {
      if (copied) void this.messages.show($localize`Copied ${text}:text: to clipboard.`);
    });
  }

  protected copyChapterPaint({ id }: GraphNode, chapterId: string): void {
    this.store.dispatch(new CopyNodesPaint([id], chapterId));
  }
}
