/*
 * Keeps one tab of the projected set chosen and tells each tab whether it is the active one. A
 * click, a step with `shiftTab` or a new `activeTab` from the parent all end in `chosenTab`, from
 * which `activeTabIndex` works out a position. A single effect follows that position: it sets the
 * tabs' flags, then moves the focus and emits `activeTabChange`.
 */
import { CdkScrollable } from "@angular/cdk/scrolling";
import {
  Component,
  type ElementRef,
  booleanAttribute,
  computed,
  contentChildren,
  effect,
  input,
  linkedSignal,
  output,
  untracked,
  viewChildren,
} from "@angular/core";
import type { Theme } from "../forms/control-size";
import { StatusComponent } from "../feedback/status.component";
import { TabButtonDirective, type TabButtonSize, type TabButtonType } from "./tab-button.directive";
import { TabComponent } from "./tab.component";

const alignments = { left: "justify-start", center: "justify-center", right: "justify-end" };

/** A set of tabs. `activeTab` is an index or a tab's label and two-way; elements marked `tabs-actions` end the header. */
@Component({
  selector: "app-tabs",
  imports: [CdkScrollable, StatusComponent, TabButtonDirective],
  templateUrl: "./tabs.component.html",
  host: { class: "block", "[class.h-full]": "scrollable()" },
})
export class TabsComponent {
  readonly activeTab = input<number | string>(0);
  readonly theme = input<Theme>("light");
  readonly type = input<TabButtonType>("default");
  readonly size = input<TabButtonSize>("sm");
  /** The tab set fills its container's height and its panels scroll. */
  readonly scrollable = input(false, { transform: booleanAttribute });
  readonly uppercase = input(false, { transform: booleanAttribute });
  readonly alignment = input<"left" | "center" | "right">("left");
  readonly leftHeaderGutter = input<number>();
  readonly rightHeaderGutter = input<number>();

  readonly activeTabChange = output<number>();

  protected readonly tabs = contentChildren(TabComponent);
  private readonly buttons = viewChildren<ElementRef<HTMLButtonElement>>("button");
  /**
   * Starts from the input and can be overwritten by clicks; a changed `activeTab` replaces the
   * user's choice again.
   */
  private readonly chosenTab = linkedSignal(() => this.activeTab());

  readonly tabCount = computed(() => this.tabs().length);
  /** −1 when no tab has the index or label. */
  readonly activeTabIndex = computed(() => {
    const chosen = this.chosenTab();
    return this.tabs().findIndex((tab, index) =>
      typeof chosen === "string" ? tab.label().toUpperCase() === chosen.toUpperCase() : index === chosen,
    );
  });

  protected readonly alignmentClass = computed(() => alignments[this.alignment()]);

  constructor() {
    let previousIndex: number | undefined;
    effect(() => {
      const activeIndex = this.activeTabIndex();
      const tabs = this.tabs();
      // `activate` reads and writes the tabs' own flags. Tracked, those reads would make the
      // effect depend on what it sets itself.
      untracked(() => {
        tabs.forEach((tab, index) => this.activate(tab, index === activeIndex));
        // On the first run `previousIndex` is undefined, so the initial choice neither takes the
        // focus nor emits.
        if (previousIndex !== undefined && previousIndex !== activeIndex) {
          this.buttons()[activeIndex]?.nativeElement.focus();
          this.activeTabChange.emit(activeIndex);
        }
        previousIndex = activeIndex;
      });
    });
  }

  handleTabClicked(index: number): void {
    this.chosenTab.set(index);
  }

  /** Moves on by `step`, from the last tab to the first and back. */
  shiftTab(step: number): void {
    const count = this.tabCount();
    // JavaScript's remainder keeps the sign, hence the second one: with 3 tabs, −1 from index 0
    // gives −1, then 2, and stays 2.
    this.chosenTab.set((((this.activeTabIndex() + step) % count) + count) % count);
  }

  private activate(tab: TabComponent, isActive: boolean): void {
    const wasActive = tab.isActive();
    tab.isActive.set(isActive);
    if (isActive && !wasActive) {
      tab.tabSelected.emit();
    }
  }
}
