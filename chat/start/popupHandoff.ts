import { getLocalStorageItem, removeLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { ChatRoute } from '../models/UI.ts';

/** What the chat in the room's page leaves for the chat in the window that it is about to open. */
export interface ChatPopupHandoff {
  route: string;
  directChatStartDateISOString: string | null;
}

const key = 'chat_popup_handoff';
const lifetimeMs = 15_000;

/** Without a route there is nothing to hand over, and an older record goes. */
export function writeChatPopupHandoff(handoff?: ChatPopupHandoff) {
  if (!handoff?.route) return removeLocalStorageItem(key);
  setLocalStorageItem(key, { ...handoff, ts: Date.now() });
}

/** Works once: the record is gone afterwards, whatever it held. */
export function takeChatPopupHandoff(): ChatPopupHandoff | undefined {
  const record = getLocalStorageItem<Partial<ChatPopupHandoff & { ts: number }>>(key);
  removeLocalStorageItem(key);
  if (typeof record?.route !== 'string' || typeof record.ts !== 'number') return undefined;
  const age = Date.now() - record.ts;
  if (age < 0 || age > lifetimeMs) return undefined;
  return { route: record.route, directChatStartDateISOString: record.directChatStartDateISOString ?? null };
}

export const isDirectHandoff = (handoff: ChatPopupHandoff | undefined) => handoff?.route === ChatRoute.Direct;
