/*
 * Checks that LazyImageComponent drops its image after an error and renders it again on the
 * window's "online" event.
 */
import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { LazyImageComponent } from "./lazy-image.component";

it("loads an image that a loss of connection stopped once the connection is back", () => {
  const fixture = TestBed.createComponent(LazyImageComponent);
  fixture.componentRef.setInput("src", "data:image/png;base64,AA");
  // Change detection has to run first, or the query would see the old template state.
  const findImage = () => {
    fixture.detectChanges();
    return (fixture.nativeElement as HTMLElement).querySelector("img");
  };
  findImage()!.dispatchEvent(new Event("error"));
  expect(findImage()).toBeNull();
  window.dispatchEvent(new Event("online"));
  expect(findImage()).not.toBeNull();
});
