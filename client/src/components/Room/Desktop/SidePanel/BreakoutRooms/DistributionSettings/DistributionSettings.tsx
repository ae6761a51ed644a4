/*
 * A button folds and unfolds the settings for distributing people. Folded, it leaves two badges
 * with the counts; unfolded, it gives way to a form for the people who have a room and one for
 * those who have none. Both counts come from the shared store, so a form appears or goes as people
 * are assigned.
 */
import Split from 'lucide-react/icons/split';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { DistributionBadges } from './DistributionBadges.tsx';
import { DistributionForm, DistributionFormVariant } from './DistributionForm.tsx';
import styles from './DistributionSettings.module.css';

/** Spreads people over the rooms before a session. */
export const DistributionSettings = observer(() => {
  const { t } = useTranslation();
  // Local state, lost on unmount. The people list drops this component while a session is started,
  // so the settings are folded again when it comes back.
  const [isOpen, setOpen] = useState(false);
  const store = breakoutRoomsStore.getInstance();
  const notDistributedCount = store.unassignedParticipants.length;
  const distributedCount = store.store.distributionManager.breakoutRoomsParticipantIds.length;

  // A group of zero gets no form. With everybody assigned, say 8 and 0, just the form that
  // shuffles is left.
  return (
    <div id="distribution-settings" className={`${styles.settings} ${isOpen ? styles.open : ''}`}>
      {isOpen ? (
        <div className={styles.forms}>
          {distributedCount > 0 && (
            <DistributionForm variant={DistributionFormVariant.Distributed} count={distributedCount} />
          )}
          {notDistributedCount > 0 && (
            <DistributionForm variant={DistributionFormVariant.NotDistributed} count={notDistributedCount} />
          )}
        </div>
      ) : (
        <DistributionBadges notDistributedCount={notDistributedCount} distributedCount={distributedCount} />
      )}
      <IconButton
        id="distribution-settings-button"
        size="large"
        fullWidth
        icon={<Icon of={Split} />}
        text={t('breakoutRooms.distribution')}
        aria-expanded={isOpen}
        isSelected={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
    </div>
  );
});
