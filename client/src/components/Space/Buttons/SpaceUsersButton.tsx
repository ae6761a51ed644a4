/*
 * Shows a button that drops down `SpaceUsersMenu`, with `SpaceUsersDialog` beside it. One provider
 * wraps both, so they share what `useSpaceUsersDialog` gives. The menu opens the dialog through a
 * flag in `uiStore`, and neither refers to the other.
 */
import Users from 'lucide-react/icons/users';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SpaceUsersDialog } from '../Dialogs/SpaceUsersDialog/SpaceUsersDialog.tsx';
import { SpaceUsersDialogProvider } from '../Dialogs/SpaceUsersDialog/SpaceUsersDialogProvider.tsx';
import { SpaceUsersMenu } from './SpaceUsersMenu.tsx';

/** Invites people to the space and shows who is in it. */
export const SpaceUsersButton = observer(({ disabled }: { disabled: boolean }) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // The dialog is a sibling of the button and not part of its menu, so it doesn't depend on the
  // menu staying open.
  return (
    <SpaceUsersDialogProvider>
      <DropDownButton
        id="invite"
        fullWidth
        disabled={disabled}
        size={uiStore.isCompact ? 'small' : 'large'}
        icon={<Icon of={Users} />}
        tooltip={t('common.spaceUsers')}
        menu={<SpaceUsersMenu />}
        data-stats="ui_rooms_users"
        data-goal="transition_in_users"
      />
      <SpaceUsersDialog />
    </SpaceUsersDialogProvider>
  );
});
