/*
 * Tests the helpers that build or clean addresses: the removal of secret parameters, mail links,
 * sign-in and sign-up links, and the switch for support. Each test passes plain values to plain
 * functions, so no Angular setup is needed and the order of the tests doesn't matter.
 */
import { ExternalAccountProvider } from "@app/core/records/team.records";
import { describe, expect, it } from "vitest";
import { createProfile } from "@app/core/records/profile";
import { hasSecretParameters, withoutSecretParameters } from "@app/core/http/secret-parameters";
import { buildMailtoLink, getLoginUrl, getSignUpUrl, isSupportEnabled } from "@app/core/environment/support-links";

describe("addresses that leave the application", () => {
  // Each row holds an address and what may be told of it. In the last one the fragment goes, and
  // the address inside returnUrl loses osptok but keeps ref=x.
  it.each([
    ["/results/modules?q=heart", "/results/modules?q=heart"],
    ["/account/workflow?returnTo=/account/team?join_request_key%3Dk", "/account/workflow?returnTo=%2Faccount%2Fteam"],
    ["/login/group?osptok=secret", "/login/group"],
    ["/login/verify-email?email=a@b.org&token=t&lang=es", "/login/verify-email?lang=es"],
    [
      "/login?returnUrl=/login/group?osptok%3Dsecret%26ref%3Dx#id_token=t",
      "/login?returnUrl=%2Flogin%2Fgroup%3Fref%3Dx",
    ],
  ])("tell the analytics of %s only %s", (url, told) => {
    expect(withoutSecretParameters(url)).toBe(told);
    // Any difference counts as a secret found, so a row without secrets must already be in the
    // form that comes back, with its encoding unchanged.
    expect(hasSecretParameters(url)).toBe(url !== told);
  });

  it("keep a mail's text whole", () => {
    // Spaces must become %20, since mail programs may show a plus sign as it is, and a bare "&"
    // would end the subject early.
    expect(buildMailtoLink("a@b.org", "Heart & Lungs", "1 2")).toBe(
      "mailto:a@b.org?subject=Heart%20%26%20Lungs&body=1%202",
    );
  });
});

describe("support links", () => {
  // The space in the id shows that the value gets encoded: "a b" arrives as "a+b".
  const group = (source: string) => createProfile("organization", { session_source: source, session_source_id: "a b" });

  it.each([
    ["of a partner's session with its token", group("quen_osptok"), "osptok=a+b"],
    ["of any other team's session", group("code"), ""],
    ["of a person", createProfile("user", {}), ""],
    ["of nobody", undefined, ""],
  ])("give the sign-in address %s", (_name, profile, query) => {
    // Without a token the query is empty, yet the question mark stays: "/login?".
    expect([getLoginUrl(profile), getSignUpUrl(profile)]).toEqual([`/login?${query}`, `/login/create?${query}`]);
  });

  it("offer our own support to everybody but a partner's people", () => {
    const partner = { is_external_account: true, external_account_provider: ExternalAccountProvider.Tovrel };
    // In order: no profile, a user without organizations, a member of a partner's organization.
    expect([
      isSupportEnabled(undefined),
      isSupportEnabled({ organizations: [] }),
      isSupportEnabled({ organizations: [{ external_account: partner }] }),
    ]).toEqual([false, true, false]);
  });
});
