/*
 * The common look of the poll screens: a header that leads back, an optional title, the content
 * and an optional footer. The badge and the summary are kept here too, since both the list and the
 * results show them.
 */
import type { ReactNode } from 'react';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { SubHeader } from '../../components/SubHeader.tsx';
import type { Poll } from '../../models/Poll.ts';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import styles from './PollScreen.module.css';

/**
 * Title and footer are left out of the markup altogether when they aren't given, so no empty
 * heading or bar remains.
 */
interface PollScreenProps {
  title?: string;
  /** Stays in sight below what scrolls. */
  footer?: ReactNode;
  children: ReactNode;
}

/** The frame of every screen on which a moderator works with polls. */
export const PollScreen = ({ title, footer, children }: PollScreenProps) => {
  const { ui } = useChatRoot();
  const { t } = useChatTexts();
  return (
    <>
      <SubHeader onBack={() => ui.back()}>
        <h2 className={styles.chat}>{t('chat')}</h2>
      </SubHeader>
      <div className={styles.content}>
        {title && <h3 className={styles.title}>{title}</h3>}
        {children}
      </div>
      {footer && <div className={styles.footer}>{footer}</div>}
    </>
  );
};

/**
 * Looked up by status without a fallback, so a status added to Poll needs an entry here.
 */
const badges = { new: 'secondary', queued: 'secondary', in_progress: 'accent', done: 'secondaryGreen' } as const;

/**
 * A queued poll is shown as a new one, in text as well as in colour. The other statuses serve
 * directly as text keys, so each needs a text of the same name.
 */
export const PollStatusBadge = ({ status }: { status: Poll['status'] }) => {
  const { t } = useChatTexts();
  return <Badge variant={badges[status]}>{t(status === 'queued' ? 'new' : status)}</Badge>;
};

/** What was asked, and in which way. */
export const PollSummary = ({ poll }: { poll: Poll }) => {
  const { t } = useChatTexts();
  return (
    <div>
      <div className={styles.question}>{poll.question}</div>
      <div className={styles.kind}>{t(poll.getPollKindKey)}</div>
    </div>
  );
};
