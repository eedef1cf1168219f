import type { ImagesService, SavedChapterImage } from "@app/core/http/images.service";
import { type Observable, forkJoin, map, of } from "rxjs";
import { ChapterThumbnail } from "@app/core/records/chapter-thumbnail";
import type { Story } from "../open/story.records";
import type { ChapterThumbnails } from "./story-chapters.actions";

const invert = (record: Readonly<Record<string, string>>): Record<string, string> =>
  Object.fromEntries(Object.entries(record).map(([key, value]) => [value, key]));

/** Runs the uploads in parallel. A failed one is left out and doesn't stop the save. */
export function uploadPictures(uploads: Observable<SavedChapterImage | null>[]): Observable<SavedChapterImage[]> {
  if (!uploads.length) return of([]);
  return forkJoin(uploads).pipe(map((answers) => answers.filter((answer) => !!answer?.uris) as SavedChapterImage[]));
}

/** Writes the URLs of the uploaded thumbnails into the document's chapters. */
export function setStoredPictures(story: Story, pictures: readonly SavedChapterImage[]): void {
  for (const { chapterId, uris } of pictures) {
    const chapter = story.chapters.find(({ id }) => id === chapterId);
    if (chapter) chapter.thumbnails = { ...uris };
  }
}

/**
 * Uploads the thumbnails captured since the last save, and emits the thumbnail map with their new URLs. An image
 * that is taken while the others are stored waits for the next save.
 * `chapterIdMap` leads from the open chapters' ids to those of the document.
 */
export function saveNewPictures(
  images: ImagesService,
  story: Story,
  storyId: string | undefined,
  getThumbnails: () => ChapterThumbnails,
  chapterIdMap: Readonly<Record<string, string>>,
  onFailure?: () => void,
): Observable<ChapterThumbnails> {
  const thumbnails = getThumbnails();
  const openIds = invert(chapterIdMap);
  const uploads = images.saveChapterThumbnails(story.chapters, thumbnails, openIds);
  return uploadPictures(uploads).pipe(
    map((pictures) => {
      if (pictures.length < uploads.length) onFailure?.();
      setStoredPictures(story, pictures);
      const latest = getThumbnails();
      const stored = pictures
        .map(({ chapterId, uris }) => ({ chapterId: openIds[chapterId], uris }))
        .filter(({ chapterId }) => latest[chapterId]?.snapshot === thumbnails[chapterId]?.snapshot)
        .map(({ chapterId, uris }) => [
          chapterId,
          Object.assign(new ChapterThumbnail(), { storyId, chapterId, urls: { ...uris } }),
        ]);
      return { ...latest, ...(Object.fromEntries(stored) as ChapterThumbnails) };
    }),
  );
}
