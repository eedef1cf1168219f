/*
 * Takes an address and a token from the query of the URL and hands them to the form that verifies
 * them. Either one is enough to show the form; with neither, the user is sent to `/`.
 */
import { Component, type OnInit, inject } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import { VerifyEmailComponent } from "./verify-email.component";

/** Confirms the address of a new account. */
@Component({
  selector: "app-verify-email-page",
  imports: [VerifyEmailComponent],
  template: `
    @if (email || token) {
      <app-verify-email [email]="email" [token]="token" />
    }
  `,
  host: { class: "block" },
})
export class VerifyEmailPageComponent implements OnInit {
  private readonly router = inject(Router);
  /**
   * A snapshot: changes of the query while the page stays open aren't picked up.
   */
  private readonly query = inject(ActivatedRoute).snapshot.queryParams;

  protected readonly email: string = this.query["email"] ?? "";
  protected readonly token: string = this.query["token"] ?? "";

  ngOnInit(): void {
    if (!this.email && !this.token) void this.router.navigateByUrl("/");
  }
}
