/*
 * Shows what is known of a picked object and offers to hide it, fade it or hear its name. A new
 * label input resets everything that belonged to the last one: the node, the expanded text, the
 * player and the pause for a second tap. The node is looked up in the view graph, and again
 * whenever node info arrives. On narrow windows the expanded text moves into a dialog, so the
 * expanded state, the dialog and the breakpoint have to be kept in step. Audio is loaded on the
 * first play and kept until the label changes.
 */
import type { DialogRef } from "@angular/cdk/dialog";
import { Component, DestroyRef, computed, effect, inject, input, signal, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MatMenuModule } from "@angular/material/menu";
import { Actions, Store, ofActionSuccessful } from "@ngxs/store";
import { UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { SetNodeInfo } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { GraphNode } from "@app/engine/nodes/graph";
import { NodeService } from "@app/engine/nodes/node.service";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { MessageService } from "@app/core/events/message.service";
import { ExportType } from "@app/core/environment/environment.types";
import { idWithPrefix } from "@app/core/util/ids";
import { detectLanguage } from "@app/core/text/detect-language";
import { findLocaleByLang } from "@app/core/text/locales";
import { MarkdownService } from "@app/core/text/markdown.service";
import { TextUtils } from "@app/core/util/text-utils";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { DOUBLE_TAP_PAUSE } from "@app/ui/gesture-recognizer";
import { IconComponent } from "@app/ui/icon.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import type { AudioPlayer } from "@app/media/audio-player";
import { MediaService } from "@app/media/media.service";
import { buildTTSSources, canReadAloud } from "@app/media/text-to-speech";
import type { Label } from "../label";
import { LabelsState } from "../labels.state";
import { StoryState } from "@app/story/open/story.state";
import { ContextLabelDialogComponent, type ContextLabelDialogData } from "./context-label-dialog.component";
import { GenericLabelComponent } from "./generic-label.component";
import { InnerScrollDirective } from "./inner-scroll.directive";

/**
 * Counted on the raw title, Markdown signs included; 60 characters still pass as short, 61 are
 * large.
 */
const LONG_TITLE = 60;
/** The languages whose voices say anatomical names well. */
const SPOKEN_LOCALES = ["es-ES", "en-US"];
const DIALOG_SIZE = "calc(100% - 80px)";

/** The label of a picked object: its name, Latin name and description, and actions on it. */
@Component({
  selector: "app-context-label",
  imports: [GenericLabelComponent, IconComponent, InnerScrollDirective, MarkdownDirective, MatMenuModule],
  templateUrl: "./context-label.component.html",
  styleUrl: "./context-label.component.css",
  host: { class: "contents" },
})
export class ContextLabelComponent {
  readonly label = input.required<Label>();
  readonly enableInfo = input(false);
  readonly enableActions = input(false);
  readonly enableAudio = input(false);

  private readonly store = inject(Store);
  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  private readonly dialogService = inject(DialogService);
  private readonly markdownService = inject(MarkdownService);
  private readonly mediaService = inject(MediaService);
  private readonly nodeService = inject(NodeService);
  private readonly viewGraph = this.store.selectSignal(EngineSelectors.getViewGraph);
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);
  protected readonly labelScale = this.store.selectSignal(LabelsState.getLabelScale);

  protected readonly node = signal<GraphNode | undefined>(undefined);
  protected readonly expanded = signal(false);
  /** The tap that chose the object may become a double tap on the model, which the label must not take. */
  protected readonly awaitsTap = signal(true);
  /**
   * Undefined until the language is found, and for good if that fails; isSpoken is false as long.
   */
  protected readonly localeCode = signal<string | undefined>(undefined);
  protected readonly audioPlayerLoading = signal(false);
  protected readonly largeTitle = computed(() => this.label().title.length > LONG_TITLE);
  /**
   * Needs the input, a browser that can speak and a listed locale. A code not yet known becomes
   * "", which the list doesn't contain.
   */
  protected readonly isSpoken = computed(
    () => this.enableAudio() && canReadAloud() && SPOKEN_LOCALES.includes(this.localeCode() ?? ""),
  );
  protected readonly description = computed(() => (this.enableInfo() ? this.node()?.info?.description : undefined));
  /**
   * A breakpoint not yet known counts as Large, so no dialog opens on a guess.
   */
  private readonly isNarrow = computed(
    () => (this.breakpoint() ?? HorizontalBreakpoint.Large) < HorizontalBreakpoint.Large,
  );

  /**
   * One id for the component's whole life, whatever its label, so removing by id reaches the
   * player of the previous label too.
   */
  private readonly playerId = idWithPrefix("context-label");
  private audioPlayer?: AudioPlayer;
  /**
   * Set while the dialog is open; followBreakpoint takes it as the sign not to open a second one.
   */
  private dialog?: DialogRef<boolean, ContextLabelDialogComponent>;

  constructor() {
    // Only the label is tracked. Were the reads in setLabelNode tracked too, each change of the
    // view graph would run this again and collapse an open text.
    effect(() => {
      this.label();
      untracked(() => {
        this.removeAudioPlayer();
        this.setLabelNode();
      });
    });
    // The pause starts anew with each label. Without the cleanup, the timer of the previous label
    // would end it too early.
    effect((onCleanup) => {
      this.label();
      this.awaitsTap.set(true);
      const timer = setTimeout(() => this.awaitsTap.set(false), DOUBLE_TAP_PAUSE);
      onCleanup(() => clearTimeout(timer));
    });
    effect(() => {
      this.enableAudio();
      untracked(() => this.removeAudioPlayer());
    });
    // Runs when the window crosses the limit between narrow and wide, not at every change of
    // breakpoint, since isNarrow is a boolean.
    effect(() => this.followBreakpoint(this.isNarrow()));
    // Info can arrive after the label is shown, so the node is copied again to pick it up.
    inject(Actions)
      .pipe(ofActionSuccessful(SetNodeInfo), takeUntilDestroyed())
      .subscribe(() => this.setLabelNode());
    // A failed detection is swallowed: the label then just isn't spoken.
    this.getLocaleCode().then(
      (code) => this.localeCode.set(code),
      () => undefined,
    );
    this.destroyRef.onDestroy(() => this.removeAudioPlayer());
  }

  /**
   * Does nothing without a node, as there would be no text to show. On a narrow window expanding
   * also opens the dialog.
   */
  protected handleReadMoreClick(): void {
    if (!this.node()) return;
    this.expanded.update((expanded) => !expanded);
    if (this.expanded() && this.isNarrow()) this.openContextLabelDialog();
  }

  /**
   * The player is loaded on the first call and reused after that. A failed load leaves the field
   * undefined, so the next click tries again.
   */
  protected async playAudio(): Promise<void> {
    this.audioPlayer ??= await this.setAudioPlayer(this.localeCode());
    this.audioPlayer?.stop();
    this.audioPlayer?.play();
  }

  protected hideNode(id: string): void {
    this.store.dispatch(new UpdateNodesShown(false, [id]));
  }

  protected fadeNode(id: string): void {
    this.nodeService.fade([id]);
  }

  protected fadeInverseNodes(id: string): void {
    this.nodeService.fadeInverse([id]);
  }

  protected hideInverseNodes(id: string): void {
    void this.nodeService.hideInverse([id]);
  }

  private setLabelNode(): void {
    const { objectId } = this.label();
    // A label without an object, or whose object isn't in the graph, has no node and so no
    // description.
    const node = objectId ? this.viewGraph().nodes.get(objectId) : undefined;
    // A new record, since what is known of a node is written into it.
    this.node.set(node && { ...node });
    // The expanded text belonged to the node as it was before.
    this.expanded.set(false);
  }

  private openContextLabelDialog(): void {
    const { latinLabel, description } = this.node()?.info ?? {};
    const data = { title: this.label().title, audioPlayer: this.audioPlayer, latinLabel, description };
    this.dialog = this.dialogService.openCustom<boolean, ContextLabelDialogData, ContextLabelDialogComponent>(
      ContextLabelDialogComponent,
      { width: DIALOG_SIZE, height: DIALOG_SIZE, maxWidth: "100%", maxHeight: "100%", data },
    );
    // Closing with true leaves the label expanded; any other result, such as a plain dismissal,
    // collapses it.
    this.dialog.closed.subscribe((result) => {
      this.dialog = undefined;
      if (!result) this.expanded.set(false);
    });
  }

  /** A narrow window has no room for a long text beside the model. */
  private followBreakpoint(isNarrow: boolean): void {
    // Collapsed labels have nothing to move. The read is untracked so that expanding alone doesn't
    // run the effect, as handleReadMoreClick opens the dialog itself.
    if (!untracked(this.expanded)) return;
    if (!isNarrow) this.dialog?.close();
    else if (!this.dialog) untracked(() => this.openContextLabelDialog());
  }

  /**
   * Loads a player for the current title, or gives undefined when loading fails or the label has
   * changed meanwhile. It doesn't throw on a failed load, so playAudio needs no catch.
   */
  private async setAudioPlayer(localeCode?: string): Promise<AudioPlayer | undefined> {
    this.removeAudioPlayer();
    this.audioPlayerLoading.set(true);
    // Taken before the first await, to compare with the label that is there afterwards.
    const label = this.label();
    // Another object may have been chosen meanwhile: its name is not this one.
    const isCurrent = () => !this.destroyRef.destroyed && this.label() === label;
    try {
      const player = await this.mediaService.addAudioPlayer(this.playerId, this.getAudioSource(localeCode), false);
      // Awaited inside the try, so a sound whose length can't be read counts as failed too.
      await this.mediaService.getDuration(player);
      return isCurrent() ? player : undefined;
    } catch {
      // A failure for a label that is no longer shown stays silent.
      if (isCurrent()) void this.messages.show($localize`The sound could not be loaded.`);
      return undefined;
    } finally {
      this.audioPlayerLoading.set(false);
    }
  }

  /**
   * The title is Markdown; it becomes plain text first, so that its signs aren't read aloud.
   */
  private async getAudioSource(localeCode?: string): Promise<string[]> {
    const { title } = this.label();
    return buildTTSSources(
      await TextUtils.getPlainTextFromMarkdown(null, this.markdownService, title, true),
      localeCode,
    );
  }

  /**
   * Clearing the field makes the next playAudio load again, with the title of that moment.
   */
  private removeAudioPlayer(): void {
    this.audioPlayer = undefined;
    void this.mediaService.removeAudioPlayer(this.playerId);
  }

  /** The language of the names: saved models can be written in any, platform content says its own. */
  private async getLocaleCode(): Promise<string | undefined> {
    const { type } = this.store.selectSnapshot(StoryState.getStoryInfo) ?? {};
    // A story without info lands here as well, since its undefined type isn't Bookmark.
    if (type !== ExportType.Bookmark) {
      return findLocaleByLang(this.store.selectSnapshot(StoryState.getStoryLanguage))?.id;
    }
    const chapters = this.store.selectSnapshot(StoryState.getStory)?.chapters ?? [];
    const text = chapters
      .map(({ description }) => description ?? "")
      .join(" ")
      .trim();
    // The names serve when no chapter has a description: two empty ones join to " ", which trims
    // to "", and the text becomes a list such as "Femur, Tibia".
    const names = Array.from(this.viewGraph().nodes.values(), ({ label }) => label ?? "");
    return detectLanguage(text || names.join(", ").trim());
  }
}
