/*
 * Lists the finished calls of the room in the address for a chosen period, today at first. The
 * dates are the page's own state, and a new array of them makes `useFinishedCalls` load again
 * through the shared call store. What it finds is kept together with the array it was asked for,
 * and from that pair follow loading, failure and the list. The date picker and the retry button
 * both work by replacing the array.
 */
import dayjs, { type Dayjs } from 'dayjs';
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { RoomInfo } from '#modules/Api/records.ts';
import type { PastCall } from '#modules/Api/families/CallsApi.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getCurrentLanguage } from '#shared/language.ts';
import { DatePicker } from '#ui-kit/components/DatePicker.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { SpaceModeratorOnly } from '../Auth/SpaceModeratorOnly.tsx';
import { DataList } from '../DataList/DataList.tsx';
import { PageWithTitle } from '../PageLayout/PageWithTitle/PageWithTitle.tsx';
import { CallCard } from './CallCard.tsx';
import { useRoomByAlias } from './useRoomByAlias.ts';

/** The past calls of a room, with a report of each. */
export default function RoomStatistics() {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  const room = useRoomByAlias();
  const [dates, setDates] = useState<readonly Dayjs[]>(() => [dayjs()]);
  const { calls, isLoading, isFailed } = useFinishedCalls(room, dates);
  const language = getCurrentLanguage();

  const choose = (chosen: readonly Dayjs[]) => {
    // Days are compared without their time. Choosing 1 and 3 May again is the same choice, while 1
    // May alone differs from it by length.
    const isSame = chosen.length === dates.length && chosen.every((day, index) => day.isSame(dates[index], 'day'));
    // The same days in a new array would load everything again and be tracked as a choice, so they
    // are dropped here, as are empty and invalid ones. Retrying sets the dates directly and so
    // passes by this check.
    if (!chosen.length || isSame || chosen.some((day) => !day.isValid())) return;
    setDates(chosen);
    marketing.trackRoomStatsDateSelect();
  };

  return (
    <SpaceModeratorOnly spaceId={room?.spaceId}>
      <PageWithTitle
        title={t('statistics.title')}
        backButtonId="statistics"
        backButtonStatsId="ui_stats_back"
        spaceId={room?.spaceId}
      >
        <DataList
          id="calls-statistics"
          isLoading={isLoading}
          isNoData={isLoading || !calls.length}
          noDataMessage={isFailed ? <Failure onRetry={() => setDates([...dates])} /> : t('statistics.noSessionMessage')}
          listHeader={
            <div style={{ width: 280, maxWidth: '100%' }}>
              <DatePicker
                id="statistics-period"
                range
                rangeHover
                label={t('common.inputPeriodLabel')}
                value={dates}
                dateSeparator=" — "
                currentLocale={language}
                format={language === 'ru' ? 'DD.MM.YYYY' : 'MM/DD/YYYY'}
                placeholder={language === 'ru' ? '__ . __ . ____' : '__ / __ / ____'}
                onChange={choose}
              />
            </div>
          }
        >
          {calls.map((call) => (
            <CallCard key={call.id} room={room!} call={call} />
          ))}
        </DataList>
      </PageWithTitle>
    </SpaceModeratorOnly>
  );
}

const Failure = ({ onRetry }: { onRetry(): void }) => {
  const { t } = useTranslation();
  return (
    <>
      {t('statistics.notifications.errorLoadingSessionList')}
      <IconButton
        id="statistics-retry"
        text={t('common.refresh')}
        style={{ margin: '16px auto 0' }}
        onClick={onRetry}
      />
    </>
  );
};

/** Other dates ask anew, and so does a new list of the same ones. */
function useFinishedCalls(room: RoomInfo | null, dates: readonly Dayjs[]) {
  const { t } = useTranslation();
  const { callStore } = useStores();
  const [found, setFound] = useState<{ dates: readonly Dayjs[]; calls?: readonly FinishedCall[] } | null>(null);

  // Missing calls in the store mean that loading failed, whereas an empty list is a valid answer.
  // As an effect event it can use the current dates and translation without making the effect
  // below depend on them.
  const take = useEffectEvent(() => {
    setFound({ dates, calls: callStore.calls?.filter(isFinished) });
    if (!callStore.calls) showErrorToast(t('statistics.notifications.errorLoadingSessionList'));
  });
  useEffect(() => {
    if (!room) return;
    // Cleared when the dates or the room change, so that a late answer to the earlier request is
    // not taken for the new period.
    let isWanted = true;
    // Whole days are asked for: 1 and 3 May become 1 May 00:00 to the last millisecond of 3 May.
    // With a single date there is no end.
    const [from, to] = dates;
    void callStore
      .loadCalls(room.spaceId, room.id, from!.startOf('day').toDate(), to?.endOf('day').toDate())
      .then(() => isWanted && take());
    return () => void (isWanted = false);
  }, [callStore, room, dates]);

  // The arrays are compared by identity. Before the first answer nothing is found, so this is
  // true, and it stays so while the room is missing. New dates make it true in the same render,
  // before the effect has run.
  const isLoading = found?.dates !== dates;
  return { calls: found?.calls ?? [], isLoading, isFailed: !isLoading && !found.calls };
}

export type FinishedCall = PastCall & { finishedAt: string };

/**
 * Calls without an end are left out, since a card needs the end for its times and its link.
 */
const isFinished = (call: PastCall): call is FinishedCall => Boolean(call.finishedAt);
