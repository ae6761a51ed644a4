/*
 * Draws the loaded people as collapsible groups of cards, and below them a notice when there are
 * more people than the limit. Which groups are collapsed is kept in the shared store by group
 * type, not in this component. The numbers come from counters and the cards from the loaded names,
 * so a group can announce more people than it has cards.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { getPreJoinParticipantListStore } from '#modules/Room/PreJoinParticipantListStore.ts';
import { getWordEnding } from '#shared/language.ts';
import { CollapsableGroup } from '#ui-kit/components/CollapsableGroup.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { getPreJoinRoleLabel } from './getPreJoinRoleLabel.ts';
import styles from './PreJoinParticipantList.module.css';
import { usePreJoinParticipantGroups } from './usePreJoinParticipantGroups.ts';

/** The service names no more people than this. */
const MAX_SHOWN = 20;

/** The people in the call, by role. */
export const ParticipantList = observer(({ count }: { count: number }) => {
  const { t } = useTranslation();
  const list = getPreJoinParticipantListStore();
  // The hook reads the store during this render, which is what lets the observer redraw when the
  // list changes.
  const groups = usePreJoinParticipantGroups();
  // The limit itself is still complete: a count of 20 brings no notice, while 21 brings one that
  // gives 21 as the total and 20 as the most displayed.
  return (
    <div className={styles.list}>
      {groups.map(({ type, name, count: itemsCount, participants }, index) => (
        <CollapsableGroup
          key={type}
          id={name}
          groupName={name}
          itemsCount={itemsCount}
          isTopDividerShown={index > 0}
          isBottomDividerShown={false}
          isCollapsed={list.collapsedGroups.has(type)}
          toggleCollapseGroup={() => list.toggleCollapseGroup(type)}
        >
          {participants.map((person) => (
            <UserCard
              key={person.id}
              isAvatarDisplayed={false}
              name={person.name}
              description={t(getPreJoinRoleLabel(person.roomRole))}
            />
          ))}
        </CollapsableGroup>
      ))}
      {count > MAX_SHOWN && (
        <div className={styles.notice}>
          <FigmaTypography size="main-text-bold">
            {t('join.step4.participantsInRoom', { count, participant: getWordEnding('participant', count) })}
          </FigmaTypography>
          <FigmaTypography center>{t('join.step4.maxDisplayingParticipants', { count: MAX_SHOWN })}</FigmaTypography>
        </div>
      )}
    </div>
  );
});
