import type { WebhookApi } from '../Api/families/WebhookApi.ts';

/** A space's webhook. */
export class WebHookStore {
  constructor(
    readonly api: WebhookApi,
  ) {}
}
