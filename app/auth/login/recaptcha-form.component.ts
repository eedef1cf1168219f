/*
 * Keeps a form control supplied with a proof that a human is present and renews it on a timer.
 * Each tick asks AuthService for a v3 verdict, which either becomes the value or brings up the v2
 * widget, whose token goes back through AuthService. The signals and settled tell a parent how far
 * a check has come.
 */
import {
  Component,
  DestroyRef,
  type ElementRef,
  type OnInit,
  effect,
  forwardRef,
  inject,
  input,
  signal,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NG_VALUE_ACCESSOR } from "@angular/forms";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";
import { type Observable, Subject, catchError, of, switchMap, timer } from "rxjs";
import type { RecaptchaVerdict } from "@app/core/records/auth.records";
import { AuthService } from "../auth.service";
import { RECAPTCHA_V2_KEY, RecaptchaClient, RecaptchaMissingError } from "../recaptcha-client";

/** A verdict is good for two minutes. */
const RENEWAL = 120_000;

/**
 * A form control whose value is a reCAPTCHA verdict. It runs the v3 check, and shows the v2 checkbox only when
 * that check scores too low or fails.
 */
@Component({
  selector: "app-recaptcha-form",
  template: `
    @if (enableV2RecaptchaFallback()) {
      <div #widget></div>
    }
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => RecaptchaFormComponent), multi: true }],
  host: { class: "block" },
})
export class RecaptchaFormComponent extends AbstractInputControlComponent<RecaptchaVerdict | null> implements OnInit {
  readonly action = input.required<string>();
  /** Addresses on some domains need no check. */
  readonly emailAddress = input("");

  readonly enableV2RecaptchaFallback = signal(false);
  readonly visible = this.enableV2RecaptchaFallback.asReadonly();
  /** The v3 check is running. */
  readonly checking = signal(true);
  /** Why no check can be made at all. */
  readonly missing = signal("");
  private readonly verdicts = new Subject<void>();
  /** Emits whenever a check has ended. */
  readonly settled: Observable<void> = this.verdicts.asObservable();

  private readonly auth = inject(AuthService);
  private readonly client = inject(RecaptchaClient);
  private readonly v2Key = inject(RECAPTCHA_V2_KEY);
  private readonly destroyRef = inject(DestroyRef);
  private readonly widgetElement = viewChild<ElementRef<HTMLElement>>("widget");
  /**
   * The id that render returned. The first widget can have id 0, hence the comparison with
   * undefined in resetWidget.
   */
  private widget?: number;
  /**
   * Kept because a solved checkbox passes on the verification of the v3 check before it.
   */
  private lastVerdict?: RecaptchaVerdict;

  constructor() {
    super();
    // Runs again when the div enters or leaves the template. The old id is dropped first, since it
    // belongs to a div that is gone and a reset must not aim at it.
    effect(() => {
      const element = this.widgetElement()?.nativeElement;
      this.widget = undefined;
      if (element) void this.renderWidget(element);
    });
  }

  ngOnInit(): void {
    this.initV3RecaptchaListeners();
  }

  /**
   * Makes room for another try at the checkbox. A v3 verdict survives this, because clear acts
   * only while the checkbox is shown.
   */
  reset(): void {
    this.clear();
    this.resetWidget();
  }

  clear(): void {
    if (this.enableV2RecaptchaFallback()) this.value = null;
  }

  onRecaptchaResolved(token: string): void {
    this.executeV2Recaptcha(token);
  }

  onRecaptchaError(): void {
    this.clear();
  }

  protected override setFormValues(value: RecaptchaVerdict | null): void {
    if (!value) this.resetWidget();
  }

  private initV3RecaptchaListeners(): void {
    // Read once for all renewals, while action is read anew at each tick.
    const email = this.emailAddress();
    timer(0, RENEWAL)
      .pipe(
        switchMap(() => {
          this.checking.set(true);
          this.missing.set("");
          this.reset();
          // The catchError belongs on this inner stream: on the outer one, the first failure would
          // end the timer.
          return this.auth
            .verifyIsHuman(this.action(), email, true)
            .pipe(catchError((error) => this.readFailure(error)));
        }),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((verdict) => {
        this.lastVerdict = verdict;
        if (verdict.isHuman) this.value = verdict;
        // readFailure has already run here, so missing is up to date. A low score with missing
        // empty shows the checkbox; a missing client keeps it hidden, as the widget loads through
        // the same client.
        this.enableV2RecaptchaFallback.set(!verdict.isHuman && !this.missing());
        this.checking.set(false);
        // Must come last: a waiting submit runs inside this call and reads checking and the value
        // again.
        this.verdicts.next();
      });
  }

  /** A failed check counts as not human, so that the checkbox shows and the periodic check goes on. */
  private readFailure(error: unknown): Observable<RecaptchaVerdict> {
    if (error instanceof RecaptchaMissingError) this.missing.set(error.message);
    return of({ isHuman: false });
  }

  private executeV2Recaptcha(token: string): void {
    // The expired callback arrives here as an empty token, so it takes the error path without a
    // request.
    if (!token) return this.onRecaptchaError();
    this.auth
      .verifyToken(token, "v2")
      .pipe(
        catchError(() => of({ success: false })),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ success }) => {
        if (success) this.value = { isHuman: true, verification: this.lastVerdict?.verification };
        else this.onRecaptchaError();
      });
  }

  private async renderWidget(element: HTMLElement): Promise<void> {
    try {
      const recaptcha = await this.client.load();
      this.widget = recaptcha.render(element, {
        sitekey: this.v2Key,
        callback: (token: string) => this.onRecaptchaResolved(token),
        "expired-callback": () => this.onRecaptchaResolved(""),
        "error-callback": () => this.onRecaptchaError(),
      });
    } catch (error) {
      this.missing.set(error instanceof Error ? error.message : String(error));
    }
  }

  private resetWidget(): void {
    if (this.widget !== undefined) this.client.reset(this.widget);
  }
}
