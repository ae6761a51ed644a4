/*
 * Shows the schedule of the playback open in the editor and hosts the dialog that adds or edits an
 * entry. `load` fetches the events at first, on retry and after a save, and the list asks for more
 * when its end is reached. Once a fetch is done and there are no events, a hint with a create
 * button takes the place of the list. The create button and the edit button of a card only set the
 * event to edit in the store, and the dialog is rendered from that.
 */
import CalendarPlus from 'lucide-react/icons/calendar-plus';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { timeZonesStore } from '#modules/TimeZones/TimeZonesStore.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { ListContainer } from '../../Lists/ListContainer.tsx';
import { usePlaybackEditor } from '../editorContext.ts';
import { EditPlaybackEvent } from './EditPlaybackEvent.tsx';
import { PlaybackEventsListItem } from './PlaybackEventsListItem.tsx';
import styles from './PlaybackSchedule.module.css';

/** When the autowebinar is shown. */
export const PlaybackSchedule = observer(() => {
  const { t } = useTranslation();
  const { playback, playbackEvents } = usePlaybackEditor();
  const { store } = playbackEvents;
  // The component must be rendered only while the editor has a playback, as its id and space are
  // read without a check.
  const { id: playbackId, spaceId } = playback!;
  const language = getCurrentLanguage();

  const load = () => playbackEvents.fetchPlaybackEvents({ spaceId, playbackId });
  // An effect event sees the latest store and `load` without being a dependency. The effect below
  // thus reruns for another module, space or playback, but not when the list changes. Events
  // already in the store are not fetched again.
  const loadAtFirst = useEffectEvent(() => {
    if (!store.hasPlaybackEvents) void load();
  });
  useEffect(() => loadAtFirst(), [playbackEvents, spaceId, playbackId]);
  // The cards and the time zone select read zone titles from this shared store, so a change of
  // language asks for the list again.
  useEffect(() => void timeZonesStore.setActualTimeZonesList(language), [language]);

  // Until something is fetched, the list counts as loading while the module is busy or when
  // nothing was requested yet. The second case covers the first render, before the effect has run.
  return (
    <div className={styles.schedule}>
      <div className={styles.titleRow}>
        <FigmaTypography size="h3" as="h2">
          {t('admin.playbackEdit.schedule')}
        </FigmaTypography>
        {store.hasPlaybackEvents && <CreatePlaybackEventButton />}
      </div>
      {store.isFetched && !store.hasPlaybackEvents ? (
        <div className={styles.nothing}>
          <div>{t('admin.playbackEdit.noScheduleMessage1')}</div>
          <div>{t('admin.playbackEdit.noScheduleMessage2')}</div>
          <CreatePlaybackEventButton />
        </div>
      ) : (
        <ListContainer
          id="playback-events"
          items={store.playbackEvents}
          isLoading={!store.isFetched && (playbackEvents.isBusy || !playbackEvents.lastFetchParams)}
          failure={store.isFetched ? null : t('events.failedToFetchEvents')}
          onRetry={() => void load()}
          onEndReached={() => playbackEvents.fetchPlaybackEventsMore()}
        >
          {(event) => <PlaybackEventsListItem key={event.id} event={event} />}
        </ListContainer>
      )}
      {store.playbackEventToEdit && <EditPlaybackEvent playbackEvent={store.playbackEventToEdit} onClose={load} />}
    </div>
  );
});

/**
 * Stands in the title row when there are events and in the hint when there are none, so it never
 * shows twice.
 */
const CreatePlaybackEventButton = () => {
  const { t } = useTranslation();
  const { playbackEvents } = usePlaybackEditor();
  return (
    <IconButton
      id="create-playback-event"
      variant="primary"
      icon={<Icon of={CalendarPlus} />}
      text={t('admin.playbackEdit.addSchedule')}
      onClick={() => playbackEvents.store.setBlankPlaybackEventToEdit()}
    />
  );
};
