import { Injector, type Type, inject } from "@angular/core";

/**
 * A service whose code comes with its first use. It keeps what a state of the first screen leans on later out of the
 * first bundle, and breaks the circles between states and the services that read them.
 */
export function injectLazy<T>(load: () => Promise<Type<T>>): () => Promise<T> {
  const injector = inject(Injector);
  // Importing what is loaded already still lets a frame pass.
  let type: Type<T> | undefined;
  return async () => injector.get((type ??= await load()));
}
