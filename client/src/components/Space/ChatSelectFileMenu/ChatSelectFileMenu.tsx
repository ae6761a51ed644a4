/*
 * Opens a popup when the chat asks for it over `hostEventBus` and offers three file inputs. A
 * chosen file is announced by the id of its input, and the popup stays until the chat answers with
 * `FileAccepted`. Closing it by hand tells the chat that the choice was cancelled.
 */
import Camera from 'lucide-react/icons/camera';
import File from 'lucide-react/icons/file';
import Image from 'lucide-react/icons/image';
import { type ChangeEvent, useEffect, useState } from 'react';
import { ChatBusEvent, HostBusEvent, maxAttachmentSize } from '#chat/boundary.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { hostEventBus } from '#modules/Chat/hostEventBus.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { SelectFileInputOption } from './SelectFileInputOption.tsx';

/**
 * The kind is also part of the input's id and of the translation key, so a new row needs a text of
 * the same name.
 */
const options = [
  { kind: 'photo', of: Camera, accept: 'image/*', capture: 'environment' },
  { kind: 'media', of: Image, accept: 'image/*,video/*,audio/*' },
  // Phones grey out documents in the choice of the row above.
  { kind: 'file', of: File },
] as const;

/** Lets somebody on a phone choose what to attach to a message. The chat asks for it and takes the file from the page. */
export const ChatSelectFileMenu = (popupProps: Partial<NewPopupProps>) => {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);

  // The handlers are kept in constants because `removeListener` must get the very functions that
  // were added.
  useEffect(() => {
    const open = () => setOpen(true);
    const close = () => setOpen(false);
    hostEventBus.on(ChatBusEvent.OpenFileSelectMenu, open).on(ChatBusEvent.FileAccepted, close);
    return () => {
      hostEventBus.removeListener(ChatBusEvent.OpenFileSelectMenu, open);
      hostEventBus.removeListener(ChatBusEvent.FileAccepted, close);
    };
  }, []);

  // Only for closing by the person. `FileAccepted` uses `close` instead, so an accepted file isn't
  // followed by a cancellation.
  const cancel = () => {
    setOpen(false);
    hostEventBus.emit(HostBusEvent.FileSelectCanceled);
  };

  const offer = ({ target: input }: ChangeEvent<HTMLInputElement>) => {
    const file = input.files?.[0];
    if (!file) return;
    // A file of exactly the maximum size still passes.
    if (file.size > maxAttachmentSize) {
      showErrorToast(t('chat.selectFileMenu.fileTooBig'));
      // Emptied because a browser reports no change when the same file is chosen twice; without it
      // a second try would go unanswered.
      input.value = '';
      return;
    }
    // The file itself stays in the input, so the popup isn't closed here: the input has to be in
    // the page until the chat has taken the file.
    hostEventBus.emit(HostBusEvent.FileSelected, { fileInputId: input.id });
  };

  // `isVisible` and `onClose` come after the spread, so the caller can change the title but not
  // these two.
  return (
    <NewPopup
      isCompact
      showSwipeIndicator
      title={t('chat.selectFileMenu.title')}
      {...popupProps}
      isVisible={isOpen}
      onClose={cancel}
    >
      <Menu isCompact>
        {options.map(({ kind, of, ...inputProps }) => (
          <SelectFileInputOption
            key={kind}
            kind={kind}
            icon={<Icon of={of} />}
            text={t(`chat.selectFileMenu.${kind}`)}
            onChange={offer}
            {...inputProps}
          />
        ))}
      </Menu>
    </NewPopup>
  );
};
