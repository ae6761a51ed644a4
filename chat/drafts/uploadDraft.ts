import { path } from '#shared/path.ts';
import { writeRequest } from '../api/ChatHttp.ts';
import { ChatEvent } from '../boundary.ts';
import { emitChatEvent } from '../chatEvents.ts';
import { chatLogger } from '../ChatLogger.ts';
import { type DraftAttachment, DraftStatus, type MessageDraft, type MessageDrafts } from './MessageDrafts.ts';

/** Where a file goes. */
export interface UploadTarget {
  uploaderUrl: string;
  /** Proves to the uploader that the back end has agreed. */
  signature: string;
}

interface FileMessageRecord {
  contentType: string;
  contentLength: number;
  filename: string;
  randomId: string;
  message?: string;
}

export function createDraftWithFiles({
  files,
  drafts,
  externalId,
  appId,
  message = '',
}: {
  files: File[];
  drafts: MessageDrafts;
  externalId: string;
  appId: string;
  message?: string;
}): MessageDraft {
  const draft = drafts.createDraft(message, externalId, appId);
  for (const file of files) draft.addAttachment(file);
  return draft;
}

/** Shows the draft in its channel and uploads its files. Fails as soon as one of them does; the others go on. */
export async function uploadDraft({
  draft,
  drafts,
}: {
  draft: MessageDraft;
  drafts: MessageDrafts;
}): Promise<UploadTarget[]> {
  // Nothing would ever take the place of such a message.
  if (!draft.attachments.length) throw new Error('Failed to prepare file upload');
  drafts.sendDraft(draft.id);
  return Promise.all(draft.attachments.map((attachment) => uploadAttachment(draft, attachment)));
}

async function uploadAttachment(draft: MessageDraft, attachment: DraftAttachment): Promise<UploadTarget> {
  const { file } = attachment;
  const target = await sendFileMessage(draft.appId, draft.externalId, {
    contentType: file.type || 'application/octet-stream',
    contentLength: file.size,
    filename: file.name,
    randomId: draft.id,
    ...(draft.message && { message: draft.message }),
  });
  // Cancelled while the back end was asked: the file must not go out any more.
  if (attachment.status === DraftStatus.Canceled) throw new Error(uploadAborted);
  if (!target) {
    attachment.setStatus(DraftStatus.Error);
    throw new Error('Failed to prepare file upload');
  }
  const { abort, promise } = uploadFile(file, target, {
    progressHandler: (event) => attachment.handleUploadProgress(event),
    errorHandler: (error) => attachment.handleUploadFileError(error),
  });
  attachment.setCancelUploadCallback(abort);
  await promise;
  attachment.setStatus(DraftStatus.Uploaded);
  return target;
}

/** Announces a file to the back end. */
export async function sendFileMessage(
  appId: string,
  externalId: string,
  record: FileMessageRecord,
): Promise<UploadTarget | undefined> {
  try {
    const target = await writeRequest<UploadTarget>(path`files/send-file-message/${externalId}`, record);
    emitChatEvent(ChatEvent.MessageSent, { message: record.message });
    return target;
  } catch (error) {
    chatLogger.error('Failed to send file message', { case: 'sendFileMessage', error, externalId, appId });
    return undefined;
  }
}

/** `abort` ends the upload; its promise then fails without a call of the error handler. */
export function uploadFile(
  file: File,
  { uploaderUrl, signature }: UploadTarget,
  {
    progressHandler,
    errorHandler,
  }: { progressHandler: (event: ProgressEvent) => void; errorHandler: (error: unknown) => void },
) {
  const form = new FormData();
  form.append(file.name, file);
  const request = new XMLHttpRequest();

  const promise = new Promise<void>((resolve, reject) => {
    const fail = (error: unknown) => {
      errorHandler(error);
      reject(error);
    };
    request.addEventListener('load', () => {
      const { status } = request;
      if (status >= 200 && status < 300) resolve();
      else fail(new Error(`Upload failed with status ${status}`));
    });
    request.addEventListener('error', fail);
    request.addEventListener('abort', () => reject(new Error(uploadAborted)));
  });
  request.upload.addEventListener('progress', progressHandler);
  request.open('POST', uploaderUrl);
  request.setRequestHeader('Signature', signature);
  request.send(form);
  return { promise, abort: () => request.abort() };
}

const uploadAborted = 'Upload aborted';
