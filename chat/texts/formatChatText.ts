export type ChatTextValues = Readonly<Record<string, string | number>>;

/**
 * Fills a text's placeholders: `{name}` with the value of that name, `{name, plural, =1 {# word} other {# words}}` with
 * the form for the number: that of exactly this number first, then the language's own.
 */
export function formatChatText(text: string, language: string, values: ChatTextValues = {}): string {
  return text.replace(placeholder, (_, name: string, forms?: string) => {
    const value = values[name] ?? '';
    if (!forms) return String(value);
    const byNumber = new Map(Array.from(forms.matchAll(form), ([, selector, text]) => [selector, text]));
    const category = new Intl.PluralRules(language).select(Number(value));
    const chosen = byNumber.get(`=${value}`) ?? byNumber.get(category) ?? byNumber.get('other') ?? '';
    return chosen.replaceAll('#', String(value));
  });
}

const placeholder = /\{(\w+)(?:, plural,((?:\s*=?\w+ \{[^{}]*\})+))?\}/g;
const form = /(=?\w+) \{([^{}]*)\}/g;
