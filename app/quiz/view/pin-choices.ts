/**
 * The answer after a choice was made, so that each name stands at one pin only: the first choice that differs from
 * `earlier` stays, and other pins with the same name lose it.
 */
export function keepLatestChoice(answer: readonly string[], earlier: readonly string[]): string[] {
  const changed = answer.findIndex((choice, i) => choice !== earlier[i]);
  return answer.map((choice, i) => (i !== changed && choice === answer[changed] ? "" : choice));
}
