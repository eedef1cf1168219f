import type { Router } from "@angular/router";
import { isLoopbackHost, parseUrl } from "@app/core/util/service-url";

/**
 * The URL if it is safe to send the user there with a sign-in token, else the empty text. It came in through the
 * page's own query: a script or an unencrypted page must never get it.
 */
export function toOutsideAddress(address: string | null | undefined): string {
  const url = /^https?:\/\//i.test(address ?? "") ? parseUrl(address!) : undefined;
  const isSafe = url?.protocol === "https:" || (url?.protocol === "http:" && isLoopbackHost(url.hostname));
  return url && isSafe ? url.href : "";
}

/** The page of this application that a URL in the query names; "/" for anything else. */
export function toInsideAddress(router: Router, address: string | null | undefined): string {
  if (!address || !/^\/(?![/\\])/.test(address)) return "/";
  try {
    const url = router.serializeUrl(router.parseUrl(address));
    // The sign-in pages end the session that has just begun.
    return /^\/login(?![\w-])/.test(url) ? "/" : url;
  } catch {
    return "/";
  }
}
