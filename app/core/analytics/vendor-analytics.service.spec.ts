/*
 * Tests the analytics service against a stubbed vendor object, with no script fetched. The setup
 * changes the shared environment object and replaces a global, so both are put back after each
 * test. The three mocks live as long as the module and keep their calls from test to test.
 */
import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { environment } from "../environment/environment";
import { VendorAnalyticsService } from "./vendor-analytics.service";

const settings = { ...environment };
const posthog = { init: vi.fn(), identify: vi.fn(), reset: vi.fn() };
let analytics: VendorAnalyticsService;

beforeEach(() => {
  Object.assign(environment, { analyticsEnabled: true, posthogKey: "key", posthogHost: "https://events.example" });
  vi.stubGlobal("posthog", posthog);
  analytics = TestBed.inject(VendorAnalyticsService);
  // Firing the load event in place of the insertion runs the service's handler at once. The global
  // must already be stubbed, because that handler looks it up to call init.
  const append = vi.spyOn(document.head, "append");
  append.mockImplementation((script) => (script as HTMLScriptElement).dispatchEvent(new Event("load")));
  analytics.appendScripts();
  append.mockRestore();
});
afterEach(() => {
  Object.assign(environment, settings);
  vi.unstubAllGlobals();
});

it("takes the secrets out of the addresses that the vendor's script adds to an event", () => {
  const { before_send: beforeSend } = posthog.init.mock.lastCall![1];
  const timestamp = new Date();
  // The error text stays whole because only strings that begin with http: or https: are cleaned.
  const event = (query: string) => ({
    timestamp,
    properties: { $current_url: `https://a.b/login/verify-email${query}`, error: "Why? code=1", list: [1], none: null },
    $set_once: { $initial_current_url: `https://a.b/login/group${query}` },
  });
  expect(beforeSend(event("?token=secret&osptok=secret"))).toEqual(event(""));
});

it("counts nothing for a person who has signed out", () => {
  analytics.identify({ id: "ann" }, {});
  analytics.forgetVisitor();
  expect(posthog.reset).toHaveBeenCalledOnce();
  // Drops ann's own call, so that the last check sees only what follows the sign-out.
  posthog.identify.mockClear();
  analytics.updateAccountData({ id: 4, eid: "o4", name: "The next person's team" });
  expect(posthog.identify).not.toHaveBeenCalled();
});
