import { EngineCameraState } from "./camera/engine-camera.state";
import { EngineConfigState } from "./engine-config.state";
import { EngineNodesState } from "./nodes/engine-nodes.state";
import { EngineParticlesState } from "./particles/engine-particles.state";
import { EngineState } from "./engine.state";
import { KeyboardShortcutsState } from "./keyboard-shortcuts.state";
import { LoadProgressState } from "./loading/load-progress.state";
import { XrState } from "./xr/xr.state";

/** What the store holds of the 3D view; there from the first screen on. */
export const engineStates = [
  EngineState,
  EngineCameraState,
  EngineConfigState,
  EngineNodesState,
  EngineParticlesState,
  KeyboardShortcutsState,
  LoadProgressState,
  XrState,
];
