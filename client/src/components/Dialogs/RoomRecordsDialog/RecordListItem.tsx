/*
 * Draws one record of the list as a toggle button with its name, its date and possibly a badge. It
 * keeps no state: the list says whether it is selected and what a click does.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomRecord } from '#modules/Record/RoomRecordsStore.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './LeftPanel.module.css';
import { RecordDateFormatter } from './RecordDateFormatter.tsx';

/**
 * LeftPanel reserves a height of 72 for this row in its virtual list, so a layout of another
 * height needs a change there too.
 */
interface RecordListItemProps {
  record: RoomRecord;
  isSelected: boolean;
  /**
   * The badge needs both this and a record with the status 'published'.
   */
  withPublishing: boolean;
  onClick(): void;
}

export const RecordListItem = ({ record, isSelected, withPublishing, onClick }: RecordListItemProps) => {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      data-testid="record-item"
      aria-pressed={isSelected}
      className={`${styles.item} ${isSelected ? styles.selected : ''}`}
      onClick={onClick}
    >
      <span className={styles.line}>
        <FigmaTypography size="main-text-medium" className={styles.name} title={record.name}>
          {record.name}
        </FigmaTypography>
        {withPublishing && record.publicationStatus === 'published' && (
          <Badge variant={isSelected ? 'accent' : 'primary'}>{t('records.public')}</Badge>
        )}
      </span>
      <FigmaTypography size="label-text-medium" className={styles.date}>
        <RecordDateFormatter record={record} />
      </FigmaTypography>
    </button>
  );
};
