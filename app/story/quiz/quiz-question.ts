import type { BackgroundGradient } from "@app/core/color/background-gradient";
import type { ThumbnailUrls } from "@app/core/records/chapter-thumbnail";
import type { ChapterCamera } from "../chapters/chapter";
import type { ContentBlock } from "../blocks/content-block";
import type { Label } from "../labels/label";

export enum QuizQuestionType {
  MultipleChoice = "multiple-choice",
  SelectAnatomy = "select-anatomy",
  LabelAnatomy = "label-anatomy",
  Instructions = "text-only",
}

export interface QuestionOption<T = string | Label> {
  /** The option's id. */
  value: string;
  /** The option's text, or its label in the scene, whose title is the text. */
  label: T;
}

export interface MultipleChoiceData {
  options: QuestionOption<string>[];
  /** The `value` of the correct option. */
  correctAnswer: string;
}

export interface SelectAnatomyData {
  /** Lists the names of the structures to find under the prompt. */
  showAnswerList: boolean;
  /** "all": exactly the correct structures; "any": some of them and no other. */
  selectType?: "all" | "any";
  /** Scene object ids. */
  correctAnswer: string[];
}

export interface LabelAnatomyData {
  options: QuestionOption<Label>[];
  /** Option values, one for each pin in option order. */
  correctAnswer: string[];
}

/** Scene set-up that is applied when the question is shown. */
export interface QuestionSceneConfig {
  camera?: ChapterCamera;
  thumbnail?: { urls?: ThumbnailUrls };
  ui?: unknown;
  background?: BackgroundGradient;
}

interface Question<T extends QuizQuestionType, D> {
  id: string;
  /** The chapter in which the question is asked. */
  chapterId: string;
  type: T;
  questionPrompt: ContentBlock[];
  data: D;
  /** Shown once the answer is given. */
  explanation: ContentBlock[];
  /** Text of the button to the next question; empty for the usual one. */
  nextLabel: string;
  /** Shows the chapter's own labels beside the question. */
  showChapterLabels: boolean;
  sceneConfig: QuestionSceneConfig;
}

export type MultipleChoiceQuestion = Question<QuizQuestionType.MultipleChoice, MultipleChoiceData>;
export type SelectAnatomyQuestion = Question<QuizQuestionType.SelectAnatomy, SelectAnatomyData>;
export type LabelAnatomyQuestion = Question<QuizQuestionType.LabelAnatomy, LabelAnatomyData>;
export type InstructionsQuestion = Question<QuizQuestionType.Instructions, Record<string, never>>;

export type QuizQuestion = MultipleChoiceQuestion | SelectAnatomyQuestion | LabelAnatomyQuestion | InstructionsQuestion;
export type QuizQuestionOf<T extends QuizQuestionType> = Extract<QuizQuestion, { type: T }>;

export interface QuestionSubmission {
  questionId: string;
  answer?: string | string[];
}

/** Older stories lack some of these; each reader has its own default. */
export interface QuizSettings {
  enabled?: boolean;
  showSummary?: boolean;
  showExplanation?: boolean;
  showSubmit?: boolean;
  showProgress?: boolean;
}

/** The type's title in the studio. */
export const questionTypesMap = {
  get [QuizQuestionType.MultipleChoice]() {
    return $localize`Multiple Choice`;
  },
  get [QuizQuestionType.SelectAnatomy]() {
    return $localize`Select Anatomy in 3D`;
  },
  get [QuizQuestionType.LabelAnatomy]() {
    return $localize`Label Anatomy`;
  },
  get [QuizQuestionType.Instructions]() {
    return $localize`Text Block`;
  },
};

export const questionDescriptionsMap = {
  get [QuizQuestionType.MultipleChoice]() {
    return $localize`Identify the correct answer from a list of options`;
  },
  get [QuizQuestionType.SelectAnatomy]() {
    return $localize`Choose the correct structure(s) on the model`;
  },
  get [QuizQuestionType.LabelAnatomy]() {
    return $localize`Correctly label structures from a list of options`;
  },
  get [QuizQuestionType.Instructions]() {
    return $localize`Insert text between questions`;
  },
};
