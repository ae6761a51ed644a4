/*
 * Reads the application's settings into `root.settings` and sends changes to a channel's settings.
 * Reading reports a failure in its result instead of throwing; an update is not awaited, and its
 * failure is only logged.
 */
import { path } from '#shared/path.ts';
import type { JoinScope } from '../boundary.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { AppSettingsRecord, ChannelSettings } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import { readRequest, updateRequest } from './ChatHttp.ts';
import { fireAndForget } from './fireAndForget.ts';
import { isStale, traceOf } from './scope.ts';

/** Loads the application's settings. No settings come for a join that is over, or, with the error, after a failure. */
export async function getSettings(
  root: Root,
  appId: string,
  scope: JoinScope | null,
): Promise<{ settings?: AppSettingsRecord; error?: unknown }> {
  try {
    const settings = await readRequest<AppSettingsRecord>(
      path`applications/${appId}/settings`,
      undefined,
      traceOf(root, scope),
    );
    // An empty object, with neither settings nor error, tells the caller that the join is over,
    // not that the request failed.
    if (isStale(root, scope)) return {};
    root.settings.setAll(settings);
    return { settings };
  } catch (error) {
    if (isStale(root, scope)) return {};
    chatLogger.error('Failed to get settings', { case: 'getSettings', error, appId, ...scope });
    // Only a join is scheduled to begin again; a call with a null scope just gets the error back.
    if (scope) root.scheduleJoinReset(scope);
    return { error };
  }
}

/** Settings of one channel. */
export function updateSettings(channelId: string, settings: ChannelSettings) {
  const request = updateRequest(path`channels/${channelId}/settings`, settings);
  fireAndForget(request, 'Failed to update settings', { case: 'updateSettings' });
}
