/*
 * Shows live engine figures and records them while a capture runs. Records from collectStats are
 * merged with the previous ones into engineStats; updateAppStat then joins them with load times
 * and memory history into currentAppStat, which a running capture also appends to capturedStats.
 * The computed groups turn these signals into table rows. Hover picking, label mode and capture
 * can be preset through query parameters, which is how a capture starts after a page reload.
 */
import { Component, computed, DestroyRef, inject, model, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ActivatedRoute, Router } from "@angular/router";
import { Store } from "@ngxs/store";
import { auditTime, combineLatest, firstValueFrom, switchMap } from "rxjs";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { Application } from "@app/core/environment/application";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { PopupData } from "@app/ui/popup/popup-config";
import { Deploy } from "@app/core/environment/deploy";
import { SetPickState } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { ChapterLoadTimes } from "./chapter-load-times";
import { collectStats } from "./collect-stats";
import { type AppStat, type EngineStats, readMemory } from "./engine-stats.records";
import { LabelsModeService } from "./labels-mode.service";
import {
  ENGINE_STAT_DEFINITIONS,
  getStatDescription,
  getStatLevel,
  type StatDefinition,
  type StatKey,
  UNCACHED_STAT_KEYS,
} from "./stat-definitions";
import { StatsToolsService } from "./stats-tools.service";

/** Rows whose figures need the chapter as well as the frame. */
const appStatKeys: readonly string[] = ["duration", "memoryUsage", "chapterPeakMemory", "scenePeakMemory"];

const rowLooks = { stable: "", warning: "bg-yellow-300 text-black", danger: "bg-red-600 text-white" };

const getStatCSS = (key: string, value?: number): string => rowLooks[getStatLevel(key, value)];

/** Merges two records. Where the newer one has 0 or nothing, the previous value stays ("cached"). */
function mergeStats(previous: EngineStats | undefined, next: EngineStats): { stats: EngineStats; cached: boolean } {
  // The newer record wins at first, then the loop puts back former values where it has to.
  const stats = { ...previous, ...next };
  let cached = false;
  for (const key of Object.keys(next) as (keyof EngineStats)[]) {
    // With 120 before and 0 now, 120 stays and the result counts as cached. With 0 before, or a
    // key in UNCACHED_STAT_KEYS, the new value stands and the flag isn't touched.
    if (next[key] || !previous?.[key] || UNCACHED_STAT_KEYS.includes(key)) continue;
    Object.assign(stats, { [key]: previous[key] });
    cached = true;
  }
  return { stats, cached };
}

/** How heavy a model is and how fast it draws. */
@Component({
  selector: "app-engine-stats",
  imports: [ButtonComponent],
  providers: [LabelsModeService, StatsToolsService],
  templateUrl: "./engine-stats.component.html",
})
export class EngineStatsComponent {
  readonly theme = model<"light" | "dark">("dark");
  readonly showAdvancedTools = model(true);
  readonly isPopupMode = model(false);

  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogService = inject(DialogService);
  private readonly engineService = inject(EngineService);
  private readonly labelsModeService = inject(LabelsModeService);
  private readonly loadTimes = inject(ChapterLoadTimes);
  private readonly tools = inject(StatsToolsService);

  protected readonly engineStats = signal<EngineStats | undefined>(undefined);
  protected readonly statsCached = signal(false);
  protected readonly currentAppStat = signal<AppStat | undefined>(undefined);
  protected readonly capturedStats = signal<readonly AppStat[]>([]);
  protected readonly capturing = signal(false);
  protected readonly rayPicking = signal(false);
  protected readonly hoverPickEnabled = this.store.selectSignal(EngineSelectors.getHoverPickEnabled);
  protected readonly labelsMode = this.labelsModeService.mode;
  protected readonly isModelReady = this.store.selectSignal(StoryChaptersState.getSelectedChapterModelReady);
  /**
   * Worked out once, when the component is created, so a later change in local storage shows up
   * with the next instance. The inject call is allowed here because field initializers run in the
   * injection context.
   */
  protected readonly enableAdvancedStats =
    environment.application === Application.Vond ||
    environment.deploy !== Deploy.Production ||
    inject(StorageService).getLocalItem(LocalStorageKey.EnableAdvancedStats) === "true";

  protected readonly documentationUrl = outsideAddresses.statisticsHelp;
  protected readonly getStatDescription = getStatDescription;

  /**
   * Read while the fields are initialized, as the baseline that chapterDeltaMemory is measured
   * from.
   */
  private readonly initialSceneMemory = readMemory();
  /**
   * Both records belong to this instance, so closing and reopening the statistics starts the
   * history of each chapter again.
   */
  private readonly initialMemoryByChapter: Record<string, number> = {};
  private readonly peakMemoryByChapter: Record<string, number> = {};

  protected readonly groups = computed(() => {
    const groups = [
      { group: "module", title: $localize`Per Module`, shown: true },
      { group: "frame", title: this.statsCached() ? $localize`Per Frame (cached)` : $localize`Per Frame`, shown: true },
      { group: "download", title: $localize`Download Size (Total)`, shown: this.enableAdvancedStats },
      { group: "memory", title: $localize`Memory`, shown: this.enableAdvancedStats && this.hasMemory() },
    ];
    // getRows reads the signals through getValue while this computed runs, so new figures rebuild
    // the rows without a subscription.
    return groups.filter(({ shown }) => shown).map(({ group, title }) => ({ title, rows: this.getRows(group) }));
  });

  constructor() {
    // In a popup the settings arrive as injected data. Without it the token gives null and the
    // models keep their defaults or bound values.
    const data = inject<{ theme: "light" | "dark"; showAdvancedTools: boolean } | null>(PopupData, { optional: true });
    if (data) {
      this.theme.set(data.theme);
      this.showAdvancedTools.set(data.showAdvancedTools);
      this.isPopupMode.set(true);
    }
    // Both init methods use takeUntilDestroyed without an argument, which needs the injection
    // context, so they have to be called from the constructor and not from a later hook.
    this.initStatsListeners();
    this.initMemoryListeners();
    this.readAddress();
    // The label mode goes back to "dom" when the statistics close, whatever was chosen here or in
    // the address.
    this.destroyRef.onDestroy(() => this.labelsModeService.setMode("dom"));
  }

  protected toggleHoverPick(enabled: boolean): void {
    this.store.dispatch(new SetPickState({ hoverEnabled: enabled }));
  }

  /** An unknown mode counts as "dom". */
  protected toggleLabelsMode(mode: string | null): void {
    this.labelsModeService.setMode(mode === "marker" || mode === "none" ? mode : "dom");
  }

  protected async toggleCaptureClick(): Promise<void> {
    const question = $localize`Do you want to reload the page to ensure accurate profiling? Otherwise the profiler will start immediately.`;
    // The question is asked just for starting. A yes reloads the page, and the capture then starts
    // from the address; a no starts it right away. Stopping skips the question and leads to the
    // report.
    if (!this.capturing() && (await this.ask(question))) this.reload();
    else this.toggleCapture(!this.capturing());
  }

  protected async viewReport(): Promise<void> {
    // Imported on demand, so the dialog's code can stay out of the initial load until a report is
    // wanted.
    const { StatsDialogComponent } = await import("./stats-dialog.component");
    this.dialogService.openCustom(StatsDialogComponent, {
      width: "calc(100vw - 80px)",
      minWidth: "calc(100vw - 80px)",
      minHeight: "calc(100vh - 80px)",
      data: {
        chapters: this.store.selectSnapshot(StoryChaptersState.getStoryChapters),
        appStats: this.capturedStats(),
        chapterLoadStats: this.loadTimes.stats,
      },
    });
  }

  protected async rayPickClick(): Promise<void> {
    const question = $localize`Please note, this may take 10+ seconds to run and will lock your browser temporarily. Continue?`;
    if (!(await this.ask(question))) return;
    this.rayPicking.set(true);
    // Lets the disabled buttons render before the benchmark blocks the main thread.
    await new Promise((resolve) => setTimeout(resolve, 1));
    const result = await this.tools.runRayPickSuite();
    this.rayPicking.set(false);
    const report = {
      startMemoryUsage: `${result.startMemoryUsage.toFixed(0)} MB`,
      endMemoryUsage: `${result.endMemoryUsage.toFixed(0)} MB`,
      meanRayPickTime: `${result.meanRayPickTime.toFixed(2)} ms`,
    };
    alert(JSON.stringify(report, null, 2));
  }

  protected runFrameInspector(): void {
    this.tools.runFrameInspector().catch((error: unknown) => console.warn("The frame inspector failed", error));
  }

  private hasMemory(): boolean {
    // Where the browser tells no memory, the figures are 0 and the whole memory group is hidden.
    const stat = this.currentAppStat();
    return this.isModelReady() && !!(stat?.memoryUsage || stat?.chapterPeakMemory || stat?.scenePeakMemory);
  }

  private getRows(group: string) {
    const definitions = Object.entries<StatDefinition>(ENGINE_STAT_DEFINITIONS);
    return definitions
      .filter(([, definition]) => definition.group === group)
      .map(([key, { title, format }]) => {
        const value = this.getValue(key as StatKey);
        // An unknown value leaves the cell blank, while 0 is a real figure and gets formatted.
        const text = value === undefined ? "" : format(value);
        return { key, title, text, look: getStatCSS(key, value) };
      });
  }

  private getValue(key: StatKey): number | undefined {
    // While a chapter loads, currentAppStat still holds the record of the former one, whose
    // duration would be shown under the new chapter.
    if (key === "duration" && !this.isModelReady()) return undefined;
    const stats = appStatKeys.includes(key) ? this.currentAppStat() : this.engineStats();
    return (stats as Partial<Record<StatKey, number>> | undefined)?.[key];
  }

  private initStatsListeners(): void {
    // A new engine replaces the former one's stream through switchMap. Of the frames within 100 ms
    // the latest is used, which limits the updates to about ten per second.
    this.engineService.engineCreated$
      .pipe(
        switchMap((engine) => collectStats(engine)),
        auditTime(100),
        takeUntilDestroyed(),
      )
      .subscribe((next) => {
        const { stats, cached } = mergeStats(this.engineStats(), next);
        this.engineStats.set(stats);
        this.statsCached.set(cached);
        // Comes after engineStats is set, because updateAppStat reads the merged record from that
        // signal.
        this.updateAppStat();
      });
  }

  private initMemoryListeners(): void {
    const chapter = this.store.select(EngineSelectors.getChapter);
    const ready = this.store.select(StoryChaptersState.getSelectedChapterModelReady);
    // Frames may pause while the chapter or its readiness changes, so these changes refresh the
    // record as well, using the latest figures.
    combineLatest([chapter, ready])
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.updateAppStat());
  }

  private updateAppStat(): void {
    const stats = this.engineStats();
    // Until the model is ready nothing is recorded, so memory used during loading doesn't enter
    // the chapter's history.
    if (!stats || !this.store.selectSnapshot(StoryChaptersState.getSelectedChapterModelReady)) return;
    const chapterId = this.store.selectSnapshot(EngineSelectors.getChapter);
    const { memoryUsage } = stats;
    // The first reading stays as the initial value and the highest becomes the peak. Readings of
    // 300, 450 and 400 MB give 300 and 450; with 250 MB at creation, the last delta is 400 - 250 =
    // 150 MB.
    this.initialMemoryByChapter[chapterId] ??= memoryUsage;
    this.peakMemoryByChapter[chapterId] = Math.max(this.peakMemoryByChapter[chapterId] ?? 0, memoryUsage);
    // Load times without an entry for the chapter spread to nothing. The scene's peak is the
    // highest of the chapters' peaks, and at least one exists because the line above has just
    // written it.
    const stat: AppStat = {
      ...stats,
      ...this.loadTimes.stats[chapterId],
      chapterInitialMemory: this.initialMemoryByChapter[chapterId],
      chapterPeakMemory: this.peakMemoryByChapter[chapterId],
      chapterDeltaMemory: memoryUsage - this.initialSceneMemory,
      sceneInitialMemory: this.initialSceneMemory,
      scenePeakMemory: Math.max(...Object.values(this.peakMemoryByChapter)),
      timestamp: performance.now(),
      chapterId,
      labelsMode: this.labelsMode(),
      hoverPickEnabled: this.hoverPickEnabled(),
    };
    this.currentAppStat.set(stat);
    // The list is replaced instead of extended, since a signal notices a new array but not a push
    // into the old one.
    if (this.capturing()) this.capturedStats.update((captured) => [...captured, stat]);
  }

  private readAddress(): void {
    const { queryParamMap } = this.route.snapshot;
    const hover = queryParamMap.get("ui-stats-hover");
    // Without the parameter the current setting stays. With it, "false" turns hover picking off
    // and other values turn it on.
    if (hover !== null) this.toggleHoverPick(hover !== "false");
    this.toggleLabelsMode(queryParamMap.get("ui-stats-label"));
    // Comes last, so hover picking and label mode are already requested when the capture begins.
    if (queryParamMap.get("ui-stats-capture") === "true") this.toggleCapture(true);
  }

  private toggleCapture(on: boolean): void {
    this.capturing.set(on);
    // Starting drops the records of the former capture. Stopping keeps them, because the report
    // reads them from capturedStats.
    if (on) this.capturedStats.set([]);
    else void this.viewReport();
  }

  private reload(): void {
    // Merging keeps the other query parameters of the address. The three set here are the ones
    // that readAddress evaluates after the reload.
    const url = this.router.createUrlTree([], {
      relativeTo: this.route,
      queryParamsHandling: "merge",
      queryParams: {
        "ui-stats-capture": "true",
        "ui-stats-hover": `${this.hoverPickEnabled()}`,
        "ui-stats-label": this.labelsMode(),
      },
    });
    // A router navigation would keep the running page and its memory; assigning the location loads
    // the page anew.
    window.location.assign(this.router.serializeUrl(url));
  }

  private async ask(bodyText: string): Promise<boolean> {
    const dialog = this.dialogService.openConfirmDialog({ data: { bodyText } });
    // A dialog that closes without an answer counts as no: the default covers a stream that ends
    // empty, and the comparison covers other values.
    return (await firstValueFrom(dialog.closed, { defaultValue: false })) === true;
  }
}
