import { SetBookmarkText, SetBookmarkViewMode } from "@app/bookmarks/bookmarks.actions";
import * as engine from "@app/engine/engine.actions";
import * as nodes from "@app/engine/nodes/engine-nodes.actions";
import * as chapters from "@app/story/chapters/story-chapters.actions";
import * as labels from "@app/story/labels/labels.actions";
import * as story from "@app/story/open/story.actions";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import type { ActionType } from "@ngxs/store";

/** Every action that changes what a save would store. An edit that is missing here can be lost without a question. */
export const STORY_CHANGES: ActionType[] = [
  nodes.UpdateNodesPaint,
  nodes.UpdateNodesPickable,
  nodes.UpdateNodesShown,
  nodes.UpdateNodesAvailable,
  nodes.CopyNodesPaint,
  engine.SetObjectLayerOrder,
  engine.SetObjectDisplayName,
  engine.AutoSortObjectLayerOrders,
  engine.ResetObjectLayerOrders,

  labels.AddLabel,
  labels.RemoveLabel,
  labels.RemoveAllChapterLabels,
  labels.SetLabel,
  labels.SetLabels,
  labels.SetLabelOffset,
  labels.SetLabelStates,
  labels.Convert,

  chapters.DuplicateAnExistingChapter,
  chapters.RemoveChapter,
  chapters.ReorderChapters,
  chapters.SetChapterBackground,
  chapters.SetAllChaptersBackground,
  chapters.SetChapterClippingPlanes,
  chapters.SetChapterTransparencyMode,
  chapters.SetChapterTransitions,
  chapters.SetChapterPostProcessing,
  chapters.SetChapterProperties,
  chapters.RemoveChapterProperties,
  chapters.SetChapterInfo,
  chapters.SetChapterAltText,
  chapters.SetChapterUI,
  chapters.SetChapterCameraAction,
  chapters.SetChapterCameraTitle,
  chapters.SetChapterLegend,
  chapters.AddToChapterLegend,
  chapters.SetChapterThumbnail,
  chapters.TakePicture,
  // Taking one takes a while, and a save may come in between.
  chapters.TakePictureSuccess,
  chapters.RecordCamera,
  chapters.SetTheContentBlocks,
  chapters.SetTheMediaObject,
  chapters.SetTheLights,
  chapters.AddToTimelineMapArray,
  chapters.UpdateTimelineMapArray,
  chapters.RemoveFromTimelineMapArray,

  story.ImportSuccess,
  story.MergeBridgeModuleSuccess,
  story.SetStoryText,
  story.SetStoryTags,
  story.SetStoryPlaythrough,
  story.SetStorySourceInfo,
  story.SetStoryLightLibs,
  SetBookmarkText,
  SetBookmarkViewMode,

  QuizActions.AddQuestion,
  QuizActions.ReorderQuestions,
  QuizActions.RemoveQuestions,
  QuizActions.SetQuestion,
  QuizActions.SetChapterQuestions,
  QuizActions.SetQuizSettings,

  // Undo, redo and isolating arrive as patches; an undo with nothing to undo sends none.
  nodes.PatchNodes,
  labels.PatchLabels,
  chapters.ApplyPatch,
  QuizActions.PatchQuestions,
];
