/*
 * Draws the tabs above the lists and, in one case, a way back. The settings decide which tabs
 * exist, and the tab to mark as selected comes in as a prop. A click changes only the route in the
 * shared `ui`; nothing is kept here.
 */
import { observer } from 'mobx-react-lite';
import { SubHeader } from '../components/SubHeader.tsx';
import { useChatRoot } from '../models/Root.ts';
import { ChatRoute } from '../models/UI.ts';
import { openInitialRoute } from '../start/openInitialRoute.ts';
import { useChatTexts } from '../texts/ChatTexts.tsx';
import type { ChannelTabType } from './ChannelsPage.tsx';
import styles from './ChannelTabs.module.css';

export const ChannelTabs = observer(({ channelTabType }: { channelTabType: ChannelTabType }) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const { displayChannelList, displayDirect } = root.settings;
  // `type` serves both as the mark of the selected tab and as the route to set, so its values must
  // stay valid routes.
  const tab = (type: ChannelTabType, text: string) => (
    <button
      type="button"
      role="tab"
      aria-selected={type === channelTabType}
      className={styles.tab}
      onClick={() => root.ui.setRoute(type)}
    >
      {text}
    </button>
  );
  // Without a list of channels the way back leads to the one that the client has opened.
  const isBackNeeded = channelTabType === ChatRoute.Direct && !displayChannelList;
  // A failure to open the initial route is swallowed here, so the user simply stays on this tab.
  return (
    <SubHeader onBack={isBackNeeded ? () => void openInitialRoute(root).catch(() => {}) : undefined}>
      <div role="tablist" className={styles.tabs}>
        {displayChannelList && tab(ChatRoute.Channels, t('channels'))}
        {displayDirect && tab(ChatRoute.Direct, t('menuDirect'))}
      </div>
    </SubHeader>
  );
});
