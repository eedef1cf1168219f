/*
 * Checks the colour helpers through tables of input and expected output, then the looser parsing
 * of one or two colours and the errors. Some conversions go through a probe element's computed
 * style, so the tests need a DOM.
 */
import { describe, expect, it } from "vitest";
import { ColorUtils } from "./color-utils";

const { getColors, ...utils } = ColorUtils;
/**
 * Unwraps each record to its plain channel list, which keeps the expectations short.
 */
const getRgba = (colors: Parameters<typeof getColors>[0]) => getColors(colors).map((color) => color[255]);

describe("ColorUtils", () => {
  // The function patterns aren't anchored, so a whole declaration passes. Colour names, fractional
  // channels and an alpha written as 1.0 match no pattern.
  it.each([
    ["#FFF", true],
    ["#ffffff80", true],
    ["rgb(0, 0, 0)", true],
    ["hsla(10, 50%, 50%, .5)", true],
    ["color: rgb(1,2,3);", true],
    ["red", false],
    ["rgb(10.5, 0, 0)", false],
    ["rgba(0, 0, 0, 1.0)", false],
  ])("recognises %s: %s", (text, isColor) => expect(utils.isCSSColor(text)).toBe(isColor));

  // The rows are computed while the table is built, before any test runs. scaleColor picks its
  // direction from the channels: 128 beside 255 becomes 128 / 255, rounded to 0.5, while 0.5
  // beside 1 becomes 127.5, rounded to 128. Alpha passes through unscaled.
  it.each([
    [utils.toCSSColor({ r: 1, g: 0.5, b: 0 }, 1), "rgba(255, 127.5, 0, 1)"],
    [utils.convertChannels(["300", "-4", "12", "2"]), [255, 0, 12, 1]],
    [utils.convert("10,20,30,0.5"), [10, 20, 30, 0.5]],
    [utils.convert("#ff0000"), [255, 0, 0, 1]],
    [utils.convert("rebeccapurple"), [102, 51, 153, 1]],
    [utils.getComputedColor("no colour"), "rgba(0,0,0,0)"],
    [utils.hexToRgb("#abc"), [170, 187, 204]],
    [utils.hexToRgba("2472E980"), [36, 114, 233, 128 / 255]],
    [utils.rgbToHex([0.5, 0.5, 0.5], true), "#808080"],
    [utils.rgbaToHex([255, 0, 128, 0.5]), "#ff008080"],
    [utils.scaleColor([255, 0, 128]), [1, 0, 0.5]],
    [utils.scaleColor([1, 0, 0.5, 0.3]), [255, 0, 128, 0.3]],
  ])("gives %j", (result, expected) => expect(result).toEqual(expected));

  // A single colour comes back twice, as both ends of a gradient. The two rgb() texts are joined
  // into six numbers and cut in half, three for each colour.
  it("finds one or two colours in loose input", () => {
    const red = [255, 0, 0, 1];
    expect(getRgba("#ff0000")).toEqual([red, red]);
    expect(getRgba("rgb(1,2,3) rgb(4,5,6)")).toEqual([
      [1, 2, 3, 1],
      [4, 5, 6, 1],
    ]);
    expect(getRgba([255, 0, 0])).toEqual([red, red]);
    expect(getRgba([255, 0, 0, 1, 0, 0, 0, 0.5])).toEqual([red, [0, 0, 0, 0.5]]);
    expect(
      getRgba([
        [255, 0, 0],
        [0, 0, 0],
      ]),
    ).toEqual([red, [0, 0, 0, 1]]);
    expect(getRgba(["red", "black"])).toEqual([red, [0, 0, 0, 1]]);
  });

  // White has brightness 255 and black 0; their mean of 127.5 lies below the limit of 140.25, so
  // the pair counts as dark.
  it("judges the mean of a gradient", () => {
    const [white, black] = [
      [255, 255, 255],
      [0, 0, 0],
    ];
    expect([utils.isLight(white), utils.isLight(black), utils.isLight(white, black)]).toEqual([true, false, false]);
  });

  // Four digits pass isCSSColor, but hexToRgba takes only 3, 6 or 8.
  it("names what is wrong with a colour text", () => {
    expect(() => utils.hexToRgba("#abcd")).toThrow('"#abcd" is no hexadecimal colour');
  });
});
