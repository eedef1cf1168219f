/*
 * Shows the shared buttons, button groups and icons as a set of specimens. The template loops over
 * the lists in the class, so a new value in a list brings its own row, button or icon without a
 * change to the markup. Nearly everything is static; the one piece of state is the chosen view,
 * which clicks in the groups write and the groups read back.
 */
import { Component, signal } from "@angular/core";
import { ButtonGroupComponent } from "@app/ui/buttons/button-group.component";
import type { ButtonType } from "@app/ui/buttons/button-looks";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { SpecimenComponent } from "./specimen.component";

/**
 * The first specimen crosses two themes, five types and three states, which makes 30 buttons. The
 * loops track by the value itself, so a list must not hold the same value twice.
 */
@Component({
  selector: "app-buttons-section",
  imports: [ButtonComponent, ButtonGroupComponent, IconComponent, SpecimenComponent],
  template: `
    <app-specimen name="Types, themes and states">
      <div class="grid gap-4 lg:grid-cols-2">
        @for (theme of themes; track theme) {
          <div class="theme-{{ theme }} overflow-x-auto rounded bg-surface p-4">
            <table class="border-separate border-spacing-2 text-start text-xs">
              <thead class="text-ink-muted">
                <tr>
                  <td></td>
                  <th scope="col">Default</th>
                  <th scope="col">Active</th>
                  <th scope="col">Disabled</th>
                </tr>
              </thead>
              @for (type of types; track type) {
                <tr>
                  <th scope="row" class="pe-2 text-start font-normal text-ink-muted">{{ type }}</th>
                  <td><button app-button [buttonType]="type" [buttonTheme]="theme">Open model</button></td>
                  <td><button app-button active [buttonType]="type" [buttonTheme]="theme">Open model</button></td>
                  <td><button app-button disabled [buttonType]="type" [buttonTheme]="theme">Open model</button></td>
                </tr>
              }
            </table>
          </div>
        }
      </div>
    </app-specimen>

    <app-specimen name="Sizes">
      <div class="flex flex-wrap items-center gap-3">
        @for (size of sizes; track size) {
          <button app-button buttonType="primary" [buttonSize]="size">Save {{ size }}</button>
          <button app-button buttonType="secondary" square [buttonSize]="size" [attr.aria-label]="'Add, size ' + size">
            <app-icon icon="plus" />
          </button>
        }
        <a app-button buttonType="tertiary" buttonSize="lg" [href]="null">Link</a>
        <button app-button buttonType="tertiary" buttonSize="lg" uppercase><app-icon icon="eye" /> Capitals</button>
      </div>
    </app-specimen>

    <app-specimen name="Groups">
      <div class="flex flex-wrap items-center gap-6">
        @for (type of groupTypes; track type) {
          <app-button-group>
            @for (view of views; track view) {
              <button
                app-button
                [buttonType]="type"
                [active]="chosen() === view"
                [attr.aria-pressed]="chosen() === view"
                (click)="chosen.set(view)"
              >
                {{ view }}
              </button>
            }
          </app-button-group>
        }
      </div>
    </app-specimen>

    <app-specimen followsPage name="Icons">
      <ul class="grid grid-cols-[repeat(auto-fill,minmax(9rem,1fr))] gap-3 text-xs text-ink-muted">
        @for (icon of icons; track icon) {
          <li class="flex items-center gap-2"><app-icon class="text-ink" size="lg" [icon]="icon" />{{ icon }}</li>
        }
        @for (icon of ownIcons; track icon) {
          <li class="flex items-center gap-2">
            <app-icon class="text-ink" custom size="lg" [icon]="icon" />{{ icon }} (own)
          </li>
        }
      </ul>
    </app-specimen>
  `,
})
export class ButtonsSectionComponent {
  /**
   * Each name is used twice: as the button's theme and, after "theme-", as the class of the panel
   * around it. A new theme needs both.
   */
  protected readonly themes: Theme[] = ["light", "dark"];
  /**
   * Typed as ButtonType[], so the compiler rejects an unknown name but does not notice a type that
   * is absent here.
   */
  protected readonly types: ButtonType[] = ["primary", "secondary", "tertiary", "glass", "ghost"];
  /**
   * Each type gets a group of its own, with one button for each view.
   */
  protected readonly groupTypes: ButtonType[] = ["secondary", "tertiary"];
  /**
   * Every size appears as a text button and as a square one. The square button holds just an icon,
   * so its label for screen readers is put together from the size, as in "Add, size xs".
   */
  protected readonly sizes: ControlSize[] = ["xs", "sm", "md", "lg", "xl"];
  protected readonly views = ["Front", "Side", "Back"];
  /**
   * Shared by both groups: a click on "Side" in one marks "Side" in the other as well. The start
   * value must be one of the views, or no button would begin as active.
   */
  protected readonly chosen = signal("Front");
  /**
   * These names go to the icon component without its "custom" flag. The name is also the caption
   * and the tracking key.
   */
  protected readonly icons = [
    ...["times", "check", "caret-down", "arrow-left", "ellipsis-v", "angle-right", "expand-alt", "heart-pulse"],
    ...["gif", "waveform-lines", "text-size", "volume-slash", "square-dashed", "head-side-goggles"],
    ...["grip-dots-vertical", "eye-dropper-full", "down-to-bracket", "comment-alt-dots", "columns-3", "repeat-alt"],
    "arrow-up-right-and-arrow-down-left-from-center",
  ];
  /**
   * Drawn with the "custom" flag and captioned "(own)". A name moved between the two lists is
   * therefore looked up in the other way.
   */
  protected readonly ownIcons = ["undo", "redo", "info", "opacity", "saturation", "search-sparkle"];
}
