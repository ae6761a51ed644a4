/*
 * Draws one group of waiting requests: a header, two buttons that answer the whole group, a card
 * for each listed request and a line counting those left out. The group type selects both the
 * texts and the handlers in `requestAnswers`, so the markup is the same for drawing, control and
 * the waiting room. Answers go to the room store and are not awaited here. Each card also ignores
 * the pointer briefly after it has changed its place.
 */
import Check from 'lucide-react/icons/check';
import Clock from 'lucide-react/icons/clock';
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import Pencil from 'lucide-react/icons/pencil';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { getWordEnding } from '#shared/language.ts';
import { CollapsableGroupLayout } from '#ui-kit/components/CollapsableGroup.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { UserCard } from '#ui-kit/components/UserCard.tsx';
import { useSwitchOffError } from '../useSwitchOffError.ts';
import { requestAnswers } from './requestAnswers.ts';
import { type RequestGroupInfo, RequestGroupType, type UserRequest } from './requestGroups.ts';
import styles from './UserListRequest.module.css';

/**
 * `requests` in the group may be shorter than `counter`, as it is empty for a collapsed group and
 * cut for a long one.
 */
interface RequestGroupProps {
  group: RequestGroupInfo;
  toggleCollapseGroup(type: string): void;
}

/** The requests of one kind, with an answer for all of them and one for each. */
export const RequestGroup = observer(({ group, toggleCollapseGroup }: RequestGroupProps) => {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  useSwitchOffError();

  const { type, counter, requests } = group;
  // Groups without any request are filtered out by `getRequestGroups`, so an empty list here means
  // that the group is collapsed.
  const isCollapsed = requests.length === 0;
  // With 320 waiting and 300 listed this is 20. In a collapsed group it equals the whole counter,
  // which is why the line at the end also checks `isCollapsed`.
  const hidden = counter - requests.length;
  const { approveAll, rejectAll } = requestAnswers[type];
  // `replace` with a string changes the first hyphen only, which is enough as long as a type has
  // just one: 'waiting-room' gives 'ui_room_users_list_waiting_room'. A type with two hyphens
  // would keep the second.
  const stats = `ui_room_users_list_${type.replace('-', '_')}` as const;

  return (
    <div className={styles.group}>
      <CollapsableGroupLayout
        id={type}
        groupName={t(group.title)}
        itemsCount={counter}
        badgeVariant="purple"
        isCollapsed={isCollapsed}
        toggleCollapseGroup={toggleCollapseGroup}
        isTopDividerShown={false}
        isBottomDividerShown={false}
      />
      {!isCollapsed && (
        <div className={styles.answers}>
          <IconButton
            id={`${type}-reject`}
            data-stats={`${stats}_reject`}
            size="small"
            variant="red"
            text={t(texts[type].rejectAll)}
            onClick={(event) => isFirstClick(event) && void rejectAll(roomStore)}
          />
          <IconButton
            id={`${type}-approve`}
            data-stats={`${stats}_approve`}
            size="small"
            variant="green"
            text={t(texts[type].approveAll)}
            onClick={(event) => isFirstClick(event) && void approveAll(roomStore)}
          />
        </div>
      )}
      {requests.map((request) => (
        <RequestParticipantCard key={request.waitId} type={type} request={request} />
      ))}
      {!isCollapsed && hidden > 0 && (
        <div className={styles.more}>
          {t('userRequests.andMore', { count: hidden, plural: getWordEnding('participant', hidden) })}
        </div>
      )}
    </div>
  );
});

/**
 * One waiting person with a reject and an approve button. The parent keys the cards by `waitId`,
 * so a card keeps its element and its remembered position when others above it leave; keys by
 * index would hide such moves from `useRestAfterMove`.
 */
const RequestParticipantCard = ({ type, request }: { type: RequestGroupType; request: UserRequest }) => {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const { approve, reject } = requestAnswers[type];
  const { icon, approveHint, rejectHint } = texts[type];
  // The ref has to sit on the outer element, since its offset is measured and the pointer block
  // must cover both buttons.
  const card = useRestAfterMove();
  return (
    <div ref={card} className={styles.request}>
      <Icon of={icon} size={20} className={styles.kind} />
      <UserCard
        data-testid="request-card"
        avatarImage={request.image}
        name={request.name}
        shouldWrapName
        description={request.email}
        className={styles.person}
        controls={
          <>
            <IconButton
              id="remote-drawing-reject"
              data-stats="ui_room_users_list_remote_drawing_reject"
              size="small"
              variant="red"
              icon={<Icon of={X} />}
              tooltip={t(rejectHint)}
              onClick={(event) => isFirstClick(event) && void reject(roomStore, request.waitId)}
            />
            <IconButton
              id="remote-drawing-approve"
              data-stats="ui_room_users_list_remote_drawing_approve"
              size="small"
              variant="green"
              iconColor="var(--zk-success03)"
              icon={<Icon of={Check} />}
              tooltip={t(approveHint)}
              onClick={(event) => isFirstClick(event) && void approve(roomStore, request.waitId)}
            />
          </>
        }
      />
    </div>
  );
};

/** A press that was meant for whoever stood here a moment ago lets in nobody else. */
function useRestAfterMove() {
  // The position is kept in a ref, not in state, so that remembering it causes no further render.
  const card = useRef<HTMLDivElement>(null);
  const lastTop = useRef<number>(undefined);
  // There is no dependency list on purpose of the measurement: a card can move on any render of
  // the group, so the offset is compared after each one. A layout effect runs before the browser
  // paints, so the block is in place when the card appears at its new spot.
  useLayoutEffect(() => {
    const { offsetTop } = card.current!;
    // The first measurement has nothing to compare with, so a new card can be pressed at once. If
    // cards stand at 0, 60 and 120 and the first leaves, the second goes from 60 to 0 and counts
    // as moved. Scrolling does not change `offsetTop` and triggers nothing.
    const hasMoved = lastTop.current !== undefined && lastTop.current !== offsetTop;
    lastTop.current = offsetTop;
    // Both keyframes hold 'none', so the card takes no pointer input for the full 300 ms. When the
    // animation ends the style falls back by itself, with no timer to clear.
    if (hasMoved) card.current!.animate({ pointerEvents: ['none', 'none'] }, 300);
  });
  return card;
}

/**
 * Icon and text keys for each request type. A new type needs an entry here as well as in
 * `requestAnswers`, because both are looked up by type without a fallback.
 */
const texts = {
  [RequestGroupType.RemoteDrawing]: {
    icon: Pencil,
    approveAll: 'remoteDrawing.acceptAll',
    rejectAll: 'remoteDrawing.rejectAll',
    approveHint: 'remoteDrawing.approveTooltip',
    rejectHint: 'remoteDrawing.rejectTooltip',
  },
  [RequestGroupType.RemoteControl]: {
    icon: MousePointerClick,
    approveAll: 'remoteControl.acceptAll',
    rejectAll: 'remoteControl.rejectAll',
    approveHint: 'remoteControl.approveTooltip',
    rejectHint: 'remoteControl.rejectTooltip',
  },
  [RequestGroupType.WaitingRoom]: {
    icon: Clock,
    approveAll: 'waitingRoom.allowAll',
    rejectAll: 'waitingRoom.denyAll',
    approveHint: 'waitingRoom.approveTooltip',
    rejectHint: 'waitingRoom.rejectTooltip',
  },
} as const;
