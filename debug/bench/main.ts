import { benchFrames } from "./frames";
import { benchLoading } from "./loading";
import { benchPicking } from "./picking";

Object.assign(window, { benches: { frames: benchFrames, loading: benchLoading, picking: benchPicking } });
