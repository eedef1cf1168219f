export type EngineLibrary = typeof import("@engine");
export type ClippingPlane = ReturnType<EngineLibrary["makeClippingPlanes"]>[number];

let library: EngineLibrary | undefined;
let loading: Promise<EngineLibrary> | undefined;

/** Imports the engine's chunk, which is too large for the initial bundle. */
export function loadEngineLibrary(): Promise<EngineLibrary> {
  loading ??= import("@engine").then(
    (loaded) => (library = loaded),
    (error: unknown) => {
      // A dropped connection must not keep the next model from opening.
      loading = undefined;
      throw error;
    },
  );
  return loading;
}

/** The engine's code for whatever runs only while there is an engine. */
export function engineLibrary(): EngineLibrary {
  if (!library) throw new Error("The engine's code isn't loaded yet: wait for loadEngineLibrary() first.");
  return library;
}
