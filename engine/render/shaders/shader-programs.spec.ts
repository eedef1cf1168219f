/*
 * Compiles the whole pairwise matrix in the browser's own WebGL and checks how a compile error is
 * reported.
 */
import { describe, expect, it } from "vitest";
import { pairwisePrograms } from "./testing/option-matrix";
import { checkMatrixPrograms, failingLines, linkShaders, makeTestContexts } from "./testing/shader-check";

describe("material programs", () => {
  it("compile and link with every pair of options", { timeout: 120_000 }, () => {
    const programs = pairwisePrograms();
    const problems = checkMatrixPrograms(makeTestContexts(), programs);
    // An empty matrix would have no problems either, so the count keeps the check below from
    // passing on nothing.
    expect(programs.length).toBeGreaterThan(60);
    expect(problems.slice(0, 3).join("\n\n")).toBe("");
  });

  it("report a failing line with its neighbours", () => {
    const vert = "void main() {\n  gl_Position = vec4(1.0);\n  wrong = 1.0;\n}\n";
    // Without a version line both sources are GLSL ES 1.00, hence the WebGL 1 context.
    const { problem } = linkShaders(makeTestContexts()[1], { vert, frag: "void main() {}" });
    expect(problem).toContain(">    3    wrong = 1.0;");
    expect(problem).toContain("     2    gl_Position = vec4(1.0);");
    expect(failingLines(vert, "out of memory")).toBe("out of memory");
  });
});
