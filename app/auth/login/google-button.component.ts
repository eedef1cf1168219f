/*
 * Offers sign-in with Google in two ways, chosen by the environment. In a browser, Google's client
 * draws its button into an element of the template once the view exists; in the native app, a
 * click fires an event that carries the email to the shell. The outcome of the drawing is kept in
 * a signal for the template.
 */
import {
  type AfterViewInit,
  Component,
  type ElementRef,
  booleanAttribute,
  inject,
  input,
  signal,
  viewChild,
} from "@angular/core";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { environment } from "@app/core/environment/environment";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FlagApplicationDirective } from "@app/ui/flag-application.directive";
import { NativePlatform } from "@app/ui/native-platform";
import { Store } from "@ngxs/store";
import { AuthService } from "../auth.service";
import { googleSignIn } from "../google-sign-in";

/** Signs in with Google: by Google's own button in a browser, through the phone app's shell inside it. */
@Component({
  selector: "app-google-button",
  imports: [AlertComponent, ButtonComponent, FlagApplicationDirective],
  templateUrl: "./google-button.component.html",
  host: { class: "block" },
})
export class GoogleButtonComponent implements AfterViewInit {
  readonly disabled = input(false, { transform: booleanAttribute });
  readonly prefillEmail = input("");

  protected readonly native = NativePlatform.All;
  /**
   * Asked once, when the component is created. On a domain that fails the test, Google's client is
   * never called from here.
   */
  protected readonly validDomain = signal(inject(AuthService).isValidGoogleDomain());
  protected readonly unavailable = signal(false);

  private readonly events = inject(ApplicationEventService);
  private readonly store = inject(Store);
  private readonly clientButton = viewChild<ElementRef<HTMLElement>>("clientButton");

  ngAfterViewInit(): void {
    // The element to draw into comes from a view query, which has no result before the view is
    // created.
    if (!environment.native) void this.initWebClient();
  }

  /** The shell signs in by itself and brings the user back. */
  nativeAuthenticate(): void {
    this.events.fireEvent(ApplicationEvent.NativeGoogleSignUp, { email: this.prefillEmail() });
  }

  async initWebClient(): Promise<void> {
    const container = this.clientButton()?.nativeElement;
    // Leaving here keeps unavailable at false, since no attempt was made.
    if (!container || !this.validDomain()) return;
    const breakpoint = this.store.selectSnapshot(BreakpointState.getHorizontalBreakpoint);
    // Relies on the breakpoints being ordered by width. An unknown breakpoint counts as XSmall, so
    // the button then gets 320px, which fits small screens.
    const isNarrow = (breakpoint ?? HorizontalBreakpoint.XSmall) <= HorizontalBreakpoint.Small;
    const isShown = await googleSignIn.renderButton(container, {
      text: "continue_with",
      theme: "outline",
      type: "standard",
      size: "large",
      width: isNarrow ? "320px" : "400px",
    });
    // A script that doesn't load or a client that throws arrives here as false rather than as a
    // rejection, so no catch is needed.
    this.unavailable.set(!isShown);
  }
}
