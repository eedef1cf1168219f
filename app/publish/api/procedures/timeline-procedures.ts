/*
 * Plays, pauses, seeks and steps through the story's chapters, and reports the state of the
 * timeline. play and set share one path: inChapter finds the chapter from an id or a global time,
 * enters it if needed and then runs the work it was given. That work calls seek to move the
 * animation, so it has to wait until the engine shows the right chapter.
 */
import { Injectable, inject } from "@angular/core";
import { EmbedApiCommand as Command } from "../embed-api-command";
import { ProcedureFamily } from "./procedure-family";
import { AnimationService } from "@app/story/chapters/animation.service";
import { SetPlaybackSpeed } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { SelectChapterByChapterId } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelsState } from "@app/story/labels/labels.state";
import { ViewService } from "@app/viewer/page/state/view.service";
import { EMPTY } from "rxjs";
import type { ApiTimelineInfo } from "../api.records";
import { type Fields, readNumber, readText } from "../params";
import { HIDDEN, type ProcedureDefinition, procedure, recordProcedure } from "../procedure";

/** Plays and seeks. A call's `time` is global: seconds through all chapters, one after the other. */
@Injectable({ providedIn: "root" })
export class TimelineProcedures extends ProcedureFamily {
  private readonly animationService = inject(AnimationService);
  private readonly viewService = inject(ViewService);

  getProcedures(): ProcedureDefinition[] {
    // The direction is at the same time the name of the ViewService method to call.
    const turn = (direction: "nextChapter" | "previousChapter") =>
      this.afterModels(() => {
        this.viewService[direction]("API");
        return true;
      });
    return [
      procedure(Command.TimelineQuery, () => this.query(), HIDDEN),
      procedure(Command.TimelineInfo, () => this.afterChapters(() => this.getInfo())),
      recordProcedure(Command.TimelinePlay, (fields) => this.afterModels(() => this.play(fields))),
      procedure(Command.TimelinePause, () =>
        this.afterChapters(() => {
          this.animationService.pause();
          return true;
        }),
      ),
      recordProcedure(Command.TimelineSet, (fields) => this.afterModels(() => this.set(fields))),
      procedure(Command.TimelineSetPlaybackSpeed, (value) =>
        this.afterModels(() => {
          const speed = readNumber(value);
          // Zero, a negative number or an unreadable value answers false and leaves the speed
          // alone.
          return speed !== undefined && speed > 0 && this.act(new SetPlaybackSpeed(speed));
        }),
      ),
      procedure(Command.TimelineGetPlaybackSpeed, () =>
        this.afterModels(() => this.read(EngineSelectors.getPlaybackSpeed)),
      ),
      procedure(Command.TimelineNext, () => turn("nextChapter")),
      procedure(Command.TimelinePrev, () => turn("previousChapter")),
    ];
  }

  private query(): object {
    const labels = this.read(LabelsState.getLabels);
    // Labels are matched to chapters by id; one whose chapterId fits no chapter is left out.
    const chapters = this.read(StoryChaptersSelectors.getStoryChapters).map(({ id, displayName, contentBlocks }) => ({
      description: getContentBlocksText(contentBlocks),
      displayName,
      annotations: labels
        .filter(({ chapterId }) => chapterId === id)
        .map((label) => ({ title: label.title, description: getContentBlocksText(label.contentBlocks) })),
    }));
    return { chapters };
  }

  private getInfo(): ApiTimelineInfo {
    return {
      time: this.animationService.getTime(),
      startTime: 0,
      endTime: this.animationService.getChapterDuration(),
      chapters: this.read(StoryChaptersSelectors.getStoryChapterIds),
      playing: this.animationService.isPlaying(),
      playbackSpeed: this.read(EngineSelectors.getPlaybackSpeed),
    };
  }

  private play(fields: Fields): unknown {
    const time = readNumber(fields["time"]);
    return this.inChapter(readText(fields["chapterId"]), time, (chapterId) => {
      // Without a time, or at the current one, playback goes on from where it is. seek pauses, so
      // play must come last. The loop setting is written on each run: leaving `loop` out turns
      // looping off.
      if (time !== undefined && time !== this.animationService.getGlobalTime()) this.seek(chapterId, time);
      this.animationService.setAnimationLoop(!!fields["loop"]);
      this.animationService.play();
    });
  }

  private set(fields: Fields): unknown {
    const [chapterId, time] = [readText(fields["chapterId"]), readNumber(fields["time"])] as const;
    // A call with neither field answers true and changes nothing. A time of 0 counts as given, and
    // a chapter without a time passes undefined on to the mapping.
    return (!chapterId && time === undefined) || this.inChapter(chapterId, time, (id) => this.seek(id, time));
  }

  private seek(chapterId: string, time: number | undefined): void {
    this.animationService.pause();
    this.animationService.scrub(this.animationService.mapChapterGlobalTime(chapterId, time));
  }

  /** Does the work once the engine shows the chapter. A chapter that the story doesn't have never shows. */
  private inChapter(given: string | undefined, time: number | undefined, work: (chapterId: string) => void): unknown {
    // A given id wins over the time, which then just sets the target of the seek. An empty id
    // counts as none.
    const chapterId = given || this.findChapter(time);
    if (!chapterId || !this.read(StoryChaptersSelectors.getStoryChapterIds).includes(chapterId)) return EMPTY;
    const finish = () => {
      work(chapterId);
      return true;
    };
    const isSelected = this.read(StoryChaptersSelectors.getSelectedChapterId) === chapterId;
    // Both must match: the store may have selected the chapter while the engine still shows
    // another. In that case the work waits, as it does for a chapter that isn't selected yet.
    if (isSelected && this.read(EngineSelectors.getChapter) === chapterId) return finish();
    this.store.dispatch(new SelectChapterByChapterId(chapterId));
    return this.afterChapterShown(chapterId, finish);
  }

  /** Without a time the chapter stays: a still one holds no time of its own. Times outside go to the nearer end. */
  private findChapter(time: number | undefined): string | null | undefined {
    if (time === undefined) return this.read(StoryChaptersSelectors.getSelectedChapterId);
    const ids = this.read(StoryChaptersSelectors.getStoryChapterIds);
    // With chapters a, b, c, a time of -2 that maps to none gives a, and one past the end gives c
    // through at(-1). A story without chapters gives undefined, and inChapter then ends empty.
    return this.animationService.mapGlobalTimeToChapterId(time) ?? ids.at(time < 0 ? 0 : -1);
  }
}
