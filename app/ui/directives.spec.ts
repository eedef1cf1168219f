/*
 * Runs the event fence and the application flag in one host template, and the key cap pipe on its
 * own. The host counts the clicks and Enter presses that reach the row and the button, which shows
 * what the fence lets through. Of the flagged elements, only those whose conditions hold may be
 * rendered, and their texts name the case.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it } from "vitest";
import { EventFenceDirective } from "./event-fence.directive";
import { FlagApplicationDirective } from "./flag-application.directive";
import { KbdPipe } from "./kbd.pipe";
import { NativePlatform } from "./native-platform";

@Component({
  imports: [EventFenceDirective, FlagApplicationDirective],
  template: `
    <div role="button" tabindex="0" (click)="rowClicks = rowClicks + 1" (keydown.enter)="rowKeys = rowKeys + 1">
      <span appEventFence
        ><input type="checkbox" /><button (click)="buttonClicks = buttonClicks + 1">Hide</button></span
      >
    </div>
    <i *appFlagApplication="['Studio', 'Viewer']">listed</i>
    <i *appFlagApplication="'Vond'; mode: 'exclude'">excluded</i>
    <i *appFlagApplication="'Vond'">other kind</i>
    <i *appFlagApplication="''; native: all">native only</i>
    <i *appFlagApplication="''; mode: 'exclude'; native: all">web only</i>
    <i *appFlagApplication="''; page: '/nowhere'">other page</i>
    <i *appFlagApplication="''; mode: 'Include'">unknown mode</i>
  `,
})
class HostComponent {
  /**
   * Templates see only members of their class, so the enum value needs a field.
   */
  readonly all = NativePlatform.All;
  rowClicks = 0;
  rowKeys = 0;
  buttonClicks = 0;
}

describe("directives", () => {
  const fixture = () => {
    const created = TestBed.createComponent(HostComponent);
    document.body.append(created.nativeElement);
    created.detectChanges();
    return { host: created.componentInstance, element: created.nativeElement as HTMLElement };
  };

  it("fence clicks off from the row, and let a checkbox toggle", () => {
    const { host, element } = fixture();
    const checkbox = element.querySelector("input")!;
    checkbox.click();
    const button = element.querySelector("button")!;
    button.click();
    // It must be cancelable, or `defaultPrevented` would stay false whatever the fence did.
    const enter = new KeyboardEvent("keydown", { key: "Enter", bubbles: true, cancelable: true });
    button.dispatchEvent(enter);
    // The button's own handler runs before the click bubbles to the fence, hence 1 for the button
    // and 0 for the row.
    expect([checkbox.checked, host.buttonClicks, host.rowClicks, host.rowKeys]).toEqual([true, 1, 0, 0]);
    // Enter must still press the button itself.
    expect(enter.defaultPrevented).toBe(false);
  });

  it("keep a part of a screen where its flags say so", () => {
    const texts = [...fixture().element.querySelectorAll("i")].map((element) => element.textContent);
    expect(texts).toEqual(["listed", "excluded", "web only"]);
  });

  it("turn shortcuts into key caps", () => {
    // The spaces around the plus are dropped, and `<` is escaped so that it cannot open a tag in
    // the resulting HTML.
    expect(new KbdPipe().transform("Shift + <")).toBe("<kbd>Shift</kbd><kbd>+</kbd><kbd>&lt;</kbd>");
  });
});
