/*
 * Draws a card for each announcement of the store, in the store's order, or a loader in their
 * place while the service is loading.
 */
import { observer } from 'mobx-react-lite';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { AnnouncementCard } from './AnnouncementCard.tsx';
import styles from './AnnouncementsPanel.module.css';

export const AnnouncementsList = observer(() => {
  const { isLoading, store } = useAnnouncements();
  // Checked before the list is read, so an unfinished load does not look like an empty list.
  if (isLoading) {
    return (
      <div className={styles.loading}>
        <Loader enabled size={48} />
      </div>
    );
  }
  return (
    <div className={styles.list}>
      {store.announcements.map((announcement) => (
        <AnnouncementCard
          key={announcement.id}
          announcement={announcement}
          enabled={store.announcementsToShow.has(announcement.id)}
        />
      ))}
    </div>
  );
});
