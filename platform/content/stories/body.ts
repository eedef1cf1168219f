import { systems } from "../anatomy/body.ts";
import { chapter, sceneObject } from "./document.ts";

export const BODY_STORY = "production/maleAdult/human-body";

export function bodyStory(): object {
  return {
    version: "1.0",
    moduleId: BODY_STORY,
    displayName: "Human Body",
    tags: ["body", "systems"],
    stateId: ["body"],
    assetLibraries: { lights: ["body/studio"], tweens: [], reflections: [] },
    reflections: {},
    customData: { particleSystems: [] },
    tweenParticleLookup: {},
    animation: {},
    ui: { tour: { chapters: true }, scrubber: false, playPause: false },
    sceneGraph: [
      {
        objectId: "body-root",
        displayName: "Human Body",
        layer: 0,
        objects: systems().map((system) => sceneObject(system)),
      },
    ],
    chapters: [
      chapter({
        id: "chapter-skeleton",
        title: "Skeletal System",
        text: "The **skeleton** carries the body, protects its soft organs and gives the muscles something to pull on.",
        camera: { eye: [70, 105, 330], look: [0, 91, 0] },
        show: { "body-root": true },
      }),
      chapter({
        id: "chapter-skull",
        title: "Skull",
        text: "Flat bones meet in wavy seams, the **sutures**. Only the lower jaw moves.",
        camera: { eye: [30, 174, 72], look: [0, 168, 0] },
        show: { "body-root": true },
      }),
    ],
  };
}
