/*
 * Shows how many people have no room yet, in red, and how many have one, in green, leaving out a
 * count that is zero or not given.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import styles from './DistributionSettings.module.css';

interface DistributionBadgesProps {
  notDistributedCount?: number;
  distributedCount?: number;
}

export const DistributionBadges = ({ notDistributedCount, distributedCount }: DistributionBadgesProps) => {
  const { t } = useTranslation();
  if (!notDistributedCount && !distributedCount) return null;
  // `Boolean` matters here: a bare 0 before `&&` would be rendered as text.
  return (
    <div className={styles.badges}>
      {Boolean(notDistributedCount) && (
        <Badge variant="red">{`${t('breakoutRooms.notDistributed')} ${notDistributedCount}`}</Badge>
      )}
      {Boolean(distributedCount) && (
        <Badge variant="green">{`${t('breakoutRooms.distributed')} ${distributedCount}`}</Badge>
      )}
    </div>
  );
};
