import { useTranslation } from '#locales/useTranslation.ts';
import { getRoomUrl } from '#shared/address.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './RoomCard.module.css';

interface ShareLinkButtonProps {
  alias: string;
  isCompact: boolean;
  onCopy(): void;
}

/** Copies the room's address. */
export const ShareLinkButton = ({ alias, isCompact, onCopy }: ShareLinkButtonProps) => {
  const { t } = useTranslation();
  const look = isCompact
    ? { text: t('room.invite'), size: 'small', className: styles.half }
    : { text: t('admin.classrooms.shareRoom'), subVariant: 'link', textColor: 'var(--zk-warningBase)' };
  return (
    <IconButton
      id="share-link"
      {...(look as object)}
      onClick={(event) => {
        event.stopPropagation();
        void copyText(`${CURRENT_ORIGIN}${getRoomUrl(alias)}`).then(onCopy);
      }}
      data-stats="ui_rooms_room_link"
    />
  );
};
