import { defineConfig } from "vitest/config";

/** Software drawing is enough for every test; without these switches a headless browser has no WebGL 2 at all. */
const launch = { args: ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"] };

export default defineConfig({
  test: {
    testTimeout: 20000,
    expect: { poll: { timeout: 10000 } },
    browser: { screenshotFailures: false, providerOptions: { launch } } as never,
  },
});
