/*
 * Runs the verification of an email address by code. On opening it starts to follow the form and
 * asks for a code; from then on a value of six characters goes out as `VerifyProfile`, without a
 * submit button. Requests are store actions, whose outcome `request` brings back as a success or a
 * failure. A failed verification empties the field and shows an error, which stays until something
 * is typed again, a code is accepted or a resend succeeds.
 */
import {
  type AfterViewInit,
  Component,
  DestroyRef,
  type OnInit,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { injectRequest } from "@app/core/events/inject-request";
import { MessageService } from "@app/core/events/message.service";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { MessageToggleComponent } from "@app/ui/feedback/message-toggle.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import { Store } from "@ngxs/store";
import { distinctUntilChanged, filter, map } from "rxjs";
import {
  RequestVerificationCode,
  RequestVerificationCodeFail,
  RequestVerificationCodeSuccess,
  VerifyProfile,
  VerifyProfileFail,
  VerifyProfileSuccess,
} from "../auth.actions";
import { getPlainErrorMessage, isRefused } from "@app/core/http/server-errors";
import { getServiceMessage } from "@app/core/http/service-message";
import { VerifyCodeInputComponent } from "./verify-code-input.component";

/**
 * Both the maximum length of the field and the number of characters that sends the code off.
 */
const CODE_LENGTH = 6;

/** Sends a code to an address when it opens, and takes that code; the last letter sends it off. */
@Component({
  selector: "app-verify-email",
  imports: [MarkdownDirective, MessageToggleComponent, ReactiveFormsModule, VerifyCodeInputComponent],
  template: `
    <h1 class="text-2xl font-semibold text-balance" i18n>Verify your email address</h1>
    <p class="mt-2 text-ink-muted" i18n>In order to verify your identity, please enter the code we sent to:</p>
    <p class="mt-1 mb-6">
      <strong class="break-all">{{ email() }}</strong>
    </p>
    <div [formGroup]="form">
      <app-verify-code-input formControlName="code" [length]="inputLength" [size]="isNarrow() ? 'small' : 'medium'" />
    </div>
    <app-message-toggle class="mb-4" type="error" [hideDelay]="0" [shown]="errorVisible()">
      <div role="status" [appMarkdown]="errorMessage()"></div>
    </app-message-toggle>
    <p class="text-ink-muted">
      <ng-container i18n>Don't see it?</ng-container>
      <a class="ms-1 font-medium text-link underline" href="#" (click)="handleRequestCodeClick($event)" i18n
        >Resend code</a
      >
    </p>
  `,
  host: { class: "block" },
})
export class VerifyEmailComponent implements OnInit, AfterViewInit {
  readonly email = input("");
  /** Came with the demand to verify the address. */
  readonly token = input("");

  private readonly destroyRef = inject(DestroyRef);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  private readonly store = inject(Store);
  private readonly codeInput = viewChild.required(VerifyCodeInputComponent);
  private readonly breakpoint = this.store.selectSignal(BreakpointState.getHorizontalBreakpoint);

  /**
   * True from a click on the link until its answer, so that further clicks send nothing.
   */
  private isResending = false;

  protected readonly inputLength = CODE_LENGTH;
  /**
   * `XSmall` is assumed until a breakpoint is known.
   */
  protected readonly isNarrow = computed(
    () => (this.breakpoint() ?? HorizontalBreakpoint.XSmall) <= HorizontalBreakpoint.Small,
  );
  protected readonly form = new FormGroup({
    code: new FormControl("", { nonNullable: true, validators: Validators.required }),
  });
  protected readonly errorVisible = signal(false);
  protected readonly errorMessage = signal("");

  /**
   * The request reads `email` and `token`, which a constructor would still see at their defaults.
   */
  ngOnInit(): void {
    this.followCode();
    void this.requestVerificationCode();
  }

  /**
   * Not in `ngOnInit`: the child component doesn't exist yet at that point.
   */
  ngAfterViewInit(): void {
    this.codeInput().focus();
  }

  async verifyAccount(code: string): Promise<void> {
    const verify = new VerifyProfile(this.email(), this.token(), code);
    const { failure, error } = await this.request(verify, VerifyProfileSuccess, VerifyProfileFail);
    // An outcome that is neither a success nor a failure ends here too, without a message.
    if (!failure) return this.hideError();
    // Meanwhile the user may have corrected it.
    if (this.form.getRawValue().code.trim() !== code) return;
    this.reset();
    this.showError(
      isRefused(error)
        ? $localize`The code wasn't valid. Please try again or request a new code.`
        : getPlainErrorMessage(error),
    );
  }

  /** Whether a code was sent. Otherwise the form says so. */
  async requestVerificationCode(): Promise<boolean> {
    const ask = new RequestVerificationCode(this.email(), this.token());
    const outcome = await this.request(ask, RequestVerificationCodeSuccess, RequestVerificationCodeFail);
    const isSent = outcome.success?.response?.verification_code_email_sent === true;
    // A success whose reply doesn't confirm the mail counts as an error. An outcome with neither
    // part stays silent.
    if (!isSent && (outcome.success || outcome.failure)) {
      const reason = getServiceMessage(outcome.error);
      this.showError(reason || $localize`There was an error requesting a code. Please request a new code.`);
    }
    return isSent;
  }

  async handleRequestCodeClick(event: Event): Promise<void> {
    // The link's `#` would otherwise change the URL.
    event.preventDefault();
    event.stopPropagation();
    if (this.isResending) return;
    this.isResending = true;
    this.reset();
    const isSent = await this.requestVerificationCode();
    // Released before the check below, so that a failed attempt can be repeated.
    this.isResending = false;
    // On a failure the request has already shown its error. The user may also have left the page
    // during the wait.
    if (!isSent || this.destroyRef.destroyed) return;
    this.hideError();
    void this.messages.show($localize`We just sent a code to ${this.email()}:email:.`);
  }

  showError(message: string): void {
    this.errorMessage.set(message);
    this.errorVisible.set(true);
  }

  hideError(): void {
    this.errorVisible.set(false);
  }

  reset(): void {
    // The empty value hides no error, but it makes `followCode` treat the next character as a new
    // start, which does.
    this.form.setValue({ code: "" });
    this.codeInput().focus();
  }

  private followCode(): void {
    // Trimmed, so that spaces at the ends don't count: five letters and a space give a length of 5
    // and aren't sent.
    const code$ = this.form.valueChanges.pipe(
      map(({ code }) => (code ?? "").trim()),
      takeUntilDestroyed(this.destroyRef),
    );
    code$.pipe(filter(({ length }) => length === CODE_LENGTH)).subscribe((code) => void this.verifyAccount(code));
    // Fires on the step from empty to filled. Typing `A`, `AB`, clearing the field and typing `X`
    // gives true, true, false, true; the repeat is dropped and false is filtered out, so `A` and
    // `X` hide the error. With the filter before `distinctUntilChanged`, `X` would pass for a
    // repeat and the error would stay.
    code$.pipe(map(Boolean), distinctUntilChanged(), filter(Boolean)).subscribe(() => this.hideError());
  }
}
