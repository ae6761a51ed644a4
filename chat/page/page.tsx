import '#shared/missingMethods.ts';
import { reaction } from 'mobx';
import { createRoot } from 'react-dom/client';
import { refuseStrayDrops } from '#shared/page.ts';
import { getSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { chatHttp } from '../api/ChatHttp.ts';
import { ChatEvent, type ChatEventRecord } from '../boundary.ts';
import { chatRoot } from '../models/Root.ts';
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

// Whoever has signed in is still the same person after a reload.
const tokenKey = `chat-token-${dataset.appId}`;
const tokenOfBefore = getSessionStorageItem<string>(tokenKey) ?? '';
chatHttp.userToken = tokenOfBefore;
reaction(
  () => chatRoot.auth.accessToken,
  (token) => setSessionStorageItem(tokenKey, token),
);

refuseStrayDrops();
createRoot(element).render(
  dataset.appId && dataset.channelId ? (
    <ROZivu isVisible showCloseButton={false} theme={theme} lang={lang} onEvent={handleEvent} />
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
function handleEvent({ event, data }: ChatEventRecord) {
  if (event === ChatEvent.ChatLog && data?.level === 'error') console.error(data.message, data.meta);
  const isRefused = event === ChatEvent.ChatInitError && (data?.error as { status?: number })?.status === 401;
  // The sign-in of before holds no longer: they are asked again. A new one that is refused would be so for ever.
  if (isRefused && chatHttp.userToken === tokenOfBefore) chatRoot.auth.setAccessToken('');
}
