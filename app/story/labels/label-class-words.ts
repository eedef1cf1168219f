/*
 * Writes a label's look as the class text of a hotspot and reads the pin back from such text. The
 * look comes first and the side word is appended afterwards from the tag's horizontal offset.
 * Reading looks for substrings, so a new word must not contain one that is already searched for.
 */
import { type Label, PinType, SequentialType } from "./label";

/** The words in which a saved hotspot says how it looks; the side of its tag comes last and is added on its own. */
export function getClassWords(label: Label): string {
  const pin: Partial<Record<PinType, string>> = {
    [PinType.PlusMinus]: "plus",
    [PinType.Sequential]: `sequential ${label.sequentialType === SequentialType.Alphabetical ? "alphabetical" : "numerical"}`,
    [PinType.None]: "none",
  };
  return [
    "circle draggable",
    label.pinGlow && "pulse",
    pin[label.pinType],
    !label.hideWire && "leader-line",
    !label.hideTag && "label",
    label.collapseDescription && "collapsible collapsed",
  ]
    .filter(Boolean)
    .join(" ");
}

/**
 * "circle label" becomes "circle label right" at 22 and "circle label left" at -22, while 0 leaves
 * the text as it is.
 */
export function addSideWord(className: string, offsetX: number): string {
  if (offsetX < 0) return `${className.replace("right", "")} left`;
  return offsetX > 0 ? `${className.replace("left", "")} right` : className;
}

export function readPin(className: string): Pick<Label, "pinType"> & Partial<Pick<Label, "sequentialType">> {
  const has = (word: string) => className.includes(word);
  const sequentialType =
    (has("alphabetical") && SequentialType.Alphabetical) || (has("numerical") && SequentialType.Numerical);
  let pinType = PinType.Default;
  // The closed hotspot of a pair carries "minus" in place of "plus", and both mean the same pin
  // type.
  if (has("plus") || has("minus")) pinType = PinType.PlusMinus;
  else if (has("sequential")) pinType = PinType.Sequential;
  else if (has("none")) pinType = PinType.None;
  // The key is left out when no order is named, so that merging the result keeps the label's
  // default.
  return { pinType, ...(sequentialType && { sequentialType }) };
}
