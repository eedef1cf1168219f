import { type Observable, filter, map } from "rxjs";
import { ChapterThumbnail, type ThumbnailUrls as Urls } from "../records/chapter-thumbnail";
import { imageUrlToJpegBlob } from "../util/image-drawing";
import { isServiceUrl } from "../util/service-url";

interface SavedChapter {
  id: string;
  thumbnails?: Urls | null;
}

interface CopiedChapter {
  originalChapterId: string;
  newChapterId: string;
  originalStoryId: string;
}

function createThumbnail(fields: Partial<ChapterThumbnail>): ChapterThumbnail {
  return Object.assign(new ChapterThumbnail(), fields);
}

/** URLs of a chapter's pictures, derived from its ids; for chapters that store no URLs. */
function generateLegacyThumbnail(storyId: string, chapterId: string): Required<Pick<Urls, "small" | "large">> {
  const kind = storyId.includes("/") ? "modules" : "bookmarks";
  const getUrl = (size: string) => {
    const url = `/thumbs/${kind}/${storyId.replace(".json", "")}/${size}/chapters/${chapterId}.jpg`;
    // Both ids are untrusted input.
    return isServiceUrl(url) ? "" : url;
  };
  return { small: getUrl("small"), large: getUrl("large") };
}

function getChapterThumbnail({ id: chapterId, thumbnails }: SavedChapter, storyId: string): ChapterThumbnail {
  return createThumbnail({
    legacy: !thumbnails,
    storyId,
    chapterId,
    urls: thumbnails ? { ...thumbnails } : generateLegacyThumbnail(storyId, chapterId),
  });
}

function getChapterThumbnails(storyId: string, chapters: readonly SavedChapter[]): Record<string, ChapterThumbnail> {
  return Object.fromEntries(chapters.map((chapter) => [chapter.id, getChapterThumbnail(chapter, storyId)]));
}

/** Maps each new chapter's id to the thumbnails of the chapter that it was copied from. */
function generateThumbnails(copies: readonly CopiedChapter[]): Record<string, ChapterThumbnail> {
  return Object.fromEntries(
    copies.map(({ originalChapterId: chapterId, newChapterId, originalStoryId: storyId }) => [
      newChapterId,
      createThumbnail({ storyId, chapterId, urls: generateLegacyThumbnail(storyId, chapterId) }),
    ]),
  );
}

/** Redraws the image as a snapshot; emits nothing if it fails to load. The record's owner revokes the object URL. */
function makeFreshThumbnail(storyId: string, chapterId: string, url: string): Observable<ChapterThumbnail> {
  return imageUrlToJpegBlob(url).pipe(
    filter((blob) => blob !== null),
    map((blob) => createThumbnail({ storyId, chapterId, snapshot: URL.createObjectURL(blob) })),
  );
}

export const ThumbnailUrls = {
  generateLegacyThumbnail,
  getChapterThumbnail,
  getChapterThumbnails,
  generateThumbnails,
  makeFreshThumbnail,
};
