/*
 * Offers the video of a record and, depending on its transcription, the summary, the text and the
 * subtitles, or a way to request them. RecordDownloadButton owns the request and its progress;
 * DownloadMenu derives its entries from the record, the plan and that progress, and leaves the
 * downloads to the RoomRecordsStore. After a request the list is refreshed, so that the menu can
 * go by the new status of the record.
 */
import Download from 'lucide-react/icons/download';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';

interface RecordDownloadProps {
  record: RoomRecord;
  cloudRecords: RoomRecordsStore;
  refreshList(): Promise<void>;
}

/** The video, and what was written down of it. */
export const RecordDownloadButton = observer(({ record, cloudRecords, refreshList }: RecordDownloadProps) => {
  const { t } = useTranslation();
  // Held by the button and not by the menu, so the progress does not depend on whether the menu is
  // mounted.
  const [isRequesting, setRequesting] = useState(false);
  // The order matters: the flag falls after the list has been refreshed. If it fell earlier, the
  // menu could offer the request again while it still has the record without a status.
  const request = async () => {
    setRequesting(true);
    await cloudRecords.requestTranscription(record);
    await refreshList();
    setRequesting(false);
  };
  return (
    <DropDownButton
      id="download-video"
      size="small"
      icon={<Icon of={Download} />}
      text={t('records.downloadArtefacts')}
      menu={
        <DownloadMenu
          record={record}
          cloudRecords={cloudRecords}
          isRequesting={isRequesting}
          requestTranscription={() => void request()}
        />
      }
    />
  );
});

/**
 * What is not named here goes on to NewPopup, after the defaults for alignment and title, and can
 * therefore replace them.
 */
interface DownloadMenuProps extends NewPopupProps {
  record: RoomRecord;
  cloudRecords: RoomRecordsStore;
  isRequesting: boolean;
  requestTranscription(): void;
}

export const DownloadMenu = observer((props: DownloadMenuProps) => {
  const { record, cloudRecords, isRequesting, requestTranscription, ...popupProps } = props;
  const { t } = useTranslation();
  const { paymentStore, rootStore, uiStore } = useStores();
  // Without a current plan both features are undefined, which hides the summary and the request
  // but not a finished transcription.
  const { transcribationMakeSummary, transcribationOnDemand } = paymentStore.currentPlan?.features ?? {};
  const { transcriptionStatus } = record;
  // Opens the entries for text and subtitles; the summary also needs one of the two features of
  // the plan.
  const isWritten = transcriptionStatus === 'finished';
  // The own request counts as pending at once, before the refreshed record says so. It also hides
  // the entry that requests, which is otherwise offered for a record without the key
  // transcriptionStatus: a key that is present with any value, even undefined, rules it out.
  const isPending = transcriptionStatus === 'pending' || isRequesting;
  // One flag of the store locks the three transcription files together; the video stays available
  // meanwhile.
  const disabled = cloudRecords.isLoadingRecordTranscription;

  return (
    <NewPopup
      alignment="bottom-right"
      isCompact={uiStore.isCompact}
      title={t('records.downloadArtefacts')}
      {...popupProps}
    >
      <Menu select="single" isCompact={uiStore.isCompact}>
        <MenuItem
          id="donwload-video-file"
          onClick={() => {
            // Counted when the download is asked for, not when it has succeeded.
            rootStore.metrics.marketing.trackRoomRecordDownload(record.name);
            void cloudRecords.downloadRecord(record);
          }}
        >
          {t('records.video')}
        </MenuItem>
        {isWritten && (transcribationMakeSummary || transcribationOnDemand) && (
          <MenuItem
            id="donwload-summary-file"
            disabled={disabled}
            onClick={() => void cloudRecords.downloadSummary(record)}
          >
            {t('records.summary')}
          </MenuItem>
        )}
        {isWritten && (
          <>
            <MenuItem
              id="donwload-transcription-file"
              disabled={disabled}
              onClick={() => void cloudRecords.downloadTranscription(record)}
            >
              {t('records.transcription')}
            </MenuItem>
            <MenuItem
              id="donwload-subtitles-file"
              disabled={disabled}
              onClick={() => void cloudRecords.downloadSubtitles(record)}
            >
              {t('records.subtitles')}
            </MenuItem>
          </>
        )}
        {isPending && (
          <MenuItem id="transcription-pending" disabled>
            {t('records.transcriptionPending')}
          </MenuItem>
        )}
        {transcribationOnDemand && !('transcriptionStatus' in record) && !isRequesting && (
          <MenuItem id="transcription-request" onClick={requestTranscription}>
            {t('records.requestTranscription')}
          </MenuItem>
        )}
      </Menu>
    </NewPopup>
  );
});
