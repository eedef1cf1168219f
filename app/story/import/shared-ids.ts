import { idWithPrefix } from "@app/core/util/ids";
import type { Chapter } from "../chapters/chapter";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { copyRecord } from "@app/core/undo/state-patch";

/** New ids for those that an earlier chapter has; the others are noted as taken. */
function findNewIds(items: readonly { id: string }[], taken: Set<string>, prefix: string): Map<string, string> {
  const renewed = items.filter(({ id }) => taken.has(id)).map(({ id }) => [id, idWithPrefix(prefix)] as const);
  for (const { id } of items) taken.add(id);
  return new Map(renewed);
}

/**
 * Copies of a model keep the ids of its labels and questions. Imported next to the original, two chapters would share
 * them: an edit of one label would reach both, and a quiz would never get past the second of two equal questions.
 */
export function renewSharedIds(chapters: readonly Chapter[]): Chapter[] {
  const taken = new Set<string>();
  return chapters.map((chapter) => {
    const labelIds = findNewIds(chapter.labels, taken, "label");
    const questionIds = findNewIds(chapter.quizQuestions, taken, "question");
    if (!labelIds.size && !questionIds.size) return chapter;
    const renew = <T extends { id: string }>(item: T, ids: ReadonlyMap<string, string>): T =>
      copyRecord<{ id: string }>(item, { id: ids.get(item.id) ?? item.id }) as T;
    return {
      ...chapter,
      labels: chapter.labels.map((label) => renew(label, labelIds)),
      quizQuestions: chapter.quizQuestions.map((question) => renew(question, questionIds)),
      contentBlocks: chapter.contentBlocks.map((block) =>
        block.type === ContentBlockType.Labels
          ? { ...block, labelIds: (block.labelIds ?? []).map((id) => labelIds.get(id) ?? id) }
          : block,
      ),
    };
  });
}
