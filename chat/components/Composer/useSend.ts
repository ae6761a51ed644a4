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
export function useSend({ channelId, externalId, isModerator }: Place) {
  const root = useChatRoot();
  const { t } = useChatTexts();
  // Whoever leaves the channel meanwhile and comes back must not send the same once more.
  const memory = root.memoryOf(channelId);

  const send = async (text: string, file: File | null): Promise<boolean> => {
    // Texts that wait for their turn stay in their channel when the person goes on to another one.
    const channel = root.chat.channels.get(channelId);
    if (!channel || channel.isSubmitDelayed) return false;

    emitChatEvent(ChatEvent.SendMessageBegin, { time: Date.now() });
    if (file) memory.setSendingFile(true);
    try {
      const isSent = await (file ? sendFile(root, channel, externalId, text, file) : sendText(root, channel, text));
      if (!isSent) {
        chatSnackbars.show(t('sendingError'));
        return false;
      }
      // The back end counts from the message as well.
      channel.setSubmitAttemptTime(Date.now());
      channel.setIsSubmitDelayed(!isModerator && (channel.settings?.slowModeInSecs ?? 0) > 0);
      return true;
    } catch (error) {
      chatSnackbars.show(chatErrorMessage(error) || t('sendingError'));
      emitChatEvent(ChatEvent.SendMessageError, { time: Date.now() });
      return false;
    } finally {
      if (file) memory.setSendingFile(false);
    }
  };
  return { send, isSendingFile: memory.isSendingFile };
}

async function sendFile({ auth }: Root, { drafts }: Channel, externalId: string, message: string, file: File) {
  const failed = drafts.findFailed(message, file);
  // What is sent once more takes the place of the first try.
  if (failed) drafts.cancelDraft(failed.id);
  const draft = createDraftWithFiles({ files: [file], drafts, externalId, appId: auth.appId, message });
  await uploadDraft({ draft, drafts });
  emitChatEvent(ChatEvent.SendMessageEnd, { time: Date.now(), withFile: true });
  return true;
}

async function sendText(root: Root, { id, type }: Channel, text: string) {
  const sent = await sendMessage(root, id, text, type === ChannelType.Direct);
  if (sent && sent !== 'command') watchSentMessage(sent.id);
  else emitChatEvent(ChatEvent.SendMessageError, { reason: 'message_send_failed', time: Date.now() });
  return sent !== undefined;
}
