/** What the phone app's shell and offline shells put on the window. */
interface PageGlobals {
  localBaseDirectory?: string;
  requiresFileExtensions?: boolean;
}

const globals = globalThis as PageGlobals;

/** Where local assets live; "/" on the web. */
export function getLocalBaseDirectory(): string {
  return globals.localBaseDirectory ?? "/";
}

export function getRequiresFileExtensions(): boolean | undefined {
  return globals.requiresFileExtensions;
}
