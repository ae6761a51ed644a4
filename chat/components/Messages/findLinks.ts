export interface Link {
  /** As it was written. */
  text: string;
  address: string;
}

/** Cuts a text into plain pieces and links: web addresses and e-mail addresses. Nothing else ever becomes a link. */
export function findLinks(text: string): (string | Link)[] {
  const pieces: (string | Link)[] = [];
  let end = 0;
  for (const { 0: found, index } of text.matchAll(candidate)) {
    const link = toLink(withoutTail(found));
    if (!link) continue;
    if (index > end) pieces.push(text.slice(end, index));
    pieces.push(link);
    end = index + link.text.length;
  }
  if (end < text.length) pieces.push(text.slice(end));
  return pieces;
}

const candidate = /https?:\/\/[^\s<>"]+|www\.[^\s<>"]+|[\w.+-]{1,64}@[\p{L}\p{N}-]+(?:\.[\p{L}\p{N}-]+)+/giu;

function toLink(text: string): Link | undefined {
  const isMail = !/^(https?:\/\/|www\.)/i.test(text);
  const address = isMail ? `mailto:${text}` : /^www\./i.test(text) ? `https://${text}` : text;
  return URL.canParse(address) ? { text, address } : undefined;
}

/** The end of the sentence is not part of the address, nor is a bracket that was opened before it. */
function withoutTail(text: string): string {
  const count = (letter: string) => text.split(letter).length;
  const unopened = Object.fromEntries(brackets.map(([open, close]) => [close, count(close) - count(open)]));
  let end = text.length;
  while (end > 0) {
    const letter = text[end - 1]!;
    if ((unopened[letter] ?? 0) > 0) unopened[letter]! -= 1;
    else if (!punctuation.includes(letter)) break;
    end -= 1;
  }
  return text.slice(0, end);
}

const brackets = [
  ['(', ')'],
  ['[', ']'],
  ['{', '}'],
] as const;
const punctuation = ".,:;!?'»”’…*";
