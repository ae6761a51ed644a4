/*
 * Lists ways to pass on a room link: Telegram, email, an optional calendar event, and the
 * clipboard. Each option carries its own action, and one click handler runs that action and then
 * closes the dialog. Web pages open in a new tab through a shared helper, while the mail address
 * goes to the browser directly.
 */
import Calendar from 'lucide-react/icons/calendar-plus';
import Copy from 'lucide-react/icons/copy';
import Mail from 'lucide-react/icons/mail';
import Send from 'lucide-react/icons/send';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { copyText } from '#shared/clipboard.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast, showSuccessToast } from '#ui-kit/toasts.tsx';
import styles from './InviteModal.module.css';

/**
 * The owner holds the open state; the dialog only asks to be closed.
 */
interface InviteModalProps {
  isOpen: boolean;
  onClose(): void;
  roomLink: string;
  /**
   * Replaces the usual invitation title; an empty string would be kept as it is.
   */
  title?: string;
  /** Offers an event with the link in its description. */
  showCalendar?: boolean;
}

/** Hands the link of a room to others. */
export const InviteModal = observer(({ isOpen, onClose, roomLink, title, showCalendar = false }: InviteModalProps) => {
  const { t } = useTranslation();
  const { isCompact } = useStores().uiStore;
  // Comes after the hooks, which have to run in the same order whether the dialog is open or not.
  if (!isOpen) return null;

  const text = t('userJourney.invite.inviteText');
  // Handles its own failure with a log entry and a toast, so the click handler can drop the
  // promise.
  const copy = async () => {
    try {
      await copyText(roomLink);
      showSuccessToast(t('userJourney.invite.linkCopied'));
    } catch (error) {
      logger.warn('Invite: Failed to copy link', { error });
      showErrorToast(t('errors.somethingWentWrong'));
    }
  };

  // Without the calendar its entry is false, and the list below skips it.
  const options = [
    {
      id: 'invite-telegram',
      icon: Send,
      text: t('userJourney.invite.telegram'),
      act: () => openPage('https://t.me/share/url', { url: roomLink, text }),
    },
    {
      id: 'invite-email',
      icon: Mail,
      text: t('userJourney.invite.email'),
      // The text and the link share the body, with a blank between them. Being encoded as a whole,
      // a "&" or "?" in the link can't end the body early.
      act: () => location.assign(`mailto:?${encodeQuery({ body: `${text} ${roomLink}` })}`),
    },
    showCalendar && {
      id: 'invite-calendar',
      icon: Calendar,
      text: t('userJourney.postCall.newMeetingModal.addToCalendar'),
      // Fills in the title and the link but passes no time for the event.
      act: () =>
        openPage('https://calendar.google.com/calendar/render', {
          action: 'TEMPLATE',
          text: t('userJourney.postCall.calendarEventTitle'),
          details: roomLink,
        }),
    },
    { id: 'invite-copy-link', icon: Copy, text: t('userJourney.invite.copyLink'), act: copy },
  ];
  return (
    <Dialog
      withNewHeader
      isCompact={isCompact}
      title={title ?? t('userJourney.invite.title')}
      style={{ width: 400 }}
      onClose={onClose}
    >
      <FigmaTypography as="p" className={styles.subtitle}>
        {t('userJourney.invite.subtitle')}
      </FigmaTypography>
      <div className={styles.options}>
        {options.map(
          (option) =>
            option && (
              <IconButton
                key={option.id}
                id={option.id}
                fullWidth
                size="large"
                icon={<Icon of={option.icon} />}
                text={option.text}
                className={styles.option}
                onClick={() => {
                  // The action starts inside the click, which browsers ask for before they open a
                  // tab or write to the clipboard. Closing doesn't wait for it, so the toast about
                  // copying can come after the dialog has gone.
                  void option.act();
                  onClose();
                }}
              />
            ),
        )}
      </div>
    </Dialog>
  );
});

/**
 * The address must come without a query, since the question mark is added here. With "noopener"
 * the opened page gets no handle on this one.
 */
const openPage = (address: string, query: Record<string, string>) =>
  window.open(`${address}?${encodeQuery(query)}`, '_blank', 'noopener');

/** With "%20" for blanks: mail programs show a plus as it stands. */
const encodeQuery = (query: Record<string, string>) =>
  Object.entries(query)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&');
