export type TextValues = Record<string, unknown>;

/**
 * Puts values in the places that a text names (`{{name}}`, blanks around the name allowed) in one pass, so that nothing
 * in a value is ever read as a placeholder itself. A place without a value shows nothing.
 */
export function fillPlaceholders(text: string, values: TextValues): string {
  return text.replace(/\{\{\s*([^{}\s]+)\s*\}\}/g, (_, name: string) => {
    const value = Object.hasOwn(values, name) ? values[name] : undefined;
    return value === undefined || value === null ? '' : String(value);
  });
}

/**
 * How i18next reads our texts, in place of its own rules: a `count` never picks another key, texts call no other texts,
 * and what people typed is shown as they typed it. An i18next with the same tables elsewhere uses it too.
 */
export const textFormat = {
  type: 'i18nFormat',
  handleAsObject: true,
  addLookupKeys(keys: string[], key: string, _language: string, _namespace: string, values: TextValues) {
    if (typeof values.context === 'string' && values.context) keys.push(`${key}_${values.context}`);
  },
  parse(
    text: unknown,
    values: TextValues,
    _language: string,
    _namespace: string,
    _key: string,
    { resolved }: { resolved?: { res?: unknown } },
  ) {
    // Without a text in the tables this is the caller's own text or key, which has no places to fill.
    const isOurText = resolved?.res !== undefined;
    if (!isOurText || typeof text !== 'string' || values.skipInterpolation) return text;
    return fillPlaceholders(text, values);
  },
} as const;
