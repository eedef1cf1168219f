// Runs in the browser that tools/shader-matrix.ts starts.
import { mainPrograms, pairwisePrograms } from "../../engine/render/shaders/testing/option-matrix";
import { checkMatrixPrograms, makeTestContexts } from "../../engine/render/shaders/testing/shader-check";

const programs = [...pairwisePrograms(), ...mainPrograms()];
const contexts = makeTestContexts();

Object.assign(window, {
  programCount: programs.length,
  /** Checks some of the programs, so that the caller can tell how far it has come. */
  checkPrograms: (start: number, end: number) => checkMatrixPrograms(contexts, programs.slice(start, end)),
});
