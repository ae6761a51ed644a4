/*
 * Holds the state of the recordings dialog and joins its two panels. The left panel sets the
 * filters and the chosen id; a change of room or filters makes an effect ask the store for a new
 * list, and the chosen record is then looked up in that list. The right panel shows that record
 * and calls back to refresh after changes. Three small hooks keep the store on the current space,
 * turn store errors into toasts and put the record's address into the browser.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RecordsQuery, RoomRecord, RoomRecordsStore } from '#modules/Record/RoomRecordsStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { formatSizeInBytes } from '#shared/language.ts';
import { parseUrl } from '#shared/urlQueryService.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Dialog, DialogCloseReason } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { type DateRange, LeftPanel } from './LeftPanel.tsx';
import { RightPanel } from './RightPanel.tsx';
import styles from './RoomRecordsDialog.module.css';

export interface RoomRecordsDialogProps {
  cloudRecords: RoomRecordsStore;
  title?: string;
  /** To choose one record; `onSelectRecord` gets its id. */
  isRecordSelector?: boolean;
  /** The chosen record takes the place of another one. */
  isRecordReplaceDialog?: boolean;
  /** The room is chosen in the dialog. */
  isSpaceRecordsDialog?: boolean;
  /**
   * Adds the publishing panel's mode to both sides and gives the content a taller layout.
   */
  withPublishing?: boolean;
  /** The dialog is about this record alone. */
  initialRecordId?: string;
  /** Keeps the address as it is when a record is chosen. */
  noUrlUpdateOnRecordSelect?: boolean;
  /**
   * Called by the close button and by both footer buttons; other ways of closing are ignored.
   */
  onClose?(): void;
  onSelectRecord?(recordId: string): void;
  onNavigateBack?(): void;
}

/** The recordings of a room: found, played, named, published, downloaded and deleted. */
export const RoomRecordsDialog = observer((props: RoomRecordsDialogProps) => {
  const { cloudRecords, isRecordSelector = false, withPublishing = false, initialRecordId, onClose } = props;
  const { t } = useTranslation();
  const [dateToLoad, setDateToLoad] = useState<DateRange>();
  const [searchText, setSearchText] = useState('');
  const [onlyPublished, setOnlyPublished] = useState(false);
  // Only the id is kept, and the record is looked up at each render. A refreshed list thus brings
  // fresh data, and a record that has gone from it is no longer selected. The initial id is read
  // only on the first render.
  const [chosenId, setChosenId] = useState(initialRecordId);
  const { records, room, spaceId, recordsSizeInSpace } = cloudRecords;
  const selectedRecord = records?.items.find(({ id }) => id === chosenId);

  // A filter that is not set goes out as undefined. The record id is left out of the type because
  // the first request adds it separately.
  const filters: Omit<RecordsQuery, 'recordId'> = {
    ...dateToLoad,
    name: searchText || undefined,
    publicationStatus: onlyPublished ? 'published' : undefined,
  };
  // Called with a query when the filters change, and without one by the right panel after a record
  // was changed.
  const refreshList = async (query?: RecordsQuery) => {
    await cloudRecords.fetchRecords(query);
    // Another one may have been chosen while the list was on its way.
    setChosenId((latestId) => {
      // A record named in the last query wins over the person's choice. Either is kept only if the
      // new list has it: with "a" chosen and a list of "b" and "c", the choice becomes undefined.
      const wantedId = cloudRecords.lastQuery.recordId ?? latestId;
      return cloudRecords.records?.items.some(({ id }) => id === wantedId) ? wantedId : undefined;
    });
  };

  // Effects run in the order they are declared, so on opening the store gets its space before the
  // list is asked for further down.
  useSpaceOfDialog(cloudRecords, () => setChosenId(undefined));
  useErrorToast(cloudRecords);
  useRecordAddress(props.noUrlUpdateOnRecordSelect ? undefined : selectedRecord);
  // Runs again when the store moves to another space, and waits while it has none.
  useEffect(() => {
    if (spaceId) void cloudRecords.getSizeInSpace();
  }, [cloudRecords, spaceId]);

  // An effect event sees the latest filters. The filters object is new at every render, so as a
  // dependency of the effect it would ask for the list each time.
  const begin = useEffectEvent(() => refreshList({ ...filters, recordId: initialRecordId }));
  useEffect(() => {
    void begin();
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- what the list is asked with
  }, [room?.id, dateToLoad, searchText, onlyPublished, initialRecordId]);

  // During a repeated request the badge is hidden, so an outdated size is not shown.
  const hasSize = cloudRecords.isRecordsSizeInSpaceFetched && !cloudRecords.isRecordsSizeInSpaceFetching;
  // Needs a loaded list, so the message does not appear while the record is still on its way. When
  // the recordings in the space take up 0 bytes, the panels and their own empty message are shown
  // instead.
  const isNotFound = initialRecordId && records && !selectedRecord && recordsSizeInSpace !== 0;
  // Both panels get the same values. The controls are disabled when there is no room, or when the
  // dialog is about one record and is not a selector; a selector opened on a record keeps them
  // enabled.
  const controls = {
    cloudRecords,
    withPublishing,
    selectedRecord,
    disableControls: Boolean(initialRecordId && !isRecordSelector) || !room,
    filters,
  };
  return (
    <Dialog
      title={
        <div className={styles.title}>
          {initialRecordId && (
            <IconButton
              id="back-records"
              size="small"
              icon={<Icon of={ArrowLeft} />}
              aria-label={t('common.back')}
              onClick={() => {
                // The choice is dropped first, then the caller moves on.
                setChosenId(undefined);
                props.onNavigateBack?.();
              }}
            />
          )}
          <FigmaTypography size="h2">{props.title ?? t('records.title')}</FigmaTypography>
          {!isRecordSelector && hasSize && (
            <Badge>{t('records.userSpaceInSpace', { user: formatSizeInBytes(recordsSizeInSpace) })}</Badge>
          )}
        </div>
      }
      isUseClickOutsideDisabled
      onClose={(reason) => reason === DialogCloseReason.CloseButton && onClose?.()}
    >
      <div className={`${styles.content} ${withPublishing ? styles.tall : ''}`}>
        {isNotFound ? (
          <FigmaTypography size="h3" className={styles.notFound}>
            {t('records.recordNotFound')}
          </FigmaTypography>
        ) : (
          <>
            <LeftPanel
              {...controls}
              withRoomSelector={isRecordSelector || props.isSpaceRecordsDialog}
              dateToLoad={dateToLoad}
              setDateToLoad={setDateToLoad}
              setSearchText={setSearchText}
              onlyPublished={onlyPublished}
              setOnlyPublished={setOnlyPublished}
              select={setChosenId}
            />
            <RightPanel
              {...controls}
              isRecordSelector={isRecordSelector}
              isSearchApplied={Boolean(searchText || dateToLoad)}
              onlyPublished={onlyPublished}
              refreshList={refreshList}
            />
          </>
        )}
      </div>
      {isRecordSelector && (
        <div className={styles.footer}>
          <IconButton id="cancel" text={t('common.cancel2')} onClick={onClose} />
          <IconButton
            id="ok"
            variant="primary"
            text={t(props.isRecordReplaceDialog ? 'common.selectReplace' : 'common.select')}
            disabled={!selectedRecord}
            onClick={() => {
              // The button is disabled without a selected record, so one is present here. The
              // caller gets the id before the dialog is asked to close.
              props.onSelectRecord?.(selectedRecord!.id);
              onClose?.();
            }}
          />
        </div>
      )}
    </Dialog>
  );
});

/** The dialog is about the space that the person works in. */
function useSpaceOfDialog(cloudRecords: RoomRecordsStore, onChange: () => void) {
  const { spaceStore } = useStores();
  const spaceId = spaceStore.space?.id;
  const change = useEffectEvent(() => {
    // Leaves early while the space is unknown or when the store is already on it, which keeps the
    // current choice.
    if (!spaceId || spaceId === cloudRecords.spaceId) return;
    cloudRecords.setSpaceId(spaceId);
    // The chosen record belonged to the former space, so the choice is cleared along with it.
    onChange();
  });
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- again for every space
  useEffect(() => change(), [spaceId]);
}

function useErrorToast(cloudRecords: RoomRecordsStore) {
  const { t } = useTranslation();
  // Read during the dialog's render, so the observer draws again when the store gets an error. The
  // error is a translation key, not a finished text.
  const { error } = cloudRecords;
  const show = useEffectEvent((text: string) => {
    showErrorToast(t(text));
    // Clearing the error lets the same one be shown again later: an unchanged value would not run
    // the effect a second time.
    cloudRecords.resetError();
  });
  useEffect(() => {
    if (error) show(error);
  }, [error]);
}

/** The address becomes that of the record, to be copied or opened again. The router need not know. */
function useRecordAddress(record: RoomRecord | undefined) {
  const { id, privateUrl } = record ?? {};
  useEffect(() => {
    // Without a record or its private address nothing happens, so the browser keeps the last
    // address after a choice is cleared.
    const url = privateUrl && parseUrl(privateUrl);
    // Replaces the history entry instead of adding one, so Back does not step through the chosen
    // records. The other fields of the state are kept, and only the path and query are taken over.
    if (url) history.replaceState({ ...history.state, recordId: id }, '', `${url.pathname}${url.search}`);
  }, [id, privateUrl]);
}
