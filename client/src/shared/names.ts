import { MAX_PARTICIPANT_NAME_LENGTH } from './constants.ts';

/** Up to two letters that stand for a person without a picture. A name that starts with an emoji keeps that alone. */
export function getInitials(name: string): string {
  if (!name) return name;

  const letters = name.split(/\s+/).filter(Boolean).slice(0, 2).map(firstGrapheme);
  if (letters.some((letter) => /\p{Extended_Pictographic}|\p{Regional_Indicator}/u.test(letter))) return letters[0]!;
  return letters.join('').toUpperCase();
}

/** The name, as long as a participant's may be. Half an emoji at its end would be no text. */
export function cutParticipantName(name: string): string {
  return name.slice(0, MAX_PARTICIPANT_NAME_LENGTH).replace(/[\uD800-\uDBFF]$/, '');
}

/** A colour of the palette; names of the same length share one. */
export function pickColor(palette: readonly string[], text: string | null | undefined): string {
  if (!text || palette.length === 0) return '#fff';
  return palette[text.length <= palette.length ? text.length - 1 : text.length % palette.length]!;
}

/** A random light colour. */
export function randomColor(): string {
  return `#${[1, 2, 3].map(() => randomNumber(96, 255).toString(16)).join('')}`;
}

/** A random whole number; both ends are possible. */
export function randomNumber(min: number, max: number): number {
  return min + Math.floor(Math.random() * (max - min + 1));
}

export function capitalize(text: string | null | undefined): string {
  return text ? text[0]!.toUpperCase() + text.slice(1) : '';
}

/** Whether the first text, which may be typed with blanks around it, says something other than the second. */
export function isChangedIgnoringCase(typed: string | null | undefined, known: string | null | undefined): boolean {
  return Boolean(typed) && typed!.toLowerCase().trim() !== known?.toLowerCase();
}

/** The phone, or an empty text for a country code with nothing behind it. */
export function getValidPhone(text: string | null | undefined): string {
  return text && text.length > 4 ? text : '';
}

export function compareByPeerId(a: { peerId: string }, b: { peerId: string }): number {
  return a.peerId.localeCompare(b.peerId);
}

/** Made once: every tile asks, and making one takes longer than the answer. Older browsers have none. */
const segmenter = 'Segmenter' in Intl ? new Intl.Segmenter() : null;

function firstGrapheme(word: string): string {
  const [first] = segmenter ? segmenter.segment(word) : [{ segment: [...word][0]! }];
  return first!.segment;
}
