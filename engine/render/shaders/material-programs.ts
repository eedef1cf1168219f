import { LegacyMaterial, PhysicalMaterial, UnlitMaterial, type Material } from "../../scene/materials";
import { legacyMaterialProgram } from "./legacy-program";
import type { MaterialProgram } from "./material-program";
import { physicalMaterialProgram } from "./physical-program";
import { unlitMaterialProgram } from "./unlit-program";

/** The program of each material class: look it up by the material's own constructor. */
export const materialPrograms: ReadonlyMap<unknown, MaterialProgram> = new Map<unknown, unknown>([
  [PhysicalMaterial, physicalMaterialProgram],
  [UnlitMaterial, unlitMaterialProgram],
  [LegacyMaterial, legacyMaterialProgram],
]) as ReadonlyMap<unknown, MaterialProgram>;

/** The program that draws a material; none for a class that isn't registered. */
export function materialProgramOf(material: Material | null | undefined): MaterialProgram | undefined {
  return material ? materialPrograms.get(material.constructor) : undefined;
}
