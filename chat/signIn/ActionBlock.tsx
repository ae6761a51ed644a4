/*
 * Draws one full-width primary button and, when links are given, a row of plain text buttons under
 * it with the translated "or" between neighbours. React tells the links apart by their text, so
 * two links of one block need different texts.
 */
import { Fragment } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import styles from './Auth.module.css';

interface Action {
  text: string;
  onClick(): void;
}

/** A large button, and other ways below it. */
export const ActionBlock = ({ text, onClick, links = [] }: Action & { links?: Action[] }) => {
  const { t } = useChatTexts();
  return (
    <div className={styles.block}>
      <IconButton variant="primary" size="large" fullWidth text={text} onClick={onClick} />
      {links.length > 0 && (
        <div className={styles.links}>
          {links.map((link, index) => (
            <Fragment key={link.text}>
              {index > 0 && ` ${t('or')} `}
              <button type="button" className={styles.link} onClick={link.onClick}>
                {link.text}
              </button>
            </Fragment>
          ))}
        </div>
      )}
    </div>
  );
};
