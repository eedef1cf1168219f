/** The made shapes, for cameras that frame them and labels that stick to them. */
import { inFemaleProportions } from "../anatomy/female.ts";
import type { Part } from "../anatomy/parts.ts";
import { reflected } from "../shapes/mesh.ts";
import type { Mesh } from "../shapes/mesh.ts";
import type { Point } from "../shapes/vectors.ts";
import { type Camera, framing } from "./camera.ts";
import { Sight } from "./sight.ts";

export class Surfaces {
  readonly #meshes: ReadonlyMap<string, Mesh>;
  readonly #mirrored = new Map<string, Mesh>();
  /** Pins that found no place. They are collected, so that one run of the maker names them all. */
  readonly faults: string[];
  #female?: Surfaces;

  /** `meshes` by the id of their recipe. */
  constructor(meshes: ReadonlyMap<string, Mesh>, faults: string[] = []) {
    this.#meshes = meshes;
    this.faults = faults;
  }

  /** The same shapes in the female body's proportions. */
  female(): Surfaces {
    const reshaped = () => [...this.#meshes].map(([id, mesh]) => [id, inFemaleProportions(mesh)] as const);
    return (this.#female ??= new Surfaces(new Map(reshaped()), this.faults));
  }

  of({ id, recipe, mirrored }: Pick<Part, "id" | "recipe" | "mirrored">): Mesh {
    const mesh = this.#meshes.get(recipe.id);
    if (!mesh) throw new Error(`No shape was made for ${id}`);
    if (mirrored && !this.#mirrored.has(id)) this.#mirrored.set(id, reflected(mesh));
    return mirrored ? this.#mirrored.get(id)! : mesh;
  }

  /** What the camera sees of these opaque parts. */
  sight(camera: Camera, parts: readonly Part[]): Sight {
    return new Sight(camera, new Map(parts.map((part) => [part.id, this.of(part)])));
  }

  /** A camera that shows these parts whole; see `framing`. */
  frame(parts: readonly Part[], from: readonly [number, number], room: readonly [number, number]): Camera {
    const points: Point[] = [];
    for (const part of parts) {
      const { positions: p } = this.of(part);
      for (let i = 0; i < p.length; i += 21) points.push([p[i], p[i + 1], p[i + 2]]);
    }
    return framing(points, from, room);
  }
}
