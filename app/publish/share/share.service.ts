import { HttpClient } from "@angular/common/http";
import { Injectable, inject } from "@angular/core";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { normalizeModelId } from "@app/core/util/model-id";
import type { Bookmark } from "@app/story/open/bookmark";
import type { Observable } from "rxjs";
import { APP_BASE_URL, PUBLIC_ORIGIN } from "../embed/base-urls";
import { encodeReadably } from "../escape";
import { ShareContentType, type ShareEmail, type ShareLink, SocialShareType } from "./share.records";

type SharedModel = Pick<Bookmark, "id" | "title" | "quiz" | "thumbnail_url">;

/** Each network's share page, up to the value that names the shared URL. */
const sharePages: Record<SocialShareType, string> = {
  [SocialShareType.Facebook]: `${outsideAddresses.facebook}/sharer/sharer.php?u=`,
  [SocialShareType.LinkedIn]: `${outsideAddresses.linkedin}/sharing/share-offsite/?url=`,
  [SocialShareType.Twitter]: `${outsideAddresses.twitter}/share?url=`,
};

/** Builds the links to a model's viewer page and has them mailed. */
@Injectable({ providedIn: "root" })
export class ShareService {
  private readonly http = inject(HttpClient);
  private readonly appBaseUrl = inject(APP_BASE_URL);
  private readonly publicOrigin = inject(PUBLIC_ORIGIN);

  shareEmailLink(shareEmail: ShareEmail): Observable<unknown> {
    return this.http.post("/ws/user/share/email", shareEmail);
  }

  generateShareLink(model: SharedModel, language = "en"): ShareLink {
    return {
      type: model.quiz ? ShareContentType.Quiz : ShareContentType.Model,
      title: model.title,
      relativeUrl: this.createShareUrl(model, "share", language),
      fullUrl: this.createShareUrl(model, "share", language, true),
      thumbUrl: model.thumbnail_url?.replace("/small/", "/large/") ?? "",
      social: Object.values(SocialShareType).map((type) => ({
        type,
        url: sharePages[type] + this.createShareUrl(model, type, language, true, true),
      })),
    };
  }

  /** A social network fetches the page itself, so its reference always gives the public URL. */
  createShareUrl(
    model: Pick<Bookmark, "id">,
    reference: string,
    language: string,
    full = false,
    encode = false,
  ): string {
    const id = encodeReadably(normalizeModelId(model.id));
    const origin = Object.hasOwn(sharePages, reference) ? this.publicOrigin : full ? this.appBaseUrl : "";
    const url = `${origin}/view?id=${id}&lang=${encodeReadably(language)}&ref=${encodeReadably(reference)}`;
    return encode ? encodeURIComponent(url) : url;
  }
}
