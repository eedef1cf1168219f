import { saveFile } from "@app/core/util/save-file";
import { Observable, defer, of } from "rxjs";
import { TextUtils } from "@app/core/util/text-utils";

function createCanvas(width: number, height: number): HTMLCanvasElement {
  const canvas = document.createElement("canvas");
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

function base64ToBlob(dataUrl: string, type: string): Blob {
  const text = atob(dataUrl.slice(dataUrl.indexOf(",") + 1));
  return new Blob([Uint8Array.from(text, (character) => character.charCodeAt(0))], { type });
}

/** Saves a picture, given as raw data or as a data URL, to the person's device. Yields true at once. */
function exportImage(data: Blob | string, type: string, fileName: string): Observable<true> {
  return defer(() => {
    saveFile(typeof data === "string" ? base64ToBlob(data, type) : data, fileName);
    return of(true as const);
  });
}

function canvasToBlob(canvas: HTMLCanvasElement, type: string, quality?: number): Observable<Blob> {
  return new Observable((subscriber) => {
    canvas.toBlob(
      (blob) => {
        if (blob) {
          subscriber.next(blob);
          subscriber.complete();
        } else {
          subscriber.error(
            new Error(`The ${canvas.width} × ${canvas.height} picture could not be encoded as ${type}.`),
          );
        }
      },
      type,
      quality,
    );
  });
}

/** The source cut to the aspect ratio of the new size, from its middle, as the engine cuts its own picture. */
function fitCanvas(source: HTMLCanvasElement, width: number, height: number): HTMLCanvasElement {
  const canvas = createCanvas(width, height);
  const cutWidth = (width / height) * source.height;
  const left = Math.max(0, (source.width - cutWidth) / 2);
  canvas.getContext("2d")?.drawImage(source, left, 0, cutWidth, source.height, 0, 0, width, height);
  return canvas;
}

/** The element as a picture at pixel ratio 1. Its fonts go with it: in others its texts would not fit their boxes. */
async function elementToCanvas(element: HTMLElement, transparent = false): Promise<HTMLCanvasElement> {
  const { toCanvas } = await import("html-to-image");
  // The library's own background option would also replace the element's background.
  const picture = await toCanvas(element, { pixelRatio: 1 });
  const context = picture.getContext("2d");
  if (context && !transparent) {
    context.globalCompositeOperation = "destination-over";
    context.fillStyle = "white";
    context.fillRect(0, 0, picture.width, picture.height);
    context.globalCompositeOperation = "source-over";
  }
  return picture;
}

/** The surfaces one over the other, in order, from the top left corner. */
function combineCanvasElements(canvases: readonly HTMLCanvasElement[]): HTMLCanvasElement {
  const combined = createCanvas(
    Math.max(0, ...canvases.map(({ width }) => width)),
    Math.max(0, ...canvases.map(({ height }) => height)),
  );
  const context = combined.getContext("2d");
  canvases
    // An empty surface can't be drawn, and has nothing to show.
    .filter(({ width, height }) => width > 0 && height > 0)
    .forEach((canvas) => context?.drawImage(canvas, 0, 0));
  return combined;
}

function blobToBase64(blob: Blob): Observable<string> {
  return new Observable((subscriber) => {
    const reader = new FileReader();
    reader.onload = () => {
      subscriber.next(reader.result as string);
      subscriber.complete();
    };
    reader.onerror = () => subscriber.error(reader.error);
    reader.readAsDataURL(blob);
  });
}

async function blobToImage(blob: Blob): Promise<HTMLImageElement> {
  const url = URL.createObjectURL(blob);
  const image = new Image();
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve;
      image.onerror = () => reject(new Error("Failed to load image from blob"));
      image.src = url;
    });
    return image;
  } finally {
    URL.revokeObjectURL(url);
  }
}

/** "heart_left_ventricle.png" from the titles of a model and its chapter; "model" where no letter is left. */
function createModelFileName(
  title: string | undefined,
  chapterTitle: string | undefined,
  extension: string,
  suffix = "",
) {
  const titles = title && chapterTitle && title !== chapterTitle ? `${title}_${chapterTitle}` : title || chapterTitle;
  const stem = TextUtils.normalize(titles).replace(/\s/g, "_").replace(/\W/g, "").toLowerCase();
  const name = /[a-z\d]/.test(stem) ? stem : "model";
  return `${name}${suffix ? `_${suffix}` : ""}.${extension.replace(".", "")}`;
}

export const ImageUtils = {
  exportImage,
  canvasToBlob,
  fitCanvas,
  elementToCanvas,
  combineCanvasElements,
  base64ToBlob,
  blobToBase64,
  blobToImage,
  createModelFileName,
};
