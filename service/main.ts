import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import type { CreateModule, Route, ServiceModule } from './http/module.ts';
import { assets } from './modules/assets.ts';
import { auth } from './modules/auth.ts';
import { boards } from './outside/boards.ts';
import { breakoutRooms } from './modules/breakoutRooms.ts';
import { callContent } from './modules/callContent.ts';
import { captcha } from './outside/captcha.ts';
import { chat } from './modules/chat.ts';
import { common } from './modules/common.ts';
import { health } from './modules/health.ts';
import { hostedPages } from './modules/hostedPages.ts';
import { joining } from './modules/joining.ts';
import { moderation } from './modules/moderation.ts';
import { payments } from './modules/payments.ts';
import { playbacks } from './modules/playbacks.ts';
import { polls } from './modules/polls.ts';
import { quickCall } from './modules/quickCall.ts';
import { realtime } from './modules/realtime.ts';
import { realtimeFallbacks } from './modules/realtimeFallbacks.ts';
import { records } from './modules/records.ts';
import { remoteSessions } from './modules/remoteSessions.ts';
import { rooms } from './modules/rooms.ts';
import { signInPage } from './modules/signInPage.ts';
import { spaces } from './modules/spaces.ts';
import { statistics } from './modules/statistics.ts';
import { supportChat } from './outside/supportChat.ts';
import { telemetry } from './modules/telemetry.ts';
import { users } from './modules/users.ts';
import { videoPlatform } from './outside/videoPlatform.ts';
import { waitingRoom } from './modules/waitingRoom.ts';
import { createPages } from './http/pages.ts';
import { addressOf, createRequestListener } from './http/requests.ts';
import { createSeededHosted, owner } from './state/seed.ts';
import { Steering } from './http/steering.ts';

/** Every capability of the service. */
const createModules: CreateModule[] = [
  auth,
  health,
  hostedPages,
  realtime,
  realtimeFallbacks,
  telemetry,
  assets,
  boards,
  breakoutRooms,
  callContent,
  captcha,
  chat,
  common,
  joining,
  moderation,
  payments,
  playbacks,
  polls,
  quickCall,
  records,
  remoteSessions,
  rooms,
  signInPage,
  spaces,
  statistics,
  supportChat,
  users,
  videoPlatform,
  waitingRoom,
];

export interface ServiceOptions {
  /** 0 takes a free one. */
  port: number;
  /** The directory of the built client. */
  clientDirectory: string;
  /** Opens the control API for tests. */
  isSteered?: boolean;
  /** Settings of the client that differ from its defaults. */
  settings?: object;
  /** A Chromium, Chrome or Edge that films calls when they are recorded. Without it every record is the same clip. */
  browser?: string;
}

/** The local stand-in of the hosted service, at one address of this machine: API, channels, files and the client. */
export async function startService({ port, clientDirectory, isSteered, settings = {}, browser }: ServiceOptions) {
  // The client's id and secret, which the build of the client takes from the same file.
  process.loadEnvFile();
  const hosted = createSeededHosted();
  hosted.browser = browser;
  const steering = isSteered ? new Steering() : undefined;
  const modules: ServiceModule[] = [hosted.media, ...createModules.map((create) => create(hosted))];
  if (steering) modules.push(steering);

  const server = createServer(
    createRequestListener({
      routes: [...(steering ? [controlRoute(modules)] : []), ...modules.flatMap(({ routes = [] }) => routes)],
      tokens: hosted.tokens,
      findFile: createPages(clientDirectory, settings),
      intercept: steering && ((...request) => steering.intercept(...request)),
      lateMs: Number(process.env.LATE ?? 0),
    }),
  );

  const sockets = new Map(modules.flatMap((module) => Object.entries(module.sockets ?? {})));
  const upgrader = new WebSocketServer({ noServer: true });
  server.on('upgrade', (request, socket, head) => {
    // Without listeners an odd frame or a line that breaks would end the whole process.
    socket.on('error', () => socket.destroy());
    const accept = sockets.get(addressOf(request)?.pathname ?? '');
    if (!accept) return void socket.end('HTTP/1.1 404 Not Found\r\n\r\n', () => socket.destroy());
    upgrader.handleUpgrade(request, socket, head, (webSocket) => {
      webSocket.on('error', () => webSocket.terminate());
      accept(webSocket, request);
    });
  });

  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, '127.0.0.1', resolve);
  });

  return {
    origin: `http://localhost:${(server.address() as AddressInfo).port}`,
    hosted,
    owner,
    async close() {
      await Promise.all(modules.map(async (module) => module.close?.()));
      for (const webSocket of upgrader.clients) webSocket.terminate();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
    },
  };
}

function controlRoute(modules: ServiceModule[]): Route {
  const commands = new Map(modules.flatMap(({ control = {} }) => Object.entries(control)));
  return {
    method: 'POST',
    path: '/control/:name',
    async handle({ params, body }) {
      const command = commands.get(params.name ?? '');
      if (!command) return { status: 404, body: { code: 'not_found' } };
      return { body: (await command(body as never)) ?? {} };
    },
  };
}
