import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { afterEach, describe, expect, it } from "vitest";
import { DialogId } from "./dialog-id";
import { DialogService, type DialogOpenOptions } from "./dialog.service";

@Component({ template: "Text" })
class TextComponent {}

describe("DialogService", () => {
  const open = (options?: DialogOpenOptions) => {
    const dialog = TestBed.inject(DialogService).openCustom(TextComponent, { width: "480px" }, options);
    return dialog.overlayRef.getConfig();
  };

  afterEach(() => TestBed.inject(DialogService).closeAll());

  it.each([
    [undefined, true],
    [{ disablePadding: true }, false],
  ])("gives the panel its look with %j", (options, isPadded) => {
    const classes = open(options).panelClass as string[];
    expect([classes.includes("bg-white"), classes.includes("p-6")]).toEqual([true, isPadded]);
  });

  it("leaves a dialog alone that draws its own panel", () => {
    expect(open({ disableStyling: true, disablePadding: false }).panelClass).toEqual([]);
  });

  it("fills a small screen whatever width was asked for", () => {
    const small = { fullscreenBreakpoint: "(min-width: 0)" };
    expect(open(small)).toMatchObject({ width: "100vw", height: "100vh", maxWidth: "100vw" });
    expect(open({ ...small, fullscreenOnMobile: false }).width).toBe("480px");
    expect(open({ fullscreenBreakpoint: "(max-width: 1px)" }).width).toBe("480px");
  });

  it.each([
    ["Delete", true],
    ["Keep", false],
    ["Later", undefined],
  ])("answers %s with %s", async (label, answer) => {
    const dialog = TestBed.inject(DialogService).openConfirmDialog({
      data: { titleText: "Delete chapter", confirmText: "Delete", cancelText: "Keep", miscText: "Later" },
    });
    expect(TestBed.inject(DialogService).getDialogById(DialogId.ConfirmDialog)).toBe(dialog);
    await TestBed.tick();
    await new Promise((resolve) => setTimeout(resolve));
    const buttons = [...document.querySelectorAll<HTMLElement>("app-confirm-dialog button")];
    expect(buttons.map((button) => button.textContent?.trim())).toEqual(["Later", "Keep", "Delete"]);
    let result: unknown = "none";
    dialog.closed.subscribe((value) => (result = value));
    buttons.find((button) => button.textContent?.trim() === label)!.click();
    expect(result).toBe(answer);
  });
});
