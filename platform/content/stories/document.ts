/** Building blocks of a story document. */
import { isGroup } from "../anatomy/parts.ts";
import type { Group, Part } from "../anatomy/parts.ts";
import type { Point } from "../shapes/vectors.ts";

export const xyz = ([x, y, z]: Point): { x: number; y: number; z: number } => ({ x, y, z });

export interface SceneObject {
  objectId: string;
  displayName: string;
  layer: number;
  geometryId?: string;
  materialId?: string;
  morphId?: string;
  transformId?: string;
  variants?: { geometryId: string; materialId: string }[][];
  objects?: SceneObject[];
}

/** The scene graph of a tree of parts; object ids begin with their owner and a hyphen. */
export function sceneObject(node: Part | Group, owner = "body"): SceneObject {
  const base = { objectId: `${owner}-${node.id}`, displayName: node.name, layer: 0 };
  if (isGroup(node)) return { ...base, objects: node.children.map((child) => sceneObject(child, owner)) };
  return { ...base, geometryId: `${owner}/${node.id}`, materialId: `${owner}/materials.${node.tissue}` };
}

export interface Camera {
  eye: Point;
  look: Point;
}

export const cameraRecord = ({ eye, look }: Camera): object => ({
  eye: xyz(eye),
  look: xyz(look),
  up: { x: 0, y: 1, z: 0 },
});

export interface ChapterPlan {
  id: string;
  title: string;
  text: string;
  camera: Camera;
  /** Objects to show or hide; children follow their parents unless they are named themselves. */
  show: Record<string, boolean>;
  colors?: readonly [readonly number[], readonly number[]];
  more?: Record<string, unknown>;
}

export const richText = (id: string, markdown: string): object => ({
  id: `content-block-${id}`,
  type: "richText",
  markdown,
});

const LIGHT = [
  [247, 248, 250],
  [205, 212, 221],
] as const;

export function chapter(plan: ChapterPlan): Record<string, unknown> {
  const [inner, outer] = plan.colors ?? LIGHT;
  return {
    id: plan.id,
    displayName: plan.title,
    altText: plan.title,
    description: plan.text,
    flyTo: cameraRecord(plan.camera),
    cameraRotationCenter: xyz(plan.camera.look),
    background: { colors: [...inner, 1, ...outer, 1], gradientType: "radial", colorStops: [0, 100] },
    availableObjects: { "body-root": true },
    showObjects: plan.show,
    selectObjects: {},
    pickThroughObjects: { "body-root": false },
    synchronization: {},
    transparencyMode: "improvedAlpha",
    properties: { "camera.optics.fov": 30 },
    timelineMap: [],
    ui: { play: { count: 1 } },
    contentBlocks: plan.text ? [richText(plan.id, plan.text)] : [],
    hotspots: [],
    customData: { particleSystems: [] },
    legend: [],
    media: {},
    quizQuestions: [],
    transitions: {},
    ...plan.more,
  };
}
