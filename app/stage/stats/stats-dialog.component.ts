/*
 * Turns the samples and load times handed in as dialog data into a curve for the selected
 * statistic and a row of means per chapter. The curve and its peak are computed from the selected
 * key, while the chapter rows are worked out once, on construction. A missing value is drawn as
 * zero in the curve but left out of the means.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, computed, inject, signal } from "@angular/core";
import type { Chapter } from "@app/story/chapters/chapter";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { AppStat, ChapterLoadStat } from "./engine-stats.records";
import { ENGINE_STAT_DEFINITIONS, getStatLevel, type StatKey } from "./stat-definitions";

export interface StatsDialogData {
  chapters: readonly Chapter[];
  appStats: readonly AppStat[];
  chapterLoadStats: Readonly<Record<string, ChapterLoadStat>>;
}

const WIDTH = 1000;
const HEIGHT = 240;

/** What the profiler recorded: a curve over time, and each chapter's means. */
@Component({
  selector: "app-stats-dialog",
  imports: [ButtonComponent],
  templateUrl: "./stats-dialog.component.html",
})
export class StatsDialogComponent {
  protected readonly dialogRef = inject(DialogRef);
  private readonly data = inject<StatsDialogData>(DIALOG_DATA);

  protected readonly width = WIDTH;
  protected readonly height = HEIGHT;
  protected readonly keys = Object.keys(ENGINE_STAT_DEFINITIONS) as StatKey[];
  protected readonly definitions = ENGINE_STAT_DEFINITIONS;
  protected readonly getLevel = getStatLevel;
  protected readonly selected = signal<StatKey>("frameRate");

  protected readonly seconds = computed(() => {
    const { appStats } = this.data;
    return ((appStats.at(-1)?.timestamp ?? 0) - (appStats[0]?.timestamp ?? 0)) / 1000;
  });
  /**
   * The extra 0 gives an empty recording a peak of 0 rather than -Infinity.
   */
  protected readonly peak = computed(() => Math.max(...this.getValues(this.data.appStats, this.selected()), 0));
  protected readonly curve = computed(() => {
    const { appStats } = this.data;
    const start = appStats[0]?.timestamp ?? 0;
    // A single sample has no span and would divide by zero; the peak below is guarded in the same
    // way.
    const span = this.seconds() * 1000 || 1;
    const peak = this.peak() || 1;
    return appStats
      .map((stat) => {
        // With 10 s recorded, a sample at 2 s gets x = 200. Half the peak gets y = 120 and the
        // peak itself y = 0.
        const x = ((stat.timestamp - start) / span) * WIDTH;
        const y = HEIGHT - ((stat[this.selected()] ?? 0) / peak) * HEIGHT;
        return `${x.toFixed(1)},${y.toFixed(1)}`;
      })
      .join(" ");
  });

  /**
   * Runs as a field initializer and reads `data` and `keys`, so both must stay declared above it.
   * Chapters without samples are dropped.
   */
  protected readonly chapters = this.data.chapters
    .map(({ id, displayName }) => ({ name: displayName ?? id, stats: this.getMeans(id) }))
    .filter(({ stats }) => stats !== undefined);

  private getMeans(chapterId: string): Partial<Record<StatKey, number>> | undefined {
    const stats = this.data.appStats.filter((stat) => stat.chapterId === chapterId);
    if (stats.length === 0) return undefined;
    const means = this.keys.map((key) => {
      const values = this.getValues(stats, key);
      return [key, values.reduce((sum, value) => sum + value, 0) / (values.length || 1)];
    });
    // The duration comes last to replace the mean of the samples with the chapter's own load time,
    // which is undefined if none was recorded.
    return { ...Object.fromEntries(means), duration: this.data.chapterLoadStats[chapterId]?.duration };
  }

  private getValues(stats: readonly AppStat[], key: StatKey): number[] {
    return stats.map((stat) => stat[key]).filter((value) => value !== undefined);
  }
}
