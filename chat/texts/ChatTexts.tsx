import { createContext, useContext, useMemo } from 'react';
import type { ChatLanguage } from '../boundary.ts';
import { type ChatTextKey, chatTextsEn } from './en.ts';
import { type ChatTextValues, formatChatText } from './formatChatText.ts';
import { chatTextsRu } from './ru.ts';

const chatTexts = { en: chatTextsEn, ru: chatTextsRu };

/** The language of everything inside it: `<ChatLanguageContext value="ru">`. */
export const ChatLanguageContext = createContext<ChatLanguage>('en');

export type ChatTexts = ReturnType<typeof useChatTexts>;

/** `t` gives the text of a key. */
export function useChatTexts() {
  const asked = useContext(ChatLanguageContext);
  return useMemo(() => {
    // The back end may name a language for its user that the chat doesn't speak.
    const language = Object.hasOwn(chatTexts, asked) ? asked : 'en';
    const t = (key: ChatTextKey, values?: ChatTextValues) => formatChatText(chatTexts[language][key], language, values);
    return { t, language };
  }, [asked]);
}
