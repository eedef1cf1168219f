/**
 * Classes for `animate.enter` and `animate.leave`. Set `--duration` on the element for another length, and
 * `--from` and `--to` (percent of its height) for `slideTransition`.
 */
export const AnimationPresets = {
  slideTransition: "slide-transition",
  fadeIn: "fade-in",
  fadeOut: "fade-out",
} as const;
