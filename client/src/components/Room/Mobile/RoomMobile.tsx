import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { WithCSSTransition } from '#ui-kit/components/WithCSSTransition.tsx';
import { EmbeddedContentDialog } from '../../Dialogs/EmbeddedContentDialog/EmbeddedContentDialog.tsx';
import { ChatSelectFileMenu } from '../../Space/ChatSelectFileMenu/ChatSelectFileMenu.tsx';
import { RoomLayout } from '../Layout/RoomLayout.tsx';
import { VideoEffectsDialog } from '../../VideoEffects/VideoEffectsDialog.tsx';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';
import { useNetworkQualityVideoPolicy } from '../useNetworkQualityVideoPolicy.ts';
import type { RoomJoin } from '../useRoomJoin.ts';
import { MobileAppPageRedirect } from './MobileAppPageRedirect.tsx';
import { UsersListsDialog } from './UsersListsDialog.tsx';

/** The room on a phone or tablet, for those who don't go on in the mobile application. */
export const RoomMobile = observer((join: RoomJoin) => {
  const { roomStore, uiStore } = useStores();
  useNetworkQualityVideoPolicy();

  return (
    <MobileAppPageRedirect>
      <RoomLayout {...join}>
        <WithCSSTransition inValue={uiStore.isUserProfileOpen}>
          <UserProfileDialog onClose={() => uiStore.closeUserProfile()} />
        </WithCSSTransition>
        <UsersListsDialog isVisible={uiStore.isUsersPanelVisible} onClose={() => uiStore.hideSidePanel()} />
        <WithCSSTransition inValue={uiStore.isVideoEffectsDialogOpen}>
          <VideoEffectsDialog applyEffectsStatsId="ui_effects_settings_apply" />
        </WithCSSTransition>
        <WithCSSTransition inValue={roomStore.embeddedContent.isDialogVisible}>
          <EmbeddedContentDialog />
        </WithCSSTransition>
        <ChatSelectFileMenu />
      </RoomLayout>
    </MobileAppPageRedirect>
  );
});
