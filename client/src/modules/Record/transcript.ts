/** A passage of a transcription. */
export interface TranscriptSegment {
  /** In seconds from the start of the record. */
  start: number;
  end: number;
  /** With a name in the encoding of addresses. */
  speaker: { name: string };
  text: string;
}

/** The bytes of the segments' JSON text. The service packs them and sends the pack as Base64 text. */
export async function unpackSegments(base64: string): Promise<Uint8Array<ArrayBuffer>> {
  const packed = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
  if (packed[0] !== 0x1f || packed[1] !== 0x8b) return packed;
  const unpacked = new Blob([packed]).stream().pipeThrough(new DecompressionStream('gzip'));
  return new Uint8Array(await new Response(unpacked).arrayBuffer());
}

export function readSegments(json: Uint8Array): TranscriptSegment[] {
  return JSON.parse(new TextDecoder().decode(json));
}

/** A WebVTT document that names who speaks. */
export function toSubtitles(segments: readonly TranscriptSegment[]): string {
  const cues = segments.map(({ start, end, speaker, text }) => {
    const spoken = `[${decodeURIComponent(speaker.name)}] ${text}`;
    return `${toTimestamp(start)} --> ${toTimestamp(end)}\n${toCueText(spoken)}\n`;
  });
  return ['WEBVTT\n', ...cues].join('\n');
}

/** An empty line would end the cue, and an angle bracket would begin a tag. */
const toCueText = (text: string) =>
  text
    .replace(/\s*[\r\n]+\s*/g, '\n')
    .trim()
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;');

function toTimestamp(seconds: number): string {
  const total = Math.round(seconds * 1000);
  return `${pad(total / 3_600_000)}:${pad((total / 60_000) % 60)}:${pad((total / 1000) % 60)}.${pad(total % 1000, 3)}`;
}

const pad = (value: number, length = 2) => String(Math.floor(value)).padStart(length, '0');
