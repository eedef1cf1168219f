/*
 * Shows players for those recordings of an audio block that match the `lang` query parameter.
 * While editing it shows them all, with a flag or the language code beside each. The address is
 * read once, on construction, so a later navigation doesn't change the choice.
 */
import { Component, computed, inject } from "@angular/core";
import { Router } from "@angular/router";
import { localeFlagUrls } from "@app/core/text/locales";
import { AudioPlayerComponent } from "@app/media/audio-player.component";
import type { AudioBlock } from "./content-block";
import { ContentBlockViewBase } from "./content-block-view-base";

/** Recordings in the page's language; authors see those of all languages. */
@Component({
  selector: "app-audio-block-view",
  imports: [AudioPlayerComponent],
  template: `
    @for (item of items(); track $index) {
      <div class="flex items-center gap-2">
        @if (isEditing) {
          @if (flags[item.lang]; as flag) {
            <img class="h-3 w-4 shrink-0 object-cover" [src]="flag" [alt]="item.lang" />
          } @else {
            <span class="w-4 shrink-0 text-xs uppercase">{{ item.lang }}</span>
          }
        }
        <app-audio-player class="min-w-0 flex-1" [audioSrc]="item.url" [showReplay]="false" [lazyLoad]="false" />
      </div>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class AudioBlockViewComponent extends ContentBlockViewBase<AudioBlock> {
  protected readonly flags = localeFlagUrls;
  private readonly router = inject(Router);
  /**
   * Looks at the path alone: "/view?id=editor" has "edit" in its query but isn't editing.
   */
  protected readonly isEditing = this.router.url.split("?")[0].includes("edit");
  private readonly lang = String(this.router.parseUrl(this.router.url).queryParams["lang"] ?? "en");

  /**
   * Recordings without an address are hidden from readers but stay in the authors' list.
   */
  protected readonly items = computed(() =>
    (this.contentBlock().audio ?? []).filter(({ lang, url }) => this.isEditing || (url && lang === this.lang)),
  );
}
