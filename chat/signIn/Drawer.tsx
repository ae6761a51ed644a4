import type { ReactNode } from 'react';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import { ChatIconButton } from '../theme/ChatIconButton.tsx';
import { BackIcon } from '../theme/icons.tsx';
import styles from './Drawer.module.css';

interface DrawerProps {
  open: boolean;
  onClose(): void;
  children: ReactNode;
}

/** A sheet at the bottom of the chat. Only its button closes it: what somebody has typed is not lost by a stray click. */
export const Drawer = ({ open, onClose, children }: DrawerProps) => {
  const { t } = useChatTexts();
  if (!open) return null;
  return (
    <dialog open className={styles.layer}>
      <div className={styles.sheet}>
        <ChatIconButton aria-label={t('controls.back')} onClick={onClose}>
          <BackIcon />
        </ChatIconButton>
        <div className={styles.panel}>{children}</div>
      </div>
    </dialog>
  );
};
