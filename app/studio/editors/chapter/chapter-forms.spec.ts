/*
 * Checks the conversions between stored records and form values for backgrounds and
 * post-processing effects, calling them as plain functions without a component or store. Table
 * rows cover the ordinary cases together with empty, out-of-range and one-colour input.
 */
import { describe, expect, it } from "vitest";
import { type BackgroundGradient, defaultBackground, transparentBackground } from "@app/core/color/background-gradient";
import {
  type BackgroundFormValue,
  backgroundToForm,
  distinctBackgrounds,
  formToBackgroundColor,
} from "./background-form";
import {
  PostProcessingEffect,
  buildEffectList,
  createEffect,
  createFogEffect,
  readEffects,
} from "./post-processing-form";

describe("backgrounds", () => {
  // Two colours of four numbers each: three channels up to 255, then the alpha. The later tables
  // vary this gradient.
  const radial: BackgroundGradient = {
    colors: [255, 0, 0, 1, 0, 0, 255, 1],
    gradientType: "radial",
    colorStops: [10, 90],
  };

  // One alpha of 0 is not enough to count as transparent, as the fourth row shows. In the last row
  // a single colour fills both fields and turns a radial gradient into "solid".
  it.each<[BackgroundGradient, Partial<BackgroundFormValue>]>([
    [defaultBackground, { type: "solid", color1: "#f5f5f5", stop1: 0, stop2: 100 }],
    [transparentBackground, { type: "transparent" }],
    [radial, { type: "radial", color1: "#ff0000", color2: "#0000ff", stop1: 10 }],
    [{ ...radial, colors: radial.colors.with(3, 0) }, { type: "radial" }],
    [
      { ...radial, colors: [0, 255, 0, 1] },
      { type: "solid", color2: "#00ff00" },
    ],
  ])("background %# fills the form", (background, fields) =>
    expect(backgroundToForm(background)).toMatchObject(fields),
  );

  // Each change is laid over the form of the radial gradient. An empty colour is accepted for a
  // transparent background, which needs no fields, but refused for a gradient.
  it.each<[Partial<BackgroundFormValue>, BackgroundGradient | undefined]>([
    [{}, radial],
    [{ type: "solid" }, { ...radial, gradientType: "linear", colors: [255, 0, 0, 1, 255, 0, 0, 1] }],
    [{ type: "transparent", color1: "" }, transparentBackground],
    [{ color2: "#010101" }, { ...radial, colors: [255, 0, 0, 1, 0, 0, 0, 1] }],
    [{ color2: "" }, undefined],
    [{ stop1: null }, undefined],
    [{ stop2: 101 }, undefined],
  ])("the change %j is applied or refused", (change, background) => {
    expect(formToBackgroundColor({ ...backgroundToForm(radial), ...change })).toEqual(background);
  });

  // The spread copy is a different object with equal content, so comparing by identity would list
  // it twice.
  it("already used by the story are listed once", () => {
    expect(distinctBackgrounds([radial, undefined, defaultBackground, { ...radial }])).toEqual([
      radial,
      defaultBackground,
    ]);
  });
});

describe("post-processing", () => {
  const blur = createEffect(PostProcessingEffect.Blur);

  // Rows hold the stored kinds, the edited effects and the expected order. "fxaa" closes a list
  // that has other effects and vanishes when it would stand alone.
  it.each([
    [[], [blur], ["blur", "fxaa"]],
    [["blur", "fxaa"], [], []],
    [["fxaa", "bloom", "dof", "sao"], [blur], ["sao", "blur", "dof", "bloom", "fxaa"]],
  ])("turns the stored effects %j into an ordered list", (stored, edited, kinds) => {
    // The leading null checks that an empty stored entry is skipped.
    const records = readEffects([null, ...stored.map((effect) => ({ effect }))]);
    expect(buildEffectList(records, edited).map(({ effect }) => effect)).toEqual(kinds);
  });

  // A 0 counts as a filled field, so "fog.max" keeps it, while null falls back to the default.
  // Keys that fog doesn't know, such as "other", are left out.
  it("keeps the parameters that have no control, and takes defaults for empty fields", () => {
    expect(buildEffectList([{ effect: "dof", focusEnd: 9 }], [])[0]).toEqual({
      effect: "dof",
      focusStart: 0,
      focusEnd: 9,
      blur: 0.5,
    });
    expect(createFogEffect({ "fog.end": null, "fog.max": 0, other: 1 })).toEqual({
      ...createFogEffect({}),
      "fog.max": 0,
    });
  });
});
