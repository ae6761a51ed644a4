/*
 * Publishes a record or takes it back, and shows since when and how often it was viewed. The
 * status comes from the record itself, dates and views from a separate request made by
 * usePublicationMeta. Switching goes through the RoomRecordsStore and then refreshes the list,
 * from which the new status is expected as a prop. The panel is made anew for another record id,
 * so a running change does not lock the button of the next record.
 */
import LinkIcon from 'lucide-react/icons/link';
import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RecordPublicationMeta } from '#modules/Api/families/RecordApi.ts';
import type { RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { formatDate, formatTime } from '#shared/dates.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { getWordEnding } from '#shared/language.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { tellLinkCopied } from '../../Space/Buttons/linkNotice.ts';
import styles from './RightPanel.module.css';

interface RecordPublishingPanelProps {
  isActive: boolean;
  selectedRecord?: RoomRecord;
  cloudRecords: RoomRecordsStore;
  refreshList(): Promise<void>;
}

/** Shows the record to everybody who has its link, or to nobody. */
export const RecordPublishingPanel = ({ isActive, selectedRecord, ...props }: RecordPublishingPanelProps) =>
  isActive && selectedRecord && <PublishingPanel key={selectedRecord.id} record={selectedRecord} {...props} />;

interface PublishingPanelProps {
  record: RoomRecord;
  cloudRecords: RoomRecordsStore;
  refreshList(): Promise<void>;
}

const PublishingPanel = ({ record, cloudRecords, refreshList }: PublishingPanelProps) => {
  const { t } = useTranslation();
  const meta = usePublicationMeta(record, cloudRecords);
  const [isChanging, setChanging] = useState(false);
  // Read from the record and not from meta, so the buttons are right before the request for dates
  // is answered.
  const isPublished = record.publicationStatus === 'published';

  // The direction is that of the drawing in which the click came. The button stays locked until
  // the list is refreshed too, since before that it could still carry the old direction.
  const toggle = async () => {
    setChanging(true);
    await (isPublished ? cloudRecords.UnPublishRecord(record) : cloudRecords.PublishRecord(record));
    await refreshList();
    setChanging(false);
  };
  const copyLink = async () => {
    // Without an alias there is no link to build, so nothing is copied and no notice appears.
    if (!record.playbackEventAlias) return;
    try {
      // Awaited, so that the notice of success comes after the text was really copied.
      await copyText(`${CURRENT_ORIGIN}/play/${record.playbackEventAlias}`);
      tellLinkCopied();
    } catch (error) {
      logger.warn('Record: Failed to copy the link', { case: 'RecordPublishingPanel', error });
    }
  };

  const changedAt = meta?.readinessStatusChangedAt;
  // Shows 0 while the request is running and also when its answer holds no count.
  const views = meta?.totalViews ?? 0;
  // Three cases are kept apart: undefined meta is still loading and gives no text; meta without a
  // date gives a text just for an unpublished record; with a date the wording follows the current
  // status.
  const describeStatus = () => {
    if (!meta) return '';
    if (!changedAt) return isPublished ? '' : t('records.publishing.noDate');
    const key = isPublished ? 'records.publishing.publishDate' : 'records.publishing.unPublishDate';
    return t(key, { date: formatDate(changedAt), time: formatTime(changedAt) });
  };
  return (
    <div className={styles.publishing}>
      <div className={styles.status}>
        <FigmaTypography size="label-text-medium">{describeStatus()}</FigmaTypography>
        <FigmaTypography size="label-text-medium">
          {t('records.publishing.viewCounter', { count: views, word: getWordEnding('views', views) })}
        </FigmaTypography>
      </div>
      {isPublished && (
        <IconButton
          id="copy-link"
          subVariant="link"
          icon={<Icon of={LinkIcon} size={16} />}
          text={t('records.publishing.copyLink')}
          onClick={() => void copyLink()}
        />
      )}
      <IconButton
        id="publish-record"
        size="small"
        variant={isPublished ? 'secondary' : 'primary'}
        text={t(isPublished ? 'records.publishing.unPublish' : 'records.publishing.publish')}
        disabled={isChanging}
        onClick={(event) => isFirstClick(event) && void toggle()}
      />
    </div>
  );
};

/** Undefined while it is loaded; without an answer nothing is known of dates and views. */
function usePublicationMeta(record: RoomRecord, { recordApi }: RoomRecordsStore) {
  // The answer is kept together with the record it belongs to, so that it can be told from one for
  // an earlier record.
  const [loaded, setLoaded] = useState<{ record: RoomRecord; meta: Partial<RecordPublicationMeta> }>();
  useEffect(() => {
    // Each run of the effect has its own flag. Its cleanup lowers it on a change of record or on
    // unmounting, and an answer that comes later is then dropped.
    let isWanted = true;
    const { spaceId, roomId, id: recordId } = record;
    // A response without data becomes an empty object, which ends the loading state without
    // claiming a date or a count.
    void recordApi.getPublicationMeta({ spaceId, roomId, recordId }).then(({ data: meta = {} }) => {
      if (isWanted) setLoaded({ record, meta });
    });
    // void keeps the assigned false from being the return value, as a cleanup is to return
    // nothing.
    return () => void (isWanted = false);
  }, [record, recordApi]);
  // Compared by identity: if a refresh brings a new object for the same record, the old answer is
  // hidden at once and the effect loads again, which is how date and views follow a change.
  return loaded?.record === record ? loaded.meta : undefined;
}
