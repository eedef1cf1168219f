/** Light and reflection libraries, and the surroundings that shiny things mirror. */
import { smoothstep } from "./shapes/vectors.ts";
import type { Point } from "./shapes/vectors.ts";

const color = (r: number, g: number, b: number): object => ({ r, g, b });
const xyz = (x: number, y: number, z: number): object => ({ x, y, z });

const legacy = (lightId: string, displayName: string, params: object): object => ({ lightId, displayName, params });

const STUDIO = [
  legacy("sky", "Sky", { mode: "ambient", color: color(0.3, 0.31, 0.34) }),
  legacy("key", "Key light", {
    mode: "dir",
    color: color(0.78, 0.75, 0.71),
    dir: xyz(0.5, -0.6, -0.75),
    space: "view",
    diffuse: true,
    specular: true,
  }),
  legacy("fill", "Fill light", {
    mode: "dir",
    color: color(0.22, 0.25, 0.3),
    dir: xyz(-0.85, -0.1, -0.45),
    space: "view",
    diffuse: true,
    specular: false,
  }),
  legacy("rim", "Rim light", {
    mode: "dir",
    color: color(0.26, 0.28, 0.33),
    dir: xyz(0.25, -0.45, 0.85),
    space: "view",
    diffuse: true,
    specular: false,
  }),
];

/** For stories whose materials are all of the older kinds. */
export const STUDIO_LIGHTS = { lights: STUDIO, toneMapping: "linear" };

/** The same light for both families of materials, with surroundings for the physical one. */
export const THEATRE_LIGHTS = {
  lights: [
    ...STUDIO,
    {
      lightId: "sun",
      displayName: "Sun",
      type: "directional",
      color: color(1, 0.96, 0.9),
      intensity: 1.3,
      rotation: xyz(-38, 30, 0),
    },
    {
      lightId: "lamp",
      displayName: "Side lamp",
      type: "directional",
      color: color(0.75, 0.85, 1),
      intensity: 0.45,
      rotation: xyz(-5, -60, 0),
    },
  ],
  physicalImageLight: { imageLightId: "heart/theatre.hdr", intensity: 0.6, rotation: xyz(0, 0, 0) },
  toneMapping: "linear",
};

/** A bright room with a window on the left, a lamp on the right and a dark floor. */
export function room([x, y, z]: Point): Point {
  const sky = smoothstep(-0.4, 0.9, y);
  const window = smoothstep(0.75, 0.85, -x * 0.75 + y * 0.45 + z * 0.5) * 3.2;
  const lamp = smoothstep(0.9, 0.96, x * 0.85 + y * 0.3 + z * 0.4) * 2;
  const glow = 0.18 + sky * 0.5;
  return [
    glow + window + lamp * 0.95,
    glow * 1.03 + window * 0.98 + lamp * 0.9,
    glow * 1.1 + window * 0.94 + lamp * 0.8,
  ];
}

export const FACES = ["right", "left", "up", "down", "front", "back"];
export const REFLECTIONS = { room: { src: FACES.map((face) => `room-${face}.png`), intensity: 0.35, space: "view" } };
