/*
 * Draws a dark panel with the linked logo, two lines of text and a figure anchored to the bottom
 * edge. The figure takes the smaller of 60% of the panel's height and what remains below 19rem.
 * With a root size of 16px, 19rem is 304px: a panel of 900px gives the figure 540px, one of 600px
 * only 296px. The two limits meet at 760px.
 */
import { Component, input } from "@angular/core";
import { poweredByLogoConfig } from "@app/core/environment/logo-config";

/** Which art stands beside a form; every kind shows the same today. */
export enum LoginArt {
  login = "login",
  signUp = "sign-up",
}

/** The image beside the forms of signing in and of setting up an account. */
@Component({
  selector: "app-login-art",
  template: `
    <div class="theme-dark ground relative flex h-full flex-col overflow-hidden px-12 pt-[9vh] text-center">
      <a
        class="mx-auto block rounded-sm"
        [href]="logo.logo_linkout_url"
        target="_blank"
        rel="noopener"
        aria-label="Kestrovane Xandu, opens in a new tab"
        i18n-aria-label
      >
        <img [src]="logo.logo_url" width="260" height="64" alt="Kestrovane Xandu" />
      </a>
      <p class="mx-auto mt-8 max-w-md text-xl leading-snug font-semibold text-balance" i18n>
        The most complete, scientifically accurate, virtual human body ever assembled.
      </p>
      <p class="mx-auto mt-3 max-w-md text-sm text-balance text-gray-300" i18n>
        Anatomy, health conditions, and treatments - all visualized in interactive 3D.
      </p>
      <div class="figure" aria-hidden="true"></div>
    </div>
  `,
  styles: `
    .ground {
      background: radial-gradient(120% 70% at 50% 78%, var(--color-blue-950), var(--color-gray-950) 72%);
    }

    .figure {
      position: absolute;
      inset: auto 0 0;
      /* Low windows: the texts keep their room. */
      height: min(60%, 100% - 19rem);
      background: url("/assets/web/female/Female_side-by-side_v4.png") center bottom / contain no-repeat;
    }
  `,
  host: { class: "block" },
})
export class LoginArtComponent {
  readonly art = input<LoginArt>(LoginArt.login);

  /**
   * Supplies both the image and the address it links to. The template fixes the image's size at
   * 260 by 64, so the texts below don't jump when it loads.
   */
  protected readonly logo = poweredByLogoConfig.viewer.full_light;
}
