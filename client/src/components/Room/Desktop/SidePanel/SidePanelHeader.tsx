/*
 * Draws the top line of the side panel: a title chosen by the panel's kind and a close button
 * whose click is handed to the parent. The kind picks one entry of a table that is rebuilt on
 * every render, so the users entry follows isBreakoutRoomsOpen. The component changes no store
 * itself; closing is up to onCloseClick.
 */
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { SidePanelContent } from '#shared/ui.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { PollsTitle } from './Polls/PollsTitle.tsx';
import styles from './SidePanel.module.css';
import { UsersTitle } from './UsersTitle.tsx';

interface SidePanelHeaderProps {
  panel: SidePanelContent;
  onCloseClick(): void;
  /** Without the way to the breakout rooms. */
  usersOnly?: boolean;
}

/** What the panel shows, and the button that closes it. */
export const SidePanelHeader = observer(({ panel, onCloseClick, usersOnly = false }: SidePanelHeaderProps) => {
  const { t } = useTranslation();
  const { isBreakoutRoomsOpen } = useStores().uiStore;

  // Partial, because a kind of panel may have no entry here. The users entry stands for two views,
  // so its close button reports one name while isBreakoutRoomsOpen is true and another while it is
  // false.
  const headers: Partial<Record<SidePanelContent, { title: ReactNode; stats: StatsId }>> = {
    [SidePanelContent.USERS]: {
      title: <UsersTitle usersOnly={usersOnly} />,
      stats: isBreakoutRoomsOpen ? 'ui_room_sessions_panel_close' : 'ui_room_users_panel_close',
    },
    [SidePanelContent.ANNOUNCEMENTS]: { title: t('common.announcements'), stats: 'ui_room_banners_panel_close' },
    [SidePanelContent.EFFECTS]: {
      title: t('admin.videoEffects.visualEffects'),
      stats: 'ui_room_effects_panel_close',
    },
    [SidePanelContent.POLLS]: { title: <PollsTitle />, stats: 'ui_room_polls_panel_close' },
  };
  // Undefined for a panel without an entry: the title is then empty and data-stats is left off,
  // while the close button stays.
  const header = headers[panel];
  return (
    <div className={styles.header}>
      <FigmaTypography as="div" size="main-text-bold" className={styles.title}>
        {header?.title}
      </FigmaTypography>
      <IconButton
        id="close-side-panel"
        data-stats={header?.stats}
        aria-label={t('common.close')}
        size="small"
        subVariant="clear"
        icon={<Icon of={X} />}
        onClick={onCloseClick}
      />
    </div>
  );
});
