import { describe, expect, it } from "vitest";
import { pairwisePrograms } from "./testing/option-matrix";
import { checkMatrixProgram, checkShaders, failingLines, makeTestContexts } from "./testing/shader-check";

describe("material programs", () => {
  it("compile and link with every pair of options", () => {
    const contexts = makeTestContexts();
    const programs = pairwisePrograms();
    const problems = programs.map((program) => checkMatrixProgram(contexts, program)).filter(Boolean);
    expect(programs.length).toBeGreaterThan(60);
    expect(problems.slice(0, 3).join("\n\n")).toBe("");
    expect(problems).toHaveLength(0);
  });

  it("report a failing line with its neighbours", () => {
    const vert = "void main() {\n  gl_Position = vec4(1.0);\n  wrong = 1.0;\n}\n";
    const problem = checkShaders(makeTestContexts()[1], { vert, frag: "void main() {}" });
    expect(problem).toContain(">    3    wrong = 1.0;");
    expect(problem).toContain("     2    gl_Position = vec4(1.0);");
    expect(failingLines(vert, "out of memory")).toBe("out of memory");
  });
});
