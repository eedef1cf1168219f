// Labels as calls describe them. Texts are stored as given: the one Markdown renderer sanitises them when they show.
import { ErrandType, FlyToCameraErrand } from "@app/engine/camera/camera.records";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock, richTextBlocksFromMarkdown } from "@app/story/blocks/content-blocks";
import {
  FlyToChapterErrand,
  FlyToObjectErrand,
  Label,
  type LabelErrand,
  LabelFlyToTarget,
  LabelState,
  LabelTheme,
  PinType,
  SequentialType,
} from "@app/story/labels/label";
import { getWireLength } from "@app/story/labels/view/label-geometry";
import { URL_FIELD } from "@app/story/open/story-document";
import { isRecord } from "@app/core/util/records";
import { isServiceUrl } from "@app/core/util/service-url";
import { TextUtils } from "@app/core/util/text-utils";
import { copyRecord } from "@app/core/undo/state-patch";
import { readCamera } from "./outside-input";
import {
  type Fields,
  present,
  readFields,
  readFlag,
  readList,
  readMember,
  readNumber,
  readNumbers,
  readText,
  readTriple,
} from "./params";

/** Visible characters. */
const LONGEST_TITLE = 100;
/**
 * Levels of nesting that the search for service addresses goes down. The block itself is the first
 * level; a list or record found with no levels left counts as a hit, so the block is refused
 * rather than passed unread.
 */
const BLOCK_DEPTH = 6;

const createState = (...errands: LabelErrand[]): LabelState => Object.assign(new LabelState(), { errands });

/** Texts in other fields are read, never loaded: a caption may well be "Search". */
function holdsServiceUrl(value: unknown, isUrl = false, depth = BLOCK_DEPTH): boolean {
  // A text counts only below a field whose name matches URL_FIELD. Once set, the mark holds for
  // everything beneath: a list of texts under such a field is tested text by text.
  if (typeof value === "string") return isUrl && isServiceUrl(value);
  if (typeof value !== "object" || value === null) return false;
  // Running out of depth answers true even for an empty record. This also ends the walk through a
  // record that contains itself.
  return (
    depth === 0 ||
    Object.entries(value).some(([name, entry]) => holdsServiceUrl(entry, isUrl || URL_FIELD.test(name), depth - 1))
  );
}

/** Every field that a block of the type has must come with the same kind of value. */
function readBlock(value: unknown): ContentBlock | undefined {
  const fields = readFields(value);
  // A value that is no record was read as an empty one, so it has no type and is dropped here.
  const type = readMember(ContentBlockType, fields["type"]);
  if (!type || (type !== ContentBlockType.RichText && holdsServiceUrl(fields))) return undefined;
  // Lists in a Labels block hold texts; lists in every other block hold records.
  const isItem = (item: unknown) => (type === ContentBlockType.Labels ? typeof item === "string" : isRecord(item));
  // One item of the wrong kind fails the whole list, while an empty list fits.
  const fits = (given: unknown, blank: unknown) =>
    Array.isArray(blank) ? Array.isArray(given) && given.every(isItem) : typeof given === typeof blank;
  // The blank block decides which names exist. A field it lacks is dropped, and one that is
  // missing or of another kind takes the blank's value, so a single bad field doesn't cost the
  // whole block.
  const entries = Object.entries(createContentBlock(type)).map(([name, blank]: [string, unknown]) => [
    name,
    fits(fields[name], blank) ? fields[name] : blank,
  ]);
  return Object.fromEntries(entries) as ContentBlock;
}

/**
 * Reads one of three kinds of errand and gives nothing for any other. The object's id is taken as
 * it comes, without asking whether the scene has such an object.
 */
function readErrand(errand: unknown): LabelErrand | undefined {
  const { type, value } = readFields(errand);
  if (type === ErrandType.flyToChapter) return new FlyToChapterErrand();
  if (type === ErrandType.flyToObject && typeof value === "string") return new FlyToObjectErrand(value);
  // False for another type, undefined for a camera that can't be used: both end in no errand.
  const camera = type === ErrandType.flyToCamera && readCamera(value);
  return camera ? new FlyToCameraErrand(camera) : undefined;
}

/**
 * Unreadable errands drop out one by one, but the state itself remains, if need be with an empty
 * list. A list of states thus keeps its length and order.
 */
function readState(state: unknown): LabelState {
  return createState(...readList(readFields(state)["errands"]).flatMap((errand) => readErrand(errand) ?? []));
}

/**
 * Both colours or neither: a pin with only one readable colour gets no styles of its own.
 */
function readThemeStyles(value: unknown): Label["themeStyles"] {
  const { pinForegroundColor, pinBackgroundColor } = readFields(value);
  // Short forms such as "#fff" and colour names don't pass, as at least six hex digits are
  // required.
  const isColor = (color: unknown): color is string => typeof color === "string" && /^#[\da-f]{6,8}$/i.test(color);
  return isColor(pinForegroundColor) && isColor(pinBackgroundColor)
    ? { pinForegroundColor, pinBackgroundColor }
    : undefined;
}

/**
 * Shared by whole label records and by updates. Absent fields are left out instead of being set to
 * undefined, so laying the result over a label keeps what the call didn't mention; a flag of false
 * does stay in.
 */
function readLook(fields: Fields): Partial<Label> {
  return present({
    theme: readMember(LabelTheme, fields["theme"]),
    pinType: readMember(PinType, fields["pinType"]),
    sequentialType: readMember(SequentialType, fields["sequentialType"]),
    pinGlow: readFlag(fields["pinGlow"]),
    hideWire: readFlag(fields["hideWire"]),
    hideTag: readFlag(fields["hideTag"]),
    collapseDescription: readFlag(fields["collapseDescription"]),
    occludable: readFlag(fields["occludable"]),
  });
}

/** The fields of a label record, under the record's own names. */
export function readLabelFields(fields: Fields): Partial<Label> {
  const { contentBlocks, states, flyToTarget } = fields;
  // For contentBlocks and states an empty list is a value and clears the label's own, while
  // anything but a list counts as left out. Unreadable blocks vanish from their list. The target
  // of a flight may come from either of two enums, LabelFlyToTarget being tried first.
  return present({
    ...readLook(fields),
    title: readText(fields["title"]),
    chapterId: readText(fields["chapterId"]),
    objectId: readText(fields["objectId"]),
    renderableIndex: readNumber(fields["renderableIndex"]),
    primitiveIndex: readNumber(fields["primitiveIndex"]),
    barycentric: readTriple(fields["barycentric"]),
    pos: readTriple(fields["pos"]),
    dir: readTriple(fields["dir"]),
    offset: readNumbers(fields["offset"], 2),
    shown: readFlag(fields["shown"]),
    expandTag: readFlag(fields["expandTag"]),
    showDescription: readFlag(fields["showDescription"]),
    themeStyles: readThemeStyles(fields["themeStyles"]),
    flyTo: readFlag(fields["flyTo"]),
    flyToTarget: readMember(LabelFlyToTarget, flyToTarget) ?? readMember(ErrandType, flyToTarget),
    cameraPosition: readCamera(fields["cameraPosition"]),
    contentBlocks: Array.isArray(contentBlocks) ? contentBlocks.flatMap((block) => readBlock(block) ?? []) : undefined,
    states: Array.isArray(states) ? states.map(readState) : undefined,
  });
}

/** A label of a capture; nothing when it doesn't say where it belongs. */
export function readLabel(value: unknown): Label | undefined {
  const id = readText(readFields(value)["id"]);
  // Later sources win: the blank label, then a zero offset, then the fields that could be read,
  // then the id.
  const label = Object.assign(new Label(""), { offset: [0, 0] }, readLabelFields(readFields(value)), { id });
  // Empty texts fail here just like missing ones. Whether the chapter and the object exist isn't
  // asked.
  return id && label.chapterId && label.objectId ? label : undefined;
}

/** The description takes the place of the label's texts; its images and other blocks stay. */
export function withDescription(label: Label, description: unknown): Label {
  // Without a text the very same label comes back, not a copy.
  if (typeof description !== "string") return label;
  const others = (label.contentBlocks ?? []).filter(({ type }) => type !== ContentBlockType.RichText);
  // New texts go to the front wherever the old ones stood: image, text, labels becomes new text,
  // image, labels.
  return copyRecord(label, { contentBlocks: [...richTextBlocksFromMarkdown(description), ...others] });
}

/** A copy of the label with an update of "labels.create" or "labels.update" applied. */
export function applyLabelUpdate(label: Label, update: Fields): Label {
  const title = readText(update["title"]);
  const cameraPosition = readCamera(update["flyToCamera"]) ?? label.cameraPosition;
  // Only a plain false switches the flight off. Other falsy values, such as 0 or null, keep the
  // label's setting, and any truthy one switches it on.
  const flyTo = update["flyTo"] === false ? false : !!update["flyTo"] || label.flyTo;
  // The label's earlier camera counts too, so the flight goes to the object only if neither the
  // update nor the label has a camera.
  const flight = cameraPosition ? new FlyToCameraErrand(cameraPosition) : new FlyToObjectErrand(label.objectId);
  // The title is measured without its HTML, and one that is too long leaves the old title in
  // place. Without a usable "labelOffset" the offset is worked out from the label as it was: a
  // wire length of 40 gives [-40, 0]. The states are rebuilt each time: with a flight the first
  // flies to the chapter and the second to the camera or object, without one the list is empty.
  return copyRecord(withDescription(label, update["description"]), {
    ...readLook(update),
    title:
      title !== undefined && TextUtils.getPlainTextFromHTML(undefined, title).length <= LONGEST_TITLE
        ? title
        : label.title,
    offset: readNumbers(update["labelOffset"], 2) ?? [-getWireLength(label), 0],
    cameraPosition,
    flyTo,
    states: flyTo ? [createState(new FlyToChapterErrand()), createState(flight)] : [],
  });
}
