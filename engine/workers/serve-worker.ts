import { findAllTransfers } from "../core/transfers";
import type { WorkerRequest } from "../core/worker-service";

/** The part of a worker's global scope that answering needs. */
interface WorkerScope {
  addEventListener(type: "message", listener: (event: MessageEvent<WorkerRequest>) => void): void;
  postMessage(message: unknown, transfer: Transferable[]): void;
}

/** Makes the worker that runs this answer each request with what the handler returns; its buffers move. */
export function serveWorker<O, R>(
  handler: (options: O) => R | Promise<R>,
  findTransfers: (resource: R) => Iterable<Transferable> = findAllTransfers,
  scope = globalThis as unknown as WorkerScope,
): void {
  scope.addEventListener("message", ({ data }) => {
    void answer(data as WorkerRequest<O>);
  });

  async function answer({ requestId, options }: WorkerRequest<O>): Promise<void> {
    try {
      const resource = await handler(options);
      scope.postMessage({ requestId, resource }, [...findTransfers(resource)]);
    } catch (reason) {
      const error = reason instanceof Error ? reason : new Error(String(reason));
      scope.postMessage({ requestId, error: { message: error.message, stack: error.stack } }, []);
    }
  }
}
