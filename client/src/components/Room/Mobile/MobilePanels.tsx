import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { WithCSSTransition } from '#ui-kit/components/WithCSSTransition.tsx';
import { EmbeddedContentDialog } from '../../Dialogs/EmbeddedContentDialog/EmbeddedContentDialog.tsx';
import { ChatSelectFileMenu } from '../../Space/ChatSelectFileMenu/ChatSelectFileMenu.tsx';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';
import { VideoEffectsDialog } from '../../VideoEffects/VideoEffectsDialog.tsx';
import { UsersListsDialog } from './UsersListsDialog.tsx';

/** What opens over the call on a phone or tablet. */
export const MobilePanels = observer(() => {
  const { roomStore, uiStore } = useStores();
  return (
    <>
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
    </>
  );
});
