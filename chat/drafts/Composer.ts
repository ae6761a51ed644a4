import { action, computed, observable, observableRef, when } from 'mobx';
import { sendMessage } from '../api/messages.ts';
import { ChatEvent } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Channel } from '../models/Channel.ts';
import type { Message } from '../models/Message.ts';
import { ChannelType } from '../models/records.ts';
import type { Root } from '../models/Root.ts';
import type { ChatTextKey } from '../texts/en.ts';
import { DraftStatus, type MessageDraft, type MessageDrafts } from './MessageDrafts.ts';
import { createDraftWithFiles, uploadDraft } from './uploadDraft.ts';
import { watchSentMessage } from './watchSentMessage.ts';

type Notify = (text: ChatTextKey) => void;

/**
 * What somebody writes in a channel and sends from there. It outlives the screen and a new start of the chat: no word is
 * lost, and none goes out twice.
 */
export class Composer {
  /** Half written. */
  @observable accessor text = '';
  /** Chosen for the next message. */
  @observableRef accessor file: File | null = null;
  /** Texts on their way, one after the other. Who writes on meanwhile loses no letter. */
  private readonly outbox: string[] = [];
  /** The number of the last message that is older than the text on its way. */
  private newest = 0;
  /** Files on their way. A new start of the chat has other drafts. */
  private readonly uploading = observable.map<File, { draft: MessageDraft; drafts: MessageDrafts }>([], {
    deep: false,
  });

  constructor(
    private readonly root: Root,
    private readonly channelId: string,
  ) {}

  /** Text and file stand in the input until they have arrived. */
  @computed get isSendingFile() {
    return this.file !== null && this.uploading.has(this.file);
  }

  @computed get canSend() {
    const isEmpty = !this.text.trim() && !this.file;
    return !isEmpty && !this.isSendingFile && !this.channel?.isSubmitDelayed;
  }

  /** Sends what stands in the input. What can't be sent stays there, or comes back. */
  async submit(notify: Notify) {
    const { text, file, outbox } = this;
    if (!this.canSend) return;
    if (file) return void (await this.send(text, file, notify));

    this.setText('');
    if (outbox.push(text) > 1) return;
    while (outbox.length && (await this.send(outbox[0]!, null, notify))) outbox.shift();
    const unsent = outbox.splice(0);
    if (unsent.length) this.takeBack(unsent);
  }

  /** Uploads a draft, perhaps not for the first time, and answers whether it has arrived. */
  async upload({ drafts }: Channel, draft: MessageDraft): Promise<boolean> {
    const { file } = draft.attachments[0]!;
    this.uploading.set(file, { draft, drafts });
    try {
      await uploadDraft({ draft, drafts });
      this.release(draft.message, file);
      return true;
    } catch (error) {
      chatLogger.info('Draft was not sent', { case: 'uploadDraft', error });
      // Only the answer may have been lost, and the message may still come.
      this.root.socket.applyQueuedMessages();
      const isOfDraft = ({ number, randomId }: Message) => number !== undefined && randomId === draft.id;
      const hasArrived = () => this.channel?.sortedMessages.some(isOfDraft) ?? false;
      when(
        () => this.file !== file || hasArrived(),
        () => this.release(draft.message, file),
      );
      return hasArrived();
    } finally {
      this.uploading.delete(file);
    }
  }

  @action setText(text: string) {
    this.text = text;
  }
  /** The caption of a file that is on its way goes with it: its message has it already. */
  @action setFile(file: File | null) {
    if (this.file && this.uploading.get(this.file)?.draft.message === this.text) this.text = '';
    this.file = file;
  }
  /** Nobody gets a file that is taken back on its way, and its caption stays. One that has gone out whole arrives. */
  @action removeFile() {
    const sent = this.file && this.uploading.get(this.file);
    if (sent?.drafts.getDraft(sent.draft.id)?.status !== DraftStatus.Uploading) return this.setFile(null);
    this.file = null;
    sent.drafts.cancelDraft(sent.draft.id);
  }

  /** Texts that wait for their turn stay in their channel when the person goes on to another one. */
  private get channel() {
    return this.root.chat.channels.get(this.channelId);
  }

  private async send(text: string, file: File | null, notify: Notify): Promise<boolean> {
    const { channel } = this;
    if (!channel || channel.isSubmitDelayed) return false;
    emitChatEvent(ChatEvent.SendMessageBegin, { time: Date.now() });
    const failure = await (file ? this.sendFile(channel, text, file) : this.sendText(channel, text));
    if (!file || !failure) this.holdBack(channel);
    if (failure) notify(failure);
    return !failure;
  }

  private async sendText({ id, type, messageNumbers }: Channel, text: string): Promise<ChatTextKey | undefined> {
    this.newest = Math.max(this.newest, ...messageNumbers);
    const answer = await sendMessage(this.root, id, text, type === ChannelType.Direct);
    if (!answer) this.root.socket.applyQueuedMessages();
    else if (answer !== 'command' && this.root.socket.isLineLost) this.channel?.addSentMessage(answer);
    const sent = answer ?? this.findArrived(text);
    if (sent && sent !== 'command') {
      this.newest = Number(sent.id);
      watchSentMessage(sent.id);
    } else emitChatEvent(ChatEvent.SendMessageError, { reason: 'message_send_failed', time: Date.now() });
    return sent ? undefined : 'sendingError';
  }

  /** Only the answer may have been lost. The chat may have begun anew meanwhile, with another channel of the same id. */
  private findArrived(text: string) {
    const ownId = this.root.auth.me?.id;
    return this.channel?.sortedMessages.find(
      (message) => Number(message.number) > this.newest && message.text === text && message.user?.id === ownId,
    );
  }

  /**
   * Puts what was not sent back into the input. The first text may arrive all the same, and must not go out twice: it
   * leaves the input then, unless something was changed there.
   */
  private takeBack([first, ...others]: string[]) {
    const rest = [...others, this.text].filter(Boolean).join('\n');
    const whole = [first, rest].filter(Boolean).join('\n');
    this.setText(whole);
    const isUnchanged = () => this.text === whole && !this.file;
    when(
      () => !isUnchanged() || Boolean(this.findArrived(first!)),
      () => isUnchanged() && this.setText(rest),
    );
  }

  private async sendFile(channel: Channel, message: string, file: File): Promise<ChatTextKey | undefined> {
    const { drafts, externalId } = channel;
    const failed = drafts.findFailed(message, file);
    // What is sent once more takes the place of the first try.
    if (failed) drafts.cancelDraft(failed.id);
    const draft = createDraftWithFiles({ files: [file], drafts, externalId, appId: this.root.auth.appId, message });
    if (await this.upload(channel, draft)) {
      emitChatEvent(ChatEvent.SendMessageEnd, { time: Date.now(), withFile: true });
      return undefined;
    }
    emitChatEvent(ChatEvent.SendMessageError, { time: Date.now() });
    return draft.status === DraftStatus.Canceled ? 'uploadAborted' : 'uploadError';
  }

  /** Lets the next message wait for slow mode. */
  private holdBack(channel: Channel) {
    const isSlow = (channel.settings?.slowModeInSecs ?? 0) > 0;
    channel.setSubmitAttemptTime(Date.now());
    channel.setIsSubmitDelayed(isSlow && !this.root.auth.isModerator);
  }

  /** A message has gone out. Its words and file leave the input, unless something else stands there by now. */
  @action private release(text: string, file: File) {
    if (this.text !== text || this.file !== file) return;
    this.text = '';
    this.file = null;
  }
}
