/*
 * Renders its template depending on four tests that are joined in `ngOnInit`, once the inputs are
 * bound. The kind of application has to be given, or its test fails; the tests for page, platform
 * and phone app pass when left out. The mode then takes the joint result as it is or turns it
 * round.
 */
import { Directive, type OnInit, TemplateRef, ViewContainerRef, inject, input } from "@angular/core";
import { Router } from "@angular/router";
import { environment } from "@app/core/environment/environment";
import type { Platform } from "@app/core/environment/environment.types";
import { Application } from "@app/core/environment/application";
import { NativePlatform } from "./native-platform";

type OneOrMore<T> = T | T[];

function toList<T>(value: OneOrMore<T>): T[] {
  return Array.isArray(value) ? value : [value];
}

/** Creates its content only in some application kinds, pages, platforms or phone apps. Decides once. */
@Directive({ selector: "[appFlagApplication]" })
export class FlagApplicationDirective implements OnInit {
  readonly appFlagApplication = input<OneOrMore<Application | `${Application}`>>();
  readonly appFlagApplicationMode = input<string>("include");
  /** A piece of the page's address, or several. */
  readonly appFlagApplicationPage = input<OneOrMore<string>>();
  readonly appFlagApplicationPlatform = input<OneOrMore<Platform>>();
  readonly appFlagApplicationNative = input<OneOrMore<NativePlatform>>();

  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly container = inject(ViewContainerRef);
  private readonly router = inject(Router);

  ngOnInit(): void {
    const holds = this.isApplication() && this.isPage() && this.isPlatform() && this.isNative();
    const mode = this.appFlagApplicationMode();
    // "exclude" negates the whole, not each test: with a kind and a page given, the content stays
    // away only where both match. Any other mode renders nothing.
    if ((mode === "include" && holds) || (mode === "exclude" && !holds)) {
      this.container.createEmbeddedView(this.template);
    }
  }

  private isApplication(): boolean {
    const kinds = this.appFlagApplication();
    // Without a kind, "include" never renders and "exclude" does so whatever the other inputs say.
    if (kinds === undefined) {
      return false;
    }
    return kinds === Application.All || toList(kinds).some((kind) => kind === environment.application);
  }

  private isPage(): boolean {
    const pages = this.appFlagApplicationPage();
    // Matches anywhere in the address, the query included: "edit" also fits "/credits". One match
    // is enough.
    return !pages || toList(pages).some((page) => this.router.url.includes(page));
  }

  private isPlatform(): boolean {
    const platforms = this.appFlagApplicationPlatform();
    return !platforms || toList(platforms).some((platform) => environment.platform.includes(platform));
  }

  private isNative(): boolean {
    const natives = this.appFlagApplicationNative();
    if (!natives) {
      return true;
    }
    // Naming iOS adds the demand for a `webkit` object on the window; other names alone ask only
    // for `environment.native`.
    const needsIos = toList(natives).includes(NativePlatform.iOS);
    return environment.native && (!needsIos || "webkit" in window);
  }
}
