/*
 * Checks how a render list filters and sorts, how draw items are ordered and how a canvas gets its
 * pixel size. Plain numbers and objects stand in for render items and the canvas.
 */
import { describe, expect, it, vi } from "vitest";
import { RenderList } from "./render-list";
import { sortRenderItems, sortTransparentRenderItems, type SortableItem } from "./render-order";
import { resizeCanvas } from "./resize-canvas";

describe("RenderList", () => {
  it("filters and sorts only when asked to, and holds each member once", () => {
    const visible = new Set([3, 1, 2]);
    const sort = vi.fn((items: number[]) => items.sort());
    const list = new RenderList<number>({ filter: (item) => visible.has(item), sort });
    for (const item of [3, 1, 2, 9]) list.add(item);
    // Item 9 fails the filter yet counts in size; the second iteration reuses the sorted result,
    // hence one sort call.
    expect([[...list], [...list], list.size, sort.mock.calls.length]).toEqual([[1, 2, 3], [1, 2, 3], 4, 1]);
    visible.delete(1);
    // The list can't see the set change, so 1 stays until dirtyFilter is called.
    expect([...list]).toEqual([1, 2, 3]);
    list.dirtyFilter();
    expect([list.queued(1), ...list]).toEqual([false, 2, 3]);
    list.delete(3);
    list.add(3);
    visible.add(1);
    list.dirtyFilter();
    expect([...list]).toEqual([1, 2, 3]);
    list.delete(2);
    expect([list.filteredSize, ...list]).toEqual([2, 1, 3]);
  });
});

describe("drawing order", () => {
  const item = (program: number, array: number, depth: number, layer = 0, renderOrder = 0): SortableItem => ({
    programInfo: { id: program },
    bufferInfo: { id: array },
    vertexArrayInfo: array ? { id: array } : null,
    screenPosition: [0, 0, depth],
    layer,
    renderOrder,
  });

  it("keeps programs and vertex arrays together, nearest first", () => {
    const items = [item(2, 7, 0.1), item(1, 9, 0.9), item(1, 9, -0.5), item(1, 3, 0.99999), item(1, 9, 0.2)];
    const [a, b, c, d, e] = items;
    // Program 1 goes before 2. Within it, array 3 puts d first although it is farthest, then array
    // 9 runs by depth: −0.5, 0.2, 0.9.
    expect(sortRenderItems([...items])).toEqual([d, c, e, b, a]);
  });

  it("puts layers and render order first for see-through items", () => {
    const items = [item(1, 1, 0, 2), item(2, 2, 0, 0, 1.5), item(1, 1, 0.5, 0, -1), item(3, 3, 0, -1, 9)];
    const [a, b, c, d] = items;
    // Layer −1 puts d first despite its render order of 9; b and c share layer 0, so −1 goes
    // before 1.5.
    expect(sortTransparentRenderItems([...items])).toEqual([d, c, b, a]);
  });
});

// Each side is limited separately, and min outranks max: with min 1.5 the width is 800 × 1.5 =
// 1200, while the height needs only 900 and stays at 1000.
it.each([
  [{}, [800, 600]],
  [{ ratio: 2 }, [1600, 1200]],
  [{ ratio: 2, max: 1000 }, [1000, 1000]],
  [{ ratio: 2, max: 1000, min: 1.5 }, [1200, 1000]],
])("fits a canvas of 800 × 600 with %o", ({ ratio = 1, max = Infinity, min = 1 }: Record<string, number>, expected) => {
  const canvas = { clientWidth: 800, clientHeight: 600, width: 0, height: 0 } as HTMLCanvasElement;
  expect(resizeCanvas(canvas, ratio, max, min)).toBe(true);
  expect([canvas.width, canvas.height]).toEqual(expected);
  expect(resizeCanvas(canvas, ratio, max, min)).toBe(false);
});
