/*
 * Lets a moderator choose how many people go into a room and then start the distribution. One form
 * serves two groups of people: the variant selects the stored count, the texts, the icon and
 * whether the button to remove everybody is there. The chosen counts live in the distribution
 * manager, so they outlast the form, while the number field keeps just a flag for its display. A
 * count of 0 runs through the whole code as the sign for an even spread.
 */
import Equal from 'lucide-react/icons/equal';
import Minus from 'lucide-react/icons/minus';
import Plus from 'lucide-react/icons/plus';
import Shuffle from 'lucide-react/icons/shuffle';
import Split from 'lucide-react/icons/split';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { breakoutRoomsStore } from '#modules/Breakout/breakoutRoomsHolder.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { getWordEnding } from '#shared/language.ts';
import { BreakoutRoomsLimit } from '#shared/rooms.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NewInput } from '#ui-kit/components/NewInput.tsx';
import { DistributionBadges } from './DistributionBadges.tsx';
import styles from './DistributionSettings.module.css';

export const DistributionFormVariant = {
  /** For the people who have a room: they are mixed anew. */
  Distributed: 'distributed',
  /** For those who have none yet. */
  NotDistributed: 'notDistributed',
} as const;
export type DistributionFormVariant = (typeof DistributionFormVariant)[keyof typeof DistributionFormVariant];

interface DistributionFormProps {
  variant: DistributionFormVariant;
  /** Of the people whom it concerns. */
  count: number;
}

/** How people are spread over the rooms: evenly, or so many into each. */
export const DistributionForm = observer(({ variant, count }: DistributionFormProps) => {
  const { t } = useTranslation();
  const store = breakoutRoomsStore.getInstance();
  const { distributionManager: manager } = store.store;
  // Also goes to `store.distribute` as its second argument, so this flag tells the store which
  // group is meant.
  const isShuffle = variant === DistributionFormVariant.Distributed;
  // The two variants keep separate counts, since both forms can be on screen at once and a change
  // in one must not move the other. The administrators checkbox below, by contrast, is one setting
  // that both forms show.
  const countPerRoom = isShuffle ? manager.shuffleByCount : manager.distributeByCount;
  const setCountPerRoom = (next: number) =>
    isShuffle ? manager.setShuffleByCount(next) : manager.setDistributeByCount(next);

  // A count of 0 is falsy and selects the even texts; 3 selects those by count, which then get 3
  // as `count`.
  const texts = mainButtonTexts[variant][countPerRoom ? 'byCount' : 'evenly'];
  const counted = {
    count: countPerRoom,
    pluralizedParticipants: getWordEnding('participantDistribution', countPerRoom),
  };
  // Two places are cleared: the rooms in the draft, and what the store keeps of the last session's
  // rooms.
  const removeAll = () => {
    store.store.resetBreakoutRooms();
    store.resetLastSessionRooms();
  };

  // The computed prop name hands `count` to one of the two badges. The other prop stays undefined,
  // so its badge is not shown.
  return (
    <div className={styles.form}>
      <DistributionBadges {...{ [isShuffle ? 'distributedCount' : 'notDistributedCount']: count }} />
      <CountPerRoom value={countPerRoom} onChange={setCountPerRoom} />
      <Checkbox
        id="administrators-in-distribution"
        label={t('breakoutRooms.administratorsInDistribution')}
        checked={manager.isAllAdminsInDistribution}
        onChange={() => manager.setAllAdminsInDistribution(!manager.isAllAdminsInDistribution)}
      />
      <div className={styles.main}>
        <IconButton
          id="distribute-participants"
          data-stats={isShuffle ? 'ui_room_sessions_shuffle' : 'ui_room_sessions_distribute'}
          size="small"
          variant="primary"
          fullWidth
          icon={<Icon of={isShuffle ? Shuffle : Split} />}
          text={t(texts.text, counted)}
          tooltip={t(texts.tooltip, counted)}
          tooltipProps={above}
          onClick={() => store.distribute(countPerRoom, isShuffle)}
        />
      </div>
      {isShuffle && (
        <IconButton
          id="remove-all-participants"
          data-stats="ui_room_sessions_clear_rooms"
          size="small"
          variant="red"
          fullWidth
          text={t('breakoutRooms.removeAll')}
          tooltip={t('breakoutRooms.removeAllTooltip')}
          tooltipProps={above}
          onClick={(event) => isFirstClick(event) && removeAll()}
        />
      )}
    </div>
  );
});

interface CountPerRoomProps {
  /** 0 stands for "evenly". */
  value: number;
  onChange(value: number): void;
}

/**
 * Number field with buttons for one less, one more and evenly. The value belongs to the parent;
 * typing and buttons both go through `set`, so the upper bound holds for either.
 */
const CountPerRoom = ({ value, onChange }: CountPerRoomProps) => {
  const { t } = useTranslation();
  /** Empty while the person types another number; the field then says nothing in place of "evenly". */
  const [isEmptied, setEmptied] = useState(false);
  const evenly = t('breakoutRooms.evenlyDistribution');
  const set = (next: number) => {
    setEmptied(false);
    // Caps the number at the top alone. The bottom is kept elsewhere: the mask leaves digits only,
    // so no minus sign, and the minus button is disabled at 0.
    onChange(Math.min(next, BreakoutRoomsLimit.MaxRooms));
  };

  // The field has three displays: a count of 3 shows "3", a count of 0 shows the word for evenly,
  // and 0 just after the person cleared the field shows nothing. Without the third, the word would
  // jump back in as soon as the last digit was deleted.
  return (
    <NewInput
      id="distribution"
      label={t('breakoutRooms.distributionByRooms')}
      hint={t('breakoutRooms.distributionByRoomsHint')}
      placeholder={evenly}
      fullWidth
      inputMode="numeric"
      autoComplete="off"
      value={value ? String(value) : isEmptied ? '' : evenly}
      mask={(text) => text.replace(/\D/g, '')}
      // What is typed then takes the place of the word.
      onFocus={({ target }) => target.select()}
      onChange={({ target }) => {
        set(Number(target.value));
        // Must follow `set`, which puts the flag to false; the last of the two updates wins.
        // Clearing the field gives `Number('')`, which is 0, so the parent gets 0 and the flag
        // turns true. Typing 12 gives 12 and false. Leaving the field drops the flag, and the word
        // returns.
        setEmptied(!Number(target.value));
      }}
      onBlur={() => setEmptied(false)}
      asideControls={
        <>
          <IconButton
            id="decrease-distribution"
            size="small"
            icon={<Icon of={Minus} />}
            aria-label="-1"
            disabled={value === 0}
            onClick={() => set(value - 1)}
          />
          <IconButton
            id="increase-distribution"
            size="small"
            icon={<Icon of={Plus} />}
            aria-label="+1"
            disabled={value === BreakoutRoomsLimit.MaxRooms}
            onClick={() => set(value + 1)}
          />
          <IconButton
            id="distribute-evenly"
            size="small"
            icon={<Icon of={Equal} />}
            tooltip={t('breakoutRooms.evenly')}
            disabled={value === 0}
            onClick={() => set(0)}
          />
        </>
      }
    />
  );
};

/**
 * Kept outside the component so that both tooltips get the same object on each render.
 */
const above = { placement: 'top' } as const;

/**
 * Looked up by variant first, then by whether a count is set. A new variant needs both entries, as
 * the form reads them without a check.
 */
const mainButtonTexts = {
  [DistributionFormVariant.Distributed]: {
    evenly: { text: 'breakoutRooms.shuffleRooms', tooltip: 'breakoutRooms.shuffleEvenlyTooltip' },
    byCount: { text: 'breakoutRooms.shuffleRoomsByCount', tooltip: 'breakoutRooms.shuffleTooltip' },
  },
  [DistributionFormVariant.NotDistributed]: {
    evenly: { text: 'breakoutRooms.distribute', tooltip: 'breakoutRooms.distributeEvenlyTooltip' },
    byCount: { text: 'breakoutRooms.distributeByCount', tooltip: 'breakoutRooms.distributeTooltip' },
  },
} as const;
