/*
 * Keeps a channel's file messages from their creation until the back end's message takes over or
 * they are cancelled. A draft is created, then given its files, and only then sent, because
 * sending marks the attachments it finds and puts a provisional message into the channel. From
 * there the upload reports progress, errors and cancels to the attachments, and a draft's status
 * is read from the first of them. Dropping a draft removes it from the list and its message from
 * the channel together.
 */
import { action, computed, observable } from 'mobx';
import { randomUuid } from '#shared/identifiers.ts';
import { chatLogger } from '../ChatLogger.ts';
import type { Channel } from '../models/Channel.ts';
import { MessageType } from '../models/records.ts';

export const DraftStatus = {
  Created: 'draft-created',
  Error: 'draft-error',
  Uploading: 'draft-uploading',
  Uploaded: 'draft-uploaded',
  Canceled: 'draft-canceled',
} as const;
export type DraftStatus = (typeof DraftStatus)[keyof typeof DraftStatus];

interface DraftFields {
  message: string;
  externalId: string;
  appId: string;
}

/**
 * Messages with files that are on their way. The channel shows them at once, under the draft's id, until the back end's
 * message comes.
 */
export class MessageDrafts {
  /** Oldest first. */
  private list: MessageDraft[] = [];

  constructor(private readonly channel: Channel) {}

  getDraft(id: string): MessageDraft | null {
    return this.list.find((draft) => draft.id === id) ?? null;
  }

  /** An earlier try to send the same. */
  findFailed(message: string, file: File): MessageDraft | undefined {
    // Files are compared as objects: another File with the same name and bytes counts as a new
    // try.
    const isSame = (draft: MessageDraft) => draft.message === message && draft.attachments[0]?.file === file;
    return this.list.find((draft) => draft.status === DraftStatus.Error && isSame(draft));
  }

  createDraft(message: string, externalId: string, appId: string): MessageDraft {
    const draft = new MessageDraft({ message, externalId, appId });
    this.list.push(draft);
    return draft;
  }

  @action sendDraft(id: string) {
    const draft = this.getDraft(id);
    if (!draft) throw new Error('Send draft: Draft not found');
    draft.setStatus(DraftStatus.Uploading);
    for (const attachment of draft.attachments) attachment.setStatus(DraftStatus.Uploading);
    // No `number` is given here. Composer counts a message with this `randomId` as arrived only
    // when it has one, so this entry isn't taken for the back end's.
    this.channel.addMessages([
      {
        id,
        randomId: id,
        text: draft.message,
        type: MessageType.User,
        userId: this.channel.root.auth.me?.id,
        createdAt: new Date().toISOString(),
        meta: {},
      },
    ]);
  }

  /** Ends its uploads too. */
  cancelDraft(id: string) {
    // Must come before the drop: once the draft has left the list, its uploads can't be found and
    // stopped here.
    this.getDraft(id)?.cancel();
    this.dropDraft(id);
  }

  /**
   * The back end has the message. Uploads go on: the answer to one may still be on its way, and another file of the
   * draft may not be through.
   */
  @action dropDraft(id: string) {
    if (!this.getDraft(id)) return;
    this.list = this.list.filter((draft) => draft.id !== id);
    this.channel.deleteMessages([id]);
  }
}

export class MessageDraft {
  /**
   * Serves as key in the list, as id of the message in the channel and as the `randomId` sent to
   * the back end.
   */
  readonly id = randomUuid();
  readonly message: string;
  readonly externalId: string;
  readonly appId: string;
  readonly attachments = observable.array<DraftAttachment>([], { deep: false });
  @observable private accessor ownStatus: DraftStatus = DraftStatus.Created;

  constructor({ message, externalId, appId }: DraftFields) {
    this.message = message;
    this.externalId = externalId;
    this.appId = appId;
  }

  /**
   * The own status counts only while there is no attachment. If it says Uploading and the first
   * file reaches 100 per cent, the answer is Uploaded.
   */
  @computed get status(): DraftStatus {
    return this.attachments[0]?.status ?? this.ownStatus;
  }

  /** Nothing for a file without a name or content. */
  @action addAttachment(file: File, cancelCallback?: CancelCallback): DraftAttachment | undefined {
    // If the only file is turned down, the draft stays without attachments, and uploadDraft throws
    // before anything is shown.
    if (!file.name || !file.size) return undefined;
    const attachment = new DraftAttachment(file, this.id, cancelCallback);
    this.attachments.push(attachment);
    return attachment;
  }

  @action cancel() {
    this.ownStatus = DraftStatus.Canceled;
    for (const attachment of this.attachments) attachment.cancelUpload();
  }

  @action setStatus(status: DraftStatus) {
    this.ownStatus = status;
  }
}

type CancelCallback = (attachment: DraftAttachment) => void;

export class DraftAttachment {
  readonly name: string;
  readonly size: number;
  /** The real message's attachment has one. */
  readonly url = null;
  /** In per cent. */
  @observable accessor progress = 0;
  @observable accessor status: DraftStatus = DraftStatus.Created;

  constructor(
    readonly file: File,
    readonly messageId: string,
    private cancelCallback?: CancelCallback,
  ) {
    this.name = file.name;
    this.size = file.size;
  }

  @action cancelUpload() {
    // Set before the callback runs, and needed even without one: uploadAttachment checks it after
    // asking the back end, and then sends no file.
    this.status = DraftStatus.Canceled;
    this.progress = 0;
    this.cancelCallback?.(this);
  }

  @action handleUploadProgress({ loaded, total }: { loaded: number; total: number }) {
    if (this.status === DraftStatus.Canceled) return;
    // 512 of 2048 bytes give 25 and Uploading, 2048 of 2048 give 100 and Uploaded. That only means
    // the bytes have gone out: the uploader may still answer with a failure, which sets Error.
    this.progress = Math.min(100, (loaded / total) * 100);
    this.status = this.progress === 100 ? DraftStatus.Uploaded : DraftStatus.Uploading;
  }

  handleUploadFileError(error: unknown) {
    chatLogger.error('Chat upload error', { case: 'handleUploadFileError', error });
    this.setStatus(DraftStatus.Error);
  }

  @action setProgress(progress: number) {
    this.progress = progress;
  }
  @action setStatus(status: DraftStatus) {
    this.status = status;
  }
  setCancelUploadCallback(cancelCallback: CancelCallback) {
    this.cancelCallback = cancelCallback;
  }
}
