/*
 * Shows an icon and one translated line in place of the list, when the menu is told that there is
 * nobody to show.
 */
import Users from 'lucide-react/icons/users';
import { useTranslation } from '#locales/useTranslation.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './PreJoinParticipantList.module.css';

export const NoParticipantsLayout = () => {
  const { t } = useTranslation();
  return (
    <div className={styles.nobody}>
      <Icon of={Users} size={40} />
      <FigmaTypography size="main-text-bold">{t('join.step4.noParticipants')}</FigmaTypography>
    </div>
  );
};
