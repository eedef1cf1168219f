/*
 * Takes a real router with PageReuseStrategy through three navigations and compares, after each,
 * the URL and whether the component is still the first instance.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { RouteReuseStrategy, Router, type Routes, provideRouter } from "@angular/router";
import { RouterTestingHarness } from "@angular/router/testing";
import { expect, it } from "vitest";
import { PageReuseStrategy } from "./page-reuse.strategy";

@Component({ template: "" })
class PageComponent {}

it("creates a page anew, past its leave guard, only where its route says so", async () => {
  // One answer for each run of the leave guard: the first attempt at id 2 is refused, the second
  // allowed. A change of lang must not run the guard, or it would use up the refusal.
  const answers = [false, true];
  const routes: Routes = [
    {
      path: "",
      component: PageComponent,
      canDeactivate: [() => answers.shift()!],
      // Looks at the id alone: from 1 to 1 with another lang gives false and keeps the page, from
      // 1 to 2 gives true.
      runGuardsAndResolvers: ({ queryParams: from }, { queryParams: to }) => from["id"] !== to["id"],
    },
  ];
  TestBed.configureTestingModule({
    providers: [provideRouter(routes), { provide: RouteReuseStrategy, useExisting: PageReuseStrategy }],
  });
  const harness = await RouterTestingHarness.create("/?id=1");
  const first = harness.routeDebugElement!.componentInstance as PageComponent;
  const open = async (url: string) => {
    await harness.navigateByUrl(url);
    return [TestBed.inject(Router).url, harness.routeDebugElement!.componentInstance === first];
  };
  expect(await open("/?id=1&lang=de")).toEqual(["/?id=1&lang=de", true]);
  expect(await open("/?id=2")).toEqual(["/?id=1&lang=de", true]);
  expect(await open("/?id=2")).toEqual(["/?id=2", false]);
});
