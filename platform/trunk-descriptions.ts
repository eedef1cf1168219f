import type { DescriptionRow } from "./musculoskeletal-descriptions.ts";

/** Organs of the trunk beside the large ones. */
export const trunkParts: DescriptionRow[] = [
  [
    /central tendon/,
    "Sheet of tendon on which the fibres of the diaphragm pull from all sides. The heart rests on it.",
  ],
  [/hepatic ducts/, "Collect the bile of both lobes of the liver."],
  [/cystic duct/, "Leads bile into the gallbladder and out again."],
  [/seminal vesicle/, "Adds most of the fluid to the semen, with sugar for the sperm."],
  [/ductus deferens/, "Carries sperm from the epididymis through the groin to the urethra."],
  [/testis/, "Makes sperm and testosterone. It hangs outside the belly because sperm need it cooler."],
  [/epididymis/, "Coiled duct on the back of the testis in which sperm ripen."],
  [/penis/, "Its spongy bodies fill with blood in an erection. The urethra runs through it."],
];
