/*
 * Tests panels, tabs and portals through host components that use them as a real template would.
 * `create` renders the shared host and returns a click helper that waits for rendering, so each
 * expectation sees settled output. The hosts record emitted events in arrays, which lets a test
 * check their order and number as well as the visible result. Visibility and scrolling depend on
 * real layout, so the tests need an environment that performs it.
 */
import { CdkDrag, CdkDropList } from "@angular/cdk/drag-drop";
import { Component, signal } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { describe, expect, it, vi } from "vitest";
import { PanelComponent } from "./panel.component";
import { PortalItemComponent } from "./portal-item.component";
import { PortalComponent } from "./portal.component";
import { TabComponent } from "./tab.component";
import { TabsComponent } from "./tabs.component";

/**
 * One host serves the panel, tab and portal tests. The first panel is bound to a form control, the
 * second has neither an open state nor a toggle type, and the third tab has no label.
 */
@Component({
  imports: [PanelComponent, PortalComponent, PortalItemComponent, ReactiveFormsModule, TabComponent, TabsComponent],
  template: `
    <app-panel label="Fog" toggleType="arrow" hint="Off" [formControl]="open" (opened)="opened.push($event)"
      >Body</app-panel
    >
    <app-panel class="plain" label="Always">Shown</app-panel>
    <app-tabs [activeTab]="tab()" (activeTabChange)="tabs.push($event)">
      <app-tab label="Basic"><input /></app-tab>
      <app-tab label="Advanced">Second</app-tab>
      <app-tab>Third</app-tab>
    </app-tabs>
    <app-portal #portal>
      <app-portal-item label="Lights" (itemClick)="$event.loadTemplate(deeper)" />
    </app-portal>
    <ng-template #deeper><button class="back" (click)="portal.back()">Back</button></ng-template>
  `,
})
class HostComponent {
  readonly open = new FormControl(false);
  readonly opened: boolean[] = [];
  readonly tab = signal<number | string>("advanced");
  readonly tabs: number[] = [];
}

/**
 * Ten entries of 40px make 400px of content in a 200px tab set, so the later ones can only be
 * reached by scrolling.
 */
@Component({
  imports: [CdkDrag, CdkDropList, TabComponent, TabsComponent],
  template: `
    <app-tabs scrollable style="height: 200px">
      <app-tab>
        <div cdkDropList (cdkDropListDropped)="places.push($event.currentIndex)">
          @for (entry of "0123456789"; track entry) {
            <div cdkDrag style="height: 40px">{{ entry }}</div>
          }
        </div>
      </app-tab>
    </app-tabs>
  `,
})
class SortableComponent {
  readonly places: number[] = [];
}

/**
 * Puts the host into the document, since focus and `checkVisibility` mean nothing for a detached
 * element.
 */
async function create() {
  const fixture = TestBed.createComponent(HostComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const element = fixture.nativeElement as HTMLElement;
  const click = async (selector: string) => {
    element.querySelector<HTMLElement>(selector)!.click();
    await fixture.whenStable();
  };
  return { fixture, host: fixture.componentInstance, element, click };
}

/**
 * A missing element counts as not shown, so a removed element and a hidden one give the same
 * answer.
 */
const isShown = (element: Element | null) => !!element?.checkVisibility();

describe("PanelComponent", () => {
  it("opens by its header and tells the form", async () => {
    const { fixture, host, element, click } = await create();
    const body = element.querySelector("app-panel .body");
    // The control starts as false, so the body is hidden and the hint stands in for it.
    expect([isShown(body), isShown(element.querySelector(".hint"))]).toEqual([false, true]);
    await click("app-panel .header");
    expect([isShown(body), host.open.value, host.opened]).toEqual([true, true, [true]]);
    expect(element.querySelector(".hint")).toBeNull();
    // The list grows by exactly one entry, which proves that a click on the arrow toggles once and
    // not a second time through the header.
    await click("app-panel .arrow");
    expect([isShown(body), host.opened]).toEqual([false, [true, false]]);
    // Disabling the control reaches the panel through `setDisabledState`; the body was closed
    // before this click and has to stay closed.
    host.open.disable();
    await fixture.whenStable();
    await click("app-panel .header");
    expect(isShown(body)).toBe(false);
  });

  it("shows its body when nobody says whether it is open", async () => {
    const { element, click } = await create();
    // With the toggle type left at "none" the click changes nothing, and an undefined open state
    // still shows the body.
    await click(".plain .header");
    expect(isShown(element.querySelector(".plain .body"))).toBe(true);
  });
});

describe("TabsComponent", () => {
  it("finds the active tab by its label, wraps around and keeps what was typed", async () => {
    const { fixture, host, element, click } = await create();
    const buttons = [...element.querySelectorAll<HTMLElement>("[role=tab]")];
    const getActive = () => buttons.findIndex((button) => button.getAttribute("aria-selected") === "true");
    const panels = [...element.querySelectorAll("app-tab")];
    // The value "advanced" finds the label "Advanced" at index 1, so case is ignored. The
    // unlabelled tab is named after its zero-based index, and the initial choice emits nothing.
    expect([getActive(), buttons[2].textContent?.trim(), host.tabs]).toEqual([1, "Item 2", []]);

    await click("[role=tab]");
    element.querySelector<HTMLInputElement>("app-tab input")!.value = "half a form";
    // From index 0 the left arrow wraps to index 2 and takes the focus along. The emitted list
    // holds 0 from the click and 2 from the key.
    buttons[0].dispatchEvent(new KeyboardEvent("keyup", { key: "ArrowLeft", bubbles: true }));
    await fixture.whenStable();
    expect([getActive(), document.activeElement, host.tabs]).toEqual([2, buttons[2], [0, 2]]);
    expect(panels.map(isShown)).toEqual([false, false, true]);

    buttons[2].dispatchEvent(new KeyboardEvent("keyup", { key: "ArrowRight", bubbles: true }));
    await fixture.whenStable();
    // The text survives because inactive panels are hidden, not destroyed.
    expect([getActive(), element.querySelector<HTMLInputElement>("app-tab input")!.value]).toEqual([0, "half a form"]);
    // An index beyond the three tabs leaves none active and no panel shown.
    host.tab.set(5);
    await fixture.whenStable();
    expect([getActive(), panels.some(isShown)]).toEqual([-1, false]);
  });

  it("scrolls below a dragged entry, which lands where it is dropped", async () => {
    const fixture = TestBed.createComponent(SortableComponent);
    await fixture.whenStable();
    const entries = (fixture.nativeElement as HTMLElement).querySelectorAll(".cdk-drag");
    // Aims 20px into the entry, half its height. The CDK ignores a mousedown whose `buttons` or
    // `detail` is 0, taking it for one made by a screen reader, so both are set.
    const press = (type: string, entry: Element) => {
      const { x, y } = entry.getBoundingClientRect();
      entry.dispatchEvent(
        new MouseEvent(type, { clientX: x + 20, clientY: y + 20, buttons: 1, detail: 1, bubbles: true }),
      );
    };
    press("mousedown", entries[0]);
    press("mousemove", entries[1]);
    entries[8].scrollIntoView();
    // Scroll events go out before a frame's animation callbacks, so after this wait the drop list
    // has heard of the scroll.
    await new Promise(requestAnimationFrame);
    press("mousemove", entries[7]);
    press("mouseup", entries[7]);
    // The drop is reported after the mouseup has been handled, hence the polling.
    await vi.waitFor(() => expect(fixture.componentInstance.places).toEqual([7]));
  });
});

describe("PortalComponent", () => {
  it("shows a deeper view and comes back", async () => {
    const { element, click } = await create();
    await click("app-portal-item .header");
    // The item belongs to the portal's own content, which leaves the DOM once a view is on the
    // stack.
    expect(element.querySelector("app-portal-item")).toBeNull();
    await click(".back");
    expect(element.querySelector("app-portal-item")).not.toBeNull();
  });
});
