import { Injector, type Type, inject } from "@angular/core";

/**
 * Injects a service whose chunk is imported on first use. Keeps it out of the initial bundle, and breaks import cycles
 * between states and the services that read them.
 */
export function injectLazy<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(Injector);
  // Cached: even the import of a loaded chunk takes a frame.
  let type: Type<T> | undefined;
  return async () => injector.get((type ??= await load()));
}

/**
 * For a failed import that is tried again: Firefox and older versions of Chromium ask for a module's file only once, even
 * if that fails, unless it has another URL. Doesn't help where a file failed that the module itself imports.
 */
export function importAgain<T>(error: Error): Promise<T> {
  const [url] = /https?:\S+$/.exec(error.message) ?? [];
  if (!url?.startsWith(location.origin)) throw error;
  return import(`${url}?${Date.now()}`) as Promise<T>;
}
