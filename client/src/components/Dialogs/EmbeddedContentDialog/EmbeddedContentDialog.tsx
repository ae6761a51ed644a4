/*
 * Takes a web address, typed or pasted, checks it and asks the room's embedded content store to
 * start showing it. The text and whether it was submitted are local state, while the running start
 * and its error live in the store, which also closes the dialog. Typing, pasting and clearing all
 * pass through `change`, so a store error never outlives the text it was about.
 */
import ClipboardPaste from 'lucide-react/icons/clipboard-paste';
import { observer } from 'mobx-react-lite';
import { type FormEvent, useMemo, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import {
  EMBEDDED_CONTENT_INVALID_KEY,
  ensureUrlScheme,
  isEmbeddableAddress,
  toVideoEmbedUrl,
} from '#modules/Demonstrations/embeddedAddress.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import styles from './EmbeddedContentDialog.module.css';

/** Asks for the address of a web page that all shall see. */
export const EmbeddedContentDialog = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { embeddedContent } = roomStore;
  const { error, isStarting } = embeddedContent;
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  const [address, setAddress] = useState('');
  // Keeps the complaint about an invalid address back until the first attempt to submit, so nobody
  // is corrected in the middle of typing.
  const [isSubmitted, setIsSubmitted] = useState(false);
  // Judges the text as it was typed; the scheme is added only on submission.
  const isValid = useMemo(() => isEmbeddableAddress(address), [address]);

  // `isSubmitted` stays set here, so after a failed attempt the validity message follows each
  // further edit.
  const change = (text: string) => {
    setAddress(text);
    if (error) embeddedContent.resetError();
  };
  // Returns the form to its first state, including the silence about invalid input, and puts the
  // cursor back for the next address.
  const clear = () => {
    change('');
    setIsSubmitted(false);
    field.current?.focus();
  };
  // Replaces the whole text rather than inserting at the cursor. An empty clipboard, or a browser
  // that refuses to let it be read, leaves the field as it was.
  const paste = async () => {
    try {
      const text = await navigator.clipboard.readText();
      if (text) change(text);
    } catch (failure) {
      const context = { case: 'embeddedContent.paste', error: failure };
      logger.error('EmbeddedContent: clipboard read failed', context);
    }
  };
  const submit = async (event: FormEvent) => {
    // Without this the browser would send the form itself and reload the page.
    event.preventDefault();
    setIsSubmitted(true);
    // Comes after `setIsSubmitted`, so an invalid address gets its message although nothing is
    // sent. A start that is still running isn't followed by a second one.
    if (!isValid || isStarting) return;
    // The scheme goes on first, so the conversion to a video's embed address works on its result.
    await embeddedContent.startEmbeddedContent(toVideoEmbedUrl(ensureUrlScheme(address)));
  };

  // The store's error goes first. Without one, an untouched form gives false and no message, and a
  // submitted invalid address gives the key for the message.
  const errorKey = error ?? (isSubmitted && !isValid && EMBEDDED_CONTENT_INVALID_KEY);
  return (
    <Dialog
      title={t('room.demo.embeddedContentDlgTitle')}
      isCompact={uiStore.isCompact}
      onClose={() => embeddedContent.closeDialog()}
    >
      <div className={styles.content}>
        <FigmaTypography as="div" className={styles.hint}>
          {t('room.demo.embeddedContentDlgHint')}
        </FigmaTypography>
        <form noValidate onSubmit={(event) => void submit(event)}>
          <NewInput
            ref={field}
            id="embedded-content-url"
            variant="large"
            fullWidth
            // oxlint-disable-next-line jsx-a11y/no-autofocus -- the dialog has nothing else to begin with
            autoFocus
            inputMode="url"
            autoComplete="off"
            label={t('room.demo.embeddedContentUrlLabel')}
            placeholder={t('room.demo.embeddedContentUrlPlaceholder')}
            value={address}
            onChange={({ target }) => change(target.value)}
            showClearButton={Boolean(address)}
            onClear={clear}
            state={errorKey ? 'error' : undefined}
            error={errorKey && t(errorKey)}
            asideControls={
              <div className={styles.buttons}>
                <IconButton
                  id="embedded-content-paste"
                  size="large"
                  icon={<Icon of={ClipboardPaste} />}
                  tooltip={t('room.demo.embeddedContentPasteHint')}
                  onClick={() => void paste()}
                />
                {address && (
                  <IconButton
                    id="embedded-content-submit"
                    type="submit"
                    variant="primary"
                    size="large"
                    text={t('room.demo.embeddedContentSubmit')}
                    disabled={!isValid || isStarting}
                    loading={isStarting}
                  />
                )}
              </div>
            }
          />
        </form>
      </div>
    </Dialog>
  );
});
