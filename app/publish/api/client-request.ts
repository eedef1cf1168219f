/** A message from the embedding page. Nothing in it can be trusted to have the expected type. */
export interface ClientRequest {
  action?: unknown;
  call?: unknown;
  params?: unknown;
  id?: unknown;
}

/** The record in a message's data; nothing when the data is no JSON text of an object. */
export function getClientRequest(data: unknown): ClientRequest | undefined {
  if (typeof data !== "string") return undefined;
  try {
    const request: unknown = JSON.parse(data);
    return typeof request === "object" && request !== null ? request : undefined;
  } catch {
    return undefined;
  }
}

/**
 * Only the parent may connect: a site that opens the application in a window of its own must not read the user's
 * models. A page that isn't framed is its own parent, which is where the phone app's scripts run.
 */
export function isConnectFromParent({ source, data }: MessageEvent): boolean {
  return source === window.parent && getClientRequest(data)?.action === "connect";
}
