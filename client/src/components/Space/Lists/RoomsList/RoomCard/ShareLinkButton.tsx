/*
 * Draws the button that puts a room's full address on the clipboard, and reports success to its
 * parent or failure in a toast.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { getRoomUrl } from '#shared/address.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import styles from './RoomCard.module.css';

interface ShareLinkButtonProps {
  alias: string;
  isCompact: boolean;
  onCopy(): void;
}

/** Copies the room's address. */
export const ShareLinkButton = ({ alias, isCompact, onCopy }: ShareLinkButtonProps) => {
  const { t } = useTranslation();
  // Both forms differ in looks alone; the id, the click and the statistics mark are shared below.
  const look: IconButtonProps = isCompact
    ? { text: t('room.invite'), size: 'small', className: styles.half }
    : { text: t('admin.classrooms.shareRoom'), subVariant: 'link', textColor: 'var(--zk-warningBase)' };
  return (
    <IconButton
      id="share-link"
      {...look}
      onClick={(event) => {
        // Keeps the click from reaching handlers of the elements around the button.
        event.stopPropagation();
        // The failure handler is the second argument of then rather than a later catch, so an
        // error thrown by onCopy would not be shown as a failed copy.
        copyText(`${CURRENT_ORIGIN}${getRoomUrl(alias)}`).then(onCopy, () =>
          showErrorToast(t('admin.notifications.linkCopyFail')),
        );
      }}
      data-stats="ui_rooms_room_link"
    />
  );
};
