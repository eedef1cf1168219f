import { QuizLabelComponent } from "./view/quiz-label.component";
import { QuizLabelsComponent } from "./view/quiz-labels.component";
import { ContextLabelComponent } from "./view/context-label.component";
import { GenericLabelComponent } from "./view/generic-label.component";
import { LabelPinComponent } from "./view/label-pin.component";
import { LabelsComponent } from "./view/labels.component";
import { StoryLabelComponent } from "./view/story-label.component";

// The compiler imports each entry from the file that names it, so that file has to export it.
export { QuizLabelComponent } from "./view/quiz-label.component";
export { QuizLabelsComponent } from "./view/quiz-labels.component";
export { ContextLabelComponent } from "./view/context-label.component";
export { GenericLabelComponent } from "./view/generic-label.component";
export { LabelPinComponent } from "./view/label-pin.component";
export { LabelsComponent } from "./view/labels.component";
export { StoryLabelComponent } from "./view/story-label.component";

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
