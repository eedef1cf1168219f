import { ChangeDetectionStrategy, Component, computed, input, signal } from "@angular/core";
import { type Params, RouterLink } from "@angular/router";

export enum FeaturedCardLayout {
  Side = "side",
  Stacked = "stacked",
  Collapsed = "collapsed",
  Tag = "tag",
}

/** A featured collection as a link in its own colours. */
@Component({
  selector: "app-featured-card",
  imports: [RouterLink],
  template: `
    <a
      class="flex h-full cursor-pointer flex-col gap-0.5 rounded-md border px-3 py-2.5 text-xs transition-colors duration-100"
      [routerLink]="routerLink()"
      [queryParams]="queryParams()"
      [style.background]="colored() ? gradientColor() : 'white'"
      [style.color]="colored() ? foreground() : '#1c2a3f'"
      [style.border-color]="border()"
      (mouseenter)="hovered.set(true)"
      (mouseleave)="hovered.set(false)"
    >
      <span class="font-semibold">{{ title() }}</span>
      @if (subtitle(); as text) {
        <span>{{ text }}</span>
      }
    </a>
  `,
  host: { class: "block" },
  changeDetection: ChangeDetectionStrategy.OnPush,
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

  protected readonly hovered = signal(false);
  protected readonly colored = computed(() => !this.colorOnHover() || this.hovered());
  protected readonly gradientColor = computed(
    () => `linear-gradient(180deg, ${this.innerColor()} 0%, ${this.outerColor()} 100%)`,
  );
  protected readonly border = computed(() => {
    if (!this.colorOnHover()) return "transparent";
    return this.hovered() ? this.outerColor() : "#d7e0ea";
  });
}
