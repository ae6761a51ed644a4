/** What travels between a page and the host as text: JSON, and beside it dates, errors and `undefined`. */

const mark = '$host';

export function encode(value: unknown): string {
  return JSON.stringify(value, function (this: Record<string, unknown>, key, json) {
    const original = this[key];
    if (original === undefined) return { [mark]: 'undefined' };
    if (original instanceof Date) return { [mark]: 'date', time: original.getTime() };
    if (original instanceof Error) return { [mark]: 'error', message: original.message };
    return json;
  });
}

export function decode(text: string): any {
  return JSON.parse(text, (_, value) => {
    switch (value?.[mark]) {
      case 'undefined':
        return undefined;
      case 'date':
        return new Date(value.time);
      case 'error':
        return new Error(value.message);
      default:
        return value;
    }
  });
}

/** The function that the host puts into the page for the bridge script, which takes it away from the page at once. */
export const bindingName = 'sendToHost';

/** The event through which the host reaches the bridge script. */
export const messageEvent = 'host-message';

/** Set before the bridge script, inside its own scope. */
export const pageOriginName = 'hostPageOrigin';

export type FromPage = { id?: number; channel: string; values: unknown[] };
export type ToPage = { channel: string; values: unknown[] } | { id: number; value?: unknown; failure?: string };
