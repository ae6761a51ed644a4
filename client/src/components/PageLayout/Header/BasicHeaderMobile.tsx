/*
 * Fills the compact header with a short set of controls: help, settings and the user, or the
 * sign-in button for a guest. The trail isn't passed in, because MobileHeaderLayout brings its
 * own.
 */
import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import { KnowledgeBaseButton, LogInButton } from './HeaderButtons.tsx';
import { MobileHeaderLayout } from './HeaderLayout.tsx';
import { SettingsButton } from './SettingsButton.tsx';
import { UserButton } from './UserButton.tsx';

export const BasicHeaderMobile = observer(({ isLoading }: { isLoading: boolean }) => {
  const { authStore, userStore } = useStores();
  const userControls = (
    <>
      <KnowledgeBaseButton />
      <SettingsButton />
      <UserButton name={userStore.username} icon={userStore.image} isCompact />
    </>
  );
  const controls = authStore.isUser ? userControls : <LogInButton />;
  // While user information loads, the loader keeps a signed-in person from seeing unfinished
  // controls.
  return <MobileHeaderLayout controlsSlot={isLoading ? <Loader /> : controls} />;
});
