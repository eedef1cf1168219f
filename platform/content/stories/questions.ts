/** Quiz questions from short plans. */
import { objectIdOf, partsOf } from "../anatomy/parts.ts";
import { cameraRecord, richText } from "./document.ts";
import { type PinPlan, placePins, type Setting, type Stage } from "./stage.ts";

/**
 * What the kinds with an answer have in common; `why` becomes the explanation.
 */
interface Asked {
  id: string;
  ask: string;
  why: string;
}

/**
 * The kinds are told apart by which field is present, so `options`, `find`, `name` and `say` must
 * stay unique to theirs.
 */
export type QuestionPlan =
  | (Asked & { options: readonly string[]; right: string })
  | (Asked & { find: readonly string[] })
  | (Asked & { name: readonly (PinPlan & { title: string })[] })
  | { id: string; say: string };

export const QUIZ_SETTINGS = {
  enabled: true,
  showSummary: true,
  showExplanation: true,
  showSubmit: true,
  showProgress: true,
};

/** A question of a chapter; `setting` is what that chapter shows, with the question's own camera. */
export function question(plan: QuestionPlan, chapterId: string, setting: Setting, stage: Stage): object {
  const common = { id: `question-${plan.id}`, nextLabel: "", showChapterLabels: false, sceneConfig: {} };
  // Comes first because this kind has neither `ask` nor `why`, which the code below reads.
  if ("say" in plan) {
    const questionPrompt = [richText(`quiz-${plan.id}`, plan.say)];
    return { ...common, type: "text-only", data: {}, explanation: [], questionPrompt };
  }
  const asked = {
    ...common,
    questionPrompt: [richText(`quiz-${plan.id}`, plan.ask)],
    explanation: [richText(`quiz-${plan.id}-why`, plan.why)],
  };
  if ("options" in plan) {
    const options = plan.options.map((label, i) => ({ value: `question-option-${i + 1}`, label }));
    // Compares the whole text: with "Left ventricle" second in the list, the answer is
    // `question-option-2`.
    const correctAnswer = options.find(({ label }) => label === plan.right)?.value;
    if (!correctAnswer) throw new Error(`"${plan.right}" is no option of the question "${plan.ask}"`);
    return { ...asked, type: "multiple-choice", data: { options, correctAnswer } };
  }
  const sceneConfig = { camera: { action: "flyTo", location: cameraRecord(setting.camera) } };
  const where = `"${plan.ask}"`;
  if ("find" in plan) {
    // What is asked for has to show as well as anything that carries a pin.
    const pins = plan.find.map((part) => ({ part }));
    // Called only for its check, so the spots are dropped; a part that can't be seen ends up among
    // the faults of the stage's surfaces.
    placePins(stage, setting, pins, where);
    // Of a paired structure named without its side, either one is right.
    const correctAnswer = partsOf(stage.tree)
      .filter(({ id, recipe }) => plan.find.some((name) => name === id || name === recipe.id))
      .map(({ id }) => objectIdOf(stage.owner, id));
    // With a single match the type is "all"; with two, such as both sides of a pair, "any" lets
    // one of them do.
    const data = { showAnswerList: false, selectType: correctAnswer.length > 1 ? "any" : "all", correctAnswer };
    return { ...asked, type: "select-anatomy", sceneConfig, data };
  }
  // Relies on getting one spot for each named pin, in the same order, since `i` also picks the
  // title. `screen` only decides the side: left of the middle gives an offset of -32, otherwise
  // 32.
  const options = placePins(stage, setting, plan.name, where).map(({ part, screen, ...spot }, i) => ({
    value: `question-option-pin-${i + 1}`,
    label: {
      id: `quiz-label-${plan.id}-${i + 1}`,
      chapterId,
      title: plan.name[i].title,
      objectId: objectIdOf(stage.owner, part),
      renderableIndex: 0,
      ...spot,
      offset: [screen[0] < 0 ? -32 : 32, 0],
      occludable: true,
      shown: true,
      pinType: "sequential",
      theme: "studioNext",
    },
  }));
  // Each pin's value is listed in the order of the plan.
  const data = { options, correctAnswer: options.map(({ value }) => value) };
  return { ...asked, type: "label-anatomy", sceneConfig, data };
}
