/*
 * Draws the shared profile inputs for a team form that its parent owns. The controls come in
 * through `form`, while labels, messages and option lists come in through `fields`, so this
 * component holds no values of its own. The picked logo is the exception: its binary data stays in
 * the upload component, and the parent fetches it with `getLogoFile()`. Errors for name and
 * website appear once a control is both touched and invalid.
 */
import { Component, input, viewChild } from "@angular/core";
import { ReactiveFormsModule } from "@angular/forms";
import { environment } from "@app/core/environment/environment";
import { UploadComponent } from "@app/media/upload/upload.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { ImageViewComponent } from "@app/ui/images/image-view.component";
import { OTHER } from "../../onboarding/account-vocabulary";
import { MAX_NAME_LENGTH, type TeamForm, type getTeamFields } from "./team-form";
import { getAnswerLabel } from "../../onboarding/answer-labels";

/** A team's logo, name, size, website and industry. */
@Component({
  selector: "app-team-profile-fields",
  imports: [
    ButtonComponent,
    FormFieldComponent,
    IconComponent,
    ImageViewComponent,
    InputDirective,
    ReactiveFormsModule,
    UploadComponent,
  ],
  template: `
    @let controls = form().controls;
    @if (showLogo) {
      <app-form-field [label]="fields().logoLabel" [labelElement]="false">
        <app-upload #upload type="image" [formControl]="controls.account_logo_url" />
        @if (controls.account_logo_url.value; as logo) {
          <div class="flex items-center justify-between gap-3 rounded border border-line p-2">
            <app-image-view
              class="min-w-0 [&_img]:h-10"
              [src]="logo.small ?? ''"
              [fullscreenSrc]="logo.default"
              [alt]="fields().logoLabel"
            />
            <button
              type="button"
              app-button
              buttonType="ghost"
              square
              aria-label="Remove logo"
              i18n-aria-label
              (click)="handleDeleteLogoClick()"
            >
              <app-icon icon="times" />
            </button>
          </div>
        }
        @if (upload.status() !== "done") {
          <span form-field-help i18n>Recommended size: 238x40</span>
        }
      </app-form-field>
    }

    @let badName = controls.account_name.touched && controls.account_name.invalid;
    <app-form-field required [label]="fields().nameLabel">
      <input
        appInput
        [attr.maxlength]="maxNameLength"
        autocomplete="organization"
        aria-required="true"
        aria-describedby="team-name-help"
        [attr.aria-invalid]="badName"
        [formControl]="controls.account_name"
      />
      <span form-field-help id="team-name-help" class="text-red-700" aria-live="polite">{{
        badName ? fields().nameMessage : ""
      }}</span>
    </app-form-field>

    <app-form-field required [label]="fields().sizeLabel">
      <select appInput aria-required="true" [formControl]="controls.size">
        <option value=""></option>
        @for (size of fields().teamSizes; track size) {
          <option [value]="size">{{ size }}</option>
        }
      </select>
    </app-form-field>

    @let badWebsite = controls.website.touched && controls.website.invalid;
    <app-form-field required [label]="fields().websiteLabel">
      <input
        appInput
        type="url"
        autocomplete="url"
        aria-required="true"
        aria-describedby="team-website-help"
        [attr.aria-invalid]="badWebsite"
        [formControl]="controls.website"
      />
      <span form-field-help id="team-website-help" class="text-red-700" aria-live="polite">
        @if (badWebsite) {
          <ng-container i18n>Please enter a valid website (e.g. www.example.com or example.com).</ng-container>
        }
      </span>
    </app-form-field>

    <app-form-field required [label]="fields().industryLabel">
      <select appInput aria-required="true" [formControl]="controls.industry">
        <option value=""></option>
        @for (industry of fields().teamIndustries; track industry) {
          <option [value]="industry">{{ getAnswerLabel(industry) }}</option>
        }
        <option [value]="other" i18n>Other</option>
      </select>
    </app-form-field>
    @if (controls.industry.value === other) {
      <app-form-field required label="Other" i18n-label>
        <input appInput aria-required="true" [formControl]="controls.industryDescription" />
      </app-form-field>
    }
  `,
  host: { class: "block" },
})
export class TeamProfileFieldsComponent {
  /**
   * Edits go straight into this group's controls, so the parent sees them without an output event.
   */
  readonly form = input.required<TeamForm>();
  /**
   * Typed from the return value of `getTeamFields`, so a change to that function's result shows up
   * here as a compile error in the template.
   */
  readonly fields = input.required<ReturnType<typeof getTeamFields>>();

  /**
   * Undefined before the view is created and wherever `showLogo` is false, since the upload
   * component is then not rendered.
   */
  private readonly upload = viewChild(UploadComponent);
  /**
   * Read from the environment once. In a native build the whole logo block is left out, and with
   * it the upload component that `getLogoFile()` asks.
   */
  protected readonly showLogo = !environment.native;
  /**
   * Serves as the option's value and as the test for the extra text field. Picking "Other" sets
   * `industry` to this constant, which makes the description input appear; picking a listed
   * industry removes the input but does not clear its control here.
   */
  protected readonly other = OTHER;
  /**
   * Bound as a plain attribute, so the browser stops typing at this length, but the template adds
   * no Angular validator. A limit on values set from code has to come from the form itself.
   */
  protected readonly maxNameLength = MAX_NAME_LENGTH;
  /**
   * Templates reach only class members, hence the field. It changes the text of an option; the
   * form value remains the untranslated industry entry.
   */
  protected readonly getAnswerLabel = getAnswerLabel;

  /** The logo that the user picked in this form, if any. */
  getLogoFile(): Blob | undefined {
    // The optional call gives undefined when no upload component is rendered, so callers need no
    // check of their own for native builds.
    return this.upload()?.getBlob();
  }

  protected handleDeleteLogoClick(): void {
    this.form().controls.account_logo_url.setValue(null);
  }
}
