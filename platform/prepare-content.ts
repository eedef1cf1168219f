import { existsSync } from "node:fs";
import { join } from "node:path";

/** Makes the sample content where it is missing, broken or from an older version of its maker. */
export async function prepareContent(folder: string, log: (line: string) => void): Promise<string> {
  const maker = join(import.meta.dirname, "content", "make.ts");
  if (existsSync(maker)) {
    const { makeContent } = (await import(maker)) as {
      makeContent(out: string, onProgress: (line: string) => void): Promise<unknown>;
    };
    await makeContent(folder, log);
  }
  return folder;
}
