import type { CreateModule } from '../http/module.ts';

/** Clients ask for it to learn whether the network is up. */
export const health: CreateModule = () => ({
  routes: [{ method: 'GET', path: '/v1/health', handle: () => ({ body: { status: 'ok' } }) }],
});
