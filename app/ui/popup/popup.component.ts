/*
 * Shows the contents of one `PopupRef` inside a frame and keeps that frame within the window. The
 * injected ref supplies contents and settings, and closing goes back through it. Each content is
 * prepared once, with an injector of its own, while `activeTab` holds the index of the current
 * one. A resize observer lets the overlay place itself again when the frame grows too tall.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import { CdkDrag, CdkDragHandle } from "@angular/cdk/drag-drop";
import { NgComponentOutlet, NgTemplateOutlet } from "@angular/common";
import { Component, DestroyRef, ElementRef, Injector, TemplateRef, inject, signal } from "@angular/core";
import { ButtonComponent } from "../buttons/button.component";
import { IconComponent } from "../icon.component";
import { TabButtonDirective } from "../containers/tab-button.directive";
import { type PopupContent, PopupData } from "./popup-config";
import { PopupRef } from "./popup-ref";

const widths = { auto: "w-full", sm: "w-64", md: "w-80", lg: "w-md" };

/** The frame of a popup: header with title or tabs, and its contents, which all live until it closes. */
@Component({
  selector: "app-popup",
  imports: [
    ButtonComponent,
    CdkDrag,
    CdkDragHandle,
    CdkTrapFocus,
    IconComponent,
    NgComponentOutlet,
    NgTemplateOutlet,
    TabButtonDirective,
  ],
  templateUrl: "./popup.component.html",
  host: { class: "theme-light flex max-h-full w-full" },
})
export class PopupComponent {
  protected readonly popupRef = inject(PopupRef);
  /**
   * Has to stand above `contents`: fields are set in order, and `prepare` reads the injector.
   */
  private readonly injector = inject(Injector);

  protected readonly ui = this.popupRef.ui;
  protected readonly isGhost = this.ui.ghost === true;
  protected readonly hasTabs = this.popupRef.content.length > 1;
  protected readonly widthClass = widths[this.ui.size ?? "auto"];
  protected readonly activeTab = signal(0);
  protected readonly contents = this.popupRef.content.map((content) => this.prepare(content));
  protected readonly templateContext = { close: () => this.popupRef.close() };
  protected isDragged = false;

  constructor() {
    // One element is observed, so the first entry is the frame itself.
    const observer = new ResizeObserver(([{ target }]) => this.keepInWindow(target));
    observer.observe(inject<ElementRef<HTMLElement>>(ElementRef).nativeElement);
    inject(DestroyRef).onDestroy(() => observer.disconnect());
  }

  protected shiftTab(step: number, tabList: HTMLElement): void {
    const count = this.contents.length;
    // Adding the count keeps a step back from going negative: with three tabs, -1 from index 0
    // gives (0 - 1 + 3) % 3 = 2.
    this.activeTab.update((index) => (index + step + count) % count);
    // Relies on the tabs standing in the document in the order of `contents`.
    tabList.querySelectorAll<HTMLElement>("[role=tab]")[this.activeTab()].focus();
  }

  /** Moves a popup that has grown past the window's edge, unless the user has dragged it to its place. */
  private keepInWindow(popup: Element): void {
    const { top, bottom } = popup.getBoundingClientRect();
    const isCutOff = top < 0 || bottom > window.innerHeight;
    if (isCutOff && !this.isDragged) this.popupRef.overlay.updatePosition();
  }

  private prepare({ content, title, data }: PopupContent) {
    const isTemplate = content instanceof TemplateRef;
    // Exactly one of `template` and `component` is set. The child injector lets each tab find its
    // own data under the same token, while other tokens still resolve through the frame's
    // injector.
    return {
      title,
      template: isTemplate ? content : undefined,
      component: isTemplate ? undefined : content,
      injector: Injector.create({ parent: this.injector, providers: [{ provide: PopupData, useValue: data }] }),
    };
  }
}
