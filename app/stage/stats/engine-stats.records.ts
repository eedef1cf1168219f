import type { RendererStats } from "@engine";

export type LabelsMode = "dom" | "marker" | "none";

/** Figures of the latest frame; sizes in MB, times in milliseconds. */
export interface EngineStats extends RendererStats {
  totalObjects: number;
  totalLeafObjects: number;
  totalVisibleLeafObjects: number;
  frameRate: number;
  frameTime: number;
  memoryUsage: number;
  downloadMaterial: number;
  downloadMorph: number;
  downloadGeometry: number;
  downloadTransform: number;
}

export interface ChapterLoadStat {
  chapterId: string;
  startTime: number;
  endTime?: number;
  /** seconds */
  duration?: number;
}

/** Everything that the profiler records at one moment. */
export interface AppStat extends EngineStats, Partial<ChapterLoadStat> {
  chapterInitialMemory: number;
  chapterPeakMemory: number;
  chapterDeltaMemory: number;
  sceneInitialMemory: number;
  scenePeakMemory: number;
  timestamp: number;
  labelsMode: LabelsMode;
  hoverPickEnabled: boolean;
}

const MEGABYTE = 1_048_576;

export function toMegabytes(bytes = 0): number {
  return bytes / MEGABYTE;
}

/** Script memory in MB; 0 where the browser doesn't tell. */
export function readMemory(): number {
  return toMegabytes((performance as { memory?: { usedJSHeapSize: number } }).memory?.usedJSHeapSize);
}
