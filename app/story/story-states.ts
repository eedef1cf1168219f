import { QuizState } from "./quiz/quiz.state";
import { LabelsState } from "./labels/labels.state";
import { StoryChaptersState } from "./chapters/story-chapters.state";
import { StoryThumbnailsState } from "./chapters/story-thumbnails.state";
import { StoryVideoState } from "@app/media/story-video.state";
import { StoryState } from "./open/story.state";
import { UndoState } from "./undo/undo.state";

/** The states of the open model. They are small: what works on stories loads with the first of them. */
export const storyStates = [
  StoryChaptersState,
  StoryState,
  StoryThumbnailsState,
  StoryVideoState,
  LabelsState,
  UndoState,
  QuizState,
];
