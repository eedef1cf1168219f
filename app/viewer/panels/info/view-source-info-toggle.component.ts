import { Component, DestroyRef, ElementRef, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import type { PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { injectSourceInformation } from "./source-information";
import { ViewSourceInfoComponent } from "./view-source-info.component";

/** Opens the source information in a popup. */
@Component({
  selector: "app-view-source-info-toggle",
  imports: [ButtonComponent, IconComponent, LogicalDirDirective],
  template: `
    @if (source(); as source) {
      <button
        app-button
        class="w-full"
        buttonType="ghost"
        buttonSize="sm"
        alignment="start"
        [padded]="false"
        aria-haspopup="dialog"
        [attr.aria-expanded]="open()"
        (click)="toggleDetails()"
      >
        <span class="text-xs font-normal text-ink-muted">{{ source.heading }}</span>
        <app-icon
          appLogicalDir
          icon="angle-right"
          class="text-xs text-ink-muted transition-[rotate]"
          [class.rotate-90]="open()"
        />
      </button>
    }
  `,
  host: { class: "block" },
})
export class ViewSourceInfoToggleComponent {
  private readonly popups = inject(PopupService);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);

  protected readonly source = injectSourceInformation();
  protected readonly open = signal(false);

  private popup?: PopupRef;

  constructor() {
    this.destroyRef.onDestroy(() => this.popup?.close());
  }

  protected toggleDetails(): void {
    const popup = this.popups.open(
      {
        origin: this.element,
        positions: [
          { originX: "start", originY: "bottom", overlayX: "start", overlayY: "top", offsetY: 4 },
          { originX: "start", originY: "top", overlayX: "start", overlayY: "bottom", offsetY: -4 },
        ],
        width: 272,
        maxHeight: 484,
        ghost: true,
        padded: true,
      },
      { content: ViewSourceInfoComponent, title: $localize`Source Information` },
    );
    this.open.set(true);
    this.popup = popup;
    popup.afterClosed$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.open.set(false));
  }
}
