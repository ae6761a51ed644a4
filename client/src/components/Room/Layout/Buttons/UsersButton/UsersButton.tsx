/*
 * Draws the button that opens and closes the participants panel, with a badge for open requests
 * and, where there is room, the counts beside the icon. Everything shown comes from the room's
 * store, and uiStore holds whether the panel is open. The counts are an observer of their own, so
 * a change in the number of people or hands can redraw them without the button.
 */
import Users from 'lucide-react/icons/users';
import { observer } from 'mobx-react-lite';
import type { MouseEvent } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { isByKey } from '#shared/isByKey.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { FixedText } from '#ui-kit/components/FixedText.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import type { IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { LoaderIcon } from '#ui-kit/components/Loader.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { isGuestInWebinar } from '../../isGuestInWebinar.ts';
import styles from './UsersButton.module.css';
import { WavingHandIcon } from './WavingHandIcon.tsx';

interface UsersButtonProps extends IconButtonProps {
  /** The counts beside the icon are there in every window. */
  isAdditionalContentAlwaysShown?: boolean;
}

/** Opens the list of the participants. The badge counts those who wait for an answer of this person. */
export const UsersButton = observer(({ isAdditionalContentAlwaysShown = false, ...props }: UsersButtonProps) => {
  const { t } = useTranslation();
  const { eventStore, roomStore, uiStore } = useStores();
  const isNarrow = useMediaQuery(MediaQuery.COMMON_PANELS_VIEW_IN_ROOM_BP_MOBILE);
  const { remoteControl, remoteDrawing, waitingRoomManagement } = roomStore;
  // During an event and for a guest in a webinar there is no button. The return stands after the
  // hooks, which have to run in the same order at every render.
  if (eventStore.event?.id || isGuestInWebinar(roomStore)) return null;

  // Two people waiting to draw, a request for remote control and three in the waiting room make 6.
  // Remote control adds 1 at most.
  const requests =
    remoteDrawing.waitingForRemoteDrawing.length +
    (remoteControl.hasRemoteControlRequest ? 1 : 0) +
    waitingRoomManagement.waitingUsers.length;

  // During a call the keyboard is for talking.
  const toggle = (event: MouseEvent) => {
    if (!isByKey(event)) uiStore.toggleUsersPanel();
  };
  // Props of the caller come last, so an onClick or className given there replaces the one set
  // here.
  return (
    <ToolbarIconButton
      id="users-button"
      data-stats="ui_room_users_panel_state"
      data-qa-enable={uiStore.isUsersPanelVisible}
      data-goal="members_button"
      aria-label="users"
      icon={<Icon of={Users} />}
      tooltip={t('common.participants')}
      counterValue={requests}
      isSelected={uiStore.isUsersPanelVisible}
      onClick={toggle}
      className={styles.button}
      {...props}
    >
      {(!isNarrow || isAdditionalContentAlwaysShown) && <Counts />}
    </ToolbarIconButton>
  );
});

/** How many people there are, and how many of them have raised a hand. */
const Counts = observer(() => {
  const { allParticipantsInRoom: people, participantsCounterSettings, usersWithRaisedHand } = useStores().roomStore;
  // The room's own setting counts only if both the flag and the domain allow it. The hook stands
  // first, so that it runs at every render.
  const mayCountBeHidden = useFeatureFlag('hideParticipantsCounter') && isVortaxelDomain();
  const isCountHidden = mayCountBeHidden && Boolean(participantsCounterSettings?.hideInRoom);
  const hands = usersWithRaisedHand.length;
  // A raised hand is shown even where the number of people is hidden: with 12 people and 2 hands
  // only the hand and the 2 appear.
  if (isCountHidden && people > 0 && !hands) return null;

  // Zero people is taken as a number not known yet and shows the loader, even where the count is
  // hidden.
  return (
    <span className={styles.counts}>
      {people === 0 ? <LoaderIcon size={16} /> : !isCountHidden && <FixedText value={people} />}
      {hands > 0 && (
        <>
          <WavingHandIcon />
          <Badge variant="yellow">{hands}</Badge>
        </>
      )}
    </span>
  );
});
