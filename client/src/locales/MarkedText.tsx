import type { ReactNode } from 'react';
import { fillPlaceholders, type TextValues } from './textFormat.ts';
import type { CheckedKey } from './textKeys.ts';
import { useTranslation } from './useTranslation.ts';

interface Props<Key extends string> {
  /** A key, or a finished text. */
  text: CheckedKey<Key>;
  /** Draws `<0>…</0>`, given the words between the tags. */
  slot: (words: string) => ReactNode;
  values?: TextValues;
}

/**
 * A text with one marked piece, such as a link in the middle of a sentence:
 * `<MarkedText text="auth.readAndAgreeTOS" slot={(words) => <a href={address}>{words}</a>} />`.
 *
 * Only the slot's own tags are markup, everything else is shown as it stands. A value may bring the slot:
 * ``values={{ email: `<0>${email}</0>` }}``.
 */
export function MarkedText<Key extends string>({ text, slot, values = {} }: Props<Key>) {
  const { t } = useTranslation();
  const template = t<string>(text, { skipInterpolation: true });
  const fill = (piece: string) => (template === text ? piece : fillPlaceholders(piece, values));

  // A text's own slot is found before the values are in, so that no value can move it.
  const pieces = splitAtSlot(template)?.map(fill) ?? splitAtSlot(fill(template));
  if (!pieces) return fill(template);

  const [before, inside = '', after] = pieces;
  return (
    <>
      {before}
      {slot(inside)}
      {after}
    </>
  );
}

/** From the first opening tag to the last closing one: what stands between is text, even when it looks like a tag. */
function splitAtSlot(text: string) {
  return /^(.*?)<0>(.*)<\/0>(.*)$/s.exec(text)?.slice(1);
}
