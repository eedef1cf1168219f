/*
 * Tests the picture helpers together with the parts that show, address and store pictures:
 * swatches, the thumbnail view, ThumbnailUrls and ImagesService. Canvases drawn on the spot serve
 * as input, and pixels, sizes or data URLs are read back from the results. Uploads go to Angular's
 * HTTP testing backend, so the tests answer them themselves. Loading and encoding pictures is
 * asynchronous, hence the polling.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { ImagesService } from "@app/core/http/images.service";
import { ThumbnailUrls } from "@app/core/http/thumbnail-urls";
import { GLASS_RECIPE, ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { firstValueFrom } from "rxjs";
import { describe, expect, it } from "vitest";
import { ImageUtils } from "./image-utils";
import { getSwatchCss } from "../color-picker/swatch-background";
import { ThumbnailViewComponent } from "./thumbnail-view.component";

/**
 * Only the left half is painted; the right half stays transparent, so alpha tells which part of
 * the source a pixel came from.
 */
function createCanvas(width: number, height: number, color = "red"): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d")!;
  context.fillStyle = color;
  context.fillRect(0, 0, width / 2, height);
  return canvas;
}

describe("ImageUtils", () => {
  // Equal titles are used once, and a dot before the extension is dropped. A title without a
  // letter from a to z or a digit falls back to "model".
  it.each([
    [["Heart", "Heart", "jpg"], "heart.jpg"],
    [["Heart", "Left Ventricle", ".png"], "heart_left_ventricle.png"],
    [[undefined, "Señal", ".png"], "seal.png"],
    [["心臓", undefined, "png"], "model.png"],
    [["Heart", undefined, "png", "2"], "heart_2.png"],
  ] as [Parameters<typeof ImageUtils.createModelFileName>, string][])("names %j", (titles, name) => {
    expect(ImageUtils.createModelFileName(...titles)).toBe(name);
  });

  it("lays surfaces over each other and cuts them from their middle", () => {
    // The result takes the largest width and the largest height, even though no single surface has
    // both.
    const combined = ImageUtils.combineCanvasElements([createCanvas(400, 300), createCanvas(200, 500)]);
    expect([combined.width, combined.height]).toEqual([400, 500]);
    // A square cut from 400 × 100 is 100 wide and starts at 150. The paint ends at 200, the middle
    // of the cut, so x = 10 is opaque and x = 90 is not.
    const cut = ImageUtils.fitCanvas(createCanvas(400, 100), 100, 100);
    const getAlpha = (x: number) => cut.getContext("2d")!.getImageData(x, 50, 1, 1).data[3];
    expect([getAlpha(10), getAlpha(90)]).toEqual([255, 0]);
  });

  it("draws an element of the page, on white or see-through", async () => {
    const element = document.createElement("div");
    element.style.cssText = "width: 40px; height: 20px";
    document.body.append(element);
    // The element has no background of its own, so the alpha shows whether white was laid beneath
    // it. The size confirms one canvas pixel for each CSS pixel.
    const getAlpha = async (transparent: boolean) => {
      const canvas = await ImageUtils.elementToCanvas(element, transparent);
      return [canvas.width, canvas.height, canvas.getContext("2d")!.getImageData(5, 5, 1, 1).data[3]];
    };
    expect([await getAlpha(false), await getAlpha(true)]).toEqual([
      [40, 20, 255],
      [40, 20, 0],
    ]);
  });

  it("turns pictures into text and back", async () => {
    const blob = await firstValueFrom(ImageUtils.canvasToBlob(createCanvas(4, 4), "image/png"));
    const text = await firstValueFrom(ImageUtils.blobToBase64(blob));
    // The text is a whole data URL; base64ToBlob skips everything up to the comma.
    const image = await ImageUtils.blobToImage(ImageUtils.base64ToBlob(text, "image/png"));
    expect(image.naturalWidth).toBe(4);
    await expect(ImageUtils.blobToImage(new Blob(["x"]))).rejects.toThrow("Failed to load image from blob");
  });
});

describe("swatches", () => {
  // Color parts run from 0 to 1 here, so r = 1 becomes 255 in the CSS.
  const tint = { priority: 3, value: { r: 1, g: 0, b: 0 } };

  // The comparison uses toEqual, which accepts a matcher such as stringContaining beside plain
  // strings. In the last case, opacity 0 at the center and 1 at the edge become the two ends of a
  // gradient.
  it.each([
    ["#fff", "#fff"],
    [ORIGINAL_RECIPE, "white"],
    [GLASS_RECIPE, expect.stringContaining("rgba(240, 240, 240, 0.5)")],
    [{ tintColor: tint }, "rgba(255, 0, 0, 1)"],
    [
      { tintColor: tint, opacity: { priority: 1, center: 0, edge: 1, centerBias: 0, edgeBias: 0, power: 1 } },
      "radial-gradient(rgba(255, 0, 0, 0), rgba(255, 0, 0, 1))",
    ],
  ])("draw %j", (color, css) => expect(getSwatchCss(color)).toEqual(css));
});

it("a thumbnail that can't be loaded gives way to the placeholder, not to the picture before", async () => {
  const fixture = TestBed.createComponent(ThumbnailViewComponent);
  const { style } = (fixture.nativeElement as HTMLElement).querySelector<HTMLElement>(".box")!;
  const show = (snapshot: string) => fixture.componentRef.setInput("thumbnail", { snapshot });
  show(createCanvas(8, 6).toDataURL());
  // The first picture has to be visible before it is replaced; otherwise the empty background at
  // the end would prove nothing.
  await expect.poll(() => style.backgroundImage).toContain("data:");
  show("data:image/png;base64,AAAA");
  await expect.poll(() => style.backgroundImage).toBe("");
});

describe("chapter pictures", () => {
  const picture = () => createCanvas(8, 6).toDataURL();
  // Has to run before anything else is injected, because TestBed can't be configured once its
  // injector is in use.
  const getImagesService = () => {
    TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
    return TestBed.inject(ImagesService);
  };

  it("lie under the story's path unless the chapter names them", () => {
    const urls = { small: "/s.png", large: "/l.png" };
    const id = "chapter-1";
    // The id decides the folder: "abc" leads to bookmarks, while "a/heart.json" leads to modules
    // and loses its extension.
    const getUrl = (storyId: string) => ThumbnailUrls.getChapterThumbnail({ id }, storyId).urls?.small;
    expect(getUrl("abc")).toBe("/thumbs/bookmarks/abc/small/chapters/chapter-1.jpg");
    expect(getUrl("a/heart.json")).toBe("/thumbs/modules/a/heart/small/chapters/chapter-1.jpg");
    expect(ThumbnailUrls.getChapterThumbnail({ id, thumbnails: urls }, "abc")).toMatchObject({ legacy: false, urls });
    const imagesService = getImagesService();
    expect(imagesService.getIndexThumbnail("a/b")).toBe("thumbs/modules/a/b/large/index.jpg");
    expect(imagesService.getIndexThumbnail("../../ws/user/sign/out?a")).toBe("");
  });

  it("are drawn anew, and a missing one holds nothing back", async () => {
    const chapters = [
      { id: "a", thumbnails: { large: picture() } },
      { id: "b", thumbnails: { large: "data:image/png;base64,AAAA" } },
    ];
    const imagesService = getImagesService();
    // Without the last argument these chapters yield nothing. With true, "a" gets a blob URL, and
    // "b", whose picture can't be loaded, is left out.
    expect(await firstValueFrom(imagesService.generateFreshChapterImages(chapters, "s"))).toEqual([]);
    const fresh = await firstValueFrom(imagesService.generateFreshChapterImages(chapters, "s", true));
    expect(fresh.map(({ chapterId, snapshot }) => [chapterId, snapshot?.slice(0, 5)])).toEqual([["a", "blob:"]]);
  });

  it("are uploaded, and a failed one doesn't stop the save", async () => {
    const imagesService = getImagesService();
    const http = TestBed.inject(HttpTestingController);
    // The save starts first, since its request goes out only after the picture has been processed.
    // match() takes the requests it finds off the backend's list, so each is answered once, and
    // the poll ends when exactly one was.
    const upload = async (answer: (request: ReturnType<typeof http.expectOne>) => void) => {
      const saved = firstValueFrom(imagesService.saveNewChapterImage("a", picture()));
      await expect.poll(() => http.match("/ws/media/images/upload").map(answer).length, { timeout: 4000 }).toBe(1);
      return saved;
    };
    const uris = { small: "/s.jpg", large: "/l.jpg" };
    expect(await upload((request) => request.flush({ uris }))).toEqual({ chapterId: "a", uris });
    expect(await upload((request) => request.flush("", { status: 500, statusText: "Error" }))).toBeNull();
    // A picture that can't be loaded settles as null although no request is answered here.
    expect(await firstValueFrom(imagesService.saveNewChapterImage("a", "data:image/png;base64,AAAA"))).toBeNull();
  });
});
