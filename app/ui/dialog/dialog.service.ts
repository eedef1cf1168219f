import { Dialog, type DialogConfig, type DialogRef } from "@angular/cdk/dialog";
import { OverlayContainer } from "@angular/cdk/overlay";
import type { ComponentType } from "@angular/cdk/portal";
import { Injectable, inject } from "@angular/core";
import { isTouchDevice } from "@app/core/environment/device";
import { CoverHistory } from "@app/core/view/cover-history";
import { firstValueFrom } from "rxjs";
import { FocusKeeper } from "../focus-keeper";
import { ConfirmDialogComponent, type ConfirmDialogSettings } from "./confirm-dialog.component";
import { DialogId } from "./dialog-id";

export interface DialogOpenOptions {
  /** On a small screen the dialog fills the window, whatever size the caller gave. */
  fullscreenOnMobile?: boolean;
  /** The media query of a small screen. */
  fullscreenBreakpoint?: string;
  disablePadding?: boolean;
  /** The dialog draws its own panel. */
  disableStyling?: boolean;
}

const defaultOptions: Required<DialogOpenOptions> = {
  fullscreenOnMobile: true,
  fullscreenBreakpoint: "(max-width: 599px)",
  disablePadding: false,
  disableStyling: false,
};

/** A white panel needs the light theme's text colours, also over a dark page. */
const panelLook = ["theme-light", "mx-5", "bg-white", "rounded", "flex", "flex-col", "overflow-y-auto"];
const fullscreen = { width: "100vw", maxWidth: "100vw", height: "100vh", maxHeight: "100vh" };

/** Size of a dialog that holds a whole screen, such as a gallery. */
export const LARGE_DIALOG = { width: "90vw", maxWidth: "90vw", height: "90vh" };

/** Opens every modal dialog of the application: standard panel, full screen on small screens. */
@Injectable({ providedIn: "root" })
export class DialogService {
  private readonly dialog = inject(Dialog);
  private readonly overlayContainer = inject(OverlayContainer);
  private readonly coverHistory = inject(CoverHistory);
  private readonly focusKeeper = inject(FocusKeeper);

  /** The element that holds whatever floats over the page: dialogs, menus, tooltips. */
  get layer(): HTMLElement {
    return this.overlayContainer.getContainerElement();
  }

  get isMobile(): boolean {
    return window.innerWidth <= 959;
  }

  get openDialogs(): readonly DialogRef<unknown, unknown>[] {
    return this.dialog.openDialogs;
  }

  openCustom<Result = unknown, Data = unknown, Component = unknown>(
    component: ComponentType<Component>,
    config: DialogConfig<Data, DialogRef<Result, Component>> = {},
    options: DialogOpenOptions = {},
  ): DialogRef<Result, Component> {
    const settings = { ...defaultOptions, ...options };
    const isSmallScreen = window.matchMedia(settings.fullscreenBreakpoint).matches;
    const focused = document.activeElement as HTMLElement;
    const opener =
      config.restoreFocus instanceof HTMLElement ? config.restoreFocus : (findMenuButton(focused) ?? focused);
    const keepFocus = this.focusKeeper.prepare(opener);
    const dialog = this.dialog.open<Result, Data, Component>(component, {
      panelClass: getPanelClass(settings),
      restoreFocus: opener,
      ...config,
      ...(isSmallScreen && settings.fullscreenOnMobile ? fullscreen : {}),
    });
    dialog.closed.subscribe(keepFocus);
    // People leave a dialog by going back where it takes the whole width, like a page, and on phones also where not.
    const isWide = dialog.overlayRef.overlayElement.offsetWidth >= document.documentElement.clientWidth;
    if (isWide || isTouchDevice() || this.coverHistory.hasCovers) {
      const uncover = this.coverHistory.open(() => dialog.disableClose || dialog.close());
      dialog.closed.subscribe(uncover);
    }
    return dialog;
  }

  /** The result is true for confirm, false for cancel, and empty for the third button, Escape or the backdrop. */
  openConfirmDialog(
    config: DialogConfig<Partial<ConfirmDialogSettings>, DialogRef<boolean, ConfirmDialogComponent>> = {},
  ): DialogRef<boolean, ConfirmDialogComponent> {
    return this.openCustom<boolean, Partial<ConfirmDialogSettings>, ConfirmDialogComponent>(
      ConfirmDialogComponent,
      { id: DialogId.ConfirmDialog, ...config },
      // Filling the screen, a question would look like another page.
      { fullscreenOnMobile: false },
    );
  }

  /** Asks whether to leave what would be lost. The answer is no while another question is open. */
  async confirmExit(titleText: string, bodyText: string): Promise<boolean> {
    if (this.getDialogById(DialogId.ConfirmDialog)) return false;
    const question = this.openConfirmDialog({ data: { titleText, bodyText, confirmText: titleText } });
    return !!(await firstValueFrom(question.closed));
  }

  closeAll(): void {
    this.dialog.closeAll();
  }

  getDialogById<Result = unknown, Component = unknown>(
    id: DialogId | string,
  ): DialogRef<Result, Component> | undefined {
    return this.dialog.getDialogById(id);
  }
}

/** The button whose menu, or submenu, holds the element. The menu goes when its entry opens a dialog; the button stays. */
function findMenuButton(element: Element | null): HTMLElement | undefined {
  const menu = element?.closest("[role=menu]");
  const opener = menu && document.querySelector<HTMLElement>(`[aria-controls="${CSS.escape(menu.id)}"]`);
  return opener ? (findMenuButton(opener) ?? opener) : undefined;
}

function getPanelClass({ disableStyling, disablePadding }: Required<DialogOpenOptions>): string[] {
  if (disableStyling) {
    return [];
  }
  return disablePadding ? panelLook : [...panelLook, "p-6"];
}
