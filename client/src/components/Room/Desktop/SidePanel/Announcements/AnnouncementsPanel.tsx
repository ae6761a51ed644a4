/*
 * Switches between the list of announcements and the editor, and turns the service's errors into
 * toasts. The store decides which of the two is seen: setting an announcement to edit brings up
 * the editor, and resetting it brings back the list with its create button.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useAnnouncements } from '#hooks/useAnnouncements.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { AnnouncementEditor } from './AnnouncementEditor.tsx';
import { AnnouncementsList } from './AnnouncementsList.tsx';
import styles from './AnnouncementsPanel.module.css';

/** Where somebody prepares announcements and shows them to the call. */
export const AnnouncementsPanel = observer(() => {
  const { t } = useTranslation();
  const service = useAnnouncements();
  const { store, error, isLoading, isBusy } = service;
  // Both are needed for the editor; with either missing the list is shown.
  const { announcementToEdit, draft } = store;

  // The error is reset once it has been shown. That makes the effect run again and stop at the
  // first line, and it lets the same error be noticed next time: two equal values in a row would
  // not change the dependency.
  useEffect(() => {
    if (!error) return;
    showErrorToast(t(error));
    service.resetError();
  }, [error, service, t]);

  return (
    <div data-panel-name="announcements" className={styles.panel}>
      {announcementToEdit && draft ? (
        <AnnouncementEditor announcementToEdit={announcementToEdit} draft={draft} />
      ) : (
        <>
          <div className={styles.create}>
            <IconButton
              id="announcements-create"
              data-stats="ui_room_banners_create"
              variant="primary"
              fullWidth
              text={t('announcements.create')}
              disabled={isLoading || isBusy}
              onClick={() => store.setBlankAnnouncementToEdit()}
            />
          </div>
          <AnnouncementsList />
        </>
      )}
    </div>
  );
});
