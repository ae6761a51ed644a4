import '#shared/missingMethods.ts';
import { createRoot } from 'react-dom/client';
import { ChatEvent, type ChatEventRecord } from '../boundary.ts';
import ROZivu from '../ROZivu.tsx';
import { ChatLanguageContext, useChatTexts } from '../texts/ChatTexts.tsx';
import './page.css';

// The chat on a page of its own, which lets people in by itself: `/chat.html?app=<id>&channel=<external id>`.

const element = document.getElementById('vortaxel-chat')!;
const { dataset } = element;
const query = new URLSearchParams(location.search);
dataset.appId ??= query.get('app') ?? '';
dataset.channelId ??= query.get('channel') ?? '';
const theme = matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
const lang = navigator.language.startsWith('ru') ? 'ru' : 'en';

createRoot(element).render(
  dataset.appId && dataset.channelId ? (
    <ROZivu isVisible showCloseButton={false} theme={theme} lang={lang} onEvent={logTrouble} />
  ) : (
    <ChatLanguageContext value={lang}>
      <NoChat />
    </ChatLanguageContext>
  ),
);

function NoChat() {
  return <p>{useChatTexts().t('globalError')}</p>;
}

/** Nobody else listens here. */
function logTrouble({ event, data }: ChatEventRecord) {
  if (event === ChatEvent.ChatLog && data?.level === 'error') console.error(data.message, data.meta);
}
