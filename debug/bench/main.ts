/*
 * Puts the benchmarks on window under short names, by which a script outside the page calls them.
 */
import "../workers";
import { benchFrames } from "./frames";
import { benchLoading } from "./loading";
import { benchPicking } from "./picking";
import { benchStories } from "./stories";

Object.assign(window, {
  benches: { frames: benchFrames, loading: benchLoading, picking: benchPicking, stories: benchStories },
});
