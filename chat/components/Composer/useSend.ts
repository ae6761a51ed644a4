import { useState } from 'react';
import { sendMessage } from '../../api/messages.ts';
import { ChatEvent } from '../../boundary.ts';
import { emitChatEvent } from '../../chatEvents.ts';
import { chatErrorMessage } from '../../ChatLogger.ts';
import { chatSnackbars } from '../../ChatSnackbars.ts';
import { createDraftWithFiles, uploadDraft } from '../../drafts/uploadDraft.ts';
import type { Channel } from '../../models/Channel.ts';
import { ChannelType } from '../../models/records.ts';
import { type Root, useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { watchSentMessage } from './watchSentMessage.ts';

interface Place {
  channelId: string;
  externalId: string;
  isModerator: boolean;
}

/** `send` answers whether the message has left the input: what was not sent belongs there. */
export function useSend(place: Place) {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const [isSendingFile, setSendingFile] = useState(false);

  const send = async (text: string, file: File | null): Promise<boolean> => {
    // Texts that wait for their turn stay in their channel when the person goes on to another one.
    const channel = root.chat.channels.get(place.channelId);
    if (!channel || channel.isSubmitDelayed) return false;
    const time = Date.now();
    channel.setSubmitAttemptTime(time);

    emitChatEvent(ChatEvent.SendMessageBegin, { time });
    if (file) setSendingFile(true);
    try {
      const isSent = await (file ? sendFile(root, channel, place, text, file) : sendText(root, channel, place, text));
      channel.setIsSubmitDelayed(!place.isModerator && (channel.settings?.slowModeInSecs ?? 0) > 0);
      if (!isSent) chatSnackbars.show(t('sendingError'));
      return isSent;
    } catch (error) {
      chatSnackbars.show(chatErrorMessage(error) || t('sendingError'));
      emitChatEvent(ChatEvent.SendMessageError, { time: Date.now() });
      return false;
    } finally {
      if (file) setSendingFile(false);
    }
  };
  return { send, isSendingFile };
}

async function sendFile({ auth }: Root, { drafts }: Channel, { externalId }: Place, message: string, file: File) {
  const draft = createDraftWithFiles({ files: [file], drafts, externalId, appId: auth.appId, message });
  await uploadDraft({ draft, drafts });
  emitChatEvent(ChatEvent.SendMessageEnd, { time: Date.now(), withFile: true });
  return true;
}

async function sendText(root: Root, { type }: Channel, { channelId }: Place, text: string) {
  const { chat } = root;
  const message = await sendMessage(root, channelId, text, type === ChannelType.Direct);
  if (message?.id) {
    watchSentMessage(message.id);
    return true;
  }
  emitChatEvent(ChatEvent.SendMessageError, { reason: 'message_send_failed', time: Date.now() });
  // The text was the command to begin anew, and it was obeyed.
  return root.chat !== chat;
}
