/*
 * Shows the help texts in tabs and fits the dialog to the window through a CSS variable. The
 * height is worked out after the first render and again at each resize, each time from the current
 * state of the site's header.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, ElementRef, afterNextRender, inject, signal } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { Store } from "@ngxs/store";
import { LayoutState } from "../state/layout.state";
import { helpBasics, helpSections } from "./help-texts";
import { viewHeightUnit } from "../view-height";
import { ViewShortcutsComponent } from "./view-shortcuts.component";
import { HelpTab } from "@app/core/view/view.records";

/** Explains how to move around the model and which keys help. */
@Component({
  selector: "app-help-dialog",
  imports: [IconComponent, TabComponent, TabsComponent, ViewShortcutsComponent],
  templateUrl: "./help-dialog.component.html",
  styleUrl: "./help-dialog.component.css",
  host: { class: "theme-dark", "(window:resize)": "setHeight()" },
})
export class HelpDialogComponent {
  private readonly store = inject(Store);
  private readonly dialogRef = inject(DialogRef);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  /**
   * Read once, when the dialog is created. Without data, or with data that names no tab, the
   * basics come first.
   */
  protected readonly activeTab = signal(inject<{ tab?: HelpTab }>(DIALOG_DATA)?.tab ?? HelpTab.Basics);
  protected readonly basics = helpBasics;
  protected readonly sections = helpSections;

  constructor() {
    // Runs in the browser only, so rendering on a server never asks for the window's height.
    afterNextRender(() => this.setHeight());
  }

  protected close(): void {
    this.dialogRef.close();
  }

  /** Phones' browsers change the window's height while one scrolls. */
  protected setHeight(): void {
    const header = this.store.selectSnapshot(LayoutState.getSiteHeader);
    const height = this.store.selectSnapshot(LayoutState.getSiteHeaderHeight);
    // Set on the dialog's own element, so a `--vh` defined further out keeps its value for the
    // rest of the page.
    this.element.style.setProperty("--vh", `${viewHeightUnit(header, height, false)}px`);
  }
}
