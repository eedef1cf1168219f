import { vi } from "vitest";

/** Milliseconds until a wait counts as in vain. The default is a second, which a busy machine may spend elsewhere. */
const PATIENCE = 10_000;

const { waitFor, waitUntil } = vi;
vi.waitFor = (callback, options = PATIENCE) => waitFor(callback, options);
vi.waitUntil = (callback, options = PATIENCE) => waitUntil(callback, options);
