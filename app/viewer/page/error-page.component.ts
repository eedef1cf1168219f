/*
 * Finds out from the navigation state why the page was opened, and derives the texts and, for
 * engine errors, a report from it. This happens once, while the fields are initialised, so their
 * order matters: the flags read `navigation`, the report needs `isEngineError`, and the texts need
 * `isUnreachable`. Afterwards the handlers only reveal the details, download the report, open an
 * address or reload.
 */
import { Component, type ElementRef, afterNextRender, inject, signal, viewChild } from "@angular/core";
import { Router } from "@angular/router";
import { EngineService } from "@app/engine/engine.service";
import { openTab } from "@app/core/util/open-tab";
import { mayTakeFocus } from "@app/core/util/may-take-focus";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { ErrorType } from "@app/core/environment/shared-enums";
import { MessageService } from "@app/core/events/message.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { HtmlComponent } from "@app/ui/html.component";
import { UNREACHABLE } from "@app/engine/error-redirect.service";

interface ErrorDetails {
  name?: string;
  message?: string;
  stack?: string;
}

/** The router's navigation state; all of it is missing after a reload. */
interface ErrorNavigation {
  errorType?: ErrorType;
  errorCode?: string | number | null;
  error?: ErrorDetails;
  errorUrl?: string;
}

/** Keys that belong to an account and not into a report. */
const PRIVATE_PARAMETERS = ["dk", "uaid"];

const REPORT_NAME = "Kestrovane_Error_Report.txt";

/**
 * "/view?id=5&dk=abc" becomes "/view?id=5", and "/view?dk=abc" becomes "/view" without a question
 * mark. Names must match exactly, so "dkx" stays. An undefined or empty address is returned as it
 * is.
 */
function removePrivateParameters(address: string | undefined): string | undefined {
  if (!address) return address;
  const [path, query] = address.split("?");
  const kept = (query ?? "").split("&").filter((part) => !PRIVATE_PARAMETERS.includes(part.split("=")[0]));
  // Tests the joined text and not the number of parts, since an address without a query still
  // yields one empty part.
  return kept.join("&") ? `${path}?${kept.join("&")}` : path;
}

/** Says in plain words why a model doesn't show, and what can be done. */
@Component({
  selector: "app-error-page",
  imports: [ButtonComponent, HtmlComponent],
  templateUrl: "./error-page.component.html",
  host: { class: "flex min-h-full items-center justify-center p-6" },
})
export class ErrorPageComponent {
  private readonly engineService = inject(EngineService);
  private readonly messages = inject(MessageService);
  private readonly router = inject(Router);
  /** Coming from a widget page, the frame around this page is new too, and draws it after the navigation has ended. */
  private readonly navigation: ErrorNavigation =
    (this.router.currentNavigation() ?? this.router.lastSuccessfulNavigation())?.extras.state ??
    (window.history.state as ErrorNavigation | null) ??
    {};

  /**
   * `||` and not `??`, so that an empty contact address also falls back to the mail link.
   */
  protected readonly supportURL = outsideAddresses.contactSite || `mailto:${environment.supportEmail}`;
  protected readonly isEngineError = this.navigation.errorType === ErrorType.Engine;
  protected readonly isUnreachable = this.navigation.errorCode === UNREACHABLE;
  protected readonly engineErrorMessage = this.navigation.error?.message ?? "";
  /**
   * Made when the page opens, so a later download carries the WebGL details of that moment. For
   * other errors it stays empty and the engine isn't asked.
   */
  protected readonly engineErrorReport = this.isEngineError ? this.createReport() : "";
  /**
   * Has to come after `isUnreachable`, which `chooseTexts` reads.
   */
  protected readonly errorConfig = this.chooseTexts();
  protected readonly viewEngineErrorDetails = signal(false);
  private readonly heading = viewChild.required<ElementRef<HTMLElement>>("heading");

  constructor() {
    // The address stays the same, so a screen reader learns of this page only through the focus.
    if (mayTakeFocus()) afterNextRender(() => this.heading().nativeElement.focus({ preventScroll: true }));
  }

  protected handleDownloadClick(): void {
    const url = URL.createObjectURL(new Blob([this.engineErrorReport], { type: "text/plain" }));
    // The link needn't be in the document; clicking it there and then starts the download under
    // the given name.
    Object.assign(document.createElement("a"), { href: url, download: REPORT_NAME }).click();
    // Released in a later task, so that the click can use the address first. Without this, the
    // blob would stay in memory as long as the page lives.
    setTimeout(() => URL.revokeObjectURL(url));
  }

  protected handleActionClick(address: string): void {
    if (!openTab(address)) {
      void this.messages.show($localize`Unable to open link in new window, please check your pop-up settings.`);
    }
  }

  /** The address bar still shows the model. */
  protected reload(): void {
    location.reload();
  }

  protected handleSeeDetailsClick(): void {
    this.viewEngineErrorDetails.set(true);
  }

  private createReport(): string {
    const { error, errorUrl } = this.navigation;
    // Copied field by field, because `JSON.stringify` skips the message and stack of an Error,
    // which aren't enumerable. Without an error the value is undefined and the key is left out.
    const details = error && { name: error.name, message: error.message, stack: error.stack };
    const contentId = removePrivateParameters(errorUrl);
    return JSON.stringify({ contentId, error: details, webglInfo: this.engineService.getWEBGLInfo() }, null, 2);
  }

  /**
   * The order decides: an unreachable server wins over the error type, and content errors win over
   * the error code. Whatever matches none of these gets the last text, which has no description.
   */
  private chooseTexts(): { title: string; description: string } {
    const { errorType, errorCode } = this.navigation;
    if (this.isUnreachable) {
      return {
        title: $localize`The model could not be loaded`,
        description: $localize`We couldn't reach the server. Please try again.`,
      };
    }
    if (errorType === ErrorType.Content) {
      // Goes into the sentence as a placeholder named `link`, so a translation can move it without
      // containing the markup.
      const link = `<a href="/" target="_blank">Kestrovane Xandu</a>`;
      return {
        title: $localize`We're unable to find the model you're looking for.`,
        description: $localize`Please check your URL or visit the ${link}:link: to see what's available in our 3D model library.`,
      };
    }
    if (errorCode === "analytic id does not exist") {
      return {
        title: $localize`Authentication Issues`,
        description: $localize`Your Xandu Widget has invalid user credentials.`,
      };
    }
    return { title: $localize`Your Kestrovane Xandu embed requires proper authentication.`, description: "" };
  }
}
