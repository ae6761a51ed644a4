/*
 * Draws one of two back arrows, or nothing. While the waiting room is visible, the arrow is a
 * plain button that resets the waiting room in the store, without navigation. Otherwise it is a
 * router link, kept for those whom authStore counts as users.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import { observer } from 'mobx-react-lite';
import { generatePath, Link } from 'react-router';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppRoute } from '#shared/routes.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { NotWhiteLabelIFrame } from '../../../Common/Visibility/Visibility.tsx';

/** From the waiting room back to the devices, and from there back to the events. */
export const BackButton = observer(({ isWaitingRoomVisible }: { isWaitingRoomVisible: boolean }) => {
  const { t } = useTranslation();
  const { authStore, participantStore, roomStore, userStore } = useStores();
  // The strict comparison matters: as long as meta or hasAnyCall is undefined the test fails, so
  // the arrow goes away only once the store says outright that there was no call.
  const isFirstCallJourney = useFeatureFlag('vqFirstVisitNewPath') && userStore.meta?.hasAnyCall === false;
  if (isFirstCallJourney) return null;

  const look = { size: 'small', icon: <Icon of={ArrowLeft} /> } as const;
  if (isWaitingRoomVisible) {
    return (
      <IconButton
        {...look}
        id="back-to-devices"
        tooltip={t('common.back')}
        onClick={() => roomStore.waitingRoom.reset()}
      />
    );
  }

  if (!authStore.isUser) return null;
  // One flag picks both the target and the tooltip, so the two have to change together.
  const { canModerateRoom } = participantStore;
  return (
    <NotWhiteLabelIFrame>
      <IconButton
        {...look}
        as={Link}
        id="back-to-space"
        data-stats="ui_room_screen2_back_to_space"
        data-goal="callsettings_back"
        to={canModerateRoom ? generatePath(AppRoute.Space, { spaceId: roomStore.spaceId ?? '' }) : AppRoute.Root}
        tooltip={t(canModerateRoom ? 'join.step4.backToRooms' : 'join.step4.backToSpaceList')}
      />
    </NotWhiteLabelIFrame>
  );
});
