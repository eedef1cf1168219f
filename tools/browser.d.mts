/** The path of a browser that tests can run in. Ends the process when there is none. */
export function findBrowser(root: string): Promise<string>;
