/** A refusal that the caller may read: becomes {"error": {"error_id", "message"}} with its status. */
export class ServiceError extends Error {
  readonly status: number;
  readonly id: string;
  /** Further members of the answer, such as the limit that was passed. */
  readonly details: Record<string, unknown>;

  constructor(status: number, id: string, message: string, details: Record<string, unknown> = {}) {
    super(message);
    this.status = status;
    this.id = id;
    this.details = details;
  }
}

export const badRequest = (message: string) => new ServiceError(400, "REQ01.00400", message);
export const notSignedIn = (message = "Sign in first.") => new ServiceError(401, "REQ01.00401", message);
export const notAllowed = (message: string) => new ServiceError(403, "REQ01.00403", message);
export const notFound = (what: string, message = `${what} doesn't exist.`) =>
  new ServiceError(404, "REQ01.00404", message);

/** Models are deleted while others still list them or have them open. */
export const noSuchModel = () => notFound("", "This model was deleted.");

/** Somebody else has saved the model since the request's sender read it. */
export const newerVersion = () => new ServiceError(412, "REQ01.00412", "This model was saved elsewhere meanwhile.");
