/*
 * Draws one promotional tile from its bento and opens the full details in a dialog on demand. The
 * expand button's pseudo-element stretches over the whole host, because the host is the nearest
 * positioned ancestor; the links come later and are positioned themselves, so they stay clickable
 * above it. The same bento object feeds both the tile and the dialog.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { HtmlComponent } from "@app/ui/html.component";
import { IconComponent } from "@app/ui/icon.component";
import { getGradientCSS } from "./content-source";
import type { BentoContent } from "./explore-bentos";

/** A promotional tile. Its expand button covers it, so a click anywhere but on a link opens the details. */
@Component({
  selector: "app-bento-tile",
  imports: [ButtonComponent, HtmlComponent, IconComponent],
  template: `
    <div class="flex items-start justify-between gap-4">
      <div class="min-w-0">
        <h2 class="leading-tight font-semibold" [class]="primary() ? 'text-2xl min-[600px]:text-3xl' : 'text-2xl'">
          {{ bento().title }}
        </h2>
        <app-html class="mt-2 min-h-12 max-w-md text-base" [markdownText]="bento().summary" />
      </div>
      <button
        type="button"
        class="grid size-10 shrink-0 place-items-center rounded-full outline-current transition-colors after:absolute after:inset-0"
        [class]="primary() ? 'bg-black/10 hover:bg-black/20' : 'bg-white/15 hover:bg-white/30'"
        aria-haspopup="dialog"
        [attr.aria-label]="bento().title"
        (click)="handleBentoExpandClick()"
      >
        <app-icon class="pointer-events-none" icon="arrow-up-right-and-arrow-down-left-from-center" />
      </button>
    </div>
    @if (bento().icon; as icon) {
      <app-icon
        class="pointer-events-none absolute end-16 max-[600px]:invisible -bottom-6 -rotate-12 text-9xl opacity-10"
        [icon]="icon"
      />
    }
    @if (primary()) {
      <div class="relative mt-4 flex flex-wrap gap-2 self-start">
        @for (link of bento().links; track link) {
          <a
            app-button
            buttonType="tertiary"
            buttonTheme="dark"
            buttonSize="lg"
            [href]="link.url"
            [attr.target]="link.target"
            [attr.data-test]="link.dataId"
            >{{ link.title }}</a
          >
        }
      </div>
      @if (bento().banner; as banner) {
        <img
          class="mx-auto mt-auto aspect-[3/2] w-full max-w-160 object-contain object-bottom pt-4"
          alt=""
          loading="lazy"
          [src]="banner"
        />
      }
    }
  `,
  host: {
    class:
      "relative flex flex-col overflow-hidden rounded-2xl px-6 pt-6 transition-shadow duration-200 hover:shadow-popup min-[600px]:px-8 min-[600px]:pt-8",
    "[class]": "primary() ? 'text-gray-950' : 'pb-8 text-white'",
    "[style.background]": "background()",
    "[attr.data-test]": "bento().dataId",
  },
})
export class BentoTileComponent {
  /**
   * Also serves unchanged as the dialog's data, since BentoContent extends the type that the
   * dialog injects. A field that the dialog needs must therefore be filled in on the tile's
   * content.
   */
  readonly bento = input.required<BentoContent>();
  /** The large tile, which also shows its links and its banner. */
  readonly primary = input(false, { transform: booleanAttribute });

  private readonly dialogLoader = inject(DialogLoader);
  /**
   * Runs from top to bottom, the default of 180 degrees. Three colours land at 0%, 50% and 100%; a
   * single colour is used as a plain background.
   */
  protected readonly background = computed(() => getGradientCSS(this.bento().colors));

  /**
   * The dialog component is imported only on a click, which keeps it out of the code that the tile
   * itself needs at the start.
   */
  async handleBentoExpandClick(): Promise<void> {
    const loaded = await this.dialogLoader.load(import("./content-source-dialog.component"));
    // The loader may give nothing, and then no dialog opens. The bento is read after the wait, so
    // the dialog shows the tile's content as it is at opening time, not at the click.
    loaded?.dialogs.openCustom(loaded.result.ContentSourceDialogComponent, {
      id: DialogId.BentoDialog,
      width: "90vw",
      maxWidth: "1440px",
      data: this.bento(),
    });
  }
}
