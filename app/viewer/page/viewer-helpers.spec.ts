import { signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { UpdateNodesPaint } from "@app/engine/nodes/engine-nodes.actions";
import { PaintService } from "@app/engine/paint/paint.service";
import { SceneService } from "@app/engine/scene/scene.service";
import { Store } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { describeShown } from "./behaviours/chapter-reactions";
import { elementID } from "./element-id.pipe";
import { FrameRateSampler } from "./frame-rate-sampler";
import { KeyBindingsService } from "./help/key-bindings.service";
import { createViewLayerGroups } from "./layers/layer-groups";
import { getShortId } from "@app/engine/nodes/graph";
import { createSkinChoices, findSelectedChoice, getObjectOpacity } from "./layers/skin-themes";
import { ViewSkinVariantsComponent } from "./layers/view-skin-variants.component";

describe("the viewer's keys", () => {
  const bindings = new KeyBindingsService();
  const handle = vi.fn();
  const press = (key: string, modifiers: KeyboardEventInit = {}, target: Element = document.body) =>
    target.dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true, cancelable: true, ...modifiers }));

  beforeEach(() => handle.mockClear());
  afterEach(() => bindings.unbindAll());

  it("tell combinations apart", () => {
    const cases: [bound: string, key: string, modifiers: KeyboardEventInit, acts: boolean][] = [
      ["ctrl+z", "z", { ctrlKey: true }, true],
      ["ctrl+z", "Z", { ctrlKey: true, shiftKey: true }, false],
      ["ctrl+shift+z", "Z", { ctrlKey: true, shiftKey: true }, true],
      ["command+,", ",", { metaKey: true }, true],
      [",", ",", { ctrlKey: true }, false],
      ["R", "R", { shiftKey: true }, true],
      // Caps Lock is no Shift.
      ["R", "R", {}, false],
      ["?", "?", { shiftKey: true }, true],
      ["del", "Delete", {}, true],
    ];
    for (const [bound, key, modifiers, acts] of cases) {
      handle.mockClear();
      bindings.unbindAll();
      bindings.bind([bound], handle);
      press(key, modifiers);
      expect(handle, `${key} for ${bound}`).toHaveBeenCalledTimes(acts ? 1 : 0);
    }
  });

  it("leave alone whoever types or presses a button", () => {
    bindings.bind(["space", "k", "ctrl+enter"], handle);
    const page = document.body.appendChild(document.createElement("div"));
    page.innerHTML = `<input><button></button>`;
    const [input, button] = page.children;
    press("k", {}, input);
    press(" ", {}, button);
    expect(handle).not.toHaveBeenCalled();
    press("k", {}, button);
    press("Enter", { ctrlKey: true }, button);
    expect(handle).toHaveBeenCalledTimes(2);
    page.remove();
  });

  it("do nothing in a dialog, where the browser doesn't act on the key that saves either", () => {
    bindings.bind(["ctrl+s"], handle, { whileTyping: true });
    const dialog = document.body.appendChild(document.createElement("cdk-dialog-container"));
    expect(press("s", { ctrlKey: true }, dialog), "the browser may act").toBe(false);
    expect(handle).not.toHaveBeenCalled();
    dialog.remove();
  });
});

describe("the viewer's texts and choices", () => {
  it("announce what was shown or hidden, and nothing for both at once", () => {
    expect(describeShown({ show: false })).toBe("Object hidden");
    expect(describeShown({ show: false, patch: { a: true, b: true } })).toBe("Object shown");
    expect(describeShown({ show: false, patch: { a: true, b: false } })).toBeNull();
    expect(describeShown({ show: false, objectIds: [] })).toBeNull();
  });

  it("make ids safe and short", () => {
    expect([elementID("chapter-1.a b"), elementID(null)]).toEqual(["chapter_1_a_b", ""]);
    expect(["s1-heart", "heart", "a-b-c"].map(getShortId)).toEqual(["heart", "heart", "a"]);
  });

  it("name layers by their system, or by their place", () => {
    const groups = [
      { name: "Skeletal System", position: 0, layers: [] },
      { name: "Odd ones", position: 1, layers: [] },
    ];
    expect(createViewLayerGroups(groups).map(({ label, visible }) => [label, visible])).toEqual([
      ["skeletal system", false],
      ["Layer 2", true],
    ]);
  });

  it("find the skin that the objects wear", () => {
    const themes = [
      { title: "Light Skin", objectVariants: { "male-skin": 0 } },
      { title: "Olive Skin", objectVariants: { "male-skin": 1 } },
    ];
    const choices = createSkinChoices({ title: "Skin", themes });
    expect(choices.map(({ id, imageClass }) => [id, imageClass])).toEqual([
      ["off", ""],
      ["light", "view-skin__image--male--light"],
      ["oliveskin", ""],
    ]);
    const find = (shown: boolean, variant: number) =>
      findSelectedChoice(choices, { "male-skin": { shown, variant } } as never);
    expect([find(true, 0), find(true, 1), find(true, 2), find(false, 1)]).toEqual([1, 2, -1, 0]);
    const edge = { priority: 1, center: 0.4, edge: 1, centerBias: 0, edgeBias: 0, power: 1 };
    expect([undefined, false as const, { priority: 1, value: 0.3 }, edge].map(getObjectOpacity)).toEqual([
      1, 1, 0.3, 0.4,
    ]);
  });

  it("store the opacity of a skin that is a group for each of its parts", () => {
    const dispatch = vi.fn();
    const nodes = signal({ "male-skin": { shown: true, variant: 0 } });
    const paint = (id: string) => ({ label: id, opacity: { priority: 1, value: 0.4 } });
    TestBed.configureTestingModule({
      providers: [
        { provide: Store, useValue: { dispatch, selectSignal: () => nodes } },
        { provide: SceneService, useValue: { getLeafIds: () => ["skin", "lips"] } },
        { provide: PaintService, useValue: { getLeafObjectRecipe: paint } },
      ],
    });
    const { componentRef } = TestBed.createComponent(ViewSkinVariantsComponent);
    componentRef.setInput("schema", {
      title: "Skin",
      themes: [{ title: "Light", objectVariants: { "male-skin": 0 } }],
    });
    componentRef.instance.handleSliderChange(40, false, true);
    expect(dispatch).toHaveBeenCalledWith(
      new UpdateNodesPaint(null, null, { skin: paint("skin"), lips: paint("lips") }),
    );
  });

  it("call a device slow only after three slow samples on average", () => {
    const sample = (sampler: FrameRateSampler, rates: number[]) => {
      let now = 0;
      sampler.restart(now);
      return rates.map((rate) => {
        let isSlow = false;
        const frames = rate / 2;
        for (let frame = 1; frame <= frames; frame++) isSlow = sampler.count(now + (500 * frame) / frames);
        now += 500;
        return isSlow;
      });
    };
    expect(sample(new FrameRateSampler(), [8, 8, 14])).toEqual([false, false, false]);
    expect(sample(new FrameRateSampler(), [8, 8, 12])).toEqual([false, false, true]);
  });
});
