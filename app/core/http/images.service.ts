import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { type Observable, catchError, defaultIfEmpty, forkJoin, map, of, switchMap } from "rxjs";
import type { ChapterThumbnail, ThumbnailUrls as Urls } from "../records/chapter-thumbnail";
import { imageUrlToJpegBlob } from "../util/image-drawing";
import { isServiceUrl } from "../util/service-url";
import { ImageMimeType } from "../environment/shared-enums";
import { ThumbnailUrls } from "./thumbnail-urls";

interface SavedChapter {
  id: string;
  thumbnails?: Urls | null;
}

/** The web service's answer to an uploaded picture. */
export interface UploadedImage {
  uris: Urls;
}

export type SavedChapterImage = UploadedImage & { chapterId: string };

/** Draws and uploads the pictures of chapters. */
@Injectable({ providedIn: "root" })
export class ImagesService {
  private readonly http = inject(HttpClient);

  /** Fresh copies of the chapters' large pictures, for a model that must not depend on another's files. */
  generateFreshChapterImages(
    chapters: readonly SavedChapter[],
    storyId: string,
    allChapters = false,
  ): Observable<ChapterThumbnail[]> {
    const fresh = chapters
      .map((chapter) => ThumbnailUrls.getChapterThumbnail(chapter, storyId))
      .filter(({ legacy }) => legacy || allChapters)
      .map(({ chapterId = "", urls }) =>
        // One missing picture must not hold back the others.
        ThumbnailUrls.makeFreshThumbnail(storyId, chapterId, urls?.large ?? "").pipe(defaultIfEmpty(null)),
      );
    if (fresh.length === 0) {
      return of([]);
    }
    return forkJoin(fresh).pipe(map((thumbnails) => thumbnails.filter((thumbnail) => thumbnail !== null)));
  }

  /** One upload for every chapter with a new snapshot; the caller runs them together. */
  saveChapterThumbnails(
    chapters: readonly { id: string }[],
    thumbnails: Record<string, ChapterThumbnail>,
    registeredIds: Record<string, string>,
  ): Observable<SavedChapterImage | null>[] {
    return chapters
      .map(({ id }) => ({ id, snapshot: thumbnails[registeredIds[id]]?.snapshot }))
      .filter((chapter): chapter is { id: string; snapshot: string } => !!chapter.snapshot)
      .map(({ id, snapshot }) => this.saveNewChapterImage(id, snapshot));
  }

  /** Yields null when the picture could not be drawn or uploaded: a failed picture doesn't stop a save. */
  saveNewChapterImage(chapterId: string, url: string): Observable<SavedChapterImage | null> {
    return imageUrlToJpegBlob(url).pipe(
      switchMap((blob) => (blob ? this.saveImageBlob(blob) : of(null))),
      map((answer) => answer && { chapterId, ...answer }),
      catchError(() => of(null)),
    );
  }

  saveImageBlob(blob: Blob): Observable<UploadedImage> {
    const form = new FormData();
    form.append("file", new File([blob], "image.jpg", { type: ImageMimeType.JPEG }));
    return this.http.post<UploadedImage>("/ws/media/images/upload", form);
  }

  getIndexThumbnail(moduleId: string, size = "large"): string {
    const url = `${window.localBaseDirectory ?? ""}thumbs/modules/${moduleId}/${size}/index.jpg`;
    // The id comes from the page's address.
    return isServiceUrl(url) ? "" : url;
  }
}
