/** Milliseconds. Some blockers let a request hang instead of refusing it. */
const LOADING_LIMIT = 10_000;

/** Adds an outside script to the page. One that fails is taken away again, so that it can be tried anew. */
export function loadScript(source: string): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement("script");
    const fail = () => {
      clearTimeout(timer);
      script.remove();
      reject(new Error(`The script ${source} could not be loaded.`));
    };
    const timer = setTimeout(fail, LOADING_LIMIT);
    script.src = source;
    script.async = true;
    script.onerror = fail;
    script.onload = () => {
      clearTimeout(timer);
      resolve();
    };
    document.head.append(script);
  });
}
