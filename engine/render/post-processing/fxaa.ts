/*
 * Writes the fragment shader of an edge filter whose search length comes from a table of presets.
 * The shader leaves pixels of low contrast alone, finds out whether the edge runs across or
 * upwards, follows it both ways to its ends and mixes the pixel with its neighbour over the edge.
 * The first two steps of a preset become constants, the others nested blocks from `searchSteps`.
 * The text relies on `uv`, `texture` and `outputColor`, which `passSources` provides.
 */
import { floatString } from "../shaders/float-string";

/**
 * How far each step of the search for an edge's end goes, in texels, by quality preset.
 * The tens say how much dithering shows, the ones how many steps there are.
 */
export const FXAA_QUALITY_PRESETS: Readonly<Record<number, readonly number[] | undefined>> = {
  10: [1.5, 3, 12],
  11: [1, 1.5, 3, 12],
  12: [1, 1.5, 2, 4, 12],
  13: [1, 1.5, 2, 2, 4, 12],
  14: [1, 1.5, 2, 2, 2, 4, 12],
  15: [1, 1.5, 2, 2, 2, 2, 4, 12],
  20: [1.5, 2, 8],
  21: [1, 1.5, 2, 8],
  22: [1, 1.5, 2, 2, 8],
  23: [1, 1.5, 2, 2, 2, 8],
  24: [1, 1.5, 2, 2, 2, 3, 8],
  25: [1, 1.5, 2, 2, 2, 2, 4, 8],
  26: [1, 1.5, 2, 2, 2, 2, 2, 4, 8],
  27: [1, 1.5, 2, 2, 2, 2, 2, 2, 4, 8],
  28: [1, 1.5, 2, 2, 2, 2, 2, 2, 2, 4, 8],
  29: [1, 1.5, 2, 2, 2, 2, 2, 2, 2, 2, 4, 8],
  39: [1, 1, 1, 1, 1, 1.5, 2, 2, 2, 2, 4, 8],
};

/** Steps further along the edge, each only while one of its ends is still to be found. */
function searchSteps([step, ...further]: readonly number[]): string {
  // Ends the recursion with an empty innermost block. Steps [2, 8] give a block that moves by 2
  // and holds another that moves by 8, so once both ends are found the deeper texture reads are
  // skipped. Nothing is measured after the last step.
  if (step === undefined) return "";
  return `
  if (!foundA || !foundB) {
    measureEnds();
    if (!foundA) endA -= along * ${floatString(step)};
    if (!foundB) endB += along * ${floatString(step)};
    ${searchSteps(further)}
  }`;
}

/** Smooths edges by their brightness, for which green stands in (FXAA 3.11, quality). */
export function buildFxaaShader(preset = 25): string {
  const steps = FXAA_QUALITY_PRESETS[preset];
  // The numbering has gaps: 16, for one, has no row and ends here.
  if (!steps) throw new Error(`Undefined FXAA quality preset ${preset}`);
  // Each preset has at least three steps, so both constants exist. Preset 25 starts at 1, moves by
  // 1.5 and leaves 2, 2, 2, 2, 4 and 8 to the blocks, which reaches at most 22.5 texels each way.
  const [p0, p1, ...further] = steps;
  // With a brightest value of 0.8, a contrast up to 0.1 returns the pixel unchanged. An end that
  // is found keeps its difference, so `measureEnds` finds it again at each call. The nearer end
  // sets the mix: distances of 1 and 3 give 0.5 - 1/4 = 0.25, while equal ones give 0. If the
  // brightness at that end departs to the same side as the pixel itself, the edge adds nothing and
  // only the speck term counts.
  return `
uniform sampler2D source;
uniform vec2 texelOffset;

const float P0 = ${floatString(p0)};
const float P1 = ${floatString(p1)};
const float SUBPIXEL_QUALITY = 0.75;
const float EDGE_THRESHOLD = 0.125;
const float EDGE_THRESHOLD_MIN = 0.0;

vec2 endA, endB, across;
float differenceA, differenceB, edgeLuma, gradientLimit;
bool foundA = false, foundB = false;

float luma(vec2 at) { return texture(source, at).g; }
float lumaNear(float x, float y) { return luma(uv + vec2(x, y) * texelOffset); }

// The source is read texel by texel, so what lies between two texels is mixed by hand.
float lumaOnEdge(vec2 at) { return 0.5 * (luma(at) + luma(at + across)); }

// An end is where the brightness along the edge departs from the edge's own.
void measureEnds() {
  if (!foundA) differenceA = lumaOnEdge(endA) - edgeLuma;
  if (!foundB) differenceB = lumaOnEdge(endB) - edgeLuma;
  foundA = abs(differenceA) >= gradientLimit;
  foundB = abs(differenceB) >= gradientLimit;
}

void main() {
  vec4 center = texture(source, uv);
  float m = center.g;
  float n = lumaNear(0.0, 1.0), s = lumaNear(0.0, -1.0), e = lumaNear(1.0, 0.0), w = lumaNear(-1.0, 0.0);
  float brightest = max(m, max(max(n, s), max(e, w)));
  float darkest = min(m, min(min(n, s), min(e, w)));
  float contrast = brightest - darkest;
  if (contrast <= max(EDGE_THRESHOLD_MIN, brightest * EDGE_THRESHOLD)) {
    outputColor = center;
    return;
  }

  float ne = lumaNear(1.0, 1.0), nw = lumaNear(-1.0, 1.0), se = lumaNear(1.0, -1.0), sw = lumaNear(-1.0, -1.0);
  float horizontalEdge = abs(nw + sw - 2.0 * w) + 2.0 * abs(n + s - 2.0 * m) + abs(ne + se - 2.0 * e);
  float verticalEdge = abs(nw + ne - 2.0 * n) + 2.0 * abs(w + e - 2.0 * m) + abs(sw + se - 2.0 * s);
  bool horizontal = horizontalEdge >= verticalEdge;

  // The neighbour across the edge, on the side with the steeper change.
  float before = horizontal ? s : w;
  float after = horizontal ? n : e;
  bool towardsBefore = abs(before - m) >= abs(after - m);
  across = horizontal ? vec2(0.0, texelOffset.y) : vec2(texelOffset.x, 0.0);
  if (towardsBefore) across = -across;
  edgeLuma = 0.5 * (m + (towardsBefore ? before : after));
  gradientLimit = 0.25 * max(abs(before - m), abs(after - m));

  vec2 along = horizontal ? vec2(texelOffset.x, 0.0) : vec2(0.0, texelOffset.y);
  endA = uv - along * P0;
  endB = uv + along * P0;
  measureEnds();
  if (!foundA) endA -= along * P1;
  if (!foundB) endB += along * P1;
  ${searchSteps(further)}

  float distanceA = horizontal ? uv.x - endA.x : uv.y - endA.y;
  float distanceB = horizontal ? endB.x - uv.x : endB.y - uv.y;
  bool nearerA = distanceA < distanceB;
  bool centerDarker = m < edgeLuma;
  bool departs = ((nearerA ? differenceA : differenceB) < 0.0) != centerDarker;
  float edgeOffset = departs ? 0.5 - min(distanceA, distanceB) / (distanceA + distanceB) : 0.0;

  // Specks smaller than a pixel are softened by how far the centre stands out of its surroundings.
  float mean = (2.0 * (n + s + e + w) + ne + nw + se + sw) / 12.0;
  float speck = clamp(abs(mean - m) / contrast, 0.0, 1.0);
  speck = (3.0 - 2.0 * speck) * speck * speck;
  float offset = max(edgeOffset, speck * speck * SUBPIXEL_QUALITY);
  outputColor = mix(center, texture(source, uv + across), offset);
}`;
}
