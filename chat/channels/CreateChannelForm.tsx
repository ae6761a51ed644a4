import { useState } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ChatTextField } from '../theme/ChatTextField.tsx';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import styles from './CreateChannelForm.module.css';

/** Takes the name of a new channel. The back end has no request that makes one, so the way on stays closed. */
export const CreateChannelForm = ({ onClose }: { onClose(): void }) => {
  const { t } = useChatTexts();
  const [name, setName] = useState('');
  return (
    <dialog open aria-label={t('newChannel')} className={styles.form}>
      <button type="button" aria-label={t('controls.close')} className={styles.close} onClick={onClose}>
        ✕
      </button>
      <h2 className={styles.title}>{t('newChannel')}</h2>
      <ChatTextField fullWidth placeholder={t('channelName')} value={name} onChange={setName} />
      <IconButton variant="primary" fullWidth disabled text={t('create')} />
    </dialog>
  );
};
