/*
 * Renders one block as a link or as an AR button, depending on its `action`. The address passes
 * through toSafeUrl first, and the template uses the result for both. If that result is empty, or
 * an AR link meets a state without native AR, nothing is rendered and the host hides itself
 * through `empty:hidden`.
 */
import { Component, computed, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { XrState } from "@app/engine/xr/xr.state";
import { toSafeUrl } from "@app/core/util/links";
import { IconComponent } from "@app/ui/icon.component";
import { ViewXrButtonComponent } from "@app/engine/xr/view-xr-button.component";
import type { CTABlock } from "./content-block";
import { ContentBlockViewBase } from "./content-block-view-base";

/** Shows a call-to-action block: an external link, or a button that opens a model in AR. */
@Component({
  selector: "app-cta-block-view",
  imports: [IconComponent, ViewXrButtonComponent],
  template: `
    @if (url()) {
      @if (contentBlock().action === "link") {
        <a
          class="flex items-center justify-between gap-3 rounded border border-line px-3 py-2 font-medium text-link transition-colors hover:bg-ink/5"
          target="_blank"
          rel="noreferrer nofollow"
          [href]="url()"
        >
          <span class="min-w-0 wrap-anywhere">{{ contentBlock().label || contentBlock().url }}</span>
          <app-icon icon="arrow-up-right-from-square" size="xs" />
        </a>
      } @else if (contentBlock().action === "ar-link" && nativeAREnabled()) {
        <app-view-xr-button
          mode="ar"
          [title]="contentBlock().label"
          [modelUrl]="url()"
          [transparent]="false"
          [bordered]="true"
          [compact]="true"
        />
      }
    }
  `,
  host: { class: "block empty:hidden" },
})
export class CtaBlockViewComponent extends ContentBlockViewBase<CTABlock> {
  /**
   * A signal, so the AR button comes and goes with the store's state; links do not depend on it.
   */
  protected readonly nativeAREnabled = inject(Store).selectSignal(XrState.getNativeAREnabled);
  /**
   * The template tests this value rather than the raw address, which serves only as the link's
   * text when the label is empty.
   */
  protected readonly url = computed(() => toSafeUrl(this.contentBlock().url));
}
