import { QuizState } from "@app/quiz/quiz.state";
import { BookmarksState } from "./bookmarks.state";
import { LabelsState } from "./labels.state";
import { StoryChaptersState } from "./story-chapters.state";
import { StoryThumbnailsState } from "./story-thumbnails.state";
import { StoryVideoState } from "./story-video.state";
import { StoryState } from "./story.state";
import { UndoState } from "./undo.state";

/** The states of saved models and of the open one. They are small: what works on stories loads with the first of them. */
export const storyStates = [
  StoryChaptersState,
  StoryState,
  StoryThumbnailsState,
  StoryVideoState,
  LabelsState,
  UndoState,
  QuizState,
  BookmarksState,
];
