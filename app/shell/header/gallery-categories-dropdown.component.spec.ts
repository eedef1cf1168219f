import { signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { Store } from "@ngxs/store";
import { expect, it } from "vitest";
import { GalleryCategoriesDropdownComponent } from "./gallery-categories-dropdown.component";

it("tells a click on an entry or heading from one beside them, which leaves the menu open", () => {
  // Selected signals hold undefined; the snapshot supplies the user's language.
  const store = { selectSignal: () => signal(undefined), selectSnapshot: () => "en" };
  TestBed.configureTestingModule({ providers: [provideRouter([]), { provide: Store, useValue: store }] });
  const fixture = TestBed.createComponent(GalleryCategoriesDropdownComponent);
  fixture.detectChanges();
  const menu = fixture.nativeElement as HTMLElement;
  const reports: boolean[] = [];
  fixture.componentInstance.menuClicked.subscribe((isBeside) => reports.push(isBeside));

  const { left, top } = menu.getBoundingClientRect();
  // This needs real layout: 2px in from the corner lies within the host's own padding (`p-5`), so
  // the host itself is hit.
  (document.elementFromPoint(left + 2, top + 2) as HTMLElement).click();
  menu.querySelector("h2")!.click();
  expect(reports).toEqual([true, false]);
});
