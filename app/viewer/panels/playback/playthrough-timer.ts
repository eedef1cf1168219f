import type { Chapter } from "@app/story/chapters/chapter";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";

/** Progress of one condition that must be complete before a playthrough continues. */
export interface PlaythroughTimer {
  current: number;
  duration: number;
  complete: boolean;
}

export type PlaythroughTimerType = "audio" | "animation" | "reading" | "minimum";

/** In milliseconds. Without a type nothing has time left. */
export interface RemainingTime extends PlaythroughTimer {
  type?: PlaythroughTimerType;
}

export const TICK = 50;
export const idleTimer: PlaythroughTimer = { current: 0, duration: 0, complete: false };
export const completeTimer: PlaythroughTimer = { current: 0, duration: 0, complete: true };

const WORDS_PER_MINUTE = 200;

/** Milliseconds that a reader needs for the chapter's text, in whole seconds. */
export function getReadingTime({ contentBlocks }: Pick<Chapter, "contentBlocks">): number {
  const words = getContentBlocksText(contentBlocks).split(" ").length;
  return 1000 * Math.floor((words / WORDS_PER_MINUTE) * 60);
}

/** Advances a timer. It is complete if it had reached its duration before the step. */
export function countUp({ current, duration }: PlaythroughTimer, step: number): PlaythroughTimer {
  return { current: current + step, duration, complete: current >= duration };
}

/** The incomplete timer with the most time left; the first of equal ones. */
export function findLongestRemaining(timers: readonly RemainingTime[]): RemainingTime {
  let longest: RemainingTime = completeTimer;
  for (const timer of timers) {
    if (!timer.complete && timer.duration - timer.current > longest.duration - longest.current) longest = timer;
  }
  return longest;
}
