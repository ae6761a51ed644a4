/*
 * Shows one announcement with its state, a button that shows or hides it in the call, and a menu
 * to edit or delete it. Showing and hiding go through the announcements service, which talks to
 * the call and reports when it is busy; editing and deleting work on the service's store. Deletion
 * ties the two together: it waits for the service, hides the announcement if it is on show, and
 * only then drops it from the store and saves.
 */
import Ellipsis from 'lucide-react/icons/ellipsis';
import Pencil from 'lucide-react/icons/pencil';
import Trash from 'lucide-react/icons/trash-2';
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import type { Announcement } from '#modules/Announcements/announcement.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import { wholeWords } from '#ui-kit/wholeWords.ts';
import styles from './AnnouncementCard.module.css';

interface AnnouncementCardProps {
  /**
   * Kept whole and not copied into local state, since its id can change while the card is mounted.
   */
  announcement: Announcement;
  /** Everybody sees it now. */
  enabled: boolean;
}

export const AnnouncementCard = observer(({ announcement, enabled }: AnnouncementCardProps) => {
  const { t } = useTranslation();
  // The button is disabled while this service is busy with any announcement, not just with the one
  // on this card, so showing and hiding cannot be started from two cards at once.
  const service = useAnnouncements();
  const { id, title, description } = announcement;
  return (
    <article className={styles.card}>
      <div className={styles.head}>
        <Badge variant={enabled ? 'accent' : 'secondary'}>
          {t(enabled ? 'announcements.started' : 'announcements.stopped')}
        </Badge>
        <CardMenu announcement={announcement} />
      </div>
      <FigmaTypography as="div" size="main-text-bold" multilineWithEllipsis={2} style={wholeWords}>
        {title}
      </FigmaTypography>
      <FigmaTypography as="div" multilineWithEllipsis={3} style={wholeWords} className={styles.description}>
        {description}
      </FigmaTypography>
      <IconButton
        id="announcementCard-action"
        data-stats={enabled ? 'ui_room_banners_hide' : 'ui_room_banners_show'}
        size="small"
        fullWidth
        text={t(enabled ? 'announcements.hide' : 'announcements.show')}
        disabled={service.isBusy}
        onClick={() => void (enabled ? service.hideAnnouncement(id) : service.showAnnouncement(id))}
      />
    </article>
  );
});

/**
 * Not an observer: the id and the busy flag are read in the handlers at the moment of use, not
 * while rendering.
 */
const CardMenu = ({ announcement }: Pick<AnnouncementCardProps, 'announcement'>) => {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  const service = useAnnouncements();
  const { store } = service;

  // Runs after the user has confirmed. It has to finish in order: wait, hide, delete, save. A
  // failed hide ends it early with the store untouched.
  const remove = async () => {
    // One that is on its way to the call can be taken off only there, and may get another id.
    await when(() => !service.isBusy);
    // Read after the wait on purpose. If the id was "a" at the click and became "b" when the call
    // accepted the announcement, an id taken earlier would miss it both in announcementsToShow and
    // in the list.
    const { id } = announcement;
    // What is still over the call keeps the card, which alone can take it off.
    if (store.announcementsToShow.has(id) && !(await service.hideAnnouncement(id))) return;
    // Deleted before saving, so that the list which is saved no longer has it.
    store.deleteAnnouncement(id);
    store.saveAnnouncements();
  };
  // Opens the question only; nothing is removed until it is accepted, and a refusal leaves the
  // card as it was.
  const confirmRemoval = () =>
    getConfirmation({
      title: t('announcements.deleteBanner'),
      body: t('announcements.confirmAction'),
      type: 'warn',
      onAccept: remove,
    });

  return (
    <DropDownButton
      id="announcement-menu"
      size="small"
      subVariant="clear"
      aria-label={t('common.options')}
      icon={<Icon of={Ellipsis} />}
      withBackdrop={false}
      menu={
        <Popup alignment="bottom-right">
          <Menu>
            <MenuItem
              id="announcement-edit"
              data-qa="annoucement-edit"
              data-stats="ui_room_banners_edit"
              icon={<Icon of={Pencil} />}
              onClick={() => store.setAnnoncementToEdit(announcement.id)}
            >
              {t('common.edit')}
            </MenuItem>
            <MenuItem
              id="announcement-delete"
              data-qa="annoucement-delete"
              data-stats="ui_room_banners_delete"
              variant="red"
              icon={<Icon of={Trash} />}
              onClick={confirmRemoval}
            >
              {t('common.delete')}
            </MenuItem>
          </Menu>
        </Popup>
      }
    />
  );
};
