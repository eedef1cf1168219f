/*
 * Draws one collection as a link whose colours reach the template through three custom properties
 * on the host. The layout input picks a class string, and a layout without one renders no link.
 * Pointer events on the link set a hover signal, from which the background, text and border
 * colours are derived, so the template itself decides no colour.
 */
import { Component, ElementRef, afterNextRender, computed, inject, input, signal } from "@angular/core";
import { type Params, RouterLink } from "@angular/router";
import { LazyImageComponent } from "@app/ui/images/lazy-image.component";

export enum FeaturedCardLayout {
  Side = "side",
  Stacked = "stacked",
  Collapsed = "collapsed",
  Tag = "tag",
}

const HOVER_LIFT = "rounded-xl transition-shadow duration-200 hover:shadow-popup";

const layoutClasses: Partial<Record<string, string>> = {
  [FeaturedCardLayout.Side]: `${HOVER_LIFT} min-h-48`,
  [FeaturedCardLayout.Stacked]: `${HOVER_LIFT} flex-col`,
  [FeaturedCardLayout.Collapsed]: `${HOVER_LIFT} min-h-48 min-w-[min(20rem,80vw)]`,
  [FeaturedCardLayout.Tag]: "flex-col gap-0.5 rounded-md px-3 py-2.5 text-xs",
};

/** A featured collection as a link in its own colours. */
@Component({
  selector: "app-featured-card",
  imports: [LazyImageComponent, RouterLink],
  template: `
    @if (layoutClass(); as classes) {
      <a
        class="flex h-full cursor-pointer overflow-hidden text-(--foreground) inset-ring inset-ring-(--border) [background:var(--background)]"
        [class]="classes"
        [routerLink]="routerLink()"
        [queryParams]="queryParams()"
        (mouseenter)="onMouseEnter()"
        (mouseleave)="onMouseLeave()"
      >
        @if (layout() === "tag") {
          <span class="font-semibold">{{ title() }}</span>
          @if (subtitle(); as text) {
            <span>{{ text }}</span>
          }
        } @else {
          @if (layout() === "stacked") {
            <app-lazy-image class="h-55 shrink-0" [src]="imageWide()" />
          } @else if (layout() === "side") {
            <app-lazy-image class="size-48 shrink-0" [src]="imageSquare()" />
          }
          <span
            class="flex min-w-0 flex-1 flex-col justify-between gap-4 p-6"
            [class.min-h-49]="layout() === 'stacked'"
          >
            <span class="text-xl leading-snug font-semibold">{{ title() }}</span>
            <span class="flex items-end justify-between gap-4">
              <span class="flex flex-col text-sm">
                @if (subtitle(); as text) {
                  <span class="font-semibold">{{ text }}</span>
                }
                @if (metadata(); as text) {
                  <span>{{ text }}</span>
                }
              </span>
              @if (featuredIcon(); as logo) {
                <img class="size-8 shrink-0 rounded-md bg-white p-1" alt="" loading="lazy" [src]="logo" />
              }
            </span>
          </span>
        }
      </a>
    }
  `,
  host: {
    class: "block",
    "[style.--background]": "colored() ? gradientColor() : 'white'",
    "[style.--foreground]": "colored() ? foreground() : '#1c2a3f'",
    "[style.--border]": "border()",
  },
})
export class FeaturedCardComponent {
  readonly title = input.required<string>();
  readonly subtitle = input<string>();
  readonly metadata = input<string>();
  readonly imageWide = input<string>();
  readonly imageSquare = input<string>();
  readonly featuredIcon = input<string>();
  readonly colorOnHover = input(false);
  readonly routerLink = input<string>();
  readonly queryParams = input<Params>();
  readonly innerColor = input<string>();
  readonly outerColor = input<string>();
  readonly foreground = input("white");
  readonly layout = input<FeaturedCardLayout | `${FeaturedCardLayout}`>(FeaturedCardLayout.Side);

  protected readonly layoutClass = computed(() => layoutClasses[this.layout()]);
  protected readonly hovered = signal(false);
  /**
   * Colour is on from the start unless `colorOnHover` is set; then it follows the pointer, and the
   * card rests as white with dark text.
   */
  protected readonly colored = computed(() => !this.colorOnHover() || this.hovered());
  /**
   * Runs from top to bottom: "#036" and "#012" give `linear-gradient(180deg, #036 0%, #012 100%)`.
   * A coloured card needs both inputs, since they go into the string as they are.
   */
  protected readonly gradientColor = computed(
    () => `linear-gradient(180deg, ${this.innerColor()} 0%, ${this.outerColor()} 100%)`,
  );
  /**
   * The ring is transparent on a card that is coloured throughout. A card that waits for the
   * pointer needs a grey outline at rest, because its white background has no edge of its own.
   */
  protected readonly border = computed(() => {
    if (!this.colorOnHover()) return "transparent";
    return this.hovered() ? this.outerColor() : "#d7e0ea";
  });

  /**
   * `inject` works during construction but not in the later render callback, so the element is
   * fetched here and captured.
   */
  constructor() {
    // A host's `RouterLink` also matches the `routerLink` input, and would make this element a second tab stop.
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // By the first render `RouterLink` has set its `tabindex`, so there is something to remove;
    // the inner link stays focusable.
    afterNextRender(() => element.removeAttribute("tabindex"));
  }

  onMouseEnter(): void {
    this.hovered.set(true);
  }

  onMouseLeave(): void {
    this.hovered.set(false);
  }
}
