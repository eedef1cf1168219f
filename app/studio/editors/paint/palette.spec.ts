/*
 * Checks how palettes survive files, local storage and a second tab, and how paint gets its title.
 * The file, list and title tests call plain functions directly, while the two service tests set up
 * a TestBed with an NGXS store holding StudioPaintState. One of these plays the other tab by
 * writing to StorageService behind the store's back; the other replaces storage writes and
 * messages with spies.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { MessageService } from "@app/core/events/message.service";
import { StorageService } from "@app/core/storage/storage.service";
import { provideStore } from "@ngxs/store";
import { describe, expect, it, vi } from "vitest";
import { mergeRecipe } from "@app/core/color/paint-recipe";
import { BLUE_RECIPE, GLASS_RECIPE, ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import {
  type Palette,
  createPalette,
  parsePalette,
  readRecipe,
  readStoredList,
  readStoredPalette,
  serializePalette,
} from "./palette";
import { StudioPaintPaletteService } from "./studio-paint-palette.service";
import { StudioPaintState } from "./studio-paint.state";
import { getRecipeTitle, withoutStaleLabel } from "./recipe-texts";

describe("palette files", () => {
  it("are imported unchanged, with a new id", () => {
    const palette = createPalette("Skin", [GLASS_RECIPE, { ...BLUE_RECIPE, label: "Vein" }]);
    const imported = parsePalette(serializePalette(palette));
    // The id is the one field that may differ: serializePalette leaves it out and createPalette
    // generates a new one.
    expect(imported).toEqual({ ...palette, id: imported.id });
    expect(imported.id).not.toBe(palette.id);
  });

  it("may hold compact recipes, which get legacy priorities, and may lack label or recipes", () => {
    // The compact saturation of -100 becomes the fraction -1, and the tint's bare triple becomes
    // an r, g, b record.
    expect(parsePalette('{"recipes":[{"tintColor":[1,0.8,0.7],"saturation":-100}]}')).toMatchObject({
      label: "",
      recipes: [
        { tintColor: { priority: 2, value: { r: 1, g: 0.8, b: 0.7 } }, saturation: { priority: 3, value: -1 } },
      ],
    });
    expect(parsePalette('{"label":"Skin"}')).toMatchObject({ label: "Skin", recipes: [] });
  });

  // The empty text already fails in JSON.parse. Null recipes are refused although missing ones are
  // allowed, because the default in parsePalette replaces only undefined, so null reaches the list
  // check.
  it.each([
    "",
    "null",
    "[]",
    '{"recipes":{}}',
    '{"recipes":null}',
    '{"recipes":[null]}',
    '{"recipes":[{"opacity":"half"}]}',
    '{"recipes":[{"opacity":null}]}',
    '{"recipes":[{"tintColor":{}}]}',
    '{"recipes":[{"tintColor":0.5}]}',
    '{"recipes":[{"opacity":[1,2]}]}',
  ])("refuses %j", (text) => expect(() => parsePalette(text)).toThrow());
});

it("skips only the invalid entries of a stored palette list", () => {
  expect(readStoredList("not a list", readRecipe)).toEqual([]);
  // The null entry is dropped as a whole, but the palette loses only its first recipe:
  // readStoredPalette reads its recipes with a readStoredList of their own, so that error never
  // reaches the outer list.
  const stored = [null, { id: "p", label: "Mine", recipes: [{ opacity: true }, GLASS_RECIPE] }];
  expect(readStoredList(stored, readStoredPalette)).toEqual([{ id: "p", label: "Mine", recipes: [GLASS_RECIPE] }]);
});

it("keeps the palettes and recent colours that another tab has stored", async () => {
  TestBed.configureTestingModule({ providers: [provideStore([StudioPaintState]), provideHttpClient()] });
  const [storage, service] = [TestBed.inject(StorageService), TestBed.inject(StudioPaintPaletteService)];
  const [first, second, third] = ["a", "b", "c"].map((id) => createPalette(id, [BLUE_RECIPE], id));
  await service.createCustomPalette(first);
  // Plays the other tab: storage now holds b, which this service's state has not seen.
  storage.setLocalItem(LocalStorageKey.PaintPalettes, [first, second]);
  await service.createCustomPalette(third);
  await service.updateCustomPalette({ ...first, label: "A" });
  await service.deleteCustomPalette("c");
  // b is still there because create, update and delete each read storage again before they write.
  expect(storage.getLocalJSON(LocalStorageKey.PaintPalettes)).toMatchObject([{ label: "A" }, { label: "b" }]);
  storage.setLocalItem(LocalStorageKey.PaintPalettes, [{ ...first, recipes: [BLUE_RECIPE, GLASS_RECIPE] }]);
  // Answers the dialog as if the user had confirmed the palette unchanged.
  vi.spyOn(service, "openEditPaletteDialog").mockImplementation(({ palette }) => Promise.resolve(palette));
  // Passes the old copy of a with its one recipe, while the stored one has two by now. The
  // expected length is 2 + 1 = 3; building on the old copy would give 2.
  await service.addRecipeToCustomPalette(BLUE_RECIPE, first);
  expect(storage.getLocalJSON<Palette[]>(LocalStorageKey.PaintPalettes)?.[0].recipes).toHaveLength(3);
  storage.removeLocalItem(LocalStorageKey.PaintPalettes);

  storage.setLocalItem(LocalStorageKey.RecentRecipes, [BLUE_RECIPE]);
  service.addToRecentRecipes(GLASS_RECIPE);
  expect(storage.getLocalJSON(LocalStorageKey.RecentRecipes)).toEqual([GLASS_RECIPE, BLUE_RECIPE]);
  storage.removeLocalItem(LocalStorageKey.RecentRecipes);
});

it("says what was done to a palette only if the browser stores it", async () => {
  TestBed.configureTestingModule({ providers: [provideStore([StudioPaintState]), provideHttpClient()] });
  const service = TestBed.inject(StudioPaintPaletteService);
  const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
  const store = vi.spyOn(TestBed.inject(StorageService), "setLocalItem");
  // In the first round the write fails, so the warning appears and reportStored stays silent. In
  // the second it succeeds and only "Done" is shown.
  for (const isStored of [false, true]) {
    store.mockReturnValue(isStored);
    await service.createCustomPalette(createPalette("Mine", [], "mine"));
    await service.reportStored("Done");
  }
  // Creating doesn't look for duplicate ids, so both palettes called "mine" count. The first
  // survives because a failed write keeps the service from reloading the list from storage, where
  // it is missing.
  expect(service.customPalettes()).toHaveLength(2);
  expect(show.mock.calls).toEqual([[expect.stringContaining("is lost when you leave this model")], ["Done"]]);
});

/**
 * Colour channels run from 0 to 1.
 */
const [black, white] = [0, 1].map((level) => ({ r: level, g: level, b: level }));

it.each([
  [GLASS_RECIPE, "Glass"],
  [{}, "#FFFFFF"],
  [mergeRecipe(ORIGINAL_RECIPE, BLUE_RECIPE), "#6D87F7"],
  [
    { tintColor: { priority: 3, center: black, edge: white, centerBias: 1, edgeBias: 0, power: 1 } },
    "#000000 |  #FFFFFF",
  ],
])("paint %# is named after its preset or its colour", (paint, title) => {
  // getRecipeTitle prefers any label, so a stale one has to be removed first for the merged blue
  // paint to be named after its tint.
  expect(getRecipeTitle(withoutStaleLabel(paint))).toBe(title);
});
