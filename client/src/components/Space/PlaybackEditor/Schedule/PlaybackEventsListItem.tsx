/*
 * Draws one entry of a playback's schedule as a card with its start, time zone and buttons to
 * delete it, copy its link and edit it. The title holds the stored start, while the badges take
 * the next session worked out by `PlaybackScheduleBuilder`, both in the event's own time zone. The
 * buttons act through the editor context: removal waits for a confirmation, and editing only
 * passes the id to the store, whereupon the schedule shows the dialog.
 */
import LinkIcon from 'lucide-react/icons/link';
import SquarePen from 'lucide-react/icons/square-pen';
import Trash2 from 'lucide-react/icons/trash-2';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import type { ListedPlaybackEvent } from '#modules/Event/PlaybackEventsListStore.ts';
import { PlaybackScheduleBuilder } from '#modules/Event/PlaybackScheduleBuilder.ts';
import { formatStart } from '#modules/Event/showingForm.ts';
import { copyText } from '#shared/clipboard.ts';
import { CURRENT_ORIGIN } from '#shared/constants.ts';
import { timeZonesStore } from '#modules/TimeZones/TimeZonesStore.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { tellLinkCopied } from '../../Buttons/linkNotice.ts';
import { ScheduleBadges, ShowingCard, shownOnHover } from '../../ShowingCard/ShowingCard.tsx';
import { usePlaybackEditor } from '../editorContext.ts';

/** A showing, once or again and again. */
export const PlaybackEventsListItem = observer(({ event }: { event: ListedPlaybackEvent }) => {
  const { t } = useTranslation();
  const { startDate, timezone } = event;
  const buttons = <DefaultButtons id={event.id} isDeleting={event.isDeleting} />;
  // A showing without a start is continuous and has no next session to look for. Returning here
  // lets the code below count on a start date.
  if (!startDate) return <ShowingCard title={t('events.continuous')} buttons={buttons} />;

  // What comes again keeps to UTC, and so moves on local clocks in summer. What is over keeps its first start.
  const [next = event] = new PlaybackScheduleBuilder({ events: [event], limit: 1 }).nextSessions('asc');
  // For a daily showing first held at 10:00 AM New York time in winter, the title is given 10:00
  // AM and the badges 11:00 AM in summer. The formatted start is spread after `next`, so it wins
  // where both have a field of the same name. If the builder finds no session, `next` is the event
  // itself.
  return (
    <ShowingCard
      title={t('events.eventDateLaunch', formatStart(startDate, timezone))}
      badges={<ScheduleBadges {...next} {...formatStart(next.startDate!, timezone)} />}
      zone={timeZonesStore.timeZonesMap?.get(timezone)?.titleWithOffset}
      buttons={buttons}
    />
  );
});

/**
 * While `isDeleting` is set, a loader replaces the delete button and the other two are disabled,
 * so an event that is being removed can be neither shared nor edited. The link is offered only
 * when `isPublished` is set.
 */
const DefaultButtons = observer(({ id, isDeleting = false }: { id: string; isDeleting?: boolean }) => {
  const { t } = useTranslation();
  const { isPublished, playback, playbackEvents } = usePlaybackEditor();
  const { getConfirmation } = useConfirmation();

  const askToRemove = () =>
    getConfirmation({
      type: 'warn',
      title: t('admin.playbackEvents.remove.confirmTitle'),
      body: t('admin.playbackEvents.remove.confirmText'),
      acceptText: t('common.delete'),
      declineText: t('common.cancel'),
      // This needs a playback in the editor. `PlaybackSchedule`, which renders these cards,
      // already relies on one.
      onAccept: () => playbackEvents.removePlaybackEvent(id, playback!.spaceId),
    });
  const copyLink = async () => {
    // The notice waits for the copy, so it does not appear if copying rejects.
    await copyText(`${CURRENT_ORIGIN}/event/${id}`);
    tellLinkCopied();
  };
  return (
    <>
      {isDeleting ? (
        <Loader enabled size={24} />
      ) : (
        <IconButton
          id="delete"
          size="small"
          variant="red"
          icon={<Icon of={Trash2} />}
          aria-label={t('common.delete')}
          className={shownOnHover}
          onClick={askToRemove}
        />
      )}
      {isPublished && (
        <IconButton
          id="link"
          size="small"
          icon={<Icon of={LinkIcon} />}
          aria-label={t('common.copyLink')}
          disabled={isDeleting}
          onClick={() => void copyLink()}
        />
      )}
      <IconButton
        id="edit"
        size="small"
        icon={<Icon of={SquarePen} />}
        aria-label={t('events.edit')}
        disabled={isDeleting}
        onClick={() => playbackEvents.store.setPlaybackEventToEdit(id)}
      />
    </>
  );
});
