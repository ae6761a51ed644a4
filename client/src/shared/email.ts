import { settings } from '../settings.ts';

export const isValidEmail = (text: string) => /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text);

/** Whether the service made the address up, for an account without a person behind it. */
export function isAnonymousEmail(email: string): boolean {
  const [name = '', domain] = email.split('@');
  return domain === settings.anonymousAccountDomain && /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}$/i.test(name);
}
