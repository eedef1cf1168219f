import { Injectable } from "@angular/core";
import { Selector, State } from "@ngxs/store";

export interface ShareStateModel {
  /** An e-mail with a model's link is on its way. */
  sharing: boolean;
}

@State<ShareStateModel>({ name: "share", defaults: { sharing: false } })
@Injectable()
export class ShareState {
  @Selector()
  static getSharing({ sharing }: ShareStateModel): boolean {
    return sharing;
  }
}
