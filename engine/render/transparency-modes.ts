import type { AlphaModeOptions } from "./shaders/mesh-alpha-mode";

type ModeOptions = Required<Pick<AlphaModeOptions, "noDepthMask" | "orderDependent" | "twoPass">>;

/** How overlapping transparent surfaces are drawn, for the modes that the renderer supports. */
export const TRANSPARENCY_MODE_OPTIONS: Readonly<Record<string, ModeOptions | undefined>> = {
  alpha: { noDepthMask: false, orderDependent: true, twoPass: false },
  addAlpha: { noDepthMask: true, orderDependent: false, twoPass: false },
  improvedAlpha: { noDepthMask: true, orderDependent: true, twoPass: true },
};

/** Applies the first mode that is supported, else "alpha"; tells whether anything changed. */
export function applyTransparencyMode(options: AlphaModeOptions, ...candidates: string[]): boolean {
  const mode = candidates.find((candidate) => TRANSPARENCY_MODE_OPTIONS[candidate]) ?? "alpha";
  const { noDepthMask, orderDependent, twoPass } = TRANSPARENCY_MODE_OPTIONS[mode]!;
  const changed =
    options.noDepthMask !== noDepthMask || options.orderDependent !== orderDependent || options.twoPass !== twoPass;
  Object.assign(options, { noDepthMask, orderDependent, twoPass });
  return changed;
}
