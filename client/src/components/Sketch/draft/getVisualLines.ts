const LINE_TOP_TOLERANCE = 0.5;

/** The lines in which an element shows its text; null when it can't be measured. */
export function getVisualLines(text: string, element: Element): string[] | null {
  const node = element.firstChild;
  if (!(node instanceof Text)) return null;

  const lines = [''];
  const range = document.createRange();
  let lineTop: number | undefined;
  let offset = 0;
  // By whole characters: half an emoji has no place of its own.
  for (const character of text) {
    const start = offset;
    offset += character.length;
    if (character === '\n') {
      lines.push('');
      lineTop = undefined;
      continue;
    }
    range.setStart(node, start);
    range.setEnd(node, offset);
    // In Safari the first character of a line also has an empty box, at the end of the line before.
    const { top } = [...range.getClientRects()].at(-1) ?? range.getBoundingClientRect();
    if (!Number.isFinite(top)) return null;
    if (lineTop !== undefined && Math.abs(top - lineTop) > LINE_TOP_TOLERANCE) lines.push('');
    lineTop = top;
    lines[lines.length - 1] += character;
  }
  return lines;
}
