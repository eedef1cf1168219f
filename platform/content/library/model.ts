/** Turns the plan of a library model into its story. */
import { type Group, isGroup, objectIdOf, type Part, partsOf } from "../anatomy/parts.ts";
import { type Camera, HALF_HEIGHT, seenFrom } from "../stories/camera.ts";
import {
  chapter,
  type ChapterPlan,
  type LabelPlan,
  loopClip,
  type SceneObject,
  sceneObject,
  story,
  xyz,
} from "../stories/document.ts";
import { type Sample, storyPictures } from "../stories/pictures.ts";
import { question, QUIZ_SETTINGS } from "../stories/questions.ts";
import { gently } from "../stories/skeleton.ts";
import type { Paint } from "../stories/stage.ts";
import type { Surfaces } from "../stories/surfaces.ts";
import { EVERYTHING, FIGURES, select } from "./figures.ts";
import { isFemale, type Model, pathOf, type Pin, type Selection, type View } from "./plan.ts";
import { withImplied } from "./tags.ts";

/** Width and height that a model takes, in heights of the view. Beside it stand its labels, below it the bars. */
const IN_VIEWER = [0.62, 0.7] as const;
/**
 * The cover picture uses this larger room, so the model comes out bigger there. A focus with a
 * half height of 13 gives 13 / 0.9, about 14.4, where the viewer gets 13 / 0.7, about 18.6.
 */
const ON_CARD = [1.15, 0.9] as const;
const FAINT = 0.2;

/**
 * Selections, labels and the pruned tree of one model must all come from the same figure, because
 * parts are matched as objects in sets and not by their ids.
 */
const figureOf = (model: Model): Group => (isFemale(model) ? FIGURES.female : EVERYTHING);

/**
 * With oneSide only mirrored parts drop out, so unpaired structures in the midline stay. An absent
 * selection, such as a view without faint parts, is passed on as the empty string.
 */
const partsIn = (model: Model, { oneSide }: View, selection: Selection = ""): Part[] =>
  select(selection, figureOf(model)).filter(({ mirrored }) => !(oneSide && mirrored));

/** The tree with only these parts, so that a model loads nothing that it never shows. */
function pruned(node: Group, parts: ReadonlySet<Part>): Group {
  const children = node.children.flatMap((child): (Part | Group)[] => {
    // The part object itself is kept, not a copy, so sets filled from the full figure still match
    // the parts of the pruned tree.
    if (!isGroup(child)) return parts.has(child) ? [child] : [];
    const kept = pruned(child, parts);
    // A group left without children disappears. Otherwise idsOf would take it as complete, since a
    // test of every part holds for an empty list.
    return kept.children.length ? [kept] : [];
  });
  return { ...node, children };
}

/** The fewest object ids that name these parts and no others. */
function idsOf(node: Part | Group, parts: ReadonlySet<Part>): string[] {
  // A node whose parts are all wanted is named by its own id alone. In a pruned tree this happens
  // sooner: if a group has lost its right half to oneSide, the left half is already the whole
  // group.
  if (partsOf(node).every((part) => parts.has(part))) return [objectIdOf("body", node.id)];
  return isGroup(node) ? node.children.flatMap((child) => idsOf(child, parts)) : [];
}

export function labelOf(pin: Pin, figure = EVERYTHING): LabelPlan {
  // A pin with its own title is taken as written, without a lookup, and its place may be
  // undefined.
  if (typeof pin !== "string") return { part: pin[0], title: pin[1], near: pin[2] };
  // The first match gives the title, so a pin must select at least one part of the figure; an
  // empty result would fail here.
  const [{ id, name, kind }] = select(pin, figure);
  // An id equal to its kind has no side to drop, so its name stays whole even if it starts with
  // Left or Right. In other cases "Left femoral artery" becomes "Femoral artery", also when the
  // pin itself names the side.
  const title = id === kind ? name : name.replace(/^(?:Left|Right) (.)/, (_, first: string) => first.toUpperCase());
  return { part: pin, title };
}

function cameraOf(model: Model, view: View, surfaces: Surfaces, room: readonly [number, number]): Camera {
  const { focus = view.show, from } = view;
  // Without a focus the opaque selection is framed, and faint parts do not count. A focus may
  // still name faint parts, and oneSide applies to it as well.
  if (typeof focus === "string") return surfaces.frame(partsIn(model, view, focus), from, room);
  // For a place only the height of the room matters; its width is not used.
  return seenFrom([focus[0], focus[1], focus[2]], focus[3] / room[1] / HALF_HEIGHT, ...from);
}

/**
 * This name ties together the manifest, the pivot file, the owners, the tweens and the transform
 * ids, so all of them must get it from here. A model named knee-bend would give motion_knee_bend.
 */
const timelineOf = ({ name }: Model): string => `motion_${name.replaceAll("-", "_")}`;

/**
 * The tree must be the pruned one that all views of the model share, since the ids for show, paint
 * and tints are worked out against its groups.
 */
function chapterPlan(model: Model, view: View, index: number, tree: Group, surfaces: Surfaces): ChapterPlan {
  const opaque = new Set(partsIn(model, view, view.show));
  // A part that is selected both ways is shown opaque. A view can therefore name a whole region as
  // faint and pick single structures out of it in show.
  const faint = new Set(partsIn(model, view, view.faint).filter((part) => !opaque.has(part)));
  const faintIds = idsOf(tree, faint);
  const paint: Record<string, Paint> = {};
  for (const id of faintIds) paint[id] = { opacity: FAINT };
  // Tints come after the opacities and are merged into them, so an id that already has an opacity
  // keeps it. If two tints reach the same id, the later one wins.
  for (const [selection, tint] of view.tints ?? [])
    for (const id of idsOf(tree, new Set(partsIn(model, view, selection)))) paint[id] = { ...paint[id], tint };
  const seconds = model.motion?.seconds ?? 0;
  // Show lists opaque and faint parts together, so a group that is partly faint can still go by
  // one id, while paint names the faint ones separately. The view's own extra members come last
  // and override the ones computed here.
  return {
    id: `chapter-${index + 1}`,
    title: view.title ?? model.title,
    text: view.text ?? model.about,
    camera: cameraOf(model, view, surfaces, IN_VIEWER),
    show: Object.fromEntries(idsOf(tree, new Set([...opaque, ...faint])).map((id) => [id, true])),
    paint,
    labels: view.labels?.map((pin) => labelOf(pin, figureOf(model))),
    // Tours speak; a single picture and a quiz keep quiet.
    audio: isTour(model) ? "tts" : "none",
    clips: view.moving ? [loopClip(view.title ?? model.title, timelineOf(model), seconds * 3, seconds)] : undefined,
    more: {
      // The answer to a click question may show through them.
      ...(view.questions?.some((asked) => "find" in asked) && {
        pickThroughObjects: Object.fromEntries(faintIds.map((id) => [id, true])),
      }),
      ...view.more,
    },
  };
}

/**
 * A list of questions in a single view is enough to make the whole model a quiz, and an empty list
 * counts too.
 */
const isQuiz = ({ views }: Model): boolean => views.some(({ questions }) => questions);
const isTour = (model: Model): boolean => model.views.length > 1 && !isQuiz(model);

/** The model's tags, with those that say what kind of story it is. */
export function tagsOf(model: Model): string[] {
  // Each entry is a tag or false, and the filter below removes only false. That is why motion is
  // turned into a boolean first: an undefined would slip through. Tour and Quiz exclude each
  // other.
  const kinds = [isTour(model) && "Tour", isQuiz(model) && "Quiz", !!model.motion && "Animated"];
  return withImplied([...model.tags, ...kinds.filter((kind) => kind !== false)]);
}

/** The files that a model's motion needs, by their paths in the content folder. */
export function motionFiles(model: Model): [string, object][] {
  if (!model.motion) return [];
  const { seconds, turn, paths = {} } = model.motion;
  // The key joins the timeline and the node id. If a node stood both in the turn and in the paths,
  // the two tweens would share a key and the path would replace the turn in the manifest.
  const tween = (id: string, keys: number[], targets: object[]): [string, object] => [
    `${timelineOf(model)}-${id}`,
    { type: "tween:objectXForm", objectId: objectIdOf("body", id), keys, targets },
  ];
  // The key times spread evenly from 0 to the full length: five angles over 4 seconds fall at 0,
  // 1, 2, 3 and 4. At least two angles are needed, because a single one would divide zero by zero.
  const turns = (turn?.nodes ?? []).map((id) => {
    const { axis, angles } = turn!;
    return tween(
      id,
      angles.map((_, i) => (i * seconds) / (angles.length - 1)),
      gently(axis, ...angles),
    );
  });
  const moves = Object.entries(paths).map(([id, stops]) =>
    tween(
      id,
      stops.map(([second]) => second),
      stops.map(([, ...place]) => ({ translate: xyz(place) })),
    ),
  );
  const manifest = { tweens: Object.fromEntries([...turns, ...moves]) };
  const files: [string, object][] = [[`states/${timelineOf(model)}/animations/motion/manifest`, manifest]];
  // The pivot gets a file only if something turns. Its name must agree with the transform id that
  // withPivots sets.
  if (turn) files.push([`assets/body/transforms/${timelineOf(model)}.pivot.json`, { pivot: xyz(turn.pivot) }]);
  return files;
}

/**
 * Copies the scene objects from the root down and gives the turning nodes their pivot. A node that
 * no view shows has been pruned from the tree, so it gets none.
 */
function withPivots(object: SceneObject, model: Model): SceneObject {
  const turns = model.motion?.turn?.nodes.some((id) => objectIdOf("body", id) === object.objectId);
  return {
    ...object,
    ...(turns && { transformId: `body/${timelineOf(model)}.pivot` }),
    ...(object.objects && { objects: object.objects.map((child) => withPivots(child, model)) }),
  };
}

/**
 * First the parts of all views are gathered into one tree, then each view becomes a plan, and
 * chapters, questions and pictures are all made from these plans. A model needs at least one view,
 * because the cover is taken from the first.
 */
export function modelStory(model: Model, shapes: Surfaces): Sample {
  const { views, motion } = model;
  const surfaces = isFemale(model) ? shapes.female() : shapes;
  const used = views.flatMap((view) => [...partsIn(model, view, view.show), ...partsIn(model, view, view.faint)]);
  // The root keeps its id but takes the model's title as its name. The set removes parts that
  // several views share.
  const tree = { ...pruned(figureOf(model), new Set(used)), name: model.title };
  const stage = { owner: "body", tree, surfaces };
  const plans = views.map((view, i) => chapterPlan(model, view, i, tree, surfaces));
  const chapters = plans.map((plan, i) => ({
    ...chapter(plan, stage),
    quizQuestions: (views[i].questions ?? []).map((asked) => question(asked, plan.id, plan, stage)),
  }));
  // The model's own extra members are spread last, so they can replace the quiz settings or the
  // animation given here.
  const document = story({
    id: pathOf(model),
    title: model.title,
    tags: tagsOf(model),
    owners: ["body", ...(isFemale(model) ? ["female"] : []), ...(motion ? [timelineOf(model)] : [])],
    lights: ["body/studio"],
    tweens: motion ? [`${timelineOf(model)}/motion`] : [],
    root: withPivots(sceneObject(tree, "body", isFemale(model) ? "female" : "body"), model),
    chapters,
    more: {
      ...(isQuiz(model) && { quizSettings: QUIZ_SETTINGS }),
      ...(motion && { animation: { play: { startTime: 0, loop: true, numChapters: 1 } } }),
      ...model.more,
    },
  });
  const cover = { chapter: plans[0].id, camera: cameraOf(model, views[0], surfaces, ON_CARD) };
  return { id: pathOf(model), document, pictures: storyPictures(stage, plans, cover) };
}
