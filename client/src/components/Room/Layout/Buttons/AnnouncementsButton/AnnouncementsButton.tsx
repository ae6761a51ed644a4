/*
 * Toolbar button that opens and closes the announcements panel. The open state lives in uiStore,
 * which the button both reads for its selected look and toggles on a click.
 */
import Megaphone from 'lucide-react/icons/megaphone';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';

/** For those who announce something to everybody. */
export const AnnouncementsButton = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  // In a breakout room there is no button at all. The hooks stand above this return, as they must
  // run on each render.
  if (roomStore.isBreakoutRoom) return null;
  return (
    <ToolbarIconButton
      id="announcements"
      data-stats="ui_room_banners_panel_state"
      data-qa-enable={uiStore.isAnnouncementsOpen}
      icon={<Icon of={Megaphone} />}
      tooltip={t('common.announcements')}
      tooltipProps={{ id: 'announcements-button-tooltip' }}
      isSelected={uiStore.isAnnouncementsOpen}
      onClick={() => uiStore.toggleAnnouncementsPanel()}
    />
  );
});
