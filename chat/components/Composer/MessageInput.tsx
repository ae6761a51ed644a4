/*
 * Draws the text field, the chosen file and the buttons around them. Text, file and sending state
 * live in the channel's composer; the component itself only remembers whether the settings are
 * open. Pasted files and those from the file menu go to `takeFiles` of the surrounding
 * FileDropZone, which checks them and stores the accepted one, and it comes back through the
 * context. Enter and the send button share one `submit`.
 */
import { clsx } from 'clsx';
import { observer } from 'mobx-react-lite';
import { type ClipboardEvent, type KeyboardEvent, useContext, useEffect, useRef, useState } from 'react';
import { updateSettings } from '../../api/settings.ts';
import { chatSnackbars } from '../../ChatSnackbars.ts';
import { ChannelType } from '../../models/records.ts';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatTooltip } from '../../theme/ChatTooltip.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { FileIcon, SendIcon, SettingsIcon } from '../../theme/icons.tsx';
import { AttachmentChip } from '../Attachments/AttachmentChip.tsx';
import { ChatSettings } from '../Settings/ChatSettings.tsx';
import { getUploadTooltipKey } from './composerRules.ts';
import { FileDropContext } from './FileDropZone.tsx';
import styles from './MessageInput.module.css';
import { SubmitDelayed } from './SubmitDelayed.tsx';
import { useFileMenu } from './useFileMenu.ts';
import { useGrowingText } from './useGrowingText.ts';

interface MessageInputProps {
  channelId: string;
  isModerator: boolean;
}

/** Where people write. */
export const MessageInput = observer(({ channelId, isModerator }: MessageInputProps) => {
  const root = useChatRoot();
  const { ui, currentChannel: channel } = root;
  const { t } = useChatTexts();
  const { acceptedFile: file, takeFiles, resetAcceptedFile, openFileDialog } = useContext(FileDropContext);
  // A file that the menu hands over passes the same check as a dropped one. Files from the
  // system's dialog are taken by FileDropZone itself.
  const chooseFile = useFileMenu((chosen) => takeFiles([chosen]), openFileDialog);
  // The composer is found by id, while `channel` may be undefined and is therefore read with `?.`
  // throughout.
  const { composer } = root.memoryOf(channelId);
  const { text, isSendingFile, canSend } = composer;
  const [isSettingsOpen, setSettingsOpen] = useState(false);
  // Out of sight a switch would look on without being in force.
  useEffect(() => {
    if (!ui.isVisible) setSettingsOpen(false);
  }, [ui.isVisible]);
  // Encloses the field and its buttons, so that scrolling to it brings the whole bar into view and
  // not just the text.
  const frame = useRef<HTMLDivElement>(null);

  const area = useGrowingText(Boolean(file));
  // A missing channel or missing settings count as no restriction.
  const isFilesRestricted = Boolean(channel?.settings?.moderatorAttachmentsOnly);
  // One file at a time: an accepted one blocks the button and pasting until it is removed. With
  // the restriction on and no file chosen, this is true for a moderator and false for others.
  const canAttach = (isModerator || !isFilesRestricted) && !file;

  // Enter gets here without a look at `canSend`, which only disables the button, so
  // `composer.submit` has to cope with a call when there is nothing to send.
  const submit = () => {
    void composer.submit((notice) => chatSnackbars.show(t(notice)));
    // A click on the button takes the focus from the field. It returns at once, without waiting
    // for the message to be sent.
    area.current?.focus();
  };

  const handleKey = (event: KeyboardEvent) => {
    // Enter also ends the choice of a letter in some languages. Safari gives only the code of a key taken for that.
    const isChoice = event.nativeEvent.isComposing || event.keyCode === 229;
    // Shift+Enter is left to the text area, which starts a new line.
    if (event.key !== 'Enter' || event.shiftKey || isChoice) return;
    // Without this the text area would add a line break besides sending.
    event.preventDefault();
    event.stopPropagation();
    submit();
  };
  // Returning early leaves the paste to the browser, which inserts the text as usual. Copied cells
  // bring text, HTML and a picture and so end up as text; a screenshot brings only the picture and
  // is attached.
  const handlePaste = (event: ClipboardEvent) => {
    const { clipboardData } = event;
    const pasted = [...clipboardData.files];
    // Cells of a spreadsheet come as a picture, too.
    const isWritten = clipboardData.getData('text/plain') && clipboardData.getData('text/html');
    if (!pasted.length || !canAttach || isWritten) return;
    event.preventDefault();
    // All pasted files are passed on: of three, the first is considered and the reader is told
    // that there were too many.
    takeFiles(pasted);
  };

  const scrollTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Drops the scroll planned last if the field goes away before its 500 ms are over.
  useEffect(() => () => clearTimeout(scrollTimer.current), []);
  const handleFocus = () => {
    if (!ui.isMobile) return;
    // By then the keyboard has come up.
    scrollTimer.current = setTimeout(() => frame.current?.scrollIntoView({ behavior: 'smooth', block: 'end' }), 500);
  };

  // SubmitDelayed stays mounted only while the channel's flag is set, and its timeout clears that
  // flag, so the countdown removes itself.
  return (
    <div ref={frame} data-qa="message-input" className={clsx(styles.root, ui.isMobile && styles.phone)}>
      <div className={styles.box}>
        <textarea
          ref={area}
          rows={1}
          data-qa="input-message"
          aria-label={t('messageInputPlaceholder')}
          placeholder={t('messageInputPlaceholder')}
          className={styles.text}
          value={text}
          // Without the focus a phone would take its keyboard away and bring it back with every file.
          readOnly={isSendingFile}
          aria-disabled={isSendingFile}
          onChange={(event) => composer.setText(event.target.value)}
          onKeyDown={handleKey}
          onPaste={handlePaste}
          onFocus={handleFocus}
        />
        {file && (
          <div className={styles.file}>
            <AttachmentChip
              attachment={{ name: file.name, size: file.size }}
              state="selected"
              hasError={false}
              onAction={resetAcceptedFile}
            />
          </div>
        )}
      </div>

      {channel?.isSubmitDelayed && (
        <SubmitDelayed
          submitAttemptTime={channel.submitAttemptTime}
          onTimeout={() => channel.setIsSubmitDelayed(false)}
        />
      )}

      <div className={styles.buttons}>
        <ChatTooltip title={t(getUploadTooltipKey(isModerator, Boolean(file), isFilesRestricted))}>
          <ChatIconButton
            aria-label={t('sendFile')}
            data-stats={ChatUiStatsId.ChatUploadFile}
            data-qa="upload-button"
            disabled={!canAttach}
            onClick={chooseFile}
          >
            <FileIcon />
          </ChatIconButton>
        </ChatTooltip>
        {isModerator && channel?.type !== ChannelType.Direct && (
          <ChatTooltip title={t('settings.chatSettings')}>
            <ChatIconButton
              aria-label={t('settings.chatSettings')}
              aria-expanded={isSettingsOpen}
              data-stats={ChatUiStatsId.ChatSettings}
              data-qa="settings-button"
              onClick={() => setSettingsOpen(!isSettingsOpen)}
            >
              <SettingsIcon />
            </ChatIconButton>
          </ChatTooltip>
        )}
        <ChatIconButton
          variant="accent"
          aria-label={t('send')}
          data-stats={ChatUiStatsId.ChatSendMessage}
          data-qa="send-button"
          disabled={!canSend}
          className={styles.send}
          onClick={submit}
        >
          <SendIcon />
        </ChatIconButton>
      </div>

      {isSettingsOpen && (
        <ChatSettings onClose={() => setSettingsOpen(false)} onSave={(chosen) => updateSettings(channelId, chosen)} />
      )}
    </div>
  );
});
