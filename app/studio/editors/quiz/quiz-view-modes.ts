import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";

/** Who sees a model's quiz, in the order in which the settings list the choices. */
export const quizViewModes = [
  {
    value: BookmarkViewMode.All,
    label: $localize`Make quiz optional`,
    shortLabel: $localize`Quiz Optional`,
    description: $localize`Users can explore the 3D model and take the quiz at any time.`,
  },
  {
    value: BookmarkViewMode.Quiz,
    label: $localize`Show quiz only`,
    shortLabel: $localize`Quiz Only`,
    description: $localize`Only the quiz is available. Chapter content and anatomy labels are hidden.`,
  },
  {
    value: BookmarkViewMode.Content,
    label: $localize`Disable quiz`,
    shortLabel: $localize`Quiz Disabled`,
    description: $localize`Quiz questions are saved but hidden from end users.`,
  },
];
