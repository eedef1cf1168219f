/** What happens in and around the 3D engine. Embedding pages see the same texts. */
export enum EngineEvent {
  /**
   * `XanduStarted` has the same text, so both names mean one event at run time: a listener to
   * either hears both, and a record keyed by event has a single entry for them.
   */
  Started = "started",
  Loaded = "loaded",
  Tick = "tick",
  XanduReady = "xandu.ready",
  // eslint-disable-next-line @typescript-eslint/no-duplicate-enum-values -- two names for one event
  XanduStarted = "started",
  Error = "error",
  /**
   * Unlike the two names for "started", this is an event of its own: listening to `Error` doesn't
   * cover it. The same goes for the two canvas resize events.
   */
  XanduError = "xandu.error",
  CanvasResized = "canvas.resized",
  XanduCanvasResized = "xandu.canvasResized",
  LogDebug = "_log.debug",
  LogError = "_log.error",
  LogInfo = "_log.info",
  LogWarn = "_log.warn",
  SceneLoaded = "scene.loaded",
  XanduProgress = "xandu.progress",
  AssetsLoadFinish = "assets.load.finish",
  AssetsLoadProgress = "assets.load.progress",
  AssetsLoadStart = "assets.load.start",
  CameraRested = "camera.rested",
  CameraUpdated = "camera.updated",
  ModuleInteractive = "module.interactive",
  ModulesActivateFinish = "modules.activate.finish",
  ModulesCreateFinish = "modules.create.finish",
  ModulesDestroyFinish = "modules.destroy.finish",
  ModulesFetchStart = "modules.fetch.start",
  PickPicked = "pick.picked",
  SceneMarkersUpdated = "scene.markers.updated",
  SceneObjectRenderable = "scene.objectRenderable",
  SceneObjectsSelected = "scene.objectsSelected",
  SceneObjectsShown = "scene.objectsShown",
  ScenePicked = "scene.picked",
  SceneRestored = "scene.restored",
  /**
   * Switching on and off are separate events, so following the x-ray state takes a listener to
   * both.
   */
  SceneXrayEnabled = "scene.xrayEnabled",
  SceneXrayDisabled = "scene.xrayDisabled",
  SceneReady = "scene.ready",
  TimelineChapterTransition = "timeline.chapterTransition",
  TimelinePlaying = "timeline.playing",
  TimelineScrubbed = "timeline.scrubbed",
  TimelinePlayed = "timeline.played",
  TimelinePaused = "timeline.paused",
  TimelineCompleted = "timeline.completed",
  TimelineTimeFrameUpdated = "timeline.timeFrame.updated",
  TimelineAnimatingStart = "timeline.animating.start",
  TimelineAnimatingEnd = "timeline.animating.end",
  GraphAssetAttachFinish = "graph.assetAttach.finish",
  /**
   * This text and the next two break the dotted pattern, but pages that listen compare the exact
   * text, so changing it would cut them off.
   */
  TweenVisibilityUpdate = "TweenVisibilityUpdate",
  VariantsUpdate = "VariantsUpdate",
  ChapterPreviewed = "ChapterPreviewed",
}

/** Payload of `EngineEvent.AssetsLoadProgress`. */
export interface ChapterLoadProgress {
  /**
   * Tells whose progress this is: the figure covers one chapter, not the whole story.
   */
  chapterId: string;
  /** 0 to 1 */
  chapterProgress: number;
}
