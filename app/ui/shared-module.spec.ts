/*
 * Renders a host whose template uses entries of SharedModule, so a list that can't be resolved
 * through the alias fails here.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { SharedModule } from "@app/ui/shared-module";
import { expect, it } from "vitest";

@Component({
  imports: [SharedModule],
  template: `<app-badge theme="blue" label="New" /><input appInput [ngModel]="'text'" />`,
})
class HostComponent {}

it("SharedModule compiles when it is imported through the path alias", async () => {
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  // Attributes don't count as text content, so the badge must have rendered its label.
  expect((fixture.nativeElement as HTMLElement).textContent).toContain("New");
});
