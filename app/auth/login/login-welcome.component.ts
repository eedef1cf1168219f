/*
 * Renders the heading over a sign-in or sign-up form from two inputs and keeps no state. With a
 * profile the text names the team, adds its logo if there is one, and puts a line about joining
 * below for signIn and signUp. Without a profile the mode alone picks the heading.
 */
import { Component, input } from "@angular/core";
import type { OrganizationPublicProfile } from "@app/core/records/team.records";

/** The heading over a sign-in or sign-up form, with the team that the query names. */
@Component({
  selector: "app-login-welcome",
  template: `
    @if (organizationProfile()?.group_logo_default; as logo) {
      <img class="mb-4 max-h-12 min-h-8 object-contain" [src]="logo" alt="" />
    }
    <h1 class="text-2xl leading-tight font-semibold text-balance">
      @if (organizationProfile(); as team) {
        @if (mode() === "signUp") {
          <ng-container i18n>Join the {{ team.name }} team</ng-container>
        } @else {
          <ng-container i18n>Access the {{ team.name }} team</ng-container>
        }
      } @else {
        @switch (mode()) {
          @case ("signIn") {
            <ng-container i18n>Sign in to your account</ng-container>
          }
          @case ("signUp") {
            <ng-container i18n>Create a free account</ng-container>
          }
          @default {
            <ng-container i18n>Welcome back!</ng-container>
          }
        }
      }
    </h1>
    @if (organizationProfile(); as team) {
      @if (mode() === "signIn") {
        <p class="mt-2 text-ink-muted" i18n>Sign in to your existing account to accept the invitation.</p>
      } @else if (mode() === "signUp") {
        <p class="mt-2 text-ink-muted" i18n>
          Choose your sign up method to create an account and join the {{ team.name }} team.
        </p>
      }
    }
  `,
  host: { class: "mb-6 block" },
})
export class LoginWelcomeComponent {
  /**
   * Unset and null both give the general headings, so a parent may bind this before a profile
   * exists.
   */
  readonly organizationProfile = input<OrganizationPublicProfile | null>();
  /**
   * For a team, welcome shares the Access heading with signIn but gets no paragraph under it.
   */
  readonly mode = input<"signIn" | "signUp" | "welcome">("signIn");
}
