import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import {
  Component,
  DestroyRef,
  type ElementRef,
  Injector,
  afterNextRender,
  inject,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { AuthState } from "@app/auth/auth.state";
import { injectRequest } from "@app/core/events/inject-request";
import { getServiceMessage } from "@app/core/http/service-message";
import { TextUtils } from "@app/core/util/text-utils";
import { MessageService } from "@app/core/events/message.service";
import { ClipboardService } from "@app/ui/clipboard.service";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { Store } from "@ngxs/store";
import { timer } from "rxjs";
import { type EmailListErrors, emailListValidator } from "./email-list.validator";
import { ShareEmailLink, ShareEmailLinkFail, ShareEmailLinkSuccess } from "./share.actions";
import type { ShareLink } from "./share.records";

export interface ShareDialogData {
  title?: string;
  description?: string;
  shareLink: ShareLink;
}

const MAX_EMAILS = 50;
/** Milliseconds for which the confirmation replaces the form. */
const SENT_DURATION = 5000;

/** Passes a model's link on: by e-mail, through the clipboard or on a social network. */
@Component({
  selector: "app-share-url-dialog",
  imports: [
    ReactiveFormsModule,
    AlertComponent,
    ButtonComponent,
    SpinnerComponent,
    InputDirective,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    MatTooltip,
  ],
  templateUrl: "./share-url-dialog.component.html",
})
export class ShareUrlDialogComponent {
  private readonly store = inject(Store);
  private readonly clipboardService = inject(ClipboardService);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly field = viewChild<ElementRef<HTMLTextAreaElement>>("field");

  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  protected readonly settings = { title: $localize`Share`, ...inject<ShareDialogData>(DIALOG_DATA) };
  protected readonly maxEmails = MAX_EMAILS;
  protected readonly profile = this.store.selectSignal(AuthState.getUserProfile);
  protected readonly sharing = signal(false);
  protected readonly sent = signal(false);
  protected readonly errorMessage = signal("");
  protected readonly form = inject(NonNullableFormBuilder).group({
    emails: ["", Validators.required, emailListValidator(MAX_EMAILS)],
  });
  protected readonly social = this.settings.shareLink.social.map(({ type, url }) => ({
    url,
    icon: `./assets/shared/images/social/${type}-share.svg`,
    label: $localize`Share via ${TextUtils.toTitleCase(type)}:network:`,
  }));

  protected get errors(): EmailListErrors {
    return this.form.controls.emails.errors ?? {};
  }

  /** A text of nothing but commas and blanks is valid, yet names nobody. */
  protected get emails(): string[] {
    return TextUtils.parseEmails(this.form.controls.emails.value);
  }

  protected async send(): Promise<void> {
    if (this.form.invalid || this.sharing() || !this.emails.length) return;
    const { type, title, thumbUrl, relativeUrl } = this.settings.shareLink;
    const email = {
      share_type: type,
      share_title: title,
      share_thumbnail_path: thumbUrl,
      share_link_path: relativeUrl,
      share_emails: this.emails,
    };
    this.errorMessage.set("");
    this.sharing.set(true);
    const { success, failure } = await this.request(
      new ShareEmailLink(email),
      ShareEmailLinkSuccess,
      ShareEmailLinkFail,
    );
    this.sharing.set(false);
    const refusal = failure && (getServiceMessage(failure.error) || $localize`There was an error sending the email.`);
    if (this.destroyRef.destroyed) {
      if (refusal) void this.messages.show(refusal);
    } else if (refusal) {
      this.errorMessage.set(refusal);
      this.focusField();
    } else if (success) {
      this.sent.set(true);
      this.offerFormAgain();
    }
  }

  protected copyLink(event: Event): void {
    event.preventDefault();
    this.clipboardService
      .copyToClipboard(this.settings.shareLink.fullUrl, "url")
      .subscribe(
        (isCopied) => void this.messages.show(isCopied ? $localize`Link copied.` : $localize`Link not copied.`),
      );
  }

  private offerFormAgain(): void {
    timer(SENT_DURATION)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => {
        this.sent.set(false);
        this.form.reset();
        this.focusField();
      });
  }

  private focusField(): void {
    afterNextRender(() => this.field()?.nativeElement.focus(), { injector: this.injector });
  }
}
