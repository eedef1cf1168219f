import { Injectable } from "@angular/core";
import { reportOutcome } from "@app/core/http/report-outcome";
import { injectLazy } from "@app/core/util/lazy-service";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { from, switchMap } from "rxjs";
import { ShareEmailLink, ShareEmailLinkFail, ShareEmailLinkSuccess, ShareReset } from "./share.actions";

export interface ShareStateModel {
  /** An e-mail with a model's link is on its way. */
  sharing: boolean;
}

@State<ShareStateModel>({ name: "share", defaults: { sharing: false } })
@Injectable()
export class ShareState {
  private readonly shareService = injectLazy(async () => (await import("./share.service")).ShareService);

  @Selector()
  static getSharing({ sharing }: ShareStateModel): boolean {
    return sharing;
  }

  @Action(ShareEmailLink)
  shareEmailLink(context: StateContext<ShareStateModel>, action: ShareEmailLink) {
    const { shareEmail } = action;
    return reportOutcome(
      context,
      action,
      from(this.shareService()).pipe(switchMap((service) => service.shareEmailLink(shareEmail))),
      () => new ShareEmailLinkSuccess(shareEmail),
      (error) => new ShareEmailLinkFail(error),
      "sharing",
    );
  }

  @Action(ShareReset)
  reset({ setState }: StateContext<ShareStateModel>) {
    setState({ sharing: false });
  }
}
