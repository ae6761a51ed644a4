/*
 * Draws the header row of one participant group and computes the height of such a row. Both work
 * from the same place in the list, so a change to margins or dividers in the layout has to be
 * matched in the height function.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { CollapsableGroupLayout } from '#ui-kit/components/CollapsableGroup.tsx';
import { getGroupControls } from './GroupControls/getGroupControls.tsx';
import type { ParticipantsGroupInfo } from './participantsGroups.ts';
import styles from './UserList.module.css';
import { useSwitchOffError } from './useSwitchOffError.ts';

/**
 * Where the header stands among the rows; it decides the margin and the dividers.
 */
interface PlaceInList {
  isFirst: boolean;
  isLast: boolean;
  /** Cards stand right above it. */
  isAfterPeople: boolean;
}

interface ParticipantsGroupProps extends PlaceInList {
  group: ParticipantsGroupInfo;
  toggleCollapseGroup(type: string): void;
}

/** The header of a group of participants. */
export const ParticipantsGroup = observer(
  ({ group, toggleCollapseGroup, isFirst, isLast, isAfterPeople }: ParticipantsGroupProps) => {
    const { t } = useTranslation();
    const isModerator = useStores().roomStore.myPeer?.isModerator ?? false;
    // A group without listed peers is drawn as collapsed. The number shown comes from
    // `peersCounter`, so it does not depend on how many peers are listed.
    const isCollapsed = group.peers.length === 0;
    useSwitchOffError();

    return (
      <CollapsableGroupLayout
        id={group.type}
        groupName={t(group.title)}
        itemsCount={group.peersCounter}
        isCollapsed={isCollapsed}
        toggleCollapseGroup={toggleCollapseGroup}
        hasMarginTop={isAfterPeople}
        isTopDividerShown={!isFirst}
        isBottomDividerShown={isLast && isCollapsed}
        controls={<div className={styles.controls}>{getGroupControls(group.type, isModerator)}</div>}
      />
    );
  },
);

const LINE = 1;
/**
 * Height in pixels from a base of 48, plus 8 for the margin below cards and one for each divider
 * counted. A header in the middle of the list that follows cards gets 48 + 8 + 1 = 57; one that is
 * first, not last and has no cards above gets 48.
 */
export const getGroupHeaderHeight = ({ isFirst, isLast, isAfterPeople }: PlaceInList) =>
  48 + (isAfterPeople ? 8 : 0) + (isFirst ? 0 : LINE) + (isLast ? LINE : 0);
