/*
 * Checks the panel and size that the dialog service gives a dialog, where the focus goes once it
 * closes, and which result each button of the confirm dialog yields. The small components here are
 * dialog content or pages that open a confirm dialog. Dialogs attach to the real document, so the
 * tests look up buttons and focus there, and `closeAll` runs after each test to keep one dialog
 * from leaking into the next.
 */
import { Component, inject, signal } from "@angular/core";
import { type ComponentFixture, TestBed } from "@angular/core/testing";
import { MatMenuModule } from "@angular/material/menu";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { DialogId } from "./dialog-id";
import { DialogService, type DialogOpenOptions } from "./dialog.service";

@Component({ template: "Text" })
class TextComponent {}

/**
 * Two menu levels, so that finding the lasting button takes two steps: from "Delete" to "More",
 * then from "More" to "File".
 */
@Component({
  imports: [MatMenuModule],
  template: `<button [matMenuTriggerFor]="menu">File</button>
    <mat-menu #menu><button mat-menu-item [matMenuTriggerFor]="submenu">More</button></mat-menu>
    <mat-menu #submenu><button mat-menu-item (click)="dialogs.openConfirmDialog()">Delete</button></mat-menu>`,
})
class MenuComponent {
  protected readonly dialogs = inject(DialogService);
}

@Component({
  template: `<section [attr.aria-busy]="loading()">
      @if (!loading()) {
        <ul>
          @for (name of names(); track name) {
            <li>
              <input [value]="name" />
              <button [disabled]="disabled()" (click)="remove(name)">{{ name }}</button>
            </li>
          }
        </ul>
      }
    </section>
    <button>Add</button>`,
})
class ListComponent {
  private readonly dialogs = inject(DialogService);
  readonly names = signal(["Hand", "Foot", "Knee"]);
  readonly loading = signal(false);
  readonly disabled = signal(false);
  /**
   * Holds the removals back until a test runs them, so that a row can vanish long after its dialog
   * has closed.
   */
  readonly answers: (() => void)[] = [];

  protected remove(removed: string): void {
    // The result is not looked at: whichever way the dialog closes, a removal is queued.
    this.dialogs.openConfirmDialog().closed.subscribe(() => {
      this.answers.push(() => this.names.update((names) => names.filter((name) => name !== removed)));
    });
  }
}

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
    // `disableStyling` outweighs the padding option: the class list is empty although padding is
    // not disabled.
    expect(open({ disableStyling: true, disablePadding: false }).panelClass).toEqual([]);
  });

  it("fills a small screen whatever width was asked for", () => {
    // This query matches a window of any width, so the test does not depend on the browser's size;
    // `(max-width: 1px)` below stands for the opposite case.
    const small = { fullscreenBreakpoint: "(min-width: 0)" };
    expect(open(small)).toMatchObject({ width: "100vw", height: "100vh", maxWidth: "100vw" });
    expect(open({ ...small, fullscreenOnMobile: false }).width).toBe("480px");
    expect(open({ fullscreenBreakpoint: "(max-width: 1px)" }).width).toBe("480px");
  });

  it("gives the focus back to the button of the menu whose entry has opened the dialog", async () => {
    const fixture = TestBed.createComponent(MenuComponent);
    await fixture.whenStable();
    const press = async (text: string) => {
      const found = () =>
        [...document.querySelectorAll("button")].find(({ textContent }) => textContent.trim() === text);
      // Menus and dialogs render with a delay, so the button is polled for before it is pressed.
      // The focus is set by hand because `click()` does not move it, and the service takes the
      // focused element as the opener.
      await expect.poll(found).toBeTruthy();
      found()!.focus();
      found()!.click();
      await fixture.whenStable();
    };
    await press("File");
    await press("More");
    await press("Delete");
    await expect.poll(() => document.activeElement?.textContent.trim()).toBe("Confirm");
    // The menu must be gone before "Cancel" is pressed; otherwise the pressed entry might still be
    // there to take the focus back.
    await expect.poll(() => document.querySelector("[role=menu]")).toBeNull();
    await press("Cancel");
    expect(document.activeElement?.textContent).toBe("File");
  });

  describe("whose opener is removed afterwards, however late,", () => {
    let fixture: ComponentFixture<ListComponent>;
    // Browsers fall back to the body when the focused element goes away, so the body counts as no
    // focus.
    const focused = () =>
      document.activeElement === document.body ? "none" : document.activeElement?.textContent.trim();
    // Opens the dialog from a row's button and confirms it. The row is still there at that point,
    // so the focus must first return to its own button; `press` runs just before the confirming
    // click.
    const remove = async (name: string, press = () => {}) => {
      const element = fixture.nativeElement as HTMLElement;
      const button = [...element.querySelectorAll("button")].find(({ textContent }) => textContent === name)!;
      button.focus();
      button.click();
      await expect.poll(focused).toBe("Confirm");
      press();
      (document.activeElement as HTMLElement).click();
      await fixture.whenStable();
      expect(focused()).toBe(name);
    };
    const answer = async () => {
      // Runs the oldest queued removal; without an earlier `remove` there is none and the call
      // throws.
      fixture.componentInstance.answers.shift()!();
      await fixture.whenStable();
    };

    beforeEach(async () => {
      fixture = TestBed.createComponent(ListComponent);
      await fixture.whenStable();
    });

    // From Hand, Foot, Knee: without Foot the focus goes on to Knee, without Knee back to Hand,
    // and without Hand to "Add", the last button left. The text fields beside the names are passed
    // over.
    it("gives the focus to the nearest neighbour that is no text field", async () => {
      await remove("Foot");
      await answer();
      expect(focused()).toBe("Knee");
      await remove("Knee");
      await answer();
      expect(focused()).toBe("Hand");
      await remove("Hand");
      await answer();
      expect(focused()).toBe("Add");
    });

    it("waits for a list that is loaded anew", async () => {
      const { loading } = fixture.componentInstance;
      await remove("Foot");
      loading.set(true);
      await answer();
      // The whole list is out of the document while loading. "Add" is still there, but must not
      // take the focus in the meantime.
      expect(focused()).toBe("none");
      loading.set(false);
      await fixture.whenStable();
      expect(focused()).toBe("Knee");
    });

    it("leaves the focus alone after a click", async () => {
      // The Angular CDK takes a mousedown whose `buttons` or `detail` is 0 for one made by a
      // screen reader; with 1 in both, it counts as a real mouse press.
      const init = { bubbles: true, buttons: 1, detail: 1 };
      await remove("Foot", () => document.activeElement!.dispatchEvent(new MouseEvent("mousedown", init)));
      await answer();
      expect(focused()).toBe("none");
    });

    it("leaves the focus alone when the opener is only disabled", async () => {
      const { disabled, names } = fixture.componentInstance;
      await remove("Foot");
      disabled.set(true);
      await expect.poll(focused).toBe("none");
      // Changes the list while the opener is disabled but still present, since a change nearby
      // must not be mistaken for its removal.
      names.update((all) => [...all, "Toe"]);
      await fixture.whenStable();
      expect(focused()).toBe("none");
    });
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
    // A starting value that no button yields: "Later" closes with undefined, which could otherwise
    // not be told from a dialog that never closed.
    let result: unknown = "none";
    dialog.closed.subscribe((value) => (result = value));
    buttons.find((button) => button.textContent?.trim() === label)!.click();
    expect(result).toBe(answer);
  });
});
