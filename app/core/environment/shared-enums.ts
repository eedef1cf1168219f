/** Formats of chapter pictures and screenshots. */
export enum ImageMimeType {
  JPEG = "image/jpeg",
  PNG = "image/png",
}

export const imageMimeExtensions: Record<ImageMimeType, string> = {
  [ImageMimeType.JPEG]: "jpeg",
  [ImageMimeType.PNG]: "png",
};

/** What a click on a card of the model library does. */
export enum GalleryActionMode {
  Select = 0,
  Import = 1,
  Explore = 2,
  Edit = 3,
  Check = 4,
}

/** The kind of failure that the error page reports. */
export enum ErrorType {
  Content = "content",
  Engine = "engine",
}

/** The style in which a saved label is drawn. */
export enum LabelStyle {
  classicAnnotation = "classic-annotation",
  classicHotspot = "classic-hotspot",
  studioNext = "studio-light",
  custom = "custom",
}

/** The views of the studio's editor. */
export enum ContentType {
  Chapter = "chapter",
  Label = "label",
  Paint = "paint",
  Positions = "positions",
  Quiz = "quiz",
  Image = "image",
}
