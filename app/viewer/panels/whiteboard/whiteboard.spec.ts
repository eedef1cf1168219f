/*
 * Checks the drawing by reading real canvas pixels, the label box by its arithmetic, the file
 * names by example, and the pictures by a snapshot that never arrives. The pixel tests need an
 * environment with a working 2D canvas and `DOMMatrix`. Each of them builds its own drawing, so no
 * marks carry over between tests.
 */
import { TestBed } from "@angular/core/testing";
import { defaultBackground } from "@app/core/color/background-gradient";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";
import { Actions, Store } from "@ngxs/store";
import { NEVER, of } from "rxjs";
import { describe, expect, it, vi } from "vitest";
import { WhiteboardDrawing } from "./whiteboard-drawing";
import { type LabelHandle, createLabelBox, dragHandle, getHandlePosition } from "./whiteboard-label-box";
import { WhiteboardPictures, getDrawingFileName } from "./whiteboard-pictures";

describe("whiteboard drawing", () => {
  // Starts with a 100 by 100 canvas and a red brush 10 wide. `scale` stands for the model growing
  // or shrinking in the window.
  const create = () => {
    const canvas = document.createElement("canvas");
    const drawing = new WhiteboardDrawing(canvas);
    const resize = (width: number, height: number, scale = 1) =>
      drawing.resize(width, height, new DOMMatrix().scale(scale));
    resize(100, 100);
    drawing.setColor("#ff0000");
    drawing.setBrush(10, false);
    // A canvas hands out the same 2D context each time, so this reads what the drawing painted, as
    // red, green, blue and alpha.
    const colorAt = (x: number, y: number) => [...canvas.getContext("2d")!.getImageData(x, y, 1, 1).data];
    return { drawing, resize, colorAt };
  };

  it("paints with the brush's size and colour, and erases until nothing is left", () => {
    const { drawing, colorAt } = create();
    expect(drawing.hasPaint()).toBe(false);
    drawing.dot({ x: 50, y: 50 });
    // A brush of 10 gives a dot of radius 5: 3 pixels below the centre is painted, 7 pixels below
    // is not.
    expect([colorAt(50, 53), colorAt(50, 57)]).toEqual([
      [255, 0, 0, 255],
      [0, 0, 0, 0],
    ]);
    // The eraser is wider than the dot so that its soft edge goes too; `hasPaint` would notice a
    // single faint pixel.
    drawing.setBrush(30, true);
    drawing.dot({ x: 50, y: 50 });
    expect(drawing.hasPaint()).toBe(false);
  });

  it("restores what a smaller window hid, but not what was erased or cleared", () => {
    const { drawing, resize, colorAt } = create();
    const alphas = () => [20, 80].map((place) => colorAt(place, place)[3]);
    for (const place of [20, 80]) drawing.dot({ x: place, y: place });
    resize(50, 50);
    drawing.setBrush(30, true);
    drawing.dot({ x: 20, y: 20 });
    // A size of zero leaves no pixels at all, so what shows afterwards can only come from the
    // stored marks.
    resize(0, 0);
    resize(100, 100);
    // The first dot was erased while the second, at 80, lay outside the 50 pixel canvas and comes
    // back.
    expect(alphas()).toEqual([0, 255]);
    resize(50, 50);
    // Clearing at the small size must also forget the hidden mark at 80.
    drawing.clear();
    resize(100, 100);
    expect(alphas()).toEqual([0, 0]);
  });

  it("grows with the model when the window is resized, and keeps the brush", () => {
    const { drawing, resize, colorAt } = create();
    drawing.dot({ x: 20, y: 20 });
    // At scale 2 the dot's centre moves from 20 to 40 and its radius grows from 5 to 10, so (40,
    // 48) is painted and (20, 20) is empty.
    resize(200, 60, 2);
    // The new stroke is still 10 window pixels wide: it is stored as 10 / 2 = 5 and painted at
    // double size. It therefore reaches from 15 to 25, covering 23 but not 27.
    drawing.segment({ x: 120, y: 20 }, { x: 160, y: 20 });
    const alphas = [colorAt(40, 48), colorAt(20, 20), colorAt(140, 23), colorAt(140, 27)].map(([, , , alpha]) => alpha);
    expect(alphas).toEqual([255, 0, 255, 0]);
  });
});

it("ends without a picture when the 3D view gives none", async () => {
  // `download` logs the failure it swallows, which would clutter the test output.
  vi.spyOn(console, "warn").mockReturnValue();
  TestBed.configureTestingModule({
    providers: [
      WhiteboardPictures,
      { provide: Store, useValue: { dispatch: () => of(undefined), selectSnapshot: () => defaultBackground } },
      { provide: Actions, useValue: NEVER },
      { provide: SnapshotService, useValue: { getLogoFromBackground: () => ({ logo_url: "" }) } },
    ],
  });
  const pictures = TestBed.inject(WhiteboardPictures);
  expect(await pictures.download(document.createElement("canvas"), document.body)).toBe(false);
});

describe("whiteboard label box", () => {
  // The starting size is 110 by 40, so the right edge lies at 310 and the bottom at 340.
  const box = createLabelBox({ x: 200, y: 300 });

  // The corner opposite the dragged one stays put: `corner1` at (180, 280) gives 310 - 180 = 130
  // by 340 - 280 = 60. In the last row the corner is pulled past the top left, and the box shrinks
  // to nothing there instead of flipping.
  it.each<[LabelHandle, { x: number; y: number }, object]>([
    ["corner1", { x: 180, y: 280 }, { x: 180, y: 280, width: 130, height: 60 }],
    ["corner2", { x: 330, y: 310 }, { x: 200, y: 310, width: 130, height: 30 }],
    ["corner3", { x: 250, y: 400 }, { x: 200, y: 300, width: 50, height: 100 }],
    ["corner4", { x: 210, y: 350 }, { x: 210, y: 300, width: 100, height: 50 }],
    ["translate", { x: 305, y: 270 }, { x: 250, y: 280, width: 110, height: 40 }],
    ["corner3", { x: 100, y: 100 }, { x: 200, y: 300, width: 0, height: 0 }],
  ])("follows its handle %s", (handle, to, expected) => {
    expect(dragHandle(box, handle, to)).toEqual(expected);
  });

  it("is moved by a handle above its middle", () => {
    // The middle is 200 + 110 / 2 = 255, and the handle floats 10 above the top edge.
    expect(getHandlePosition(box, "translate")).toEqual({ x: 255, y: 290 });
  });
});

it("names a drawing after its story", () => {
  expect([getDrawingFileName("My Heart Model!"), getDrawingFileName(), getDrawingFileName("心臓")]).toEqual([
    "my_heart_model_drawing.png",
    "_drawing.png",
    "_drawing.png",
  ]);
});
