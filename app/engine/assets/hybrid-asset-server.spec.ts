/*
 * Tests the phone app's asset server without a network. A stubbed `fetch` answers from a map and
 * logs each request, while a spy on the prototype stands in for the asset service. Both are reset
 * before each test, so the request log holds only what that test caused.
 */
import { KestrovaneWebSocketServer, ServerDestroyedError } from "@engine";
import { afterAll, afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { KestrovaneHybridServer } from "./hybrid-asset-server";

describe("asset server of the phone app", () => {
  const requests: { url: string; method: string; body?: unknown }[] = [];
  const local = new Map<string, string>();
  const remote = vi.spyOn(KestrovaneWebSocketServer.prototype, "getAsset");
  let server: KestrovaneHybridServer;

  beforeEach(() => {
    requests.length = 0;
    local.clear();
    remote.mockReset();
    vi.stubGlobal("fetch", async (url: string, { method = "GET", body }: RequestInit = {}) => {
      requests.push({ url, method, body });
      const found = local.get(url);
      // The 404 carries a body that is not JSON, so a server that ignored the status would fail on
      // parsing instead of asking the service.
      return new Response(found ?? "<html>not here</html>", { status: found ? 200 : 404 });
    });
    server = new KestrovaneHybridServer("/local", "assets.example", {});
  });

  afterEach(() => {
    server.destroy();
    vi.unstubAllGlobals();
  });

  afterAll(() => remote.mockRestore());

  it("reads what the app's shell has", async () => {
    local.set("/local/assets/body/skin", `{"name":"skin"}`);
    expect(await server.getAsset("material", "body/skin")).toEqual({ name: "skin" });
    expect(remote).not.toHaveBeenCalled();
  });

  it("fetches what is missing, and keeps it for offline use", async () => {
    remote.mockResolvedValue({ name: "bone" });
    expect(await server.getAsset("material", "body/bone")).toEqual({ name: "bone" });
    // The asset is returned without waiting for the PUT, so the test has to wait for it.
    await vi.waitFor(() => expect(requests.at(-1)?.method).toBe("PUT"));
    expect(requests.at(-1)).toEqual({ url: "/assets/body/bone", method: "PUT", body: `{"name":"bone"}` });
  });

  it("keeps nothing of an asset that nobody has", async () => {
    remote.mockResolvedValue(null);
    expect(await server.getAsset("geometry", "body/ghost")).toBeNull();
    expect(requests.map(({ method }) => method)).toEqual(["GET"]);
  });

  // Each id breaks one rule: "body//x" has an empty part in the middle, "/body" an empty first
  // one, and the encoded dots fail on the percent sign. The refusal comes before the first
  // request.
  it.each(["../secrets", "body//x", "body/%2e%2e/x", "body/x?y", "/body"])("refuses the id %s", async (id) => {
    await expect(server.getAsset("geometry", id)).rejects.toThrow("refused");
    expect(requests).toEqual([]);
  });

  it("asks for nothing more once it has ended", async () => {
    const waiting = server.getAsset("material", "body/skin");
    server.destroy();
    const reads = [waiting, server.getAsset("geometry", "body/bone"), server.fetch("/content/a.png")];
    for (const result of await Promise.allSettled(reads)) {
      expect(result).toMatchObject({ status: "rejected", reason: new ServerDestroyedError() });
    }
    // The first read may have reached `fetch` before the server ended; the two later ones must
    // not.
    expect(requests.length).toBeLessThan(2);
    expect(remote).not.toHaveBeenCalled();
  });
});
