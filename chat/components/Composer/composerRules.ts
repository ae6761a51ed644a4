import { maxAttachmentSize } from '../../boundary.ts';
import type { ChatTextKey } from '../../texts/en.ts';

/** Seconds between two messages when slow mode is switched on without a choice. */
export const defaultSlowModePeriod = 10;

/** The text area may take as many lines more as the list above it has room for. */
export function getMaxRowsDelta(listHeight: number, cap: number): number {
  return clamp(Math.ceil((listHeight - 112) / 20), 1 - cap, cap - 1);
}

export const clamp = (value: number, lower: number, upper: number) => Math.min(upper, Math.max(lower, value));

export function getUploadTooltipKey(
  isModerator: boolean,
  hasAttachment: boolean,
  moderatorAttachmentsOnly: boolean,
): ChatTextKey {
  if (!isModerator && moderatorAttachmentsOnly) return 'attachmentsDisabled';
  return hasAttachment ? 'sendOrDiscard' : 'sendFile';
}

type FileErrorKey = Extract<ChatTextKey, `inputFileErrorCodes.${string}`>;

/**
 * The first of several files is taken. The errors are those of all that speaks against them: folders and empty files
 * can't be sent.
 */
export function chooseFile(files: readonly File[], folders = 0): { file?: File; errors: FileErrorKey[] } {
  const errors = new Set<FileErrorKey>();
  const usable = files.filter(({ name, size }) => name && size > 0);
  if (usable.length < files.length || folders) errors.add('inputFileErrorCodes.someFileDndError');
  if (usable.length > 1) errors.add('inputFileErrorCodes.too-many-files');
  const [first] = usable;
  if (first && first.size > maxAttachmentSize) errors.add('inputFileErrorCodes.file-too-large');
  return { file: first && first.size <= maxAttachmentSize ? first : undefined, errors: [...errors] };
}
