import { Component, input } from "@angular/core";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";

/** The red box over a form. The service writes its messages in Markdown, with links to users who can help. */
@Component({
  selector: "app-auth-error",
  imports: [AlertComponent, MarkdownDirective],
  template: `
    @if (message().trim(); as text) {
      <app-alert class="mb-6" type="danger" size="lg"><div [appMarkdown]="text" mailLinks></div></app-alert>
    }
  `,
  host: { class: "block" },
})
export class AuthErrorComponent {
  readonly message = input("");
}
