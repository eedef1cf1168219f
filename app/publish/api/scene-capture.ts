/*
 * Turns an untrusted scene capture, in its older or its current form, into one `ApiSceneCapture`.
 * `readCapture` is the entry: it lets the form check decide, hands an older capture to the
 * converter and reads a current one field by field. Text and ids that can't be read become empty
 * strings.
 */
import { defaultBackground } from "@app/core/color/background-gradient";
import type { ApiLegacySceneCapture, ApiSceneCapture } from "./api.records";
import { readLabel } from "./label-input";
import { readBackground, readCamera } from "./outside-input";
import { readFields, readList, readNumber, readText } from "./params";

/**
 * The key alone decides, whatever its value, so `{ engineVersion: undefined }` counts as legacy
 * too.
 */
export function isLegacyCaptureFormat(capture: unknown): capture is ApiLegacySceneCapture {
  return "engineVersion" in readFields(capture);
}

/**
 * The older form keeps its objects in a record, whose keys become the ids. A `rootName` of
 * "heart.json" gives the `storyId` "heart".
 */
export function convertCaptureFormat({ objects, timeline, camera }: ApiLegacySceneCapture): ApiSceneCapture {
  const { rootName, scrub } = readFields(timeline);
  return {
    storyId: readText(rootName)?.replace(".json", "") ?? "",
    camera: { lookAt: readCamera(camera) },
    labels: [],
    objects: Object.keys(readFields(objects)).map((objectId) => ({ objectId, selected: false, hidden: false })),
    background: [],
    activeChapterId: readText(readFields(scrub)["chapterId"]),
  };
}

/** A capture in either form, without the parts that can't be read. */
export function readCapture(capture: unknown): ApiSceneCapture {
  if (isLegacyCaptureFormat(capture)) return convertCaptureFormat(capture);
  const { storyId, camera, labels, objects, background, activeChapterId } = readFields(capture);
  const { lookAt, zoom } = readFields(camera);
  // Flags must be the boolean true: the text "true" gives false. Unreadable labels are dropped,
  // while objects and backgrounds keep their entry with defaults.
  return {
    storyId: readText(storyId) ?? "",
    camera: { lookAt: readCamera(lookAt), zoom: readNumber(zoom) },
    labels: readList(labels).flatMap((label) => readLabel(label) ?? []),
    objects: readList(objects)
      .map(readFields)
      .map(({ objectId, selected, hidden, variant }) => ({
        objectId: readText(objectId) ?? "",
        selected: selected === true,
        hidden: hidden === true,
        variant: readNumber(variant),
      })),
    background: readList(background)
      .map(readFields)
      .map((entry) => ({
        chapterId: readText(entry["chapterId"]) ?? "",
        background: readBackground(entry["background"], defaultBackground),
      })),
    activeChapterId: readText(activeChapterId),
  };
}
