/*
 * Renders the legacy column, one legacy page and the paint widget with TestBed, and checks them
 * through the DOM and the store. The column is tested inside a small host that binds its selection
 * two ways. The tests that need a store configure one first, since TestBed can't be reconfigured
 * after it has created a component. Assertions wait for the fixture to settle, or poll where the
 * widget writes with a delay.
 */
import { Component, signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { GLASS_RECIPE } from "@app/core/color/recipe-presets";
import { rootStates } from "@app/shell/start/root-states";
import { Store, provideStore } from "@ngxs/store";
import { describe, expect, it, vi } from "vitest";
import { SetColorRecipe } from "../paint/studio-paint.actions";
import { StudioPaintState } from "../paint/studio-paint.state";
import { ColumnComponent, ColumnGroupComponent } from "./column.component";
import { EditLegacyTransparencyModeComponent } from "./legacy-pages.component";
import { PaintWidgetComponent } from "./paint-widget.component";

@Component({
  imports: [ColumnComponent, ColumnGroupComponent],
  template: `
    <app-column [(selectedColumnGroup)]="selected">
      <app-column-group label="First">one</app-column-group>
      <app-column-group label="Second">two</app-column-group>
    </app-column>
  `,
})
class ColumnHostComponent {
  /**
   * Starts in lower case although the label is "Second", so the first assertion covers matching
   * that ignores case.
   */
  readonly selected = signal<string | number | null | undefined>("second");
}

describe("the legacy editor", () => {
  // Has to run before the first injection or `createComponent` of a test. The column test leaves
  // it out because its host uses no store.
  const provideStates = () =>
    TestBed.configureTestingModule({
      providers: [provideStore([...rootStates, StudioPaintState], { developmentMode: false })],
    });

  it("selects a column's group by its label in any case, and by its tab", async () => {
    const fixture = TestBed.createComponent(ColumnHostComponent);
    const host = fixture.nativeElement as HTMLElement;
    const shown = () => [...host.querySelectorAll("app-column-group")].filter((group) => group.checkVisibility());
    await fixture.whenStable();
    expect(shown().map(({ textContent }) => textContent)).toEqual(["two"]);
    host.querySelector("button")!.click();
    await fixture.whenStable();
    expect(shown().map(({ textContent }) => textContent)).toEqual(["one"]);
    // The column writes the label back in upper case, so code that reads the bound value can't
    // compare it with the label as displayed.
    expect(fixture.componentInstance.selected()).toBe("FIRST");
  });

  it("shows a studio editor as a page without tabs", async () => {
    provideStates();
    const fixture = TestBed.createComponent(EditLegacyTransparencyModeComponent);
    await fixture.whenStable();
    const host = fixture.nativeElement as HTMLElement;
    expect(host.querySelector("app-edit-transparency-mode")?.checkVisibility()).toBe(true);
    expect(host.querySelector("[appTabButton]")).toBeNull();
  });

  it("writes a slider's value and the defaults into the recipe, and keeps a fresnel opacity", async () => {
    provideStates();
    const store = TestBed.inject(Store);
    // Sets nothing but an opacity, so the note expected below can come from the fresnel opacity
    // alone, and the other parameters start out unset.
    store.dispatch(new SetColorRecipe({ opacity: GLASS_RECIPE.opacity }));
    const fixture = TestBed.createComponent(PaintWidgetComponent);
    await fixture.whenStable();
    const host = fixture.nativeElement as HTMLElement;
    expect(host.textContent).toContain("Note:");
    // The opacity slider is hidden for a fresnel opacity, which makes saturation the first slider.
    // With a uniform opacity this query would find the opacity field instead.
    const saturation = host.querySelector<HTMLInputElement>("app-slider input[type=number]")!;
    saturation.value = "50";
    saturation.dispatchEvent(new Event("input"));
    // The widget writes 300 ms after the last change, so the store is polled. The typed 50 arrives
    // as 50 / 100 = 0.5, while the untouched contrast and tint are written with their defaults.
    await vi.waitFor(() =>
      expect(store.selectSnapshot(StudioPaintState.getCurrentRecipe)).toMatchObject({
        opacity: GLASS_RECIPE.opacity,
        saturation: { value: 0.5 },
        contrast: { value: 0 },
        tintColor: { value: { r: 1, g: 1, b: 1 } },
      }),
    );
  });
});
