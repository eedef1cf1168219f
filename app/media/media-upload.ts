/**
 * Holds the upload rules for media: the file extensions, size limits and length limits of each
 * kind, and the texts that show them to users. One table keyed by kind is the source of both the
 * options for an uploader and the messages, so a changed limit reaches both. Content types aren't
 * stored there but looked up by extension, so a new extension also needs an entry in the MIME type
 * table.
 */
export enum MediaUploadType {
  Audio = "audio",
  Image = "image",
  AnimatedImage = "animatedImage",
  Video = "video",
}

export interface UploadOptions {
  concurrency: number;
  allowedContentTypes: string[];
  /** In bytes. */
  maxFileSize: number;
  /** In seconds; the web service checks it. */
  maxLength?: number;
}

const MEGABYTE = 1024 ** 2;

/** Where each kind is posted; videos request an upload URL first. */
export const mediaUploadUrls: Record<MediaUploadType, string> = {
  [MediaUploadType.Audio]: "/ws/media/audio/upload",
  [MediaUploadType.Image]: "/ws/media/images/upload",
  [MediaUploadType.AnimatedImage]: "/ws/media/gifs/upload",
  [MediaUploadType.Video]: "",
};

/**
 * Because the key type is the enum, a new kind doesn't compile until it has an entry here. Sizes
 * are in bytes, and a kind without `maxLength` has no limit on its length.
 */
const kinds: Record<MediaUploadType, { extensions: string[]; maxFileSize: number; maxLength?: number }> = {
  [MediaUploadType.Audio]: { extensions: [".aac", ".m4a", ".mp3"], maxFileSize: 50 * MEGABYTE },
  [MediaUploadType.Image]: { extensions: [".png", ".jpg", ".jpeg", ".jfif", ".svg"], maxFileSize: 15 * MEGABYTE },
  [MediaUploadType.AnimatedImage]: {
    extensions: [".webp", ".mov", ".mp4", ".webm"],
    maxFileSize: 10 * MEGABYTE,
    maxLength: 15,
  },
  [MediaUploadType.Video]: {
    extensions: [
      ...[".webm", ".mpg", ".mp2", ".mpeg", ".mpe", ".mpv", ".ogg", ".mp4", ".m4p", ".m4v", ".avi", ".wmv", ".mov"],
      ...[".qt", ".flv", ".swf"],
    ],
    maxFileSize: 2 * 1024 * MEGABYTE,
  },
};

/** The first type of an extension is the one that files of that extension are given. */
export const mimeTypesByExtension: Record<string, string[]> = {
  ".svg": ["image/svg+xml"],
  ".jpg": ["image/jpeg"],
  ".jpeg": ["image/jpeg"],
  ".png": ["image/png"],
  ".aac": ["audio/aac"],
  ".m4a": ["audio/mp4", "audio/x-m4a"],
  ".mp3": ["audio/mpeg"],
  ".webm": ["video/webm"],
  ".mpg": ["video/mpeg"],
  ".mp2": ["video/mpeg"],
  ".mpeg": ["video/mpeg"],
  ".mpe": ["video/mpeg"],
  ".mpv": ["video/x-mpv"],
  ".ogg": ["video/ogg"],
  ".mp4": ["video/mp4"],
  ".m4p": ["video/mp4", "video/x-m4p"],
  ".m4v": ["video/mp4", "video/x-m4v"],
  ".avi": ["video/x-msvideo"],
  ".wmv": ["video/x-ms-wmv"],
  ".mov": ["video/quicktime"],
  ".qt": ["video/quicktime"],
  ".flv": ["video/x-flv"],
  ".swf": ["application/x-shockwave-flash"],
  ".mpd": ["application/dash+xml"],
  ".m3u8": ["application/x-mpegURL"],
  ".webp": ["image/webp"],
};

/**
 * Several names can share a kind: "ticker" files follow the image rules. `Partial` makes the
 * compiler treat a lookup as possibly undefined.
 */
const uploadTypes: Partial<Record<string, MediaUploadType>> = {
  image: MediaUploadType.Image,
  ticker: MediaUploadType.Image,
  animatedImage: MediaUploadType.AnimatedImage,
  audio: MediaUploadType.Audio,
  video: MediaUploadType.Video,
};

export function getMediaUploadType(name: string): MediaUploadType | undefined {
  return uploadTypes[name];
}

/**
 * Returns a copy, so a caller that sorts or extends the list doesn't change the table. No kind
 * gives an empty list.
 */
export function getUploadExtensions(kind?: MediaUploadType): string[] {
  return kind ? [...kinds[kind].extensions] : [];
}

export function getUploadMimeTypes(kind?: MediaUploadType): string[] {
  // An extension without known types, such as ".jfif", adds nothing. Types that several extensions
  // share are repeated.
  return getUploadExtensions(kind).flatMap((extension) => mimeTypesByExtension[extension] ?? []);
}

export function getUploadOptions(kind: MediaUploadType): UploadOptions {
  // `maxLength` is left out of the result when the kind has none, so the key is absent and not set
  // to undefined.
  const { maxFileSize, maxLength } = kinds[kind];
  return {
    concurrency: 1,
    allowedContentTypes: getUploadMimeTypes(kind),
    maxFileSize,
    ...(maxLength === undefined ? {} : { maxLength }),
  };
}

const units = ["Bytes", "KB", "MB", "GB", "TB"];

export function formatBytes(bytes: number): string {
  // The logarithm of 0 is -Infinity, which would give no valid index into the units.
  if (bytes === 0) {
    return "0 Byte";
  }
  // The whole power of 1024 selects the unit: 15728640 bytes give 2.39, so 2, and "15 MB". The
  // number is then rounded to an integer, so 1536 bytes show as "2 KB".
  const unit = Math.floor(Math.log(bytes) / Math.log(1024));
  return `${Math.round(bytes / 1024 ** unit)} ${units[unit]}`;
}

/** "15 MB or less", or "<10 MB & 15 secs" where the length counts too. */
export function getUploadLimitText(kind: MediaUploadType): string {
  const { maxFileSize, maxLength } = kinds[kind];
  const size = formatBytes(maxFileSize);
  return maxLength ? $localize`<${size}:size: & ${maxLength}:length: secs` : $localize`${size}:size: or less`;
}

/**
 * Three items give "a, b or c", a single one is returned as it is, and an empty list gives an
 * empty string.
 */
export function joinWithOr(items: readonly string[]): string {
  const last = items.at(-1) ?? "";
  const others = items.slice(0, -1).join(", ");
  return others ? $localize`${others}:others: or ${last}:last:` : last;
}

export function getUploadExtensionsText(kind?: MediaUploadType): string {
  return joinWithOr(getUploadExtensions(kind));
}
