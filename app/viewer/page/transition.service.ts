import { Injectable, inject } from "@angular/core";
import { Fade } from "@app/engine/engine.actions";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { Store } from "@ngxs/store";

export interface ChapterTransition {
  camera: CameraLocation | null;
  /** Empty for none. */
  fadeColor: string;
  /** seconds */
  duration: number;
}

interface TransitionChapter {
  id: string;
  transitions?: Record<string, unknown>;
}

/** Finds and plays the transitions between chapters. */
@Injectable({ providedIn: "root" })
export class TransitionService {
  private readonly store = inject(Store);

  isValidTransition(transition: ChapterTransition | null | undefined): transition is ChapterTransition {
    return !!transition && (!!transition.camera || !!transition.fadeColor) && transition.duration > 0;
  }

  getValidChapterTransition(chapter: TransitionChapter, backwards: boolean): ChapterTransition | null {
    const transition = chapter.transitions?.[backwards ? "pre" : "post"] as ChapterTransition | undefined;
    return this.isValidTransition(transition) ? transition : null;
  }

  /** The first valid transition on the way from one chapter to another; the target's own never plays. */
  searchChapterTransitions(
    fromId: string,
    toId: string,
    chapters: readonly TransitionChapter[],
  ): ChapterTransition | null {
    const from = chapters.findIndex(({ id }) => id === fromId);
    const to = chapters.findIndex(({ id }) => id === toId);
    if (from < 0 || to < 0) return null;
    const backwards = to < from;
    const passed = backwards ? chapters.slice(to + 1, from + 1).reverse() : chapters.slice(from, to);
    for (const chapter of passed) {
      const transition = this.getValidChapterTransition(chapter, backwards);
      if (transition) return transition;
    }
    return null;
  }

  /** Resolves after the transition's duration; the camera's flight and the fade run at the same time. */
  doTransition({ camera, fadeColor, duration }: ChapterTransition): Promise<true> {
    if (camera) this.store.dispatch(new SetCamera(camera, true, duration));
    if (fadeColor) this.store.dispatch(new Fade(fadeColor, duration));
    return new Promise((resolve) => setTimeout(() => resolve(true), duration * 1000));
  }

  /** Uncovers the view before the running fade is over. */
  endFade(): void {
    this.store.dispatch(new Fade("", 0));
  }
}
