import { joinChannelByExternalId } from '../api/channels.ts';
import type { JoinScope } from '../boundary.ts';
import type { Root } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { isDirectHandoff, takeChatPopupHandoff } from './popupHandoff.ts';

/** Opens the client's channel; in a window of its own the direct conversations, if those were on the screen before. */
export async function openInitialRoute(root: Root, scope: JoinScope | null = null) {
  const { chat, ui, settings } = root;
  const handoff = takeChatPopupHandoff();
  if (ui.channelId) await joinChannelByExternalId(root, ui.channelId, scope);
  else ui.setRoute(ChatRoute.Channels);

  const isInPopup = !settings.showOpenInPopupButton;
  if (!isInPopup || !isDirectHandoff(handoff) || root.ui !== ui) return;
  const startDate = handoff?.directChatStartDateISOString;
  if (startDate) chat.setDirectChatStartDateISOString(startDate);
  ui.setRoute(ChatRoute.Direct);
}
