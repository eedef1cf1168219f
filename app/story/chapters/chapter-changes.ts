import type { StateContext } from "@ngxs/store";
import type { Chapter, StoryChaptersStateModel } from "./chapter";
import { type RecordedChange, applyListPatches, foldFieldChanges, recordFieldChange } from "@app/core/undo/state-patch";
import { ApplyPatch } from "./story-chapters.actions";
import { UndoActions } from "@app/core/undo/undo.actions";

type Context = StateContext<StoryChaptersStateModel>;

/** The list that recorded changes name. */
const LIST = "chapters";

export function findChapter({ getState }: Context, chapterId: string | null): Chapter | undefined {
  return getState().chapters.find(({ id }) => id === chapterId);
}

/** Changes the chapters of these ids; ids that no chapter has are passed over. */
export function patchChapters(
  { getState, patchState }: Context,
  chapterIds: readonly (string | null)[],
  change: (chapter: Chapter) => Partial<Chapter>,
): void {
  patchState({
    chapters: getState().chapters.map((chapter) =>
      chapterIds.includes(chapter.id) ? { ...chapter, ...change(chapter) } : chapter,
    ),
  });
}

export function patchChapter(context: Context, chapterId: string, change: Partial<Chapter>): void {
  patchChapters(context, [chapterId], () => change);
}

/** Changes the timeline of the selected chapter. */
export function patchTimeline(
  context: Context,
  change: (clips: Chapter["timelineMap"]) => Chapter["timelineMap"],
): void {
  const { selectedChapter } = context.getState();
  patchChapters(context, [selectedChapter], ({ timelineMap }) => ({ timelineMap: change(timelineMap ?? []) }));
}

/**
 * Changes fields of one chapter so that it can be undone. Changes that aren't recorded wait, folded together, for the
 * next recorded one of the same fields: a slider's whole drag becomes one step.
 */
export function changeFields(
  context: Context,
  chapterId: string,
  fields: [path: string[], value: unknown][],
  record: boolean,
) {
  const chapter = findChapter(context, chapterId);
  if (!chapter) return;
  const changes = fields.map(([path, value]) => recordFieldChange(LIST, chapter, path, value));
  const change: RecordedChange = {
    forward: changes.flatMap(({ forward }) => forward),
    inverse: changes.flatMap(({ inverse }) => inverse),
  };
  const { chapters, patches, inversePatches } = context.getState();
  const topic = fields[0][0][0];
  const isSameTopic = ({ path }: { path: readonly string[] }) => path[1] === chapterId && path[2] === topic;
  const isOther = (patch: { path: readonly string[] }) => !isSameTopic(patch);
  const folded = foldFieldChanges(
    { forward: patches.filter(isSameTopic), inverse: inversePatches.filter(isSameTopic) },
    change,
  );
  const kept = record ? { forward: [], inverse: [] } : folded;
  context.patchState({
    chapters: applyListPatches(chapters, change.forward),
    patches: [...patches.filter(isOther), ...kept.forward],
    inversePatches: [...inversePatches.filter(isOther), ...kept.inverse],
  });
  if (record) context.dispatch(new UndoActions.SavePatches([{ patchAction: ApplyPatch, ...folded }], chapterId));
}
