import { createContext, type ReactNode, useContext } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { ToastContainer } from '#shared/ui.ts';
import { IconButton } from './components/IconButton.tsx';
import styles from './helpToasts.module.css';
import { createToast } from './toasts.tsx';

/** Says what went wrong and leads to help, at the bottom centre: one at a time, the next when the first has closed. */
export const showHelpToast = createToast('info', { containerId: ToastContainer.Help });

/** Whether links may lead from this page to our help site. */
export const HelpLinksContext = createContext(true);

/** The usual content of a help toast. */
export const JoinErrorToast = ({ text, href }: { text: ReactNode; href?: string }) => {
  const { t } = useTranslation();
  const areLinksAllowed = useContext(HelpLinksContext);
  return (
    <div className={styles.content}>
      <span className={styles.text}>{text}</span>
      {href && areLinksAllowed && (
        <IconButton
          as="a"
          id="join-help"
          size="small"
          subVariant="link"
          className={styles.help}
          href={href}
          target="_blank"
          rel="noreferrer"
          text={t('common.help')}
        />
      )}
    </div>
  );
};
