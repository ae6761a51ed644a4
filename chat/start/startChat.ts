/*
 * Takes what the client or the page's own element has given, puts it into the root and loads the
 * application's settings. The shell stays hidden until those settings have come; missing
 * parameters or failed settings are told to the join observer instead. Each start has a join scope
 * of its own, and a start whose scope is no longer active stops after the wait without touching
 * the shell.
 */
import { runInAction } from 'mobx';
import { settings as buildSettings } from '../../client/src/settings.ts';
import { chatHttp } from '../api/ChatHttp.ts';
import { getSettings } from '../api/settings.ts';
import { ChatEvent, type ROZivuProps } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Root } from '../models/Root.ts';
import { PollsController } from '../polls/PollsController.ts';
import { readChatAttributes } from './readChatAttributes.ts';

/** Begins anew with what the client has given, and shows the shell once the application's settings are there. */
export async function startChat(root: Root, props: ROZivuProps, setIsShellShown: (isShown: boolean) => void) {
  setIsShellShown(false);
  const scope = root.createJoinScope(props.chatJoinAttemptId);
  root.init();
  root.beginJoinAttempt(scope);
  const { joinObserver } = root.chat;

  const { channelIdFromAttr, appIdFromAttr, apiUrlFromAttr } = readChatAttributes();
  // The page's attributes win over the props: data-app-id "a" with props.appId "b" gives "a". An
  // attribute that is there but empty wins too, and is then reported as missing.
  const appId = appIdFromAttr ?? props.appId;
  const apiUrl = apiUrlFromAttr ?? props.apiUrl ?? buildSettings.chatApiUrl;
  const channelId = channelIdFromAttr ?? props.channelId;
  const userToken = props.userToken ?? chatHttp.userToken;
  // On a page of its own the chat signs people in by itself.
  const isTokenMissing = !userToken && !appIdFromAttr;
  if (!appId || !apiUrl || isTokenMissing || !channelId) {
    // Parameters that are present leave false here, which the filter drops. With only a token and
    // an API url the message reads "No app id, No channel id".
    const missing = [
      !appId && 'No app id',
      !apiUrl && 'No API url',
      isTokenMissing && 'No user token',
      !channelId && 'No channel id',
    ];
    return joinObserver.initParamsFailed(missing.filter(Boolean).join(', '));
  }

  // The address and the token have to be in place before getSettings sends its request.
  chatHttp.baseUrl = apiUrl;
  takeProps(root, props, { appId, channelId, userToken });

  const place = { appId, channelExternalId: channelId };
  const startedAt = Date.now();
  joinObserver.settingsFetchStarted(place);
  const { settings, error } = await getSettings(root, appId, scope);
  // Another start may have begun during the wait; the shell and the reports are then its business.
  if (!root.isActiveJoinAttempt(scope)) return;
  if (!settings) return joinObserver.settingsFetchFailed({ startedAt, ...place, error });
  joinObserver.settingsFetchSucceeded({ startedAt, ...place });

  setIsShellShown(true);
  handOverPolls(root, props);
  emitChatEvent(ChatEvent.ChatLoaded);
  const { chatVisualState = 'hidden' } = props;
  chatLogger.info('Chat shell initialized', { appId, channelId, settings, chatVisualState });
  root.ui.setChatVisualState(chatVisualState);
}

function takeProps(
  { ui, auth, begunTalk, chat, settings }: Root,
  props: ROZivuProps,
  { appId, channelId, userToken }: { appId: string; channelId: string; userToken: string },
) {
  // One action, so that MobX reactions run after the last value is set and don't see, say, the new
  // channel with the old token.
  runInAction(() => {
    ui.setChannelId(channelId);
    // A channel without a parent counts as its own parent.
    ui.setParentChannelId(props.parentChannelId ?? channelId);
    ui.setIsVisible(props.isVisible ?? false);
    auth.setAccessToken(userToken);
    auth.setAppId(appId);
    settings.setHostFlags(props);
    chat.setClientUniqueId(props.clientUniqueId);
    chat.setExcludedLinkPatterns(props.excludedLinkPatterns ?? []);
    if (props.hostEventBus) {
      chat.setHostEventBus(props.hostEventBus);
      begunTalk.listen(props.hostEventBus);
    }
    if (props.directChatStartDateISOString) chat.setDirectChatStartDateISOString(props.directChatStartDateISOString);
    chat.setTabId(props.tabId);
  });
}

/** Only the newest controller hears of polls. */
function handOverPolls(root: Root, { pollsInitCallback, useLegacyPolls }: ROZivuProps) {
  // Without a callback nobody would receive a new controller, so the one on the root is left as it
  // is.
  if (!pollsInitCallback) return;
  // The old controller is disposed of before the new one takes its place, so two don't serve the
  // same root.
  root.pollsController?.dispose();
  root.pollsController = new PollsController({ root });
  pollsInitCallback(root.pollsController);
  if (!useLegacyPolls) runInAction(() => (root.hasHostPollsUI = true));
}
