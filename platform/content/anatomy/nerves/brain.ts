/*
 * Builds the part trees for the brain, whole and cut in the midline, out of distance fields drawn
 * in the skull's frame. A field is negative inside its shape; it is cut to size, moved by HEAD and
 * only then turned into a triangle mesh. The parts get callbacks, so this work waits until a
 * callback runs. The four lobes are cut from one shared hemisphere, which is kept after its first
 * use.
 */
import { placed, within } from "../../shapes/field.ts";
import type { Distance, Shape } from "../../shapes/field.ts";
import type { Mesh } from "../../shapes/mesh.ts";
import { surface } from "../../shapes/surface.ts";
import {
  cerebellum,
  corpusCallosum,
  fornix,
  hypothalamus,
  medulla,
  midbrain,
  pineal,
  pituitary,
  pons,
  septum,
  thalamus,
  whiteTree,
} from "./brain-core.ts";
import { hemisphere, LOBES } from "./hemisphere.ts";
import { group, pair, part, solid } from "../parts.ts";
import type { Group, Part } from "../parts.ts";
import { HEAD } from "../bones/skull-form.ts";
import { spinalCord } from "./spinal-cord.ts";

/**
 * The move by HEAD comes before meshing, so the mesh already lies in the body's frame.
 */
const inHead = (make: () => Shape, step: number): (() => Mesh) => solid(() => placed(make(), HEAD), step);

/** The inner face is flat with fine lines, so it has finer triangles. */
const lobe = (region: Distance) => (): Mesh => {
  // Adding 0.02 draws each lobe back from its limit. Frontal and parietal lobe meet where z equals
  // the central line; one then ends 0.02 before it and the other 0.02 behind, so their faces do
  // not coincide.
  const shape = within(hemisphere(), (x, y, z) => region(x, y, z) + 0.02, 0.12);
  // The hemisphere's inner face is cut at x = 0.1, so the limit of 0.16 must stay above that to
  // catch it.
  return surface(placed(shape, HEAD), 0.2, 0.03, (x) => (x < 0.16 ? 1 : 0));
};

/**
 * The pituitary and pineal glands are left out here, since they come from brainGlands for the
 * endocrine system.
 */
export function nerveCentre(): Group {
  return group(
    "central-nervous-system",
    "Brain and spinal cord",
    "Systema nervosum centrale",
    group(
      "cerebrum",
      "Cerebrum",
      "Cerebrum",
      pair("frontal-lobe", "Frontal lobe", "Lobus frontalis", "m", "brain", lobe(LOBES.frontal)),
      pair("parietal-lobe", "Parietal lobe", "Lobus parietalis", "m", "brain", lobe(LOBES.parietal)),
      pair("temporal-lobe", "Temporal lobe", "Lobus temporalis", "m", "brain", lobe(LOBES.temporal)),
      pair("occipital-lobe", "Occipital lobe", "Lobus occipitalis", "m", "brain", lobe(LOBES.occipital)),
      part("corpus-callosum", "Corpus callosum", "Corpus callosum", "brainstem", inHead(corpusCallosum, 0.16)),
      part("fornix", "Fornix", "Fornix", "brainstem", inHead(fornix, 0.1)),
      part("septum-pellucidum", "Septum pellucidum", "Septum pellucidum", "disc", inHead(septum, 0.1)),
      pair("thalamus", "Thalamus", "Thalamus", "m", "cerebellum", inHead(thalamus, 0.16)),
      pair("hypothalamus", "Hypothalamus", "Hypothalamus", "m", "cerebellum", inHead(hypothalamus, 0.12)),
    ),
    part("cerebellum", "Cerebellum", "Cerebellum", "cerebellum", inHead(cerebellum, 0.17)),
    group(
      "brainstem",
      "Brainstem",
      "Truncus encephali",
      part("midbrain", "Midbrain", "Mesencephalon", "brainstem", inHead(midbrain, 0.13)),
      part("pons", "Pons", "Pons", "brainstem", inHead(pons, 0.16)),
      part("medulla-oblongata", "Medulla oblongata", "Medulla oblongata", "brainstem", inHead(medulla, 0.13)),
    ),
    ...spinalCord(),
  );
}

export const brainGlands = (): Part[] => [
  part("pituitary-gland", "Pituitary gland", "Hypophysis", "gland", inHead(pituitary, 0.09)),
  part("pineal-gland", "Pineal gland", "Glandula pinealis", "gland", inHead(pineal, 0.08)),
];

/** The left half of what lies in the midline, with a flat cut; the left lobes belong to it. */
export function halvedBrain(): Group {
  // The prefix keeps these ids apart from those of the whole parts, such as pons and halved-pons.
  const half = (id: string, name: string, latin: string, tissue: string, make: () => Shape, step: number): Part =>
    part(`halved-${id}`, name, latin, tissue, () => {
      const whole = make();
      // The limit -x keeps positive x: 0.5 gives -0.5, inside, and -0.5 gives 0.5, outside. The
      // box starts at -0.05, a little past the cut, so that the flat face lies within it.
      const left = within({ ...whole, low: [-0.05, whole.low[1], whole.low[2]] }, (x) => -x, 0.01);
      const mesh = surface(placed(left, HEAD), step);
      // Light falls evenly on the whole cut, also at its rim.
      for (let i = 0; i < mesh.positions.length; i += 3) if (mesh.positions[i] < 0.02) mesh.normals.set([-1, 0, 0], i);
      // Its normals were overwritten in place above.
      return mesh;
    });
  // Steps are finer than for the whole parts, as 0.12 against 0.16 for the pons. The white matter
  // is not halved.
  return group(
    "halved-brain",
    "Brain in median section",
    "Encephalon medianum",
    half("corpus-callosum", "Corpus callosum", "Corpus callosum", "brainstem", corpusCallosum, 0.12),
    half("fornix", "Fornix", "Fornix", "brainstem", fornix, 0.09),
    half("septum-pellucidum", "Septum pellucidum", "Septum pellucidum", "disc", septum, 0.08),
    half("midbrain", "Midbrain", "Mesencephalon", "brainstem", midbrain, 0.11),
    half("pons", "Pons", "Pons", "brainstem", pons, 0.12),
    half("medulla-oblongata", "Medulla oblongata", "Medulla oblongata", "brainstem", medulla, 0.12),
    half("cerebellum", "Cerebellum", "Cerebellum", "cerebellum", cerebellum, 0.15),
    half("pituitary-gland", "Pituitary gland", "Hypophysis", "gland", pituitary, 0.08),
    half("pineal-gland", "Pineal gland", "Glandula pinealis", "gland", pineal, 0.07),
    part("white-tree", "White matter of the cerebellum", "Arbor vitae cerebelli", "tooth", inHead(whiteTree, 0.07)),
  );
}
