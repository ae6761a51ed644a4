/*
 * Draws the strip with the reaction buttons and, before them, a small one that clears the
 * reactions through uiStore. The counters on the buttons depend on a permission of the room.
 * Permissions that are not there yet count as a no, so the counters stay hidden until they come.
 */
import RefreshCw from 'lucide-react/icons/refresh-cw';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarIconButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { ReactionButtons } from '../../../Reactions/ReactionButtons.tsx';
import styles from './ScreenSharingPanel.module.css';

export const ReactionsPanel = observer(() => {
  const { t } = useTranslation();
  const { participantStore, uiStore } = useStores();
  return (
    <div className={`${styles.box} ${styles.reactions}`}>
      <ToolbarIconButton
        id="refresh-reactions"
        size="small"
        aria-label={t('common.reset')}
        icon={<Icon of={RefreshCw} />}
        onClick={() => uiStore.clearReactions()}
      />
      <ReactionButtons showCounters={Boolean(participantStore.roomPermissions?.canResetReactionsCounters)} />
    </div>
  );
});
