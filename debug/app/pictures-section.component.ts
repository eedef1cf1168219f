/*
 * Displays upload fields, colour swatches and image views with fixed sample data. The upload
 * fields are generated from themes and upload types, and the same combination of the two names
 * both the control in the form group and the field in the template. The form value is printed as
 * JSON below them, which shows what an upload field hands to its form. Swatches and images take
 * presets and one built-in picture, so they need no image file.
 */
import { JsonPipe } from "@angular/common";
import { Component } from "@angular/core";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { backgroundPresets } from "@app/core/color/background-gradient";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import * as presets from "@app/core/color/recipe-presets";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { ImageViewComponent } from "@app/ui/images/image-view.component";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import { ThumbnailViewComponent } from "@app/ui/images/thumbnail-view.component";
import type { UploadType } from "@app/media/upload/upload-kinds";
import { UploadComponent } from "@app/media/upload/upload.component";
import { SpecimenComponent } from "./specimen.component";

/**
 * The encoding is required, not cosmetic: a bare # in a data URL starts the fragment, so the
 * colour #dae8fd would cut the drawing off. Encoded it reads %23dae8fd.
 */
const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 320 200" width="320" height="200"><rect width="320" height="200" fill="#dae8fd"/><circle cx="160" cy="100" r="60" fill="#e54a4a"/></svg>',
)}`;

/**
 * The swatches show paint recipes, one plain colour in five sizes, and background presets, all
 * through the same color input. The second thumbnail gets null to show the view without a picture.
 */
@Component({
  selector: "app-pictures-section",
  imports: [
    ImageViewComponent,
    JsonPipe,
    ReactiveFormsModule,
    SpecimenComponent,
    SwatchComponent,
    ThumbnailViewComponent,
    UploadComponent,
  ],
  template: `
    <app-specimen name="Uploads">
      <form class="grid gap-4 lg:grid-cols-2" [formGroup]="uploads">
        @for (theme of themes; track theme) {
          <div class="theme-{{ theme }} grid content-start gap-3 rounded bg-surface p-4">
            @for (type of uploadTypes; track type) {
              <app-upload [type]="type" [theme]="theme" [formControlName]="theme + type" />
            }
          </div>
        }
      </form>
      <pre class="mt-4 rounded bg-surface-sunken p-4 text-xs wrap-anywhere whitespace-pre-wrap" tabindex="0">{{
        uploads.value | json
      }}</pre>
    </app-specimen>

    <app-specimen followsPage name="Swatches">
      <div class="flex flex-wrap gap-2">
        @for (recipe of recipes; track recipe) {
          <app-swatch [color]="recipe" />
        }
        @for (size of sizes; track size) {
          <app-swatch color="#2472e9" [size]="size" />
        }
      </div>
      <div class="mt-4 flex flex-wrap gap-2">
        @for (background of backgrounds; track background) {
          <app-swatch size="md" [color]="background" />
        }
      </div>
    </app-specimen>

    <app-specimen followsPage name="Thumbnails and images">
      <div class="flex flex-wrap gap-4">
        <div class="h-28 w-44"><app-thumbnail-view [thumbnail]="{ urls: { small: picture } }" /></div>
        <div class="h-28 w-44"><app-thumbnail-view [thumbnail]="null" /></div>
        <app-image-view class="w-44" alt="A red circle" [src]="picture" />
      </div>
    </app-specimen>
  `,
})
export class PicturesSectionComponent {
  protected readonly themes: Theme[] = ["light", "dark"];
  protected readonly sizes: ControlSize[] = ["xs", "sm", "md", "lg", "xl"];
  /**
   * Combined with the themes this gives ten upload fields. It must stay above uploads, because
   * class fields are initialised in order and the form group reads both lists.
   */
  protected readonly uploadTypes: UploadType[] = ["image", "animatedImage", "ticker", "audio", "video"];
  /**
   * The keys join theme and type without a separator, for example "lightimage" and "darkvideo".
   * The template builds formControlName in the same way, so both places have to change together.
   * The controls start with null, meaning no upload yet.
   */
  protected readonly uploads = new FormGroup(
    Object.fromEntries(
      this.themes.flatMap((theme) => this.uploadTypes.map((type) => [theme + type, new FormControl(null)])),
    ),
  );
  /**
   * The namespace import brings in whatever the module exports, so functions and strings are
   * dropped here. The type guard tests no more than "object": another object exported there would
   * also be listed and typed as a recipe.
   */
  protected readonly recipes = Object.values(presets).filter(
    (preset): preset is PaintRecipe => typeof preset === "object",
  );
  protected readonly backgrounds = backgroundPresets;
  /**
   * Makes the module constant reachable, since a template sees members of its class and not the
   * variables around it.
   */
  protected readonly picture = picture;
}
