import { QuizLabelComponent } from "@app/quiz/quiz-label.component";
import { QuizLabelsComponent } from "@app/quiz/quiz-labels.component";
import { ContextLabelComponent } from "./labels/context-label.component";
import { GenericLabelComponent } from "./labels/generic-label.component";
import { LabelPinComponent } from "./labels/label-pin.component";
import { LabelsComponent } from "./labels/labels.component";
import { StoryLabelComponent } from "./labels/story-label.component";

/** The components that draw labels, for a screen that needs many of them; their states are there from the start. */
export const StoryLabelsModule = [
  ContextLabelComponent,
  GenericLabelComponent,
  LabelPinComponent,
  LabelsComponent,
  QuizLabelComponent,
  QuizLabelsComponent,
  StoryLabelComponent,
] as const;
