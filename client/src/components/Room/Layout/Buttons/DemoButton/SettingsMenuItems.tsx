/*
 * Adds a menu section whose subtitle sums up who may share a screen. The summary is worked out
 * during render from the observed room store, so it follows changes in peers and in the room's
 * permission. The row below it needs the settings dialog's context and is left out without one. A
 * click on it opens the dialog only for a moderator in a loaded room.
 */
import Settings from 'lucide-react/icons/settings';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getWordEnding } from '#shared/language.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { MenuSection } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { useRoomSettingsDialogContext } from '../../../useRoomSettingsDialog.tsx';
import { getDemoAccess } from './getDemoAccess.ts';

/** Who may show something, and the way to change that. */
export const SettingsMenuItems = observer(() => {
  const { t } = useTranslation();
  const { isWebinar, isScreenMediaPublishingAllowed, myPeer, room, usersPeers } = useStores().roomStore;
  const settings = useRoomSettingsDialogContext();
  // A webinar skips the look at single peers: whatever permissions they hold, the answer is fixed.
  const access = isWebinar ? 'admins-only' : getDemoAccess(usersPeers, isScreenMediaPublishingAllowed);
  const texts = { 'for-all': 'room.demo.accessToAll', 'admins-only': 'room.demo.accessToAdministrators' } as const;
  // A number means that some of the others may share, so the text needs a count and a matching
  // word ending. The two string results are keys of the texts above.
  const summary =
    typeof access === 'number'
      ? t('room.demo.accessFor', {
          numberOfUsers: access,
          participants: getWordEnding('participantDative', access),
        })
      : t(texts[access]);

  return (
    <MenuSection title={t('room.demo.access')} subtitle={summary}>
      {settings && (
        <MenuItem
          id="demo-settings"
          icon={<Icon of={Settings} />}
          onClick={() => myPeer?.isModerator && room && settings.openRoomSettingsDialog(room, 'DemoSettings')}
        >
          {t('room.demo.settings')}
        </MenuItem>
      )}
    </MenuSection>
  );
});
