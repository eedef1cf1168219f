/** Version of the request format that the sign-in service accepts for the whole family. */
const REQUEST_VERSION = 1;

type Flag = 0 | 1;

/** Common fields of the sign-in, sign-up and team sign-in requests. Fields without a value aren't sent. */
export class ProductRequest {
  version = REQUEST_VERSION;
  app_producttype?: string;
  app_productkey?: string;
  /** 1 when the sign-in answers a team invitation. */
  groupInviteMode?: Flag;
  groupInviteKey?: string;
  /** 1 when a team code is given. */
  groupCodeMode?: Flag;
  groupCode?: string;
  /** 1 when the sign-in comes through the Quen partner platform. */
  groupQuenMode?: Flag;
  groupQuenOsptok?: string;
  platform?: string;
  returnTo?: string;
  brandId?: string;
  localeId?: string;
  timestamp?: string;
  /** The response of the reCAPTCHA check. */
  site_verify_response?: unknown;
}

interface GroupSettings {
  groupInviteMode: Flag;
  groupInviteKey: string;
  groupCodeMode: Flag;
  groupCode: string;
  groupQuenMode: Flag;
  groupQuenOsptok: string;
}

interface GroupParams {
  group_invite?: string;
  code?: string;
  osptok?: string;
}

/** The team settings that a sign-in address carries; an absent parameter counts as empty. */
export function getGroupSettings({ group_invite = "", code = "", osptok = "" }: GroupParams): GroupSettings {
  return {
    groupInviteMode: group_invite ? 1 : 0,
    groupInviteKey: group_invite,
    groupCodeMode: code ? 1 : 0,
    groupCode: code,
    groupQuenMode: osptok ? 1 : 0,
    groupQuenOsptok: osptok,
  };
}

/** Sign-in of a team's member, handed over by the partner platform. */
export class OrganizationLoginRequest extends ProductRequest {
  constructor(productType: string, productKey: string, groupQuenMode: Flag, groupQuenOsptok: string) {
    super();
    this.app_producttype = productType;
    this.app_productkey = productKey;
    this.groupQuenMode = groupQuenMode;
    this.groupQuenOsptok = groupQuenOsptok;
  }

  /** The request's body. Reads only the fields, so it takes a plain copy of a record as well. */
  static toJSON(request: ProductRequest): Record<string, unknown> {
    return {
      version: request.version,
      app_producttype: request.app_producttype,
      app_productkey: request.app_productkey,
      group_quen_mode: request.groupQuenMode,
      group_quen_osptok: request.groupQuenOsptok,
    };
  }
}
