import { makeContent } from "./content/make.ts";

/** Makes the sample content where it is missing, broken or from an older version of its maker. */
export async function prepareContent(folder: string, log: (line: string) => void): Promise<string> {
  await makeContent(folder, log);
  return folder;
}
