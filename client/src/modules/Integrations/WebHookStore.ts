import type { WebHookApi } from '../Api/families/WebHookApi.ts';

/** A space's webhook. */
export class WebHookStore {
  constructor(
    readonly api: WebHookApi,
  ) {}
}
