/*
 * Lets the user pick an HTML file, checks its text and hands name and text to the parent, which
 * owns the result. The parent's fileName decides what is drawn: a line with the name and a delete
 * button, or the button that opens the picker. Reading, checking and reporting run through pick,
 * take and findFault, and only the progress and the last error are kept here.
 */
import CircleHelp from 'lucide-react/icons/circle-question-mark';
import FileCode from 'lucide-react/icons/file-code';
import Trash from 'lucide-react/icons/trash-2';
import { type ChangeEvent, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { isValidHtml } from '#shared/page.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { InputMessage } from '#ui-kit/components/InputMessage.tsx';
import styles from './AnnouncementEditor.module.css';

interface UploadFileProps {
  /** Of the markup that the announcement has. */
  fileName: string | undefined;
  /** Nothing when the file is taken out. */
  onChange(file?: { name: string; text: string }): void;
}

/**
 * Counted in characters of the text, not in bytes; both limits are themselves allowed.
 */
const sizes = { minLength: 26, maxLength: 20_000 };

/** Takes the markup of an announcement from a file. */
export const UploadFile = ({ fileName, onChange }: UploadFileProps) => {
  const { t } = useTranslation();
  // The file input is hidden, so the visible button reaches it through this ref.
  const picker = useRef<HTMLInputElement>(null);
  const [isReading, setReading] = useState(false);
  const [error, setError] = useState('');

  // Returns a translated message, or an empty string when the text will do. The lengths come
  // first, so markup is validated only within the limits: 20,001 characters are too long and 25
  // too short, while 26 go on to the validation.
  const findFault = (text: string) => {
    if (text.length > sizes.maxLength) return t('announcements.html.tooLongError', sizes);
    if (text.length < sizes.minLength) return t('announcements.html.tooShortError', sizes);
    return isValidHtml(text) ? '' : t('announcements.html.validationError');
  };

  const take = async (file: File) => {
    // The accept attribute merely filters what the picker offers, so the name is checked again, in
    // any letter case: "Banner.HTML" passes. The exception ends up in the catch of pick.
    if (!/\.html$/i.test(file.name)) throw new Error('Not an HTML file');
    const text = await file.text();
    const fault = findFault(text);
    // Set in either case, so a good file also clears the message of the one before.
    setError(fault);
    // A faulty text never reaches the parent, which keeps what it had.
    if (!fault) onChange({ name: file.name, text });
    else {
      const context = { case: 'onFilesSuccessfullySelected()', error: fault };
      logger.error('Announcements: announcement-html-validation-error', context);
    }
  };

  // Handles the picker's choice from start to finish. Both a wrong extension and a failed read
  // come out as exceptions and get the general loading message, while faults in the text are
  // reported inside take.
  const pick = async ({ target }: ChangeEvent<HTMLInputElement>) => {
    const file = target.files?.[0];
    // The picker can close without a file, and then nothing changes.
    if (!file) return;
    setReading(true);
    try {
      await take(file);
    } catch (failure) {
      const context = { case: 'onFilesRejected()', error: failure };
      logger.error('Announcements: announcement-file-upload-error', context);
      setError(t('announcements.html.loadingError'));
    }
    // Reached after success and failure alike, since the catch does not rethrow; otherwise the
    // button would stay disabled.
    setReading(false);
    // The same file may be chosen again.
    target.value = '';
  };

  return (
    <div className={styles.markup}>
      <div className={styles.line}>
        <FigmaTypography size="label-text-medium">{t('announcements.html.label')}</FigmaTypography>
        <IconButton
          id="html-info"
          size="tiny"
          subVariant="clear"
          aria-label={t('announcements.html.label')}
          icon={<Icon of={CircleHelp} size={16} />}
          tooltip={
            <div className={styles.hint}>
              <div>{t('announcements.html.hint1')}</div>
              <div>{t('announcements.html.hint2')}</div>
            </div>
          }
        />
      </div>
      <input ref={picker} type="file" accept=".html" hidden onChange={(event) => void pick(event)} />
      {fileName ? (
        <div className={styles.line}>
          <Icon of={FileCode} size={20} />
          <FigmaTypography title={fileName} className={styles.name}>
            {fileName}
          </FigmaTypography>
          <IconButton
            id="delete-html-file"
            size="tiny"
            variant="red"
            icon={<Icon of={Trash} size={16} />}
            tooltip={t('announcements.html.removeFile')}
            onClick={() => onChange()}
          />
        </div>
      ) : (
        <IconButton
          id="file-upload"
          size="small"
          text={t(isReading ? 'announcements.html.loadingFile' : 'announcements.html.addHtml')}
          loading={isReading}
          disabled={isReading}
          onClick={() => {
            // An old message is gone as soon as a new try begins, even if no file is chosen then.
            setError('');
            picker.current?.click();
          }}
        />
      )}
      {error && <InputMessage role="alert">{error}</InputMessage>}
    </div>
  );
};
