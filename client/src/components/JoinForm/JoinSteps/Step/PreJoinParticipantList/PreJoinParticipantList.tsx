/*
 * Shows the button with the number of people and opens the menu that names them, and runs the
 * polling behind both for as long as it is mounted. A reaction follows the room's call and starts
 * or stops the polling of the shared store; the render only reads what the store holds.
 */
import Users from 'lucide-react/icons/users';
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { getPreJoinParticipantListStore } from '#modules/Room/PreJoinParticipantListStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isVortaxelDomain } from '#shared/deployment.ts';
import { getWordEnding } from '#shared/language.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { PreJoinParticipantListMenu } from './PreJoinParticipantListMenu.tsx';

/** How many people are in the call already, and who they are. */
export const PreJoinParticipantList = observer(() => {
  const { t } = useTranslation();
  const { roomStore } = useStores();
  const list = getPreJoinParticipantListStore();
  const { participantsCount, shownParticipantsCount, isDataLoaded, isError } = list;
  // An error ends the loading as well, so the spinner stops, but the button stays disabled.
  const isLoading = !isDataLoaded && !isError;

  // The hook stands to the left of the && so that it runs on every render; behind a condition it
  // could break the order of hooks.
  const mayCounterBeHidden = useFeatureFlag('hideParticipantsCounter') && isVortaxelDomain();
  // Without settings for the counter it stays shown, whatever the flag and the domain say.
  const isCounterHidden = mayCounterBeHidden && roomStore.participantsCounterSettings?.hideOnJoinScreen;
  const isCounterShown = !isLoading && !isCounterHidden;

  // The join has the network for itself.
  useEffect(() => {
    // Boolean makes undefined and false the same, so a call that appears without a join in
    // progress does not start the polling again. Because of fireImmediately the first start needs
    // no change to set it off.
    const stopFollowing = reaction(
      () => Boolean(roomStore.roomCall?.isJoinCallInProgress),
      (isInProgress) => (isInProgress ? list.stopPolling() : void list.startPolling()),
      { name: 'Prejoin poller', fireImmediately: true },
    );
    // The reaction ends first, so it can't start polling again on a store that was just disposed
    // of.
    return () => {
      stopFollowing();
      list.dispose();
    };
  }, [list, roomStore]);

  return (
    <DropDownButton
      id="pre-join-participant-list"
      data-stats="ui_room_screen2_click_participants"
      data-goal="users_callsettings"
      size="small"
      keepMenuOpen="click-inside"
      icon={<Icon of={Users} />}
      loading={isLoading}
      disabled={isLoading || isError}
      aria-label={isCounterShown ? `${t('common.participants')}: ${participantsCount}` : t('common.participants')}
      tooltip={
        participantsCount === 0 ? (
          t('join.step4.noParticipants')
        ) : (
          <>
            {t('join.step4.participantsCount')}
            <Badge>{`${participantsCount} ${getWordEnding('participant', participantsCount)}`}</Badge>
          </>
        )
      }
      menu={<PreJoinParticipantListMenu {...{ participantsCount, shownParticipantsCount }} />}
    >
      {isCounterShown && <Badge variant="green">{participantsCount}</Badge>}
    </DropDownButton>
  );
});
