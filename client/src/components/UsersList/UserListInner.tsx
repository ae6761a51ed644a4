/*
 * Flattens the groups of participants into one run of rows, a header followed by its cards, for a
 * list that is told the height of each row. A click on a header changes the collapsed set, and the
 * groups and rows are built anew from it on the next render.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSafariOlderThan } from '#shared/clientInfo.ts';
import { VirtualList, type VirtualRow } from '#ui-kit/components/VirtualList.tsx';
import { ParticipantCard } from './ParticipantCard/ParticipantCard.tsx';
import { getParticipantsGroups, type ParticipantsGroupType } from './participantsGroups.ts';
import { getGroupHeaderHeight, ParticipantsGroup } from './ParticipantsGroup.tsx';
import { useCollapsedGroups } from './useCollapsedGroups.ts';

const CARD_HEIGHT = 56;

/** The participants, each under the header of their group. */
export const UserListInner = observer(() => {
  const { roomStore } = useStores();
  const [collapsed, toggleCollapseGroup] = useCollapsedGroups<ParticipantsGroupType>();
  const groups = getParticipantsGroups(roomStore, collapsed);

  const rows = groups.flatMap((group, index): VirtualRow[] => {
    // A folded group has no peers, so the header after it does not count as standing after people.
    const place = {
      isFirst: index === 0,
      isLast: index === groups.length - 1,
      isAfterPeople: Boolean(groups[index - 1]?.peers.length),
    };
    const header = {
      key: group.type,
      height: getGroupHeaderHeight(place),
      content: <ParticipantsGroup {...place} group={group} toggleCollapseGroup={toggleCollapseGroup} />,
    };
    // The group is part of the key because a person with a raised hand appears in two groups.
    const cards = group.peers.map((peer) => ({
      key: `${group.type} ${peer.peerId}`,
      height: CARD_HEIGHT,
      content: <ParticipantCard peer={peer} groupType={group.type} />,
    }));
    return [header, ...cards];
  });

  // There the list has no height inside a flexible column.
  return <VirtualList rows={rows} height={isSafariOlderThan('14.0') ? window.innerHeight * 0.7 : undefined} />;
});
