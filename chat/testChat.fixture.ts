import { expect, vi } from 'vitest';
import { WebSocket } from 'ws';
import type { ChatEventRecord, ROZivuProps } from './boundary.ts';
import type { startTestService } from '../service/testService.ts';

type Service = Awaited<ReturnType<typeof startTestService>>;

/** A busy machine may take its time; what holds is seen at once all the same. */
export const eventually = <Result>(look: () => Result) => vi.waitFor(look, 15_000);

/**
 * Somebody's chat of the room "demo", as on a page of its own: with a root, a bus and a way to the service that nobody
 * else shares. `events` is what the client would hear.
 */
export async function openChat(
  service: Service,
  displayName: string,
  { isOwner = false, alias = 'demo', ...props }: Visit = {},
) {
  const room = service.hosted.roomByAlias(alias)!;
  const { access_token } = (await service.grant('client_credentials')).body;
  const headers = isOwner ? service.ownerHeader() : { authorization: `Bearer ${access_token}` };
  const { body } = await service.call('POST', '/v1/users/me/chat-token', { roomId: room.id, displayName }, headers);

  vi.stubGlobal('WebSocket', WebSocket);
  vi.resetModules();
  const modules = {
    ...(await import('./models/Root.ts')),
    ...(await import('./start/startChat.ts')),
    ...(await import('./start/connectChat.ts')),
    ...(await import('./api/channels.ts')),
    ...(await import('./api/messages.ts')),
    ...(await import('./api/users.ts')),
    ...(await import('./api/settings.ts')),
    ...(await import('./chatEvents.ts')),
    ...(await import('./users/openDirectWithUser.ts')),
  };
  const { chatRoot: root, startChat, connectChat, chatEventEmitter } = modules;
  const events: ChatEventRecord[] = [];
  chatEventEmitter.on('app', (record) => events.push(record));

  let stop: (() => void) | undefined;
  const isReady = vi.fn();
  /** Without the connection and what comes with it. */
  const begin = () => {
    const apiUrl = `${service.origin}/v1/chat`;
    const place = { appId: room.appId, apiUrl, channelId: room.id, userToken: body.userToken, isVisible: true };
    return startChat(root, { ...place, ...props }, () => {});
  };
  const start = async () => {
    stop?.();
    await begin();
    isReady.mockClear();
    stop = connectChat(root, isReady);
    await eventually(() => expect(isReady).toHaveBeenCalled());
    showCurrentChannel();
  };
  /** What the screens do: they read the route and show the channel. */
  const showCurrentChannel = () => {
    root.ui.setParams({ id: root.ui.route.split('/')[1]! });
    const { completed, scope } = root.chat.joinObserver.channelRendered(root.currentChannel!);
    if (completed) root.completeJoinAttempt(scope);
  };
  await start();

  return {
    ...modules,
    root,
    events,
    begin,
    start,
    get channel() {
      return root.currentChannel!;
    },
    async say(text: string) {
      const sent = await modules.sendMessage(root, root.currentChannel!.id, text);
      return sent === 'command' ? undefined : sent;
    },
    texts: () => root.currentChannel!.sortedMessages.map(({ text }) => text),
    logged: (message: string) => events.filter(({ data }) => (data as { message?: string })?.message === message),
    close() {
      stop?.();
      root.init();
      root.chat.dispose();
    },
  };
}

interface Visit extends ROZivuProps {
  isOwner?: boolean;
  /** Of another room. */
  alias?: string;
}
