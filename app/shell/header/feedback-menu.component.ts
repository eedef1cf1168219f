import { Component } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { SupportLinkDirective } from "@app/ui/support-link.directive";

/** The header's feedback button; opens the contact form. */
@Component({
  selector: "app-feedback-menu",
  imports: [ButtonComponent, IconComponent, MatTooltip, SupportLinkDirective],
  template: `
    <button
      type="button"
      app-button
      buttonType="secondary"
      buttonTheme="dark"
      square
      appSupportLink
      matTooltip="Give us your feedback"
      i18n-matTooltip
      aria-label="Give us your feedback"
      i18n-aria-label
      data-test="helpFeedback"
    >
      <app-icon icon="comment-alt-dots" />
    </button>
  `,
})
export class FeedbackMenuComponent {}
