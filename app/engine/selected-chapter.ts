import { Selector, StateToken } from "@ngxs/store";
import type { CameraLocation, Point } from "./camera/camera.records";

/** The part of the open document that the 3D view reads. */
interface OpenChapters {
  chapters: readonly { id: string; camera?: { location?: CameraLocation; rotationCenter?: Point } }[];
  selectedChapter: string | null;
}

/** The state of the document's chapters, which the story tier owns. */
export const OPEN_CHAPTERS = new StateToken<OpenChapters>("storyChapters");

export class SelectedChapterSelectors {
  @Selector([OPEN_CHAPTERS])
  static getSelectedChapterId({ selectedChapter }: OpenChapters): string | null {
    return selectedChapter;
  }

  @Selector([OPEN_CHAPTERS])
  static getChapterCamera({ chapters, selectedChapter }: OpenChapters): CameraLocation | undefined {
    return chapters.find(({ id }) => id === selectedChapter)?.camera?.location;
  }

  @Selector([OPEN_CHAPTERS])
  static getChapterRotationCenter({ chapters, selectedChapter }: OpenChapters): Point | undefined {
    return chapters.find(({ id }) => id === selectedChapter)?.camera?.rotationCenter;
  }
}
