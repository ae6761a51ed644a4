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
import { watchSentMessage } from './watchSentMessage.ts';

interface Place {
  channelId: string;
  externalId: string;
  isModerator: boolean;
}

/** `send` answers whether the text and the file have left the input: a file that was not sent stays there. */
export function useSend(place: Place) {
  const root = useChatRoot();
  const [isSending, setSending] = useState(false);

  const send = async (text: string, file: File | null): Promise<boolean> => {
    const channel = root.currentChannel;
    if (!channel) return false;
    if (channel.isSubmitDelayed) return false;
    const time = Date.now();
    channel.setSubmitAttemptTime(time);

    emitChatEvent(ChatEvent.SendMessageBegin, { time });
    setSending(true);
    try {
      if (file) await sendFile(root, channel, place, text, file);
      else await sendText(root, channel, place, text);
      channel.setIsSubmitDelayed(!place.isModerator && (channel.settings?.slowModeInSecs ?? 0) > 0);
      return true;
    } catch (error) {
      chatSnackbars.show(chatErrorMessage(error));
      emitChatEvent(ChatEvent.SendMessageError, { time: Date.now() });
      return false;
    } finally {
      setSending(false);
    }
  };
  return { send, isSending };
}

async function sendFile({ auth }: Root, { drafts }: Channel, { externalId }: Place, message: string, file: File) {
  const draft = createDraftWithFiles({ files: [file], drafts, externalId, appId: auth.appId, message });
  await uploadDraft({ draft, drafts });
  emitChatEvent(ChatEvent.SendMessageEnd, { time: Date.now(), withFile: true });
}

async function sendText(root: Root, { type }: Channel, { channelId }: Place, text: string) {
  const message = await sendMessage(root, channelId, text, type === ChannelType.Direct);
  if (message?.id) watchSentMessage(message.id);
  else emitChatEvent(ChatEvent.SendMessageError, { reason: 'message_send_failed', time: Date.now() });
}
