import { Component, booleanAttribute, input, output } from "@angular/core";
import { toSafeUrl } from "@app/core/util/links";
import { BadgeComponent } from "../feedback/badge.component";
import { ButtonComponent } from "../buttons/button.component";
import { MarkdownDirective } from "../markdown.directive";

export interface CalloutContent {
  title: string;
  /** Label of a badge beside the heading, and its icon. */
  tag?: string;
  tagIcon?: string;
  /** Markdown. */
  description?: string;
  signInUrl?: string;
  actionText: string;
  secondaryActionText?: string;
  image?: string;
}

/** The body of a panel that explains or offers something. */
@Component({
  selector: "app-callout-content",
  imports: [BadgeComponent, ButtonComponent, MarkdownDirective],
  templateUrl: "./callout-content.component.html",
  host: { class: "block" },
})
export class CalloutContentComponent {
  readonly content = input.required<CalloutContent>();
  readonly compact = input(false, { transform: booleanAttribute });

  readonly actionClick = output();
  readonly secondaryActionClick = output();

  protected readonly toSafeUrl = toSafeUrl;
}
