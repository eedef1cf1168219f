/** Replaced by the build with the revision that it was made from. */
declare const BUILD_COMMIT: string | undefined;
declare const BUILD_TIMESTAMP: string | undefined;

export const VERSION = "1.2.8";
export const COMMIT: string = typeof BUILD_COMMIT === "string" ? BUILD_COMMIT : "development";
/** When the build was made, ISO 8601. */
export const TIMESTAMP: string = typeof BUILD_TIMESTAMP === "string" ? BUILD_TIMESTAMP : new Date().toISOString();
