import { inject } from "@angular/core";
import {
  type CanMatchFn,
  type PartialMatchRouteSnapshot,
  RedirectCommand,
  Router,
  type UrlSegment,
} from "@angular/router";
import { MessageService } from "@app/core/events/message.service";
import { openTab } from "@app/core/util/open-tab";

/** The area whose page the browser loaded; read before the router changes the address. */
const loadedArea = location.pathname.split("/")[1];

export function addressOf(segments: UrlSegment[], { queryParams, fragment }: PartialMatchRouteSnapshot): string {
  const router = inject(Router);
  const path = ["/", ...segments.map((segment) => segment.path)];
  return router.serializeUrl(router.createUrlTree(path, { queryParams, fragment: fragment ?? undefined }));
}

/**
 * Opens the area in a tab of its own where the viewer is framed. Any site may frame the viewer, but not the pages of an
 * account: browsers check that only when they load a page, and would show the refusal in place of the model.
 */
export const outsideFrame: CanMatchFn = ({ path }, segments, snapshot) => {
  if (window.parent === window || path === loadedArea) return true;
  const router = inject(Router);
  // Nothing shows yet, and nobody has clicked: the model is for people who are signed in.
  if (!router.navigated) return stayAt(router, "/view/error");
  const isClicked = navigator.userActivation?.isActive ?? true;
  if (!isClicked || !openTab(addressOf(segments, snapshot))) {
    const messages = inject(MessageService);
    void messages.show($localize`Unable to open link in new window, please check your pop-up settings.`);
  }
  return stayAt(router, router.url);
};

const stayAt = (router: Router, url: string) => new RedirectCommand(router.parseUrl(url), { skipLocationChange: true });
