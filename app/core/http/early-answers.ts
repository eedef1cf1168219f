/** How long an answer waits for the request that it is meant for, in milliseconds. */
const LIFE = 30_000;

const answers = new Map<string, Promise<unknown>>();

/**
 * Sends a GET request while the application's code is still loading. The application's own request for the same URL
 * gets the answer. The promise resolves to the JSON body, or to undefined when the request fails.
 */
export function fetchEarly(url: string): Promise<unknown> {
  const answer = fetch(url)
    .then((response) => (response.ok ? response.json() : undefined) as unknown)
    .catch(() => undefined);
  answers.set(url, answer);
  setTimeout(() => answers.delete(url), LIFE);
  return answer;
}

/** Gives each answer once; undefined for a URL that was not requested early. */
export function takeEarlyAnswer(url: string): Promise<unknown> | undefined {
  const answer = answers.get(url);
  answers.delete(url);
  return answer;
}
