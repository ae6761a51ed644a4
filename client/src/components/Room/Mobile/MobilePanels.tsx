import { observer } from 'mobx-react-lite';
import type { ComponentProps } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { OverlayBoundary } from '#ui-kit/components/OverlayBoundary.tsx';
import { WithCSSTransition } from '#ui-kit/components/WithCSSTransition.tsx';
import { EmbeddedContentDialog } from '../../Dialogs/EmbeddedContentDialog/EmbeddedContentDialog.tsx';
import { ChatSelectFileMenu } from '../../Space/ChatSelectFileMenu/ChatSelectFileMenu.tsx';
import UserProfileDialog from '../../UserProfile/UserProfileDialog.tsx';
import { VideoEffectsDialog } from '../../VideoEffects/VideoEffectsDialog.tsx';
import { UsersListsDialog } from './UsersListsDialog.tsx';

/** What opens over the call on a phone or tablet. */
export const MobilePanels = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { embeddedContent } = roomStore;
  const closeProfile = () => uiStore.closeUserProfile();
  return (
    <>
      <SlidingDialog isOpen={uiStore.isUserProfileOpen} close={closeProfile}>
        <UserProfileDialog onClose={closeProfile} />
      </SlidingDialog>
      <OverlayBoundary isOpen={uiStore.isUsersPanelVisible} close={() => uiStore.hideSidePanel()}>
        <UsersListsDialog isVisible={uiStore.isUsersPanelVisible} onClose={() => uiStore.hideSidePanel()} />
      </OverlayBoundary>
      <SlidingDialog isOpen={uiStore.isVideoEffectsDialogOpen} close={() => uiStore.setIsVideoEffectsDialogOpen(false)}>
        <VideoEffectsDialog applyEffectsStatsId="ui_effects_settings_apply" />
      </SlidingDialog>
      <SlidingDialog isOpen={embeddedContent.isDialogVisible} close={() => embeddedContent.closeDialog()}>
        <EmbeddedContentDialog />
      </SlidingDialog>
      <ChatSelectFileMenu />
    </>
  );
});

const SlidingDialog = ({ children, ...overlay }: ComponentProps<typeof OverlayBoundary>) => (
  <OverlayBoundary {...overlay}>
    <WithCSSTransition inValue={overlay.isOpen}>{children}</WithCSSTransition>
  </OverlayBoundary>
);
