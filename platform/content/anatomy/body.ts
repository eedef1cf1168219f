/*
 * Puts the whole body together from its systems and turns single recipes into meshes. bodyParts
 * flattens the systems and the extra shapes into one list, which recipes indexes by id. A recipe
 * from there goes to build, which tucks it under the skin unless it belongs outside, then moves
 * the jaws forward. The list and the skin are made on first use and kept in module variables.
 */
import { grown, type Shape } from "../shapes/field.ts";
import { type Mesh, reshaped } from "../shapes/mesh.ts";
import { tucked } from "../shapes/tuck.ts";
import { digestion, glands, lymphoidOrgans } from "./organs/belly.ts";
import { halvedBrain, nerveCentre } from "./nerves/brain.ts";
import { forearmBones, upperArmBones } from "./bones/arm-bones.ts";
import { airways } from "./organs/chest.ts";
import { femaleParts } from "./female.ts";
import { footBones } from "./bones/foot.ts";
import { handBones } from "./bones/hand.ts";
import { jawsForward } from "./head-form.ts";
import { heart, openedHeart } from "./organs/heart.ts";
import { kneeJoint } from "./bones/knee.ts";
import { legBones } from "./bones/leg-bones.ts";
import { specimens } from "./specimens.ts";
import { maleOrgans } from "./organs/male-organs.ts";
import { muscles } from "./muscles/muscles.ts";
import { nerves } from "./nerves/nerves.ts";
import { group, partsOf } from "./parts.ts";
import type { Group, Part, Recipe } from "./parts.ts";
import { pelvis } from "./bones/pelvis.ts";
import { ribcage } from "./bones/ribcage.ts";
import { senses } from "./nerves/senses.ts";
import { skull } from "./bones/skull.ts";
import { integument, maleSkin } from "./skin.ts";
import { spine } from "./bones/spine.ts";
import { urinary } from "./organs/urinary.ts";
import { vessels } from "./vessels/vessels.ts";

export function skeleton(): Group {
  return group(
    "skeletal-system",
    "Skeletal System",
    "Systema skeletale",
    skull(),
    spine(),
    ribcage(),
    group(
      "upper-limb-bones",
      "Shoulder, arm and hand bones",
      "Ossa membri superioris",
      upperArmBones(),
      group("forearm-hand-bones", "Forearm and hand bones", "Ossa antebrachii et manus", forearmBones(), handBones()),
    ),
    pelvis(),
    group("lower-limb-bones", "Leg and foot bones", "Ossa membri inferioris", legBones(), kneeJoint(), footBones()),
  );
}

/** The systems of the standing body, outermost first. */
export function systems(): Group[] {
  // The heart has no entry of its own here, as it is handed to vessels().
  return [
    integument(),
    muscles(),
    skeleton(),
    vessels(heart()),
    airways(),
    digestion(),
    urinary(),
    maleOrgans(),
    glands(),
    lymphoidOrgans(),
    group("nervous-system", "Nervous System", "Systema nervosum", nerveCentre(), nerves(), senses()),
  ];
}

/**
 * Filled by the first call of bodyParts. Later callers get the same array, so none of them may
 * change it.
 */
let parts: Part[] | undefined;

/** Every shape that is made, also those that the standing body doesn't have. */
export const bodyParts = (): Part[] =>
  (parts ??= [...systems(), openedHeart(), halvedBrain(), specimens(), ...femaleParts()].flatMap(partsOf));

let skin: Shape | undefined;

/**
 * The ribcage leaves room for the muscles that lie on it, and stands out from those between its ribs. Cartilages cover
 * the ends of the ribs.
 */
const ROOM: Readonly<Record<string, number | undefined>> = {
  rib: 0.6,
  "costal-cartilage": 0.58,
  "intercostal-muscles": 0.85,
};

/** Builds a shape. Nothing but the eyes and what belongs to the skin shows through it. */
export function build(recipe: Recipe): Mesh {
  // Recipes are matched by id, not by identity, so one from an earlier call is still recognised.
  // The female parts are listed because underSkin measures against the male skin.
  const outside = [integument(), senses(), specimens(), ...femaleParts()]
    .flatMap(partsOf)
    .some((part) => part.recipe.id === recipe.id);
  // Both ways end in the same reshaping. It comes after the tucking, which therefore sees the
  // shape as it was drawn.
  return reshaped(outside ? recipe.make() : underSkin(recipe), jawsForward);
}

function underSkin(recipe: Recipe): Mesh {
  skin ??= maleSkin();
  // A number at the end of the id is dropped before the lookup: "rib-7" becomes "rib", and the
  // skin is shrunk by 0.6 for it. An id without an entry gets 0, so the skin itself is its limit.
  return tucked(recipe.make(), grown(skin, -(ROOM[recipe.id.replace(/-\d+$/, "")] ?? 0)));
}

/**
 * The map is made anew at each call. If two parts had the same id, the later one in bodyParts
 * would replace the earlier.
 */
export function recipes(): Map<string, Recipe> {
  return new Map(bodyParts().map(({ recipe }) => [recipe.id, recipe]));
}
