/*
 * Builds the bodies of sign-in and sign-up requests. A request object holds the user's input
 * beside the product, group and platform values of `ProductRequest`, and the static `toJSON` of
 * its class maps them to the field names of the service. The helpers supply the fields that the
 * bodies share, and the place where their results are spread in decides the order of the members.
 * `withoutSecrets` makes the copy that may be kept after a failure.
 */
import { OrganizationLoginRequest as TeamLoginRequest, ProductRequest } from "@app/core/http/product-request";

/** What sign-in and sign-up requests have in common. */
export { ProductRequest as AuthRequest } from "@app/core/http/product-request";
export { TeamLoginRequest as OrganizationLoginRequest };

const groupFields = (request: ProductRequest) => ({
  group_invite_mode: request.groupInviteMode,
  group_invite_key: request.groupInviteKey,
  group_code_mode: request.groupCodeMode,
  group_code: request.groupCode,
  group_quen_mode: request.groupQuenMode,
  group_quen_osptok: request.groupQuenOsptok,
});

const platformFields = (request: ProductRequest) => ({
  platform: request.platform,
  return_to: request.returnTo,
  brand_id: request.brandId,
  locale_id: request.localeId,
  timestamp: request.timestamp,
  site_verify_response: request.site_verify_response,
});

const productFields = (request: ProductRequest) => ({
  version: request.version,
  app_producttype: request.app_producttype,
  app_productkey: request.app_productkey,
});

// The service reads the members in these orders. `toJSON` takes plain copies of a record as well.

export class LoginRequest extends ProductRequest {
  /**
   * The constructor leaves this unset. `id_token` is then undefined, and JSON.stringify leaves
   * such a member out of the body.
   */
  token?: string;

  constructor(
    public email: string,
    public password: string,
    public rememberMe = false,
  ) {
    super();
  }

  /**
   * Being static, this is not found by JSON.stringify on an instance, so the sender has to call it
   * and pass the request.
   */
  static toJSON(request: LoginRequest): Record<string, unknown> {
    return {
      id_token: request.token,
      ...productFields(request),
      ...groupFields(request),
      email: request.email,
      password: request.password,
      email_remember_me: request.rememberMe,
      ...platformFields(request),
    };
  }
}

export class GoogleLoginRequest extends ProductRequest {
  constructor(public token: string) {
    super();
  }

  static toJSON(request: GoogleLoginRequest): Record<string, unknown> {
    return {
      id_token: request.token,
      ...productFields(request),
      ...groupFields(request),
      ...platformFields(request),
    };
  }
}

export interface SignUpFormValue {
  firstName: string;
  lastName: string;
  email: string;
  password: string;
}

export class SignUpRequest extends ProductRequest {
  firstName: string;
  lastName: string;
  email: string;
  password: string;

  constructor(value: SignUpFormValue) {
    super();
    // Copies the fields by name, so that further properties of a form object do not get into the
    // request.
    this.firstName = value.firstName;
    this.lastName = value.lastName;
    this.email = value.email;
    this.password = value.password;
  }

  static toJSON(request: SignUpRequest): Record<string, unknown> {
    return {
      ...productFields(request),
      email: request.email,
      password: request.password,
      first_name: request.firstName,
      last_name: request.lastName,
      ...groupFields(request),
      ...platformFields(request),
    };
  }
}

/** A failed request without what must not be kept: nothing that records actions may hold a password or a token. */
export function withoutSecrets<T extends ProductRequest>(request: T): T {
  // The spread takes own properties and drops the prototype: the result is a plain record, and
  // `instanceof` fails on it. Deleting from this copy leaves the caller's request complete, for
  // example for another attempt.
  const copy = { ...(request as object) } as Record<string, unknown>;
  for (const secret of ["password", "token", "groupQuenOsptok", "site_verify_response"]) delete copy[secret];
  return copy as unknown as T;
}
