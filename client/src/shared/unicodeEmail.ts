/** The address as people write it: a domain in Punycode gets its own letters back. */
export function toUnicodeEmail(email: string): string {
  // The last `@` separates the domain, since the part before it may contain others.
  const at = email.lastIndexOf('@');
  if (at === -1 || at === email.length - 1) return email;
  try {
    const labels = email.slice(at + 1).split('.');
    return email.slice(0, at + 1) + labels.map(decodeLabel).join('.');
  } catch {
    // One label that can't be decoded leaves the whole address as it was, never half converted.
    return email;
  }
}

const decodeLabel = (label: string) => (/^xn--/i.test(label) ? decodePunycodeLabel(label.slice(4)) : label);

/** One label of a domain, without its "xn--" (RFC 3492). */
export function decodePunycodeLabel(label: string): string {
  if (!label) throw new RangeError('Empty punycode label');
  // What precedes the last hyphen is plain ASCII and is copied: "mnchen" in "mnchen-3ya". The rest
  // encodes where the other characters go.
  const delimiter = Math.max(label.lastIndexOf('-'), 0);
  const output = Array.from({ length: delimiter }, (_, at) => label.charCodeAt(at));
  if (output.some((code) => code >= 128)) throw new RangeError('Non-basic code point in punycode label');

  let position = delimiter > 0 ? delimiter + 1 : 0;
  let code = 128;
  let bias = 72;
  let index = 0;
  while (position < label.length) {
    const before = index;
    let weight = 1;
    // Reads one number of variable length, lowest digit first; a digit below its threshold ends
    // it. "3ya" has the digits 29, 24 and 0: 29 + 24 × 35 = 869.
    for (let k = base; ; k += base) {
      const digit = digitOf(label.charCodeAt(position++));
      // Checked before adding, so that `index` never exceeds the limit.
      if (digit > Math.floor((limit - index) / weight)) throw new RangeError('Invalid punycode input');
      index += digit * weight;
      const threshold = Math.min(Math.max(k - bias, tMin), tMax);
      if (digit < threshold) break;
      if (weight > Math.floor(limit / (base - threshold))) throw new RangeError('Punycode overflow');
      weight *= base - threshold;
    }
    const length = output.length + 1;
    bias = adapt(index - before, length, before === 0);
    if (Math.floor(index / length) > limit - code) throw new RangeError('Punycode overflow');
    // The number holds both character and place. With 869 and a new length of 7, the quotient 124
    // gives 128 + 124 = 252, "ü", and the remainder 1 puts it behind the "m".
    code += Math.floor(index / length);
    index %= length;
    // Moves on behind the inserted character, where the next number starts counting.
    output.splice(index++, 0, code);
  }
  return String.fromCodePoint(...output);
}

const [base, tMin, tMax, skew, damp, limit] = [36, 1, 26, 38, 700, 2_147_483_647];

/** Letters are 0 to 25, the ten figures follow them. Behind the end of the text there is no code. */
function digitOf(code: number): number {
  // Past the end `charCodeAt` gives NaN, which becomes the character 0 and fails below; this is
  // how a label that is cut short is noticed.
  const character = String.fromCharCode(code);
  if (/^[a-z]$/i.test(character)) return Number.parseInt(character, 36) - 10;
  if (/^\d$/.test(character)) return Number(character) + 26;
  throw new RangeError('Invalid punycode input');
}

/**
 * Fits the thresholds to the size of the last number, so that similar ones take few digits. The
 * first is damped more: 869 / 700 gives 1, and the bias becomes 0.
 */
function adapt(delta: number, length: number, isFirst: boolean): number {
  let rest = Math.floor(delta / (isFirst ? damp : 2));
  rest += Math.floor(rest / length);
  let k = 0;
  for (; rest > ((base - tMin) * tMax) / 2; k += base) rest = Math.floor(rest / (base - tMin));
  return k + Math.floor(((base - tMin + 1) * rest) / (rest + skew));
}
