/** The body of a request that creates or changes a team. A change may carry only some members. */
export interface OrganizationRequest {
  group_id?: number;
  account_name?: string;
  account_settings?: Record<string, unknown>[];
  account_logo?: {
    default: {
      /** "1" removes the logo. */
      delete: "0" | "1";
      /** The subtype of the image's MIME type. */
      image_type?: string;
      image_src?: string;
    };
  };
}

/** The invite code, invitation key or partner token that identifies a team; missing ones are sent empty. */
export interface PublicProfileRequest {
  group_code?: string;
  group_invite_key?: string;
  group_quen_osptok?: string;
}
