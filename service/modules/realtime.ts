/*
 * Forwards socket connections on one path and the control calls to the realtime object of the
 * hosted state, which closes together with the module.
 */
import type { CreateModule } from '../http/module.ts';

export const realtime: CreateModule = ({ realtime }) => ({
  sockets: { '/connection/websocket': (socket) => realtime.accept(socket) },
  control: {
    publish: ({ channel, data }: { channel: string; data: unknown }) => realtime.publish(channel, data),
    loseRealtime: ({ user }: { user?: string }) => realtime.lose(user),
    disconnectRealtime: ({ user }: { user: string }) => realtime.disconnect(user),
  },
  close: () => realtime.close(),
});
