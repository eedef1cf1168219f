/** Every key under which the application keeps something in the browser's local storage. */
export enum LocalStorageKey {
  WidgetOptions = "widgetOptions",
  SnapshotOptions = "snapshotOptions",
  Locale = "locale",
  GroupRestriction = "GroupRestriction",
  UserAppId = "userAppId",
  RememberMeEmail = "rememberMeEmail",
  LabelConversionSeen = "labelConversionSeen",
  DefaultGroupEdit = "defaultGroupEdit",
  DefaultCollectionId = "defaultCollectionId",
  GettingStartedTutorial = "gettingStartedTutorial",
  SystemMessage = "systemMessage",
  ExploreRedesignMessage = "exploreRedesignMessage",
  Iphone12Warning = "iphone12Warning",
  RecentRecipes = "recentRecipes",
  PaintPalettes = "paintPalettes",
  CurrentPaletteId = "currentPaletteId",
  RecentSearchConfig = "recentSearchConfig",
  CameraDebug = "cameraDebug",
  TeamWelcomeTourSeen = "teamWelcomeTourSeen",
  UserJoinPromptSeen = "userJoinPromptSeen",
  UserJoinNotificationInteracted = "userJoinNotificationInteracted",
  TovrelDevice = "tovrelDevice",
  EnableAdvancedStats = "enableAdvancedStats",
  StudioWarningSeen = "studioWarningSeen",
  TimelineFormat = "timelineFormat",
  DisableCopyright = "disableCopyright",
  ShaderPrograms = "shaderPrograms",
}

/** Keys of the browser's session storage: one tab, emptied at sign-out. */
export enum SessionStorageKey {
  UserMessagesSeen = "userMessagesSeen",
  PreviewSize = "previewSize",
  GPUAnalyticsStored = "gpuAnalyticsStored",
}

/** Keys of the local database, for documents too large for the other two stores. */
export enum DatabaseKey {
  PreviewStory = "previewStory",
  PreviewBookmark = "previewBookmark",
}
