/** A silent video as fragmented MP4, with the DASH and HLS manifests that both point at its segments. */
import { CODEC, codedFrames, parameterSets } from "./h264.ts";

export interface Video {
  width: number;
  height: number;
  framesPerSecond: number;
  /** Frames as macroblocks; every segment has the same number of them, 256 at most. */
  segments: readonly (readonly Uint8Array[])[];
}

/**
 * Ticks per second in the MP4 headers and in the DASH template. A frame lasts TIMESCALE /
 * framesPerSecond ticks, 3000 at 30 frames per second and 3600 at 25; a rate that divides 90 000
 * keeps the count whole.
 */
const TIMESCALE = 90_000;

function words(...values: number[]): Buffer {
  const bytes = Buffer.alloc(values.length * 4);
  values.forEach((value, i) => bytes.writeUInt32BE(value, i * 4));
  return bytes;
}
const halves = (...values: number[]): Buffer => Buffer.from(values.flatMap((value) => [value >> 8, value & 255]));

/**
 * The size in front counts its own four bytes and the four of the type, hence the 8: an empty body
 * makes a box of size 8. A type has to be four ASCII characters long, or the sum is off.
 */
function box(type: string, ...content: (Buffer | string)[]): Buffer {
  const body = Buffer.concat(content.map((piece) => Buffer.from(piece)));
  return Buffer.concat([words(body.length + 8), Buffer.from(type), body]);
}

function initialization({ width, height }: Video): Buffer {
  const [sequence, picture] = parameterSets(width, height);
  const identity = words(1 << 16, 0, 0, 0, 1 << 16, 0, 0, 0, 1 << 30);
  // 0xff says that a frame's length takes four bytes, which is what `segment` writes in front of
  // each unit; 0xe1 announces one sequence parameter set, and the lone 1 one picture parameter
  // set.
  const sets = [halves(0xffe1, sequence.length), sequence, Buffer.of(1), halves(picture.length), picture];
  const entry = box(
    "avc1",
    words(0, 1, 0, 0, 0, 0),
    halves(width, height, 72, 0, 72, 0, 0, 0, 1),
    Buffer.alloc(32),
    halves(24, 0xffff),
    box("avcC", Buffer.of(1), sequence.subarray(1, 4), ...sets),
  );
  // These tables have no entries, because the samples are listed in the `trun` of each segment;
  // `mvex` below tells the player to expect such fragments.
  const tables = ["stts", "stsc", "stco"].map((type) => box(type, words(0, 0)));
  const media = box(
    "mdia",
    box("mdhd", words(0, 0, 0, TIMESCALE, 0, 0x55c40000)),
    box("hdlr", words(0, 0), "vide", words(0, 0, 0), "\0"),
    box(
      "minf",
      box("vmhd", words(1, 0, 0)),
      box("dinf", box("dref", words(0, 1), box("url ", words(1)))),
      box("stbl", box("stsd", words(0, 1), entry), ...tables, box("stsz", words(0, 0, 0))),
    ),
  );
  const movie = box(
    "moov",
    box("mvhd", words(0, 0, 0, TIMESCALE, 0, 1 << 16, 1 << 24, 0, 0), identity, words(0, 0, 0, 0, 0, 0, 2)),
    box("trak", box("tkhd", words(3, 0, 0, 1, 0, 0, 0, 0, 0, 0), identity, words(width << 16, height << 16)), media),
    box("mvex", box("trex", words(0, 1, 1, 0, 0, 0))),
  );
  return Buffer.concat([box("ftyp", "iso6", words(0), "iso6avc1"), movie]);
}

/**
 * `number` counts from zero. The start time is number * units.length * duration, which holds only
 * while all segments have equally many frames: with 60 frames at 30 per second, number 2 starts at
 * tick 360 000, four seconds in.
 */
function segment({ segments, framesPerSecond }: Video, number: number): Buffer {
  const duration = TIMESCALE / framesPerSecond;
  const units = codedFrames(segments[number], number);
  const [keyFrame, otherFrame] = [0x02000000, 0x01010000];
  // Three words per frame, in the order that the 0x701 flags of `trun` promise: duration, size,
  // flags. The size includes the four-byte length in front of the unit.
  const samples = units.flatMap((unit, i) => [duration, unit.length + 4, i ? otherFrame : keyFrame]);
  const fragment = (dataOffset: number): Buffer =>
    box(
      "moof",
      box("mfhd", words(0, number + 1)),
      box(
        "traf",
        box("tfhd", words(0x020000, 1)),
        box("tfdt", words(0, number * units.length * duration)),
        box("trun", words(0x701, units.length, dataOffset, ...samples)),
      ),
    );
  const data = box("mdat", ...units.flatMap((unit) => [words(unit.length), unit]));
  // The offset runs from the start of `moof` to the first byte behind the eight-byte `mdat`
  // header. The first call only measures: an offset takes four bytes whatever its value, so both
  // calls give the same length.
  return Buffer.concat([fragment(fragment(0).length + 8), data]);
}

/** The files by their names, which all begin with `name`. */
export function streamFiles(name: string, video: Video): [string, Buffer][] {
  const seconds = video.segments[0].length / video.framesPerSecond;
  const segments = video.segments.map((_, i): [string, Buffer] => [`${name}-${i + 1}.mp4`, segment(video, i)]);
  // The largest segment sets the rate: 250 000 bytes over 2 seconds give 1 000 000 bits per
  // second.
  const bandwidth = Math.ceil((Math.max(...segments.map(([, bytes]) => bytes.length)) * 8) / seconds);
  const dash = `<?xml version="1.0" encoding="UTF-8"?>
<MPD xmlns="urn:mpeg:dash:schema:mpd:2011" profiles="urn:mpeg:dash:profile:isoff-live:2011" type="static" minBufferTime="PT${seconds}S" mediaPresentationDuration="PT${seconds * segments.length}S">
  <Period>
    <AdaptationSet mimeType="video/mp4" segmentAlignment="true">
      <SegmentTemplate timescale="${TIMESCALE}" duration="${seconds * TIMESCALE}" startNumber="1" initialization="${name}-init.mp4" media="${name}-$Number$.mp4"/>
      <Representation id="1" codecs="${CODEC}" width="${video.width}" height="${video.height}" bandwidth="${bandwidth}"/>
    </AdaptationSet>
  </Period>
</MPD>
`;
  const hls = [
    ...["#EXTM3U", "#EXT-X-VERSION:7", `#EXT-X-TARGETDURATION:${Math.ceil(seconds)}`, "#EXT-X-PLAYLIST-TYPE:VOD"],
    `#EXT-X-MAP:URI="${name}-init.mp4"`,
    ...segments.flatMap(([file]) => [`#EXTINF:${seconds},`, file]),
    "#EXT-X-ENDLIST\n",
  ].join("\n");
  return [
    [`${name}.mpd`, Buffer.from(dash)],
    [`${name}.m3u8`, Buffer.from(hls)],
    [`${name}-init.mp4`, initialization(video)],
    ...segments,
  ];
}
