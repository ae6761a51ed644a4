export const MIN_NAME_LENGTH = 2;
export const MAX_NAME_LENGTH = 100;

/** What is wrong with a name, or null. Without a name people join under the default one, unless a name is required. */
export function checkUserName(text: string, isRequired: boolean): 'required' | 'short' | 'long' | null {
  const name = text.trim();
  if (text.length > MAX_NAME_LENGTH) return 'long';
  if (text.length === 1 || name.length === 1) return 'short';
  return isRequired && !name ? 'required' : null;
}
