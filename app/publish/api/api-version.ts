import type { VERSION } from "@engine";

/** The engine library's version, known without fetching the library; the type keeps the two equal. */
export const ENGINE_VERSION: typeof VERSION = "1.2.8";

export const ENGINE_API_VERSION = "2.0.1";
