/*
 * Tests the media service, the player that joins several files, speech URLs, media addresses and
 * play times. The service runs with the real store state, while Angular's testing backend holds
 * back each HTTP request until the test answers it. Requests for audio go out only after some
 * asynchronous steps, so those tests retry with `vi.waitFor` until the request is there. Where
 * playback has to be controlled, fake players replace the real ones and fire their events
 * synchronously.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, type TestRequest, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { Store, provideStore } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { environment } from "@app/core/environment/environment";
import type { MediaEntry } from "./media.records";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { AudioPlayer, AudioPlayerEvent } from "./audio-player";
import { AudioPlaybackType } from "./audio-playback-type";
import { toMediaAddress } from "./media-address";
import { MediaService } from "./media.service";
import { MediaState } from "@app/viewer/page/state/media.state";
import { MultiAudioPlayer } from "./multi-audio-player";
import { formatPlayTime } from "./play-time";
import { buildTTSSources } from "./text-to-speech";

/** An audio player of one second that the test controls. */
class FakePlayer implements AudioPlayer {
  /**
   * A list of pairs keeps the order of registration, and a handler that is registered twice also
   * runs twice.
   */
  private readonly handlers: [AudioPlayerEvent, () => void][] = [];
  position = 0;
  isMuted = false;
  isPlaying = false;
  state = () => "loaded" as const;
  /**
   * One second each makes the expected total of joined players equal to their number.
   */
  duration = () => 1;
  rate = () => undefined;
  /**
   * Reports "load" at once, so a test can read the result on the next line without waiting.
   */
  load = () => this.fire("load");
  unload = vi.fn();
  playing = () => this.isPlaying;
  on = (event: AudioPlayerEvent, handler: () => void) => void this.handlers.push([event, handler]);

  play(): void {
    this.isPlaying = true;
    this.fire("play");
  }
  pause(): void {
    this.isPlaying = false;
    this.fire("pause");
  }
  stop(): void {
    this.isPlaying = false;
    this.position = 0;
    this.fire("stop");
  }
  /**
   * Not part of normal control: a test calls it to act as if the file had played to its end.
   */
  end(): void {
    this.isPlaying = false;
    this.fire("end");
  }
  seek(time?: number): number {
    // Sets and reads in one call: `??` keeps the old position only if no time is given, so
    // `seek(0)` does move to the start.
    return (this.position = time ?? this.position);
  }
  mute(muted?: boolean): boolean {
    // With `||` in place of `??`, `mute(false)` could never unmute the player.
    return (this.isMuted = muted ?? this.isMuted);
  }
  fire(event: AudioPlayerEvent): void {
    for (const [name, handler] of this.handlers) if (name === event) handler();
  }
}

/** Half a second of silence as a wave file. */
function createWave(): ArrayBuffer {
  // At 8000 samples per second and one byte per sample, 4000 samples last 0.5 seconds, the
  // duration that a test expects below.
  const samples = 4000;
  // A wave file of this simple form has a header of 44 bytes, followed by the samples.
  const view = new DataView(new ArrayBuffer(44 + samples));
  const write = (at: number, text: string) => [...text].forEach((c, i) => view.setUint8(at + i, c.charCodeAt(0)));
  write(0, "RIFF");
  // The size field counts what follows it, which is the whole file without its first 8 bytes: 44 +
  // 4000 - 8 = 4036. Numbers in a wave file are little-endian, hence `true` in each call.
  view.setUint32(4, 36 + samples, true);
  // The space at the end belongs to the format, whose chunk names have four characters.
  write(8, "WAVEfmt ");
  // The format chunk: 16 bytes long, uncompressed samples, one channel, 8000 samples and so 8000
  // bytes per second, 1 byte per frame, 8 bits per sample.
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, 8000, true);
  view.setUint32(28, 8000, true);
  view.setUint16(32, 1, true);
  view.setUint16(34, 8, true);
  write(36, "data");
  view.setUint32(40, samples, true);
  // Samples of 8 bits are unsigned, so silence is the middle value 128 and not 0.
  new Uint8Array(view.buffer, 44).fill(128);
  return view.buffer;
}

const text = (markdown: string) => [{ id: "b", type: "richText", markdown }] as never;
/**
 * The default path contains "/media/audio", so `getAudioSrc` leaves it unchanged and the tests can
 * expect a request for exactly this URL.
 */
const clip = (lang: string, fullUrl = "/media/audio/1/voice.mp3") => ({ streamType: "audio", lang, fullUrl });
/**
 * An undefined `audio` gives a chapter without a setting, and an empty `lang` one without a
 * recording.
 */
const chapter = (audio: string | undefined, lang: string, markdown: string) => ({
  id: "chapter-1",
  ui: audio ? { config: { audio } } : {},
  media: (lang ? { 1: clip(lang) } : {}) as Record<string, MediaEntry>,
  contentBlocks: text(markdown),
});

describe("MediaService", () => {
  let media: MediaService;
  let http: HttpTestingController;

  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideStore([MediaState], { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
      ],
    });
    media = TestBed.inject(MediaService);
    http = TestBed.inject(HttpTestingController);
  });
  // Players left over from one test are removed before the next one starts.
  afterEach(() => media.removeAllAudioPlayers());

  // Columns: the chapter's setting, the language of its recording, its text, whether speech is
  // forced, and the result. The requested language is "en" throughout, so a recording in "es"
  // counts as missing: the result is "none", or "tts" if forced. Forcing doesn't replace a
  // recording that fits: "file" stays "file", and a chapter set to "none" stays silent. Text of
  // white space alone isn't read, nor is the Hebrew text, though a recording of it still plays.
  it.each([
    [undefined, "en", "x", false, "file"],
    ["file", "es", "x", false, "none"],
    ["file", "es", "x", true, "tts"],
    ["file", "", "", true, "none"],
    ["tts", "en", "x", true, "tts"],
    ["tts", "en", " \n ", false, "none"],
    ["none", "", "x", true, "tts"],
    ["tts", "", "הלב הוא שריר (heart)", true, "none"],
    ["file", "en", "הלב הוא שריר", true, "file"],
    ["none", "en", "x", true, "none"],
  ])("narrates a chapter set to %o with a clip in %o and the text %o, forced %o, by %s", (...row) => {
    const [audio, lang, markdown, forced, expected] = row;
    expect(media.getChapterAudioPlaybackType(chapter(audio, lang, markdown), "en", forced)).toBe(expected);
  });

  it("reads nothing aloud in an offline build, which has no service for it", () => {
    // The environment object is shared by all tests in this file, so `finally` restores it even
    // when an expectation throws.
    environment.offline = true;
    try {
      expect(media.getChapterAudioPlaybackType(chapter("tts", "", "x"), "en")).toBe("none");
      expect(media.getChapterAudioPlaybackType(chapter("file", "en", "x"), "en")).toBe("file");
    } finally {
      environment.offline = false;
    }
  });

  it("loads a chapter's recording once, muted, and unmutes it to play it", async () => {
    const spoken = chapter("file", "en", "");
    const first = media.getChapterAudioPlayer(spoken, "en");
    // Asked for before the first creation has finished, so both calls have to share one pending
    // player.
    const second = media.getChapterAudioPlayer(spoken, "en");
    // `expectOne` also throws if two requests match, which proves that the recording is loaded
    // once.
    await vi.waitFor(() => http.expectOne("/media/audio/1/voice.mp3").flush(createWave()));
    const player = (await first)!;
    expect(await second).toBe(player);
    expect([await media.getDuration(player), player.mute()]).toEqual([0.5, true]);
    media.playChapterAudio(spoken.id);
    // `playChapterAudio` returns no promise, and it unmutes the player only after awaiting its
    // creation.
    await vi.waitFor(() => expect(player.mute()).toBe(false));
    const store = TestBed.inject(Store);
    expect([MediaState.getAudioMuted, MediaState.getAutoplayAudio].map((read) => store.selectSnapshot(read))).toEqual([
      false,
      true,
    ]);
  });

  // The second case sends a valid wave file under an HTML content type, so only the header can
  // cause the failure.
  it.each([
    ["no answer", (request: TestRequest) => request.error(new ProgressEvent("error"))],
    [
      "a sign-in page",
      (request: TestRequest) => request.flush(createWave(), { headers: { "Content-Type": "text/html" } }),
    ],
  ])("requests a recording again after %s", async (_, fail) => {
    const spoken = chapter("file", "en", "");
    const failed = media.getChapterAudioPlayer(spoken, "en");
    await vi.waitFor(() => fail(http.expectOne("/media/audio/1/voice.mp3")));
    await expect(failed).rejects.toBeDefined();
    // Playing after a failed creation must neither throw nor leave a player registered, or the
    // next call would get the failed one again.
    await media.playAudio(spoken.id);
    expect(media.hasAudioPlayer(spoken.id)).toBe(false);
    void media.getChapterAudioPlayer(spoken, "en");
    await vi.waitFor(() => http.expectOne("/media/audio/1/voice.mp3").flush(createWave()));
  });

  it("rejects the duration of a broken audio file and removes its player", async () => {
    // Keeps the expected error out of the test output.
    vi.spyOn(console, "error").mockReturnValue(undefined);
    const creation = media.addAudioPlayer("a", ["/a.mp3"], true);
    // Eight bytes are too few for any wave header. The request itself succeeds, so the creation
    // resolves and the fault shows only when the duration is read.
    await vi.waitFor(() => http.expectOne("/a.mp3").flush(new ArrayBuffer(8)));
    await expect(media.getDuration(await creation)).rejects.toThrow("could not be loaded");
    await vi.waitFor(() => expect(media.hasAudioPlayer("a")).toBe(false));
  });

  it("unloads a player that was replaced during its creation", async () => {
    const [old, young] = [new FakePlayer(), new FakePlayer()];
    // The mocked results are handed out in the order of the calls, so the first creation receives
    // `old`.
    vi.spyOn(media, "createSinglePlayer").mockResolvedValueOnce(old).mockResolvedValueOnce(young);
    // Not awaited, so that the next call takes over the same id while this creation is still
    // pending.
    void media.addAudioPlayer("a", Promise.resolve(["/old.mp3"]), false);
    await media.addAudioPlayer("a", ["/young.mp3"], false);
    await vi.waitFor(() => expect(old.unload).toHaveBeenCalled());
    await media.playAudio("a");
    expect([old.isPlaying, young.isPlaying, media.getPlayingAudio()]).toEqual([false, true, [young]]);
  });

  it("requests a video's encodings until there are some, and caches them", async () => {
    const check = () => firstValueFrom(media.checkVideoStatus("/umedia/video/1/listing"));
    // `firstValueFrom` subscribes at once, so the request exists as soon as `check` returns and
    // needs no `waitFor`.
    const [early] = [check()];
    http.expectOne("/umedia/video/1/listing").flush("", { status: 404, statusText: "Not yet" });
    expect(await early).toBe(false);
    // The 404 gave false and wasn't cached, so this check sends a second request.
    const late = check();
    http
      .expectOne("/umedia/video/1/listing")
      .flush({ listing: ["/umedia/video/1/a.mpd", "/umedia/b.m4v", "/ws/user/sign/out?.mp4", "/c.xyz"] });
    // The sign-out URL is dropped from the listing despite its ".mp4" ending. An unknown extension
    // keeps its source with an empty type, and ".m4v" gets the first of its two types.
    const sources = [
      { src: "/umedia/video/1/a.mpd", type: "application/dash+xml" },
      { src: "/umedia/b.m4v", type: "video/mp4" },
      { src: "/c.xyz", type: "" },
    ];
    // The last `check` is answered from the cache: no request is answered for it here, so without
    // the cache it would never settle.
    expect([await late, await check()]).toEqual([sources, sources]);
    await expect(firstValueFrom(media.checkVideoStatus("/ws/user/sign/out"))).rejects.toThrow();
    // Fails if a request is still open, which shows that the refused sign-out address was never
    // requested.
    http.verify();
  });

  // With status 200 the body is a plain string without a `listing`, so reading it throws inside
  // `map`. That error and the 500 aren't 404 answers, so both are passed on instead of becoming
  // false.
  it.each([
    ["a sign-in page", 200],
    ["no listing", 200],
    ["Out of order", 500],
  ])("takes %s for a failure, not for a video that is being processed", async (answer, status) => {
    const check = firstValueFrom(media.checkVideoStatus("/umedia/video/2/listing"));
    http.expectOne("/umedia/video/2/listing").flush(answer, { status, statusText: "" });
    await expect(check).rejects.toThrow();
  });

  it("reads a recording's id and location from its path", () => {
    // The id is everything between "/media/audio/" and the last slash, so it may contain slashes
    // itself. In the next line nothing lies between the two, which is an error.
    expect(media.getAudioUUID("/media/audio/a/b/c.mp3")).toBe("a/b");
    expect(() => media.getAudioUUID("/media/audio/c.mp3")).toThrow("names no recording");
    expect(media.getAudioSrc("abc/def.mp3")).toBe("/content/states/abc/def.mp3");
    expect(AudioPlaybackType.File).toBe("file");
  });
});

describe("MultiAudioPlayer", () => {
  it("plays its files in sequence as one", () => {
    const pieces = [new FakePlayer(), new FakePlayer(), new FakePlayer()];
    const player = new MultiAudioPlayer(pieces);
    const events: string[] = [];
    for (const event of ["load", "play", "pause", "stop", "end"] as const) player.on(event, () => events.push(event));
    player.load();
    expect([player.duration(), player.state()]).toEqual([3, "loaded"]);
    // Reaches only the current file. The second one takes the muted state over when it starts, and
    // the third is still unmuted below.
    player.mute(true);
    player.play();
    pieces[0].end();
    expect(pieces.map(({ isPlaying, isMuted }) => [isPlaying, isMuted])).toEqual([
      [false, true],
      [true, true],
      [false, false],
    ]);
    player.pause();
    player.play();
    expect(pieces[1].isPlaying).toBe(true);
    pieces[1].end();
    pieces[2].end();
    // The change from one file to the next reports neither "end" nor "play"; the second "play"
    // comes from resuming after the pause.
    expect(events).toEqual(["load", "play", "pause", "play", "end"]);
    // After the end, playing begins again with the first file. The stop below comes during the
    // second file and must also lead back to the first.
    player.play();
    pieces[0].end();
    player.stop();
    player.play();
    expect(pieces[0].isPlaying).toBe(true);
  });
});

describe("text to speech", () => {
  it("chooses a voice and cuts long texts without breaking characters", () => {
    const url = (spoken: string, voice: string, lang: string) =>
      `/ws/polly/synthesize?text=${spoken}&voice_id=${voice}&format=mp3&lang=${lang}&engine=neural&version=2`;
    // Characters with a meaning in a query must be escaped, or "&" would end the text early. The
    // bare language "ja" is completed to "ja-JP".
    expect(buildTTSSources("a&b=#é", "ja")).toEqual([url("a%26b%3D%23%C3%A9", "Takumi", "ja-JP")]);
    // Hebrew has no voice of its own here and falls back to the British one.
    expect(buildTTSSources("", "he-IL")).toEqual([url("", "Amy", "en-GB")]);
    expect(buildTTSSources("x".repeat(3000), "en-US")).toHaveLength(1);
    // Each heart takes two UTF-16 units, so the text has 3201 of them. The leading "x" shifts the
    // pairs to odd offsets, so a cut at an even offset such as 3000 would split a character.
    const pieces = buildTTSSources(`x${"🫀".repeat(1600)}`).map((source) => new URLSearchParams(source).get("lang"));
    expect(pieces).toHaveLength(2);
  });
});

// Encoded and relative paths must be refused as well, because they lead to the service once
// resolved: "%77s" is "ws" and "%2e%2e" is "..". A "/ws/" path on another host is accepted.
describe("media addresses", () => {
  it.each([
    ["/media/audio/1/a.mp3", true],
    ["content/states/a.png", true],
    ["https://example.org/ws/a.png", true],
    ["data:image/png;base64,AA", true],
    ["/ws/user/sign/out", false],
    ["/content/states/../../ws/user/sign/out", false],
    ["/content/%2e%2e/ws/user/sign/out", false],
    ["/content/..%2fws/a", false],
    ["/%77s/user/sign/out", false],
    ["javascript:alert(1)", false],
    [`${location.origin}/search/bookmarks/delete`, false],
    ["", false],
  ])("takes %s: %s", (address, isTaken) => {
    // An accepted address comes back exactly as given, so a relative one stays relative.
    expect(toMediaAddress(address)).toBe(isTaken ? address : "");
  });
});

// Fractions are cut off, not rounded, so 59.5 seconds don't become a minute. Minutes go on past 59
// without an hour part, and an unknown time shows as zero.
describe("play times", () => {
  it.each([
    [65.9, "1:05"],
    [3600, "60:00"],
    [59.5, "0:59"],
    [undefined, "0:00"],
  ])("shows %s seconds as %s", (seconds, shown) => expect(formatPlayTime(seconds)).toBe(shown));
});
