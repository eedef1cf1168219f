import { HttpErrorResponse } from "@angular/common/http";
import { Injectable, Injector, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { type Observable, Subject, catchError, firstValueFrom, map, of, tap, throwError } from "rxjs";
import { EngineService } from "@app/engine/engine.service";
import { getLocalBaseDirectory } from "@app/engine/page-globals";
import { withMediaBaseUrl } from "@app/core/util/media-url";
import { environment } from "@app/core/environment/environment";
import { detectLanguage } from "@app/core/text/detect-language";
import { defaultLocale, findLocaleByLang } from "@app/core/text/locales";
import { MarkdownService } from "@app/core/text/markdown.service";
import { TextUtils } from "@app/core/util/text-utils";
import { getContentBlocksText } from "@app/core/text/content-blocks-text";
import { MessageService } from "@app/core/events/message.service";
import type { UploadFileCommand } from "./upload/file-upload";
import { MediaActions } from "./media.actions";
import type { AudioPlayer } from "./audio-player";
import { AudioPlaybackType } from "./audio-playback-type";
import { AudioPlayers } from "./audio-players";
import * as narration from "./chapter-narration";
import { toMediaAddress } from "./media-address";
import { MediaUploadType, mediaUploadUrls, mimeTypesByExtension } from "./media-upload";
import {
  type MediaClip,
  type MediaEntry,
  type NarratedChapter,
  VIDEO_EVENTS,
  type VideoEvent,
  type VideoSource,
  type VideoUrls,
} from "./media.records";
import { buildTTSSources } from "./text-to-speech";
import { type VideoPlayer, type VideoPlayerOptions, createVideoPlayer } from "./video-player";

const STORED_AUDIO = "/media/audio/";

/** The service answers so for a file that it is still processing. */
const isNotFound = (error: unknown) => error instanceof HttpErrorResponse && error.status === 404;

/** Creates and controls every audio and video player of the application. */
@Injectable({ providedIn: "root" })
export class MediaService extends AudioPlayers {
  private readonly injector = inject(Injector);
  private readonly store = inject(Store);
  private readonly markdownService = inject(MarkdownService);
  private readonly messages = inject(MessageService);

  private readonly videoPlayers = new Map<string, VideoPlayer>();
  private readonly videoEventSubject = new Subject<VideoEvent>();
  /** Video sources by status URL. */
  private readonly videoSources = new Map<string, VideoSource[]>();

  unmuteAudio(id: string): void {
    const player = this.audioPlayers.get(id);
    if (!player) return;
    player.mute(false);
    this.store.dispatch(new MediaActions.SetAudioMuted(false));
  }

  /** Plays the player registered under the id as soon as its creation has finished. */
  async playAudio(id: string, muted?: boolean | null): Promise<void> {
    const creation = this.getAudioPlayer(id);
    // The caller of `addAudioPlayer` reports a failed creation.
    const player = await creation?.catch(() => undefined);
    if (!player || this.getAudioPlayer(id) !== creation) return;
    if (muted !== undefined && muted !== null) {
      player.mute(muted);
      this.store.dispatch(new MediaActions.SetAudioMuted(muted));
    }
    player.play();
  }

  /** Plays a chapter's narration instead of all other audio, and turns on autoplay for the next chapters. */
  playChapterAudio(id: string): void {
    this.stopAllAudio();
    void this.playAudio(id, false);
    this.store.dispatch(new MediaActions.SetAutoplayAudio(true));
    this.store.dispatch(new MediaActions.SetAudioMuted(false));
  }

  /** With `forceTTS` a chapter without a recording is read aloud, whatever its settings say. */
  getChapterAudioPlaybackType(chapter: Omit<NarratedChapter, "id">, lang: string, forceTTS = false): AudioPlaybackType {
    return narration.getChapterAudioPlaybackType(chapter, lang, forceTTS);
  }

  chapterHasAudio(chapter: Omit<NarratedChapter, "id">, lang: string, forceTTS = false): boolean {
    return this.getChapterAudioPlaybackType(chapter, lang, forceTTS) !== AudioPlaybackType.None;
  }

  /** The chapter's player, made once; null for a chapter without narration. */
  async getChapterAudioPlayer(chapter: NarratedChapter, lang: string, forceTTS = false): Promise<AudioPlayer | null> {
    if (this.getChapterAudioPlaybackType(chapter, lang, forceTTS) === AudioPlaybackType.None) return null;
    return this.getAudioPlayer(chapter.id) ?? this.createChapterAudioPlayer(chapter, lang, forceTTS);
  }

  /** Loads the narration into one player, which stays muted until it is played. */
  async createChapterAudioPlayer(
    chapter: NarratedChapter,
    lang: string,
    forceTTS = false,
  ): Promise<AudioPlayer | null> {
    const type = this.getChapterAudioPlaybackType(chapter, lang, forceTTS);
    if (type === AudioPlaybackType.None) return null;
    const sources = this.buildChapterAudioSources(chapter, type, lang);
    const player = await this.addAudioPlayer(chapter.id, sources, true, { preload: true, mute: true });
    player.on("playerror", () => this.reportRefusal(player));
    return player;
  }

  async buildChapterAudioSources(
    chapter: Pick<NarratedChapter, "media" | "contentBlocks">,
    type: AudioPlaybackType,
    lang: string,
  ): Promise<string[]> {
    if (type === AudioPlaybackType.TTS) {
      return this.getTTSSources(getContentBlocksText(chapter.contentBlocks), findLocaleByLang(lang)?.id);
    }
    const url = type === AudioPlaybackType.File && this.getChapterAudioInLanguage(chapter, lang)?.["fullUrl"];
    const source = typeof url === "string" && url ? toMediaAddress(this.getAudioSrc(url)) : "";
    return source ? [source] : [];
  }

  getChapterAudioList(chapter: Pick<NarratedChapter, "media">): MediaEntry[] {
    return this.getAudioClips(chapter.media);
  }

  getChapterAudioInLanguage(chapter: Pick<NarratedChapter, "media">, lang: string): MediaEntry | undefined {
    return narration.getChapterAudioInLanguage(chapter, lang);
  }

  /** Uses the detected language of the text, or the given locale if detection fails. */
  async getTTSSources(markdown: string | null | undefined, fallbackLocaleId = defaultLocale.id): Promise<string[]> {
    const text = await TextUtils.getPlainTextFromMarkdown(null, this.markdownService, markdown ?? "", true);
    return buildTTSSources(text, (await detectLanguage(text)) ?? fallbackLocaleId);
  }

  /** Recordings that users uploaded have full paths, those of the platform's own content short ones. */
  getAudioSrc(path: string): string {
    return path.includes("/media/audio") ? path : `/content/states/${path}`;
  }

  getAudioUUID(url: string): string {
    const start = url.indexOf(STORED_AUDIO);
    const end = url.lastIndexOf("/");
    if (start < 0 || end < start + STORED_AUDIO.length) {
      throw new Error(`"${url}" names no recording: expected "${STORED_AUDIO}<clip id>/<file>".`);
    }
    return url.slice(start + STORED_AUDIO.length, end);
  }

  createAudioClip(_source: unknown, url: string, lang: string): [clipId: string, clip: MediaClip] {
    const clipId = this.getAudioUUID(url);
    const { activeChapter } = this.injector.get(EngineService).engine?.story ?? {};
    const time2 = activeChapter?.animationSystem?.duration ?? 0;
    return [clipId, { clipId, streamType: "audio", fullUrl: url, time1: 0, time2, lang }];
  }

  getAudioClips(media: Record<string, MediaEntry> | null | undefined): MediaEntry[] {
    return narration.getAudioClips(media);
  }

  createAudioUploadEvent(file: File): UploadFileCommand {
    const url = mediaUploadUrls[MediaUploadType.Audio];
    return { type: "uploadFile", url, method: "POST", file, includeWebKitFormBoundary: true };
  }

  /** Returns the new player's id. The player library is loaded with the first video. */
  async addVideoPlayer(element: HTMLElement, options: VideoPlayerOptions): Promise<string> {
    const player = await createVideoPlayer(element, options);
    const id = player.id();
    for (const event of VIDEO_EVENTS) player.on(event, () => this.videoEventSubject.next({ event, id }));
    this.videoPlayers.set(id, player);
    return id;
  }

  getVideoPlayer(id: string): VideoPlayer | undefined {
    return this.videoPlayers.get(id);
  }

  getVideoEvents(): Observable<VideoEvent> {
    return this.videoEventSubject.asObservable();
  }

  removeVideoPlayer(id: string): void {
    this.videoPlayers.get(id)?.dispose();
    this.videoPlayers.delete(id);
  }

  getVideoUrls(filename: string): Observable<VideoUrls> {
    return this.http.post<VideoUrls>("/ws/mc/video/upload/authorize", { filename });
  }

  /** Emits the encodings of an uploaded video, or false while it is being processed. Any other answer is an error. */
  checkVideoStatus(url: string): Observable<VideoSource[] | false> {
    const known = this.videoSources.get(url);
    if (known) return of(known);
    const address = toMediaAddress(url);
    if (!address) return throwError(() => new Error(`"${url}" can't be the address of a video.`));
    return this.http.get<{ listing: string[] }>(address).pipe(
      map(({ listing }) => listing.filter(toMediaAddress).map((path) => this.createVideoSource(path))),
      tap((sources) => this.videoSources.set(url, sources)),
      catchError((error: unknown) => (isNotFound(error) ? of(false as const) : throwError(() => error))),
    );
  }

  /** Whether an animated image has been processed. Rejects when it can't be loaded for another reason. */
  async checkAnimatedImageStatus(url: string): Promise<boolean> {
    const address = toMediaAddress(url);
    const isLoaded = await new Promise((resolve) => {
      const image = new Image();
      image.onload = () => resolve(true);
      image.onerror = image.onabort = () => resolve(false);
      image.src = address || "data:,";
    });
    if (isLoaded) return true;
    const answer: unknown = address && (await firstValueFrom(this.http.head(address)).catch((error: unknown) => error));
    if (isNotFound(answer)) return false;
    throw new Error(`"${url}" holds no image.`);
  }

  getFileMIMEType(path: string): string {
    const extension = `.${path.slice(path.lastIndexOf(".") + 1)}`;
    return mimeTypesByExtension[extension]?.[0] ?? "";
  }

  /** Shows the audio as muted: unmuting it is the user gesture that the browser requires. */
  private reportRefusal(player: AudioPlayer): void {
    if (player.mute()) return;
    player.mute(true);
    this.store.dispatch(new MediaActions.SetAudioMuted(true));
    void this.messages.show($localize`The browser has blocked the sound. Press the speaker button to hear it.`);
  }

  private createVideoSource(path: string): VideoSource {
    const src = environment.offline ? withMediaBaseUrl(getLocalBaseDirectory(), path) : path;
    return { src, type: this.getFileMIMEType(src) };
  }
}
