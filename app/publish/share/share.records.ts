export enum ShareContentType {
  Model = "model",
  Quiz = "quiz",
}

export enum SocialShareType {
  Facebook = "facebook",
  LinkedIn = "linkedin",
  Twitter = "twitter",
}

/** Every way to pass one model's viewer page on. */
export interface ShareLink {
  type: ShareContentType;
  title: string;
  relativeUrl: string;
  fullUrl: string;
  thumbUrl: string;
  social: { type: SocialShareType; url: string }[];
}

/** The body of the request that has the web service mail a link. */
export interface ShareEmail {
  share_type: ShareContentType;
  share_title: string;
  share_thumbnail_path: string;
  share_link_path: string;
  share_emails: string[];
}
