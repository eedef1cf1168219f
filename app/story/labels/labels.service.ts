/*
 * Converts saved annotations and hotspots into labels, and labels into hotspots. A label with two
 * states becomes two hotspots, the open one first, whose commands hide one and show the other.
 * Values of camera moves are not kept in the hotspots: they come back in `data`, and the commands
 * point to them by path, so the caller has to store both. Part of the look travels only as words
 * in the class text, which ties the reading methods here to the words that `getClassWords` writes.
 */
import { Injectable, signal } from "@angular/core";
import { type CameraLocation, ErrandType } from "@app/engine/camera/camera.records";
import { idWithPrefix } from "@app/core/util/ids";
import { LabelStyle } from "@app/core/environment/shared-enums";
import {
  buildContentBlocks,
  convertContentBlocks,
  hasShownContent,
  normalizeContentBlocks,
} from "../blocks/content-blocks";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { deepCopy } from "@app/core/util/deep-copy";
import { FlyToChapterErrand, FlyToObjectErrand, Label, LabelState, LabelTheme, PinType } from "./label";
import { addSideWord, getClassWords, readPin } from "./label-class-words";
import { FLY_BACK, convertActionToErrand, convertErrandToAction, getByPath } from "./label-errands";
import { copyRecord } from "@app/core/undo/state-patch";
import { type Annotation, type Hotspot, HotspotMarker, type Story } from "../open/story.records";

/**
 * When reading, only its presence counts: without a version, content blocks are built with the
 * help of the plain description.
 */
type Version = string | null | undefined;
interface ContentHolder {
  description?: string;
  contentBlocks?: Label["contentBlocks"];
}

/**
 * These are prefixes, not whole names: "hideHotspot" also admits the "hideHotspots:" commands that
 * `linkPair` writes, and "flyTo" admits "flyToAsync:".
 */
const ACCEPTED_COMMANDS = ["flyTo", "flyToObject", "hideHotspot", "showHotspot", "resetHotspots"];
/**
 * Spread into a new array for each label that needs it, so that changing one label's offset in
 * place cannot alter the default.
 */
const ANNOTATION_OFFSET = [40, 40];
const HOTSPOT_OFFSET = [22, -17];

/**
 * A theme without an entry is saved as `studioNext`.
 */
const styles: Partial<Record<LabelTheme, LabelStyle>> = {
  [LabelTheme.Annotation]: LabelStyle.classicAnnotation,
  [LabelTheme.Classic]: LabelStyle.classicHotspot,
  [LabelTheme.Custom]: LabelStyle.custom,
};

export interface SerializedLabel {
  /** Values of the commands, to be kept in the chapter's `customData`. */
  data: Record<string, unknown>;
  hotspots: Hotspot[];
}

function createState(errands: LabelState["errands"] = []): LabelState {
  return Object.assign(new LabelState(), { errands });
}

/** Either a point on a triangle or a point in the world. */
function readAnchor(source: Hotspot | Annotation): Partial<Label> {
  // A triangle point wins when both kinds are saved, and `pos` is then not read.
  const { barycentric, primitiveIndex, renderableIndex, pos } = source;
  if (barycentric) return { barycentric, primitiveIndex, renderableIndex: renderableIndex ?? 0 };
  return pos ? { pos } : {};
}

/** The first triangle of a mesh is written as a point in the world, unless the label knows none. */
function writeAnchor({ barycentric, primitiveIndex, renderableIndex, pos }: Label): Partial<Hotspot> {
  // With `pos` present, triangle 0 is written as `pos` alone and triangle 7 as the triangle.
  // Without `pos`, triangle 0 is kept too.
  if (!barycentric || (!primitiveIndex && pos)) return pos ? { pos: Array.from(pos) } : {};
  return { renderableIndex: renderableIndex ?? 0, primitiveIndex, barycentric: Array.from(barycentric) };
}

/** The tag stands on the side that the class text names, whatever the sign of the stored offset. */
function readOffset({ labelOffset, className }: Hotspot): number[] {
  const [x, y] = labelOffset ?? HOTSPOT_OFFSET;
  // With "left" in the class text, [22, -17] becomes [-22, -17], while [-22, -17] already agrees
  // and stays. Only x is mirrored.
  const isMirrored = (className?.includes("left") && x > 0) || (className?.includes("right") && x < 0);
  return [isMirrored ? -x : x, y];
}

/** Turns labels into the forms in which saved chapters hold them, and back. */
@Injectable({ providedIn: "root" })
export class LabelsService {
  /** Hides the whole overlay, for images without labels, whatever a chapter or a question shows. */
  readonly hidden = signal(false);
  /** The label that the author has just placed, until its editor opens. */
  placedLabelId?: string;
  private container?: HTMLElement | null;

  /** The overlay in which labels are drawn. */
  setLabelContainer(container?: HTMLElement | null): void {
    this.container = container;
  }

  getLabelContainer(): HTMLElement | null | undefined {
    return this.container;
  }

  /**
   * Annotations bring no commands of their own, so a label outside the annotation theme gets
   * made-up states: opening flies to the object, closing returns to the chapter. Any theme but
   * Annotation ends as StudioNext.
   */
  deserializeAnnotation(version: Version, annotation: Annotation, chapter: { id: string }, theme: LabelTheme): Label {
    const { annotationId, title, description, objectId, dir, labelOffset, occludable, shown } = annotation;
    const isClassic = theme === LabelTheme.Annotation;
    const states = () => [
      createState([new FlyToChapterErrand()]),
      createState([new FlyToObjectErrand(objectId ?? "")]),
    ];
    // `Object.assign` skips a source that is `false`, so for the annotation theme `states` stays
    // unset.
    return Object.assign(
      new Label(title ?? ""),
      {
        id: annotationId || idWithPrefix("label"),
        chapterId: chapter.id,
        theme: isClassic ? LabelTheme.Annotation : LabelTheme.StudioNext,
        pinType: isClassic ? PinType.Default : PinType.PlusMinus,
        flyTo: !isClassic,
        occludable: occludable !== false,
        shown: shown !== false,
        renderableIndex: annotation.renderableIndex || 0,
        dir: Array.isArray(dir) ? dir : Object.values(dir ?? {}),
        offset: labelOffset ?? [...ANNOTATION_OFFSET],
        contentBlocks: deepCopy(
          version ? normalizeContentBlocks(annotation.contentBlocks) : buildContentBlocks([], description),
        ),
      },
      !isClassic && { states: states() },
      this.readAnnotationAnchor(annotation),
    );
  }

  /** One label from the hotspots that were written for it: its closed state and, for a pair, its open one. */
  deserializeHotspots(
    version: Version,
    story: Story,
    chapter: { id: string },
    chapterIndex: number,
    first: Hotspot,
    second?: Hotspot,
  ): Label {
    const { title, objectId, shown, dir } = first;
    const className = first.className ?? "";
    // Only the camera commands become errands. The commands that hide and show hotspots are
    // dropped, since the two states of one label take their place.
    const readErrands = (hotspot?: Hotspot) =>
      hotspot
        ? this.filterHotspotActions(this.getHotspotAction(story, hotspot)).map((command) =>
            convertActionToErrand(story, chapterIndex, command),
          )
        : [];
    // The first hotspot carries the commands for opening and the second those for closing, so they
    // enter `states` in reverse order.
    const openErrands = readErrands(first);
    // The first opening errand alone decides `flyTo`, `flyToTarget` and, for a camera move,
    // `cameraPosition`.
    const [errand] = openErrands;
    const blocks = version
      ? normalizeContentBlocks(first.contentBlocks)
      : buildContentBlocks(first.contentBlocks, first.description);
    return Object.assign(
      new Label(title ?? ""),
      {
        id: first.id ?? idWithPrefix("label"),
        objectId,
        chapterId: chapter.id,
        pinGlow: className.includes("pulse"),
        occludable: first.occludable !== false,
        shown,
        dir,
        offset: readOffset(first),
        flyTo: !!errand,
        flyToTarget: errand?.type,
        contentBlocks: deepCopy(blocks),
        states: [createState(readErrands(second)), createState(openErrands)],
      },
      readPin(className),
      readAnchor(first),
      this.readTheme(first),
      errand?.type === ErrandType.flyToCamera && { cameraPosition: errand.value as CameraLocation },
    );
  }

  /** The label as hotspots; `written` is the number of hotspots that the chapter holds before them. */
  serializeLabel(version: Version, label: Label, written: number): SerializedLabel {
    // Old documents hold notes that stand in the world, on no object.
    if (!label.objectId && !label.pos) return { data: {}, hotspots: [] };
    const base = this.createHotspot(label);
    const states = label.states ?? [];
    // Converted once and reused below: converting an errand asks for a new key, and the key in its
    // action must be the one under which `data` holds the value.
    const commands = states.map(({ errands }) => errands.map(convertErrandToAction));
    const open: Hotspot = {
      ...base,
      actions: states.length ? ["resetHotspots", ...commands[states.length - 1].map(({ action }) => action)] : [],
      contentBlocks: convertContentBlocks(version, deepCopy(label.contentBlocks), false),
    };
    // With states [closed, open], the last entry has gone into `open` and the slice leaves the
    // closed one. A label without states gives a single hotspot with no actions. The copy keeps
    // the hotspots from sharing arrays, and `readPin` takes "minus" for the same pin as "plus".
    const closed = commands.slice(0, -1).map((list) => ({
      ...deepCopy(base),
      className: base.className?.replace("plus", "minus"),
      actions: list.map(({ action }) => action),
    }));
    // The open hotspot must come first, because `linkPair` derives the positions of both from this
    // order.
    const hotspots: Hotspot[] = [open, ...closed];
    if (hotspots.length === 2) this.linkPair(hotspots, written, label.collapseDescription);
    for (const hotspot of hotspots) hotspot.className = addSideWord(hotspot.className ?? "", label.offset?.[0] ?? 0);
    return { data: Object.assign({}, ...commands.flat().map(({ data }) => data)) as SerializedLabel["data"], hotspots };
  }

  /** Whether the hotspot does nothing that a label could not do. */
  filterHotspot(story: Story, _chapter: object, hotspot: Hotspot): boolean {
    // A hotspot without commands passes, since `every` is true for an empty list.
    return this.getHotspotAction(story, hotspot).every(
      (command) => command === FLY_BACK || ACCEPTED_COMMANDS.some((name) => String(command).startsWith(name)),
    );
  }

  getHotspotAction(story: Story, { actions, actionSrc }: Hotspot): string[] {
    // A path in `actionSrc` takes precedence over `actions`, and anything found there that is not
    // an array counts as no commands.
    const commands = actionSrc ? getByPath(story, actionSrc) : actions;
    return Array.isArray(commands) ? (commands as string[]) : [];
  }

  filterHotspotActions(commands: readonly string[]): string[] {
    // From "resetHotspots", "flyToObjectAsync:…" and "hideHotspots:…" only the second remains.
    return commands.filter((command) => command === FLY_BACK || String(command).startsWith("flyTo"));
  }

  /** A label as the studio begins one; what the given label says of its place and text stays. */
  makeDefaultStudioLabel(label?: Label | null): Label {
    // The two states are created on every call, so that labels never share them.
    return copyRecord(label ?? new Label(""), {
      pinType: PinType.PlusMinus,
      theme: LabelTheme.StudioNext,
      expandTag: true,
      showDescription: true,
      collapseDescription: false,
      pinGlow: false,
      hideWire: false,
      hideTag: false,
      occludable: true,
      flyTo: true,
      shown: true,
      states: [new LabelState(), new LabelState()],
    });
  }

  /**
   * A plain description is enough; the blocks are consulted only when it is empty or missing.
   */
  hasContent({ description, contentBlocks }: ContentHolder): boolean {
    return !!description || hasShownContent(contentBlocks);
  }

  /**
   * Unlike `readAnchor`, this accepts a triangle only together with its object, because the
   * indices mean nothing without the mesh. Otherwise the world position is used, and `objectId` is
   * left out rather than set to undefined.
   */
  private readAnnotationAnchor({ objectId, barycentric, primitiveIndex, pos }: Annotation): Partial<Label> {
    if (objectId && barycentric) return { objectId, primitiveIndex, barycentric };
    return pos ? { pos, ...(objectId !== undefined && { objectId }) } : {};
  }

  /**
   * Saved fields go before what the class text implies, and a hotspot without a theme is read as a
   * classic one.
   */
  private readTheme(hotspot: Hotspot): Partial<Label> {
    const theme = hotspot.theme ?? LabelStyle.classicHotspot;
    const has = (word: string) => !!hotspot.className?.includes(word);
    const hideWire = !has("leader-line");
    const stored = {
      collapseDescription: has("collapsible"),
      expandTag: hotspot.expandTag ?? true,
      hideTag: hotspot.hideTag ?? false,
      hideWire,
    };
    // Without a saved choice, the description shows when there is something to read.
    const showDescription = hotspot.showDescription ?? this.hasContent(hotspot);
    switch (theme) {
      case LabelStyle.classicAnnotation:
        return { theme: LabelTheme.Annotation, showDescription: hotspot.showDescription ?? true, ...stored };
      case LabelStyle.classicHotspot: {
        // For classic hotspots the word "label" stands in for fields that were not saved. "circle
        // label leader-line" alone gives a visible, expanded tag with description and wire;
        // "circle" alone hides tag, description and wire.
        const isOpen = has("label");
        return {
          theme: LabelTheme.Classic,
          showDescription: hotspot.showDescription ?? isOpen,
          // Only an author's choice, which a save writes with `showDescription`, collapses a classic label.
          collapseDescription: hotspot.showDescription !== undefined,
          expandTag: hotspot.expandTag ?? isOpen,
          hideTag: !isOpen,
          hideWire,
        };
      }
      case LabelStyle.studioNext:
        return { theme: LabelTheme.StudioNext, showDescription, ...stored };
      case LabelStyle.custom: {
        const { themeStyles } = hotspot;
        return { theme: LabelTheme.Custom, themeStyles, showDescription, ...stored };
      }
      default:
        // For an unknown style nothing is overridden, so the defaults of the Label class remain.
        return {};
    }
  }

  /**
   * Builds what the open and the closed hotspot have in common; `serializeLabel` then fills in the
   * actions. `showDescription` is written only for a collapsing label, because `readTheme` takes
   * its mere presence on a classic hotspot as the choice to collapse. `Array.from` makes plain
   * arrays of the vectors, typed ones included.
   */
  private createHotspot(label: Label): Hotspot {
    const { id, objectId, offset, theme, themeStyles, hideTag, expandTag, title, dir } = label;
    return {
      id,
      shown: true,
      objectId,
      ...writeAnchor(label),
      ...(dir && { dir: Array.from(dir) }),
      labelOffset: offset,
      theme: styles[theme] ?? LabelStyle.studioNext,
      ...(theme === LabelTheme.Custom && { themeStyles }),
      hideTag,
      expandTag,
      ...(label.collapseDescription && { showDescription: label.showDescription }),
      ...(label.occludable === false && { occludable: false }),
      ...(title && { title, description: getContentBlocksText(label.contentBlocks) }),
      type: title ? HotspotMarker.CircleLabel : HotspotMarker.Circle,
      className: getClassWords(label),
      actions: [],
    };
  }

  /** Each of the two hides itself and shows the other. */
  private linkPair([open, closed]: Hotspot[], written: number, collapses: boolean): void {
    // Positions are absolute within the chapter. With `written` at 3, the open hotspot stands at 3
    // and hides 3 and shows 4, while the closed one does the reverse. The caller must therefore
    // append the pair right after the counted hotspots, in this order.
    const toggle = (from: number, to: number) => [
      `hideHotspots:currentChapter.hotspots[${from}]`,
      `showHotspots:currentChapter.hotspots[${to}]`,
    ];
    open.actions?.push(...toggle(written, written + 1));
    closed.actions?.push(...toggle(written + 1, written));
    // The hotspot with the opening commands is visible at first, and this one waits until those
    // commands show it.
    closed.shown = false;
    // Only the word for the collapsed condition goes; "collapsible" stays, so the description can
    // still be folded.
    if (collapses) closed.className = closed.className?.replace(" collapsed", "");
  }
}
