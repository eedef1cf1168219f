/** The gland of the female breast, on the pectoralis major. */
import { grown, type Shape } from "../../shapes/field.ts";
import { clamp, smoothstep } from "../../shapes/vectors.ts";

const LOBES = 15;
const NIPPLE = [10, 135.2] as const;

/**
 * Lobes with fat between them, set like petals round the nipple, where their ducts end; one side reaches towards the
 * armpit. It fills what lies between the chest's `wall` and the `skin`.
 */
export function mammaryGland(skin: Shape, wall: Shape): Shape {
  const underSkin = grown(skin, -0.3);
  return {
    at: (x, y, z) => {
      const [across, up] = [x - NIPPLE[0], y - NIPPLE[1]];
      const [away, angle] = [Math.hypot(across, up), Math.atan2(up, across)];
      const reach = 6.4 + 1.3 * Math.exp(-(((angle - 1) / 0.5) ** 2)) - 1.3 * Math.cos(angle) + 0.4 * Math.sin(angle);
      const fat = 0.5 * smoothstep(0.5, 2.2, away);
      const [front, back] = [underSkin.at(x, y, z) + fat, -0.5 - wall.at(x, y, z)];
      // Thick in the middle, thin at the edge, where it ends before it would tear.
      const cover = (-0.5 - back - 5.2 * (1 - (away / reach) ** 2)) * 0.7;
      const spare = -0.4 - front - back;
      const furrow = (0.5 + 0.5 * Math.cos(angle * LOBES)) ** 3 * smoothstep(0.8, 2.6, away);
      return Math.max(front, back, cover, -spare * 0.5) + furrow * clamp(spare * 0.4, 0, 0.45);
    },
    low: [2, 128, 4],
    high: [17, 144, 17],
  };
}
