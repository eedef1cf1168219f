/**
 * Resolves in a task of its own, so that input and drawing get their turn. Unlike a timer, it isn't slowed down in a
 * hidden tab.
 */
export function nextTask(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(undefined);
  });
}
