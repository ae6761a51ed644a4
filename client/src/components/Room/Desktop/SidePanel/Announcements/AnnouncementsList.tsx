import { observer } from 'mobx-react-lite';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { AnnouncementCard } from './AnnouncementCard.tsx';
import styles from './AnnouncementsPanel.module.css';

export const AnnouncementsList = observer(() => {
  const { announcementToShow, isBusy, isLoading, store } = useAnnouncements();
  const { myPeer } = useStores().roomStore;
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <Loader enabled size={48} />
      </div>
    );
  }
  // While an own one is being shown, it may come back under another id first.
  const isOthersShown =
    announcementToShow && myPeer?.isModerator && !isBusy && !store.findAnnouncement(announcementToShow.id);
  return (
    <div className={styles.list}>
      {store.announcements.map((announcement) => (
        <AnnouncementCard
          key={announcement.id}
          announcement={announcement}
          enabled={store.announcementsToShow.has(announcement.id)}
        />
      ))}
      {isOthersShown && <AnnouncementCard announcement={announcementToShow} enabled isOthers />}
    </div>
  );
});
