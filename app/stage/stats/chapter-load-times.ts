import { inject, Injectable } from "@angular/core";
import { EngineEvent, type ChapterLoadProgress } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import type { ChapterLoadStat } from "./engine-stats.records";

/** How long each chapter of the open story took to load. Listens from the start, since the statistics open much later. */
@Injectable({ providedIn: "root" })
export class ChapterLoadTimes {
  /** By chapter id. */
  stats: Record<string, ChapterLoadStat> = {};

  constructor() {
    const engineService = inject(EngineService);
    engineService.engineCreated$.subscribe((engine) => engine.on("changestory", () => (this.stats = {})));
    engineService.getEvent(EngineEvent.AssetsLoadProgress).subscribe((progress) => this.note(progress));
  }

  private note({ chapterId, chapterProgress }: ChapterLoadProgress): void {
    const now = performance.now();
    const stat = (this.stats[chapterId] ??= { chapterId, startTime: now });
    // An object that the user shows later loads too, and isn't part of the chapter's time.
    if (chapterProgress !== 1 || stat.endTime) return;
    stat.endTime = now;
    stat.duration = (now - stat.startTime) / 1000;
  }
}
