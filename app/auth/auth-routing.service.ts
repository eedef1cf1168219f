import { DOCUMENT, Injectable, inject } from "@angular/core";
import { type Params, Router } from "@angular/router";
import { UsersService } from "@app/teams/users.service";
import { type Observable, catchError, map, of, switchMap } from "rxjs";
import type { SignInReply, UserMessage } from "@app/core/records/auth.records";
import { AuthService } from "./auth.service";
import { toOutsideAddress } from "./return-address";

/** Questions at which the account questionnaire can be opened. */
export enum QuestionnaireField {
  Purpose = "purpose",
  Field = "field",
  Role = "role",
}

/** Where a sign-in leads next. */
export interface AuthRedirect {
  /** Leave the application, or move inside it. */
  type: "external" | "internal";
  url: string;
  /** For leaving: by the URL alone, or with a posted form. */
  method?: "GET" | "POST";
  /** The posted form's fields. */
  payload?: Record<string, string>;
}

/** Decides where users go after signing in or up, and takes them there. */
@Injectable({ providedIn: "root" })
export class AuthRoutingService {
  private readonly document = inject(DOCUMENT);
  private readonly router = inject(Router);
  private readonly auth = inject(AuthService);
  private readonly users = inject(UsersService);

  /** The first reason to go somewhere in particular; nothing leaves the choice to the caller. */
  checkRedirectURL(response: SignInReply | null | undefined): Observable<AuthRedirect | undefined> {
    const { redirect_url, jwt_payload, verification_required, verification_jwt, user_email } = response ?? {};
    const url = toOutsideAddress(redirect_url);
    if (url) {
      return of(
        jwt_payload
          ? { type: "external", url, method: "POST", payload: { jwt: jwt_payload } }
          : { type: "external", url, method: "GET" },
      );
    }
    if (verification_required) {
      return of({ type: "internal", url: this.createVerifyAccountURL(user_email ?? "", verification_jwt ?? "", true) });
    }
    return this.checkProfileRedirectURL().pipe(map((page) => (page ? { type: "internal", url: page } : undefined)));
  }

  /** The page that completes an unfinished profile. */
  checkProfileRedirectURL(): Observable<string | undefined> {
    return this.auth.checkProfileIncomplete().pipe(
      switchMap(({ showUserAlert, messageData }) => {
        const { is_new_user, is_team_user } = (messageData ?? {}) as UserMessage;
        if (!showUserAlert) return of(undefined);
        if (is_team_user) return of(this.createQuestionnaireURL(true, false, "", true));
        return is_new_user ? this.createWorkflowURL() : of(this.createQuestionnaireURL(false, false));
      }),
    );
  }

  /** Takes the place of the sign-in page in the browser's history: going back there would end the new session. */
  navigateByRedirectURL({ type, url, method, payload = {} }: AuthRedirect): void {
    if (type === "internal") {
      void this.router.navigateByUrl(url, { replaceUrl: true });
    } else if (method === "POST") {
      this.post(url, payload);
    } else {
      this.document.location.href = url;
    }
  }

  navigateToVerifyAccount(email: string, token: string, withReturn = false): void {
    void this.router.navigateByUrl(this.createVerifyAccountURL(email, token, withReturn));
  }

  navigateToTeamCreation(purpose: string): void {
    this.navigate("/account/workflow/team/create", { returnTo: this.getReturnURL({ purpose }), purpose });
  }

  navigateToTeamInvite(withReturn: boolean): void {
    this.navigate("/account/workflow/team/invite", { returnTo: withReturn ? this.getReturnURL() : undefined });
  }

  navigateToQuestionnaire(askRole: boolean, withReturn: boolean, purpose = ""): void {
    void this.router.navigateByUrl(this.createQuestionnaireURL(askRole, withReturn, purpose));
  }

  navigateToDeveloperWelcome(): void {
    this.navigate("/account/workflow/team/developer", {});
  }

  navigateToWorkflow(withReturn = true): void {
    this.navigate("/account/workflow", { returnTo: withReturn ? this.getReturnURL() : undefined });
  }

  createRawQuestionnaireURL(
    question: QuestionnaireField | undefined,
    withReturn: boolean,
    purpose = "",
    welcome = false,
  ): string {
    const returnTo = withReturn ? this.getReturnURL({ purpose }) : undefined;
    return this.createURL("/account/workflow/questionnaire", { question, returnTo, welcome });
  }

  createQuestionnaireURL(askRole: boolean, withReturn: boolean, purpose = "", welcome = false): string {
    return this.createRawQuestionnaireURL(askRole ? QuestionnaireField.Role : undefined, withReturn, purpose, welcome);
  }

  /** The page that is open, with further query parameters. */
  getReturnURL(params: Params = {}): string {
    return this.createURL(this.router.url, params);
  }

  /** Absent values are left out, empty ones stay. */
  createURL(path: string, params: Params): string {
    const tree = this.router.parseUrl(path);
    const query = Object.entries({ ...tree.queryParams, ...params });
    tree.queryParams = Object.fromEntries(query.filter(([, value]) => value !== undefined && value !== null));
    return this.router.serializeUrl(tree);
  }

  createVerifyAccountURL(email: string, token: string, withReturn: boolean): string {
    const current = withReturn ? this.getReturnURL() : "";
    const returnTo = current.startsWith("/login") ? "/explore" : current;
    return this.createURL("/login/verify-email", { email, token, returnTo });
  }

  /** New users see the teams that they may join before anything else. */
  createWorkflowURL(): Observable<string> {
    return this.users.getEligibleJoinOrganizations().pipe(
      map(({ eligible_orgs_count: count }) => (count > 0 ? "/account/workflow/team/join" : "/account/workflow")),
      catchError(() => of("/account/workflow")),
    );
  }

  private navigate(path: string, queryParams: Params): void {
    void this.router.navigate([path], { queryParams });
  }

  private post(url: string, payload: Record<string, string>): void {
    const form = this.document.createElement("form");
    form.method = "post";
    form.action = url;
    for (const [name, value] of Object.entries(payload)) {
      const field = this.document.createElement("input");
      Object.assign(field, { type: "hidden", name, value });
      form.append(field);
    }
    this.document.body.append(form);
    form.submit();
  }
}
