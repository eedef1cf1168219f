import { type CameraLocation, ErrandType, FlyToCameraErrand } from "@app/engine/camera/camera.records";
import { idWithPrefix } from "@app/core/util/ids";
import { FlyToChapterErrand, FlyToObjectErrand, type LabelErrand } from "./label";
import type { Story } from "../open/story.records";

/** Keys under which a chapter's `customData` holds the values of its labels' camera moves. */
export const ERRAND_KEY_PREFIX = "errand";

/** The command that returns the camera to the chapter. */
export const FLY_BACK = "";

/** The value at a path such as "chapters[2].customData.errand_1". */
export function getByPath(record: unknown, path: string): unknown {
  const names = path.split(/[.[\]]+/).filter(Boolean);
  return names.reduce((value, name) => (value as Record<string, unknown> | null | undefined)?.[name], record);
}

/** Reads a saved command, such as "flyToObjectAsync:currentChapter.customData.errand_1". */
export function convertActionToErrand(story: Story, chapterIndex: number, command: string): LabelErrand {
  if (command === FLY_BACK) return new FlyToChapterErrand();
  const [name, path = ""] = command.split(":");
  const value = getByPath(story, path.replace("currentChapter", `chapters[${chapterIndex}]`));
  return name.startsWith("flyToObject")
    ? new FlyToObjectErrand(value as string)
    : new FlyToCameraErrand(value as CameraLocation);
}

/** The command of an errand, with the value that the chapter must hold for it. */
export function convertErrandToAction(errand: LabelErrand): { action: string; data: Record<string, unknown> } {
  if (errand.type === ErrandType.flyToChapter) return { action: FLY_BACK, data: {} };
  const key = idWithPrefix(ERRAND_KEY_PREFIX).replaceAll("-", "_");
  const name = errand.type === ErrandType.flyToObject ? "flyToObject" : "flyTo";
  return { action: `${name}Async:currentChapter.customData.${key}`, data: { [key]: errand.value } };
}
