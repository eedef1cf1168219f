import { ChangeDetectionStrategy, Component, type OnInit, inject } from "@angular/core";
import { ActivatedRoute, Router } from "@angular/router";
import { Store } from "@ngxs/store";
import { RequestVerificationCode } from "../auth.actions";
import { VerifyEmailComponent } from "./verify-email.component";

/** Confirms the address of a new account. Opening the page sends a code. */
@Component({
  selector: "app-verify-email-page",
  imports: [VerifyEmailComponent],
  template: `<app-verify-email [email]="email" [token]="token" />`,
  host: { class: "block" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class VerifyEmailPageComponent implements OnInit {
  private readonly router = inject(Router);
  private readonly store = inject(Store);
  private readonly query = inject(ActivatedRoute).snapshot.queryParams;

  protected readonly email: string = this.query["email"] ?? "";
  protected readonly token: string = this.query["token"] ?? "";

  ngOnInit(): void {
    if (this.email || this.token) this.store.dispatch(new RequestVerificationCode(this.email, this.token));
    else void this.router.navigateByUrl("/");
  }
}
