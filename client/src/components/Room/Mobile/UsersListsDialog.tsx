import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { NewPopup } from '#ui-kit/components/NewPopup.tsx';
import { PieceBoundary } from '../../ErrorBoundary/PieceBoundary.tsx';
import { UserList } from '../../UsersList/UserList.tsx';
import styles from './UsersListsDialog.module.css';

interface UsersListsDialogProps {
  isVisible: boolean;
  onClose(): void;
}

/** The people in the call, as a sheet over the tiles. */
export const UsersListsDialog = observer(({ isVisible, onClose }: UsersListsDialogProps) => {
  const { t } = useTranslation();
  const { isMobileDeviceOrCompactView } = useStores().uiStore;
  return (
    <NewPopup
      title={t('common.participants')}
      isCompact={isMobileDeviceOrCompactView}
      showSwipeIndicator
      isVisible={isVisible}
      onClose={onClose}
    >
      <div className={styles.list}>
        <PieceBoundary piece="list of participants" resetKeys={[isVisible]}>
          <UserList />
        </PieceBoundary>
      </div>
    </NewPopup>
  );
});
