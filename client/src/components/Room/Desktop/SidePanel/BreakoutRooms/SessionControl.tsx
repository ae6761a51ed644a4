/*
 * Footer with a button that starts or stops the session and a field for the number of rooms. Both
 * read the shared store, and the store does the work. The field keeps a draft of its own while it
 * has the focus: focus fills the draft from the current count, Enter or the check button applies
 * it, and Escape or leaving the field throws it away.
 */
import Check from 'lucide-react/icons/check';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { BreakoutSessionState } from '#shared/rooms.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import styles from './SessionControl.module.css';

/** Starts and stops the session, and sets how many rooms there are. */
export const SessionControl = observer(() => {
  const { t } = useTranslation();
  return (
    <footer className={styles.control}>
      <div className={styles.session}>
        <FigmaTypography size="main-text-bold">{t('breakoutRooms.sessionControl')}</FigmaTypography>
        <SessionButton />
      </div>
      <RoomsCount />
    </footer>
  );
});

const SessionButton = observer(() => {
  const { t } = useTranslation();
  const store = breakoutRoomsStore.getInstance();
  const { isBusy, isSafetyDelay, sessionState } = store;
  const isStarted = sessionState === BreakoutSessionState.Started;
  const isStopped = sessionState === BreakoutSessionState.Stopped;

  const text = () => {
    // Covers the delay and the passing states. `isBusy` is not asked, so while rooms are being
    // changed the button keeps its usual text and is merely disabled.
    if (isSafetyDelay || (!isStarted && !isStopped)) return t('breakoutRooms.wait');
    return t(isStarted ? 'breakoutRooms.stopSession' : 'breakoutRooms.startSession');
  };
  // The session can be switched from a settled state alone. Starting also demands at least one
  // participant, checked on the button; stopping does not, so a session whose people have left can
  // still be ended.
  const isSettled = (isStarted || isStopped) && !isBusy && !isSafetyDelay;
  return (
    <IconButton
      id="start-stop-session"
      data-stats={isStarted ? 'ui_room_sessions_stop' : 'ui_room_sessions_start'}
      size="small"
      variant={isStarted ? 'primary-red' : 'primary'}
      text={text()}
      disabled={!isSettled || (isStopped && !store.store.hasAnyParticipants)}
      onClick={() => void (isStarted ? store.stopSession() : store.startSession())}
    />
  );
});

const RoomsCount = observer(() => {
  const { t } = useTranslation();
  const { marketing } = useStores().rootStore.metrics;
  const store = breakoutRoomsStore.getInstance();
  const { breakoutRooms, maxRoomsLimit } = store.store;
  const count = breakoutRooms.length;
  /** Null while nobody edits it. */
  const [typed, setTyped] = useState<number | null>(null);
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null);
  // An emptied field counts as 0, which is falsy, so it is not a change and cannot be confirmed.
  // With 4 rooms, typing 4 is none either, and typing 6 is one.
  const isChanged = Boolean(typed) && typed !== count;

  const cancel = () => {
    setTyped(null);
    // Takes the focus away too, since the next focus is what fills the draft again.
    field.current?.blur();
  };
  const confirm = async () => {
    // Ends the editing at once, before the store has finished. `typed` and `isChanged` below still
    // have the values of this render, so clearing the state does not disturb them.
    cancel();
    if (!typed || !isChanged) return;
    await store.updateBreakoutRoomsCount(typed);
    // `count` is from before the await, while the length is read anew. Going from 4 to 6 rooms
    // gives 2 and reports an addition; if the store left the number as it was, the difference is 0
    // and nothing is reported.
    const change = store.store.breakoutRooms.length - count;
    if (change) marketing.trackStatsEvent(change > 0 ? 'ui_room_sessions_add_room' : 'ui_room_sessions_delete_room');
  };
  const pressKey = (event: KeyboardEvent) => {
    if (event.key === 'Enter') void confirm();
    else if (event.key === 'Escape') cancel();
    else return;
    // Reached for Enter and Escape alone, which are used up here and do not get to handlers
    // further up. Other keys have returned before.
    event.stopPropagation();
  };

  // The buttons exist just while `typed` is not null, so they would be gone before the click
  // arrived.
  const buttonProps = {
    size: 'small',
    // The press must not take the focus from the field: that ends the editing.
    onMouseDown: (event: { preventDefault(): void }) => event.preventDefault(),
  } as const;
  // Focus that moves on to one of the buttons stays inside this element and keeps the draft. When
  // it goes nowhere, `relatedTarget` is null, `contains` gives false and the draft is dropped.
  return (
    <div
      className={styles.count}
      onBlur={({ currentTarget, relatedTarget }) => !currentTarget.contains(relatedTarget) && setTyped(null)}
    >
      <NewInput
        ref={field}
        id="rooms-count"
        label={t('breakoutRooms.roomsCount', { max: maxRoomsLimit })}
        inputMode="numeric"
        autoComplete="off"
        placeholder="0"
        fullWidth
        value={String((typed ?? count) || '')}
        mask={(text) => text.replace(/\D/g, '')}
        disabled={store.sessionState === BreakoutSessionState.Started}
        onFocus={() => setTyped(count)}
        onChange={({ target }) => setTyped(Math.min(Number(target.value), maxRoomsLimit))}
        onKeyDown={pressKey}
        asideControls={
          typed !== null && (
            <>
              <IconButton
                {...buttonProps}
                id="confirm-rooms-count"
                variant="primary"
                icon={<Icon of={Check} />}
                aria-label={t('common.save')}
                disabled={!isChanged}
                onClick={() => void confirm()}
              />
              <IconButton
                {...buttonProps}
                id="cancel-rooms-count"
                icon={<Icon of={X} />}
                aria-label={t('common.cancel')}
                onClick={cancel}
              />
            </>
          )
        }
      />
    </div>
  );
});
