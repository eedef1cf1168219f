/*
 * Checks how the controls of `EmbedForm` follow each other and what `StoredOptions` returns for
 * saved, broken and absent entries. The form tests change controls as the panel would and then
 * read `form.options`, so they exercise the subscriptions rather than single methods. The storage
 * tests write to `localStorage` and stub only the `Store`, so they rely on the clean-up after each
 * test.
 */
import { TestBed } from "@angular/core/testing";
import { AuthState } from "@app/auth/auth.state";
import { UIQuizMode } from "@app/core/view/publish.records";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { Store } from "@ngxs/store";
import { afterEach, describe, expect, it } from "vitest";
import { publishDefaults } from "../publish.state";
import { EmbedForm } from "./embed-form";
import { StoredOptions } from "./stored-options";

/**
 * Assigning onto an instance keeps the default of each field that a test doesn't name.
 */
const withOptions = (fields: Partial<WidgetOptions> = {}) => Object.assign(new WidgetOptions(), fields);
const create = (options = withOptions()) => new EmbedForm(options, publishDefaults, publishDefaults.minDimensions);

describe("EmbedForm", () => {
  it("turns the menu off with its last tool, counting only the layers that the model offers", () => {
    const form = create();
    const { options } = form.formEmbed.controls;
    options.patchValue({ uiTools: false, uiSearch: false, uiWhiteboard: false, uiHelp: false });
    // The four plain tools are off and no layer tool is offered yet, so the count is 0 although
    // `uiSkinLayers` is still true.
    expect(form.options).toMatchObject({ uiMenu: false, uiSkinLayers: true });
    form.setOfferedLayers(false, true);
    expect(form.options).toMatchObject({ uiMenu: true, uiTools: false });
    options.patchValue({ uiSkinLayers: false });
    // The menu counts the skin layers alone, while the checkbox compares both kinds, and
    // `uiVisibilityLayers` is still true.
    expect([form.options.uiMenu, form.uiLayersIndeterminate()]).toEqual([false, true]);
  });

  it("rotates by 10 degrees at first, and by the last number after a pause", () => {
    const form = create();
    const { rotate } = form.formEmbed.controls;
    // The changes build on each other: switching off leaves `rotate.value` at 25, which the last
    // step picks up.
    const rates = [{ enabled: true }, { value: 25 }, { enabled: false }, { enabled: true }].map((change) => {
      rotate.patchValue(change);
      return form.options.loadRotate;
    });
    expect(rates).toEqual([10, 25, null, 25]);
  });

  it("hides all of the interface, and resets everything but the quiz lock", () => {
    const form = create(
      withOptions({ loadRotate: 5, autoLoad: false, disableScroll: { alert: true, overlay: false } }),
    );
    expect([create().formEmbed.dirty, form.formEmbed.dirty]).toEqual([false, true]);
    form.formQuiz.controls.locked.setValue(true);
    // A number set while the quiz is locked also moves the mode to `single`; otherwise the 3 would
    // not reach `uiQuiz`.
    form.formQuiz.controls.options.controls.number.setValue(3);
    form.hideAllUI();
    expect(form.options).toMatchObject({
      uiMenu: false,
      uiInfo: false,
      uiMedia: "none",
      uiLabelList: true,
      loadRotate: 5,
    });
    form.reset();
    expect(form.options).toEqual({ ...new WidgetOptions(), uiQuiz: { mode: UIQuizMode.Locked, number: 3 } });
    expect(form.formEmbed.dirty).toBe(false);
    form.formQuiz.controls.locked.setValue(false);
    expect(form.options.uiQuiz).toEqual({});
  });

  it.each([{ dimensions: { width: 299 } }, { dimensions: { height: null } }, { aspectRatio: { width: 0 } }])(
    "is invalid with %o",
    (change) => {
      // The size type is still Responsive here, yet `dimensions` counts towards the validity of
      // the whole form.
      const { formEmbed } = create();
      formEmbed.patchValue(change as object);
      expect(formEmbed.invalid).toBe(true);
    },
  );
});

describe("StoredOptions", () => {
  afterEach(() => localStorage.clear());

  const ofTeam = withOptions({ uiNav: false, background: { colors: [1, 0, 0] } });
  function getService() {
    // Each selector other than the profile's gets the team's options.
    const selectSnapshot = (selector: unknown) => (selector === AuthState.getUserProfile ? { eid: "me" } : ofTeam);
    TestBed.configureTestingModule({ providers: [{ provide: Store, useValue: { selectSnapshot } }] });
    return TestBed.inject(StoredOptions);
  }

  it("brings the user's options back, without the quiz lock, with audio and the team's background", () => {
    const stored = getService();
    stored.writeEmbedOptions(
      withOptions({ uiInfo: false, uiAudio: false, loadRotate: 4, uiQuiz: { mode: UIQuizMode.Locked } }),
    );
    // The team's `uiNav: false` is not expected here: beside a saved entry, only the background
    // comes from the team.
    expect(stored.getWidgetOptions()).toEqual(
      withOptions({ uiInfo: false, loadRotate: 4, background: ofTeam.background }),
    );
  });

  it.each(["{", "7", '{"me":null}', '{"me":{"uiInfo":false,"timestamp":1}}', '{"you":{"uiInfo":false}}'])(
    "starts with the team's options when the storage holds %s",
    (text) => {
      localStorage.setItem("widgetOptions", text);
      expect(getService().getWidgetOptions()).toEqual({ ...ofTeam });
      expect(localStorage.getItem("widgetOptions")).not.toContain('"me"');
    },
  );
});
