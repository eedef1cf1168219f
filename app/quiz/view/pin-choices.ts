export interface PinChoices {
  readonly answer: readonly string[];
  /** The pin that was named last. */
  readonly pin: number;
  /** The answer before that pin was named. */
  readonly before: readonly string[];
}

/**
 * Each name stands at one pin only: the pin named last takes it from another one, and gives it back when it changes
 * again. Arrow keys choose every name that they pass.
 */
export function keepLatestChoice(answer: readonly string[], earlier?: PinChoices): PinChoices {
  if (!earlier) return { answer, pin: -1, before: answer };
  const pin = answer.findIndex((choice, i) => choice !== earlier.answer[i]);
  if (pin === -1) return earlier;
  const before = pin === earlier.pin ? earlier.before : earlier.answer;
  const kept = answer.map((choice, i) => {
    if (i === pin) return choice;
    const held = choice || before[i];
    return held === answer[pin] ? "" : held;
  });
  return { answer: kept, pin, before };
}
