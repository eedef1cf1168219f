import type { DescriptionRow } from "./musculoskeletal-descriptions.ts";

/** Structures of the head and the neck. */
export const headParts: DescriptionRow[] = [
  [/fornix/, "Arch of fibres that carries signals of memory from the temporal lobes forwards."],
  [/septum pellucidum/, "Thin wall between the two lateral ventricles."],
  [/^thalamus/, "Relay through which nearly everything that is felt, seen or heard reaches the cortex."],
  [/hypothalamus/, "Governs hunger, thirst, body heat and sleep, and directs the pituitary gland."],
  [/midbrain/, "Top of the brainstem, with centres for the movements of the eyes."],
  [/^pons/, "Bulge of the brainstem whose fibres lead over to the cerebellum."],
  [
    /medulla oblongata/,
    "Lowest part of the brainstem. It drives breathing and heartbeat, and goes over into the spinal cord.",
  ],
  [/pituitary gland/, "Pea-sized gland below the brain that commands most other hormone glands."],
  [/pineal gland/, "Makes melatonin in the dark and so sets the rhythm of day and night."],
  [/white matter/, "Fibres that join the folds of the cerebellum to the rest of the brain, branching like a tree."],
  [/lateral pterygoid/, "Pulls the head of the jaw forward and so opens the mouth."],
  [/medial pterygoid/, "Lifts the jaw from its inner side, as the masseter does from outside."],
  [/arytenoid/, "Small pyramid on the back of the cricoid cartilage that opens, closes and tightens a vocal fold."],
  [/vocal fold/, "Band that swings in the stream of air and makes the voice."],
];
