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
