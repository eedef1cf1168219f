import { Observable } from "rxjs";
import { ImageMimeType } from "../environment/shared-enums";

/**
 * Loads an image and draws it into a new JPEG of its own size. Yields null when it can't be loaded, so that no
 * blank picture takes the place of a missing one.
 */
export function imageUrlToJpegBlob(url: string): Observable<Blob | null> {
  return new Observable((subscriber) => {
    const finish = (blob: Blob | null) => {
      subscriber.next(blob);
      subscriber.complete();
    };
    const image = new Image();
    // Else a picture from another host could be drawn but not read back.
    image.crossOrigin = "anonymous";
    image.onload = () => drawJpeg(image, finish);
    image.onerror = () => finish(null);
    image.src = url;
    return () => {
      image.onload = image.onerror = null;
    };
  });
}

function drawJpeg(image: HTMLImageElement, finish: (blob: Blob | null) => void): void {
  const canvas = document.createElement("canvas");
  canvas.width = image.naturalWidth;
  canvas.height = image.naturalHeight;
  canvas.getContext("2d")?.drawImage(image, 0, 0);
  canvas.toBlob(finish, ImageMimeType.JPEG);
}
