import { samplerUniformChunk } from "../chunk-factories";
import type { ShaderOptions } from "../shader-options";
import type { ChunkMaker, ChunkTable } from "../shader-source";

export type FresnelValueType = "float" | "vec3";

interface FresnelStop {
  position: number;
  power?: number;
  value?: number;
  color?: ArrayLike<number>;
}

/** A factor that depends on the viewing angle, as materials hold it. */
export interface FresnelRecord {
  blendMode?: string;
  center?: number | ArrayLike<number>;
  edge?: number | ArrayLike<number>;
  biasCenter?: number;
  biasEdge?: number;
  power?: number;
  gradientStops?: FresnelStop[];
}

/** How much a surface faces the viewer: 0 at the edge bias, 1 at the centre bias. */
export const fresnelFunction = `
float fresnel(vec3 eyeDirection, vec3 surfaceNormal, float edgeBias, float centerBias, float power) {
  float facing = abs(dot(eyeDirection, surfaceNormal));
  return pow(clamp((facing - edgeBias) / (centerBias - edgeBias), 0.0, 1.0), power);
}`;

function functionName(family: string, type: FresnelValueType): string {
  return family + (type === "vec3" ? "Color" : "Value");
}

/** The function of one fresnel family with its uniforms. */
export function fresnelChunks(family: string, type: FresnelValueType): ChunkTable {
  return {
    [functionName(family, type)]: gradientChunk(family, type, functionName(family, type)),
    ...samplerUniformChunk(type, `${family}Center`),
    ...samplerUniformChunk(type, `${family}Edge`),
    ...samplerUniformChunk("float", `${family}BiasCenter`),
    ...samplerUniformChunk("float", `${family}BiasEdge`),
    ...samplerUniformChunk("float", `${family}Power`),
    ...samplerUniformChunk(type, `${family}GradientValue`),
    ...samplerUniformChunk("float", `${family}GradientPosition`),
    ...samplerUniformChunk("float", `${family}GradientPower`),
  };
}

/** The function (value, eye direction, view normal) that applies a family's ramp to a value. */
export function gradientChunk(family: string, type: FresnelValueType, name: string): ChunkMaker {
  return (_stage, _index, options, resolve) => {
    const stops = options[`${family}GradientStopsLength` as keyof ShaderOptions] as number;
    const operator = options[`${family}BlendMode` as keyof ShaderOptions] === "add" ? "+" : "*";
    const body: string[] = [];
    if (stops > 0) {
      body.push(
        "float facing = abs(dot(surfaceNormal, eyeDirection));",
        `${type} factor = ${resolve(`${family}GradientValue`, 0)};`,
      );
      for (let k = 1; k < stops; k++) {
        const from = resolve(`${family}GradientPosition`, k - 1);
        const to = resolve(`${family}GradientPosition`, k);
        const power = resolve(`${family}GradientPower`, k - 1);
        // Two stops in one place make a hard step.
        const amount = `pow(clamp((facing - ${from}) / max(${to} - ${from}, 1e-6), 0.0, 1.0), ${power})`;
        body.push(`factor = mix(factor, ${resolve(`${family}GradientValue`, k)}, ${amount});`);
      }
    } else {
      const [edgeBias, centerBias, power, edge, center] = ["BiasEdge", "BiasCenter", "Power", "Edge", "Center"].map(
        (part) => resolve(family + part),
      );
      body.push(
        `float amount = ${resolve("fresnel")}(eyeDirection, surfaceNormal, ${edgeBias}, ${centerBias}, ${power});`,
        `${type} factor = mix(${edge}, ${center}, amount);`,
      );
    }
    return `
${type} ${name}(${type} value, vec3 eyeDirection, vec3 surfaceNormal) {
  ${body.join("\n  ")}
  return value ${operator} factor;
}`;
  };
}

/** The uniform values of those named fresnels that a material has. Sorts their gradient stops by position. */
export function fresnelUniformValues(material: object, families: readonly string[]): Record<string, unknown> {
  const values: Record<string, unknown> = {};
  for (const family of families) {
    const fresnel = (material as Record<string, FresnelRecord | null | undefined>)[family];
    if (!fresnel) continue;
    if (fresnel.gradientStops) {
      fresnel.gradientStops.sort((a, b) => a.position - b.position);
      fresnel.gradientStops.forEach((stop, k) => {
        values[`${family}GradientPosition${k}`] = stop.position;
        values[`${family}GradientPower${k}`] = stop.power ?? 1;
        values[`${family}GradientValue${k}`] = stop.color ?? stop.value;
      });
    } else {
      // Material files may leave out the biases and the power; undefined uniforms would turn the colour to NaN.
      values[`${family}BiasCenter`] = fresnel.biasCenter ?? 1;
      values[`${family}BiasEdge`] = fresnel.biasEdge ?? 0;
      values[`${family}Power`] = fresnel.power ?? 1;
      values[`${family}Center`] = fresnel.center;
      values[`${family}Edge`] = fresnel.edge;
    }
  }
  return values;
}
