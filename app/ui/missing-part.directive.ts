import { Directive, afterNextRender, inject, output } from "@angular/core";
import { MissingCodeWatcher } from "@app/core/util/missing-code";

/**
 * For the `@error` block of a window that is fetched on demand: emits, so that its parent closes the window. The notice
 * returns too, since Angular reports only the first failure of a block.
 */
@Directive({ selector: "[appMissingPart]" })
export class MissingPartDirective {
  readonly appMissingPart = output();

  constructor() {
    const { isIncomplete } = inject(MissingCodeWatcher);
    afterNextRender(() => {
      isIncomplete.set(true);
      this.appMissingPart.emit();
    });
  }
}
