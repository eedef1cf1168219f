/** The request that each outcome answers. */
const requests = new WeakMap<object, object>();

/**
 * Marks the actions with which a request's handler ends as the answer to that request. Other requests of the same kind
 * may be under way, and their outcomes look alike.
 */
export function answer<Outcome extends object>(request: object, outcome: Outcome): Outcome {
  for (const action of [outcome].flat() as object[]) requests.set(action, request);
  return outcome;
}

/** The action that the outcome answers, where its handler has named it. */
export const getRequest = (outcome: object): object | undefined => requests.get(outcome);

export const isAnswerTo = (request: object, outcome: object): boolean => getRequest(outcome) === request;
