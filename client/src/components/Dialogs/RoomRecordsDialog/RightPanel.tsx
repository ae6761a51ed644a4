/*
 * Draws the right side of the recordings dialog: a header with the record's name and actions, the
 * player and the publishing panel, or a message when no record is chosen. The record and the
 * refresh function come from the dialog, while loading flags and requests belong to the shared
 * records store. Actions that change the list call the store first and then refresh, which lets
 * the dialog drop a choice that no longer exists. The payment plan decides which download control
 * the header gets.
 */
import Download from 'lucide-react/icons/download';
import Pencil from 'lucide-react/icons/pencil';
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { formatSizeInBytes } from '#shared/language.ts';
import { clamp } from '#shared/records.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { RecordDateFormatter } from './RecordDateFormatter.tsx';
import { RecordDownloadButton } from './RecordDownloadButton.tsx';
import { RecordNameEditor } from './RecordNameEditor.tsx';
import { RecordPublishingPanel } from './RecordPublishingPanel.tsx';
import { RecordVideoPlayer } from './RecordVideoPlayer.tsx';
import styles from './RightPanel.module.css';
import { RightPanelMessage } from './RightPanelMessage.tsx';

interface RightPanelProps {
  cloudRecords: RoomRecordsStore;
  selectedRecord?: RoomRecord;
  /**
   * Makes the header read-only: no renaming, deleting or downloading while a record is being
   * picked.
   */
  isRecordSelector: boolean;
  withPublishing: boolean;
  /**
   * True for a search text or a date range. The published filter is not counted, as it has a
   * message of its own.
   */
  isSearchApplied: boolean;
  onlyPublished: boolean;
  refreshList(): Promise<void>;
}

/** The chosen record, or why there is none. */
export const RightPanel = observer((props: RightPanelProps) => {
  const { cloudRecords, selectedRecord, isRecordSelector, withPublishing, refreshList } = props;
  // The loader takes the place of the whole panel, publishing included. With nothing chosen this
  // step is passed by, and EmptyMessage deals with the loading itself.
  if (selectedRecord && cloudRecords.isLoadingRooms) {
    return (
      <section className={styles.panel}>
        <Loader centered />
      </section>
    );
  }
  return (
    <section className={styles.panel}>
      {selectedRecord ? (
        <>
          <RecordHeader
            key={selectedRecord.id}
            record={selectedRecord}
            cloudRecords={cloudRecords}
            isReadOnly={isRecordSelector}
            refreshList={refreshList}
          />
          <RecordVideoPlayer record={selectedRecord} cloudRecords={cloudRecords} />
        </>
      ) : (
        <EmptyMessage {...props} />
      )}
      <RecordPublishingPanel
        isActive={withPublishing}
        selectedRecord={selectedRecord}
        cloudRecords={cloudRecords}
        refreshList={refreshList}
      />
    </section>
  );
});

const EmptyMessage = observer(({ cloudRecords, isSearchApplied, onlyPublished }: RightPanelProps) => {
  const { t } = useTranslation();
  const { room, records, isLoadingRecords, isLoadingRooms } = cloudRecords;
  // The order of these checks matters: a missing room comes first, since without one there are no
  // records to speak of.
  if (!room && !isLoadingRooms)
    return <RightPanelMessage text={t('records.selectRoomHint')} hint={t('records.hint')} />;
  // Draws nothing while loading, so that a message about an empty room does not flash before the
  // records arrive.
  if (isLoadingRecords || isLoadingRooms) return null;
  // Only a loaded list of length 0 goes further. With 3 records, or with no list at all (undefined
  // is not 0), the person is asked to choose a record.
  if (records?.items.length !== 0) return <RightPanelMessage text={t('records.selectRecordHint')} />;
  // Wins over the search message: with both a search text and the published filter on, the text is
  // about published records.
  if (onlyPublished) return <RightPanelMessage text={t('records.noPublishedRecordsInRoom')} />;
  return <RightPanelMessage text={t(isSearchApplied ? 'records.noRecordsForConditions' : 'records.noRecordsInRoom')} />;
});

interface RecordHeaderProps {
  record: RoomRecord;
  cloudRecords: RoomRecordsStore;
  isReadOnly: boolean;
  refreshList(): Promise<void>;
}

const RecordHeader = observer(({ record, cloudRecords, isReadOnly, refreshList }: RecordHeaderProps) => {
  const { t } = useTranslation();
  const { getConfirmation } = useConfirmation();
  // The header is keyed by the record's id, so choosing another record starts with a closed
  // editor.
  const [isEditorOpen, setEditorOpen] = useState(false);
  const name = useRef<HTMLDivElement>(null);
  // The 0 does not reach the screen, because the layout effect below measures the name before the
  // browser paints.
  const [inputWidth, setInputWidth] = useState(0);
  // The editor gets twice the width of the drawn name, kept between 130 and 484 pixels: a name of
  // 50 gives 100 and so 130, 200 gives 400, and 300 gives 600 and so 484. It is measured again
  // after a rename.
  useLayoutEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- only the drawn name knows its width
    setInputWidth(clamp(2 * name.current!.offsetWidth, 130, 484));
  }, [record.name]);
  // In a narrow window it stands below the list, where nobody would see that something was chosen.
  useEffect(() => void name.current!.scrollIntoView({ block: 'nearest', behavior: 'smooth' }), []);

  const remove = async () => {
    await cloudRecords.deleteRecord(record);
    // Both requests wait for the deletion, or they could still count the deleted record. They do
    // not depend on each other, so they run side by side.
    await Promise.all([cloudRecords.getSizeInSpace(), refreshList()]);
  };
  // Only opens the question. The deletion hangs on onAccept, so declining leaves the record and
  // the list as they were.
  const askToRemove = () =>
    getConfirmation({
      type: 'warn',
      title: t('records.removeRecordTitle', { name: record.name }),
      body: t('records.removeRecordBody'),
      acceptText: t('common.delete'),
      declineText: t('common.no'),
      onAccept: remove,
    });

  return (
    <>
      <div className={styles.row}>
        <div ref={name} className={styles.name}>
          <FigmaTypography size="main-text-bold" title={record.name}>
            {record.name}
          </FigmaTypography>
        </div>
        {!isReadOnly && (
          <>
            <IconButton
              id="rename-record"
              size="small"
              subVariant="clear"
              icon={<Icon of={Pencil} />}
              tooltip={t('records.renameRecord')}
              onClick={() => setEditorOpen(true)}
            />
            <div className={styles.actions}>
              <IconButton
                id="delete-record"
                size="small"
                variant="red"
                icon={<Icon of={Trash2} />}
                tooltip={t('records.removeRecordHint')}
                onClick={askToRemove}
              />
              <DownloadControl record={record} cloudRecords={cloudRecords} refreshList={refreshList} />
            </div>
          </>
        )}
        <RecordNameEditor
          record={record}
          cloudRecords={cloudRecords}
          isEditorOpen={isEditorOpen}
          inputWidth={inputWidth}
          onSave={() => setEditorOpen(false)}
          onCancel={() => setEditorOpen(false)}
        />
      </div>
      <FigmaTypography size="label-text-medium" className={styles.details}>
        <RecordDateFormatter record={record} separator={<Separator />} />
        {record.startedAt && <Separator />}
        {formatSizeInBytes(record.fileSize)}
      </FigmaTypography>
    </>
  );
});

const Separator = () => <span className={styles.separator}>|</span>;

/** Plans without transcriptions have nothing but the video. */
const DownloadControl = observer(({ record, cloudRecords, refreshList }: Omit<RecordHeaderProps, 'isReadOnly'>) => {
  const { t } = useTranslation();
  const { paymentStore, rootStore } = useStores();
  // Until a plan is known the features are an empty object, so all three flags are undefined and
  // the plain video button is shown.
  const { recordAudioTracks, transcribationMakeSummary, transcribationTranscribeAudioTracks } =
    paymentStore.currentPlan?.features ?? {};
  // One of the three features is enough for the fuller download button.
  if (recordAudioTracks || transcribationMakeSummary || transcribationTranscribeAudioTracks) {
    return <RecordDownloadButton record={record} cloudRecords={cloudRecords} refreshList={refreshList} />;
  }
  return (
    <IconButton
      id="download-video"
      size="small"
      icon={<Icon of={Download} />}
      text={t('records.video')}
      onClick={() => {
        rootStore.metrics.marketing.trackRoomRecordDownload(record.name);
        // Not awaited: the click handler ends at once and the download goes on in the store.
        void cloudRecords.downloadRecord(record);
      }}
    />
  );
});
