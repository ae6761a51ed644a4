import Maximize from 'lucide-react/icons/maximize-2';
import Minimize from 'lucide-react/icons/minimize-2';
import X from 'lucide-react/icons/x';
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { PollStatus } from '#modules/Polls/polls.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './PollsMobile.module.css';
import { PollsPanel } from '../../Desktop/SidePanel/Polls/PollsPanel.tsx';
import { PollsTitle } from '../../Desktop/SidePanel/Polls/PollsTitle.tsx';
import { Sheet } from '../Sheet.tsx';

/** The polls as a sheet over the lower half of the room, or over all of it. */
export const PollsMobile = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { isSlotFullScreenOpened } = roomStore;
  const { isLandscape, isPollsPanelOpen } = uiStore;

  useEffect(() => {
    if (isSlotFullScreenOpened && uiStore.isPollsPanelOpen) uiStore.hideSidePanel();
  }, [isSlotFullScreenOpened, uiStore]);
  useEffect(() => {
    if (isLandscape) uiStore.hideSidePanel();
  }, [isLandscape, uiStore]);

  return isPollsPanelOpen && roomStore.chat.isChatReady && <PollsSheet />;
});

const PollsSheet = observer(() => {
  const { t } = useTranslation();
  const { roomStore, uiStore } = useStores();
  const { currentPoll } = roomStore.polls;
  const { isLandscape } = uiStore;

  // Who is asked something sees nothing else, until they make the sheet smaller.
  const isAsked = !roomStore.myPeer?.isModerator && currentPoll?.status === PollStatus.InProgress;
  const askedPollId = isAsked ? currentPoll.id : null;
  const [shown, setShown] = useState({ pollId: askedPollId, isExpanded: isAsked });
  if (shown.pollId !== askedPollId) setShown({ pollId: askedPollId, isExpanded: isAsked || shown.isExpanded });

  const isWholePage = isLandscape || shown.isExpanded;
  return (
    <Sheet isWholePage={isWholePage}>
      <header className={styles.header}>
        <div className={styles.title}>
          <PollsTitle size="h3" />
        </div>
        <IconButton
          id="expand-polls"
          size="small"
          subVariant="clear"
          aria-label={t(isWholePage ? 'polls.collapse' : 'polls.expand')}
          icon={<Icon of={isWholePage ? Minimize : Maximize} />}
          // Lying on its side the phone has no room for half a sheet.
          onClick={() => !isLandscape && setShown({ ...shown, isExpanded: !shown.isExpanded })}
        />
        <IconButton
          id="close-polls"
          size="small"
          subVariant="clear"
          aria-label={t('common.close')}
          icon={<Icon of={X} />}
          onClick={() => uiStore.hideSidePanel()}
        />
      </header>
      <PollsPanel pollEditorStyle={{ overflowY: 'auto' }} pollEditorContentStyle={{ overflow: 'visible' }} />
    </Sheet>
  );
});
