import { availableParallelism } from "node:os";
import { Worker } from "node:worker_threads";

/** Runs jobs on all processor cores; each worker takes the next job as soon as it is free. */
export class WorkerPool<Job, Result> {
  readonly #workers: Worker[];

  constructor(file: URL, size = availableParallelism()) {
    this.#workers = Array.from({ length: size }, () => new Worker(file));
  }

  /** Results come in the order of the jobs; the first failure ends the run. */
  async run(jobs: readonly Job[], onDone: (result: Result) => void): Promise<Result[]> {
    const results = new Array<Result>(jobs.length);
    let next = 0;
    await Promise.all(
      this.#workers.map(async (worker) => {
        while (next < jobs.length) {
          const place = next++;
          results[place] = await this.#ask(worker, jobs[place]);
          onDone(results[place]);
        }
      }),
    );
    return results;
  }

  #ask(worker: Worker, job: Job): Promise<Result> {
    return new Promise((resolve, reject) => {
      const answered = (answer: { result: Result } | { error: string }): void => {
        worker.off("error", reject);
        if ("error" in answer) reject(new Error(answer.error));
        else resolve(answer.result);
      };
      worker.once("message", answered);
      worker.once("error", reject);
      worker.postMessage(job);
    });
  }

  async end(): Promise<void> {
    await Promise.all(this.#workers.map((worker) => worker.terminate()));
  }
}
