/*
 * Checks the layout calculation with a table of areas and devices, and the driver by recording the
 * calls it sends. The driver tests look at what is sent after a sequence of settings, since the
 * driver skips what the widget already has.
 */
import { DeviceType, UIQuizMode, ViewerSizeType } from "@app/core/view/publish.records";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { afterEach, describe, expect, it, vi } from "vitest";
import { getPreviewLayout } from "./preview-layout";
import { WidgetDriver } from "./widget-driver";

const fixed = { width: 700, height: 550, type: ViewerSizeType.Fixed };
const ratio = { width: 4, height: 3, type: ViewerSizeType.Responsive };
const { Desktop, Tablet } = DeviceType;

// Row one halves the spare 700 by 550 pixels. Row two shrinks to 0.5, and its offset is half of
// 350 - 700. Row three may not shrink, so negative offsets become 0. In row four 1000 / 4 exceeds
// 300 / 3, so the height limits the widget; row five is the reverse. The tablet's scale is 597 /
// 1194, which leaves (1417 - 417) / 2 on the left.
it.each([
  [1400, 1100, Desktop, fixed, true, { scale: 1, container: { left: "350px", top: "275px" } }],
  [350, 275, Desktop, fixed, true, { scale: 0.5, container: { left: "-175px", top: "-137.5px" } }],
  [350, 275, Desktop, fixed, false, { scale: 1, container: { left: "0px", top: "0px" } }],
  [1000, 300, Desktop, ratio, true, { scale: 1, frame: { width: "auto", height: "100%" } }],
  [300, 1000, Desktop, ratio, true, { frame: { width: "100%", height: "auto" } }],
  [1417, 597, Tablet, ratio, true, { scale: 0.5, container: { left: "500px" }, frame: { width: "100%" } }],
])("lays a preview of %i by %i out for a %s", (width, height, device, dimensions, scalable, layout) => {
  // A partial match, so each row names only the values it is about.
  expect(getPreviewLayout({ width, height }, device, dimensions, scalable)).toMatchObject(layout);
});

describe("WidgetDriver", () => {
  afterEach(() => vi.useRealTimers());

  function create(isQuizModel = false) {
    const calls: [string, unknown][] = [];
    const driver = new WidgetDriver((name, params) => calls.push([name, params]), isQuizModel);
    // Empties the whole record, so the next call sees only what was sent since, and calls with
    // other prefixes are lost.
    const take = (prefix: string) => calls.splice(0).filter(([name]) => name.startsWith(prefix));
    return { driver, take };
  }

  it("sets the quiz up once for each change", () => {
    const { driver, take } = create();
    driver.setUIConfig({ uiQuiz: { mode: UIQuizMode.Locked, number: 2 } });
    driver.setUIConfig({ uiQuiz: { mode: UIQuizMode.Locked, number: 2 } });
    driver.setUIConfig({ uiQuiz: {} });
    // The second, equal quiz adds nothing. The empty one has no locked mode, so it unlocks and
    // exits.
    expect(take("quiz.")).toEqual([
      ["quiz.reset", undefined],
      ["quiz.set", { locked: true, startNumber: 2, endNumber: 2 }],
      ["quiz.enter", undefined],
      ["quiz.set", { locked: false }],
      ["quiz.exit", undefined],
    ]);
    const ofQuiz = create(true);
    ofQuiz.driver.setUIConfig(new WidgetOptions());
    // The quiz is locked here although no mode was asked for. `endNumber` is undefined, which
    // `toEqual` treats as absent.
    expect(ofQuiz.take("quiz.set")).toEqual([["quiz.set", { locked: true, startNumber: 1 }]]);
  });

  it("turns the camera at the chosen rate, without a jump after a pause", () => {
    // Frames now come only when the test advances the time.
    vi.useFakeTimers({ toFake: ["requestAnimationFrame", "cancelAnimationFrame"] });
    const { driver, take } = create();
    const turn = (loadRotate: number) => {
      driver.setUIConfig({ loadRotate });
      // Repeating the same rate must not start a second loop, which would double the sum.
      driver.setUIConfig({ loadRotate });
      vi.advanceTimersByTime(1000);
      // One second at 10 degrees per second gives slightly less than 10, because the first frame
      // only notes the time; hence the rounding.
      return Math.round(take("camera.orbit").reduce((sum, [, params]) => sum + (params as { yaw: number }).yaw, 0));
    };
    expect(turn(10)).toBe(0);
    driver.allowRotation();
    // If the time of the pause were counted, the last value would be near 20.
    expect([turn(10), turn(0), turn(10)]).toEqual([10, 0, 10]);
    driver.stop();
    expect(turn(10)).toBe(0);
  });

  it("leaves the chapters their backgrounds until another one was chosen", () => {
    const { driver, take } = create();
    const settings = { dimensions: ratio, labelsEnabled: true, labelScale: 1, scalable: true };
    const [own, chosen] = [{ colors: [0] }, { colors: [1] }];
    driver.rememberBackground(own);
    for (const backgroundColor of [null, chosen, null, null]) driver.apply({ ...settings, backgroundColor });
    // The first null sends nothing, as the model still has its own background. The null after
    // `chosen` restores it, and the last one has nothing left to replace.
    expect(take("ui.presetBackground").map(([, background]) => background)).toEqual([chosen, own]);
  });
});
