/*
 * The buttons that start and stop a poll, shared by the list of polls and the results screen. Each
 * calls usePollChange for a busy flag and a run function, and passes run a callback that adds its
 * own poll to the common parts of a change. The request functions do the rest and report failures
 * through onError, which ends in a snackbar.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { isFirstClick } from '#shared/isFirstClick.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { chatErrorMessage } from '../../ChatLogger.ts';
import { chatSnackbars } from '../../ChatSnackbars.ts';
import type { Poll } from '../../models/Poll.ts';
import { useChatRoot } from '../../models/Root.ts';
import type { ChatTextKey } from '../../texts/en.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { type PollChange, startTemplatePoll, stopActivePoll } from '../pollRequests.ts';
import { syncCurrentChannelPolls } from '../syncPolls.ts';

/**
 * The statistics id comes from outside because a first start and a restart are counted under
 * different ids.
 */
interface StartPollButtonProps {
  template: Poll;
  'data-stats': StatsId;
}

/** Asks a poll, for the first time or again. A channel asks one at a time. */
export const StartPollButton = observer(({ template, 'data-stats': stats }: StartPollButtonProps) => {
  const { t } = useChatTexts();
  const { isBusy, run } = usePollChange('pollStartError');
  // Must stay below the hooks above, which React needs to be called in the same order on each
  // render, also when the button is hidden.
  if (useChatRoot().currentChannel?.isPollsInProgress) return null;
  return (
    <IconButton
      data-stats={stats}
      variant="primary"
      size="medium"
      fullWidth
      disabled={isBusy}
      text={t(isBusy ? 'loading' : 'startPoll')}
      onClick={(event) =>
        isFirstClick(event) && void run((change) => startTemplatePoll({ ...change, templatePoll: template }))
      }
    />
  );
});

export const StopPollButton = ({ poll }: { poll: Poll }) => {
  const { t } = useChatTexts();
  const { isBusy, run } = usePollChange('pollStopError');
  return (
    <IconButton
      data-stats={ChatUiStatsId.ChatPollStop}
      size="medium"
      fullWidth
      disabled={isBusy}
      text={t(isBusy ? 'loading' : 'completePoll')}
      onClick={(event) => isFirstClick(event) && void run((change) => stopActivePoll({ ...change, activePoll: poll }))}
    />
  );
};

/** Starts and ends runs in the channel on the screen, and tells the person what went wrong. */
function usePollChange(failureText: ChatTextKey) {
  const root = useChatRoot();
  const { t } = useChatTexts();
  // Belongs to one button, so pressing one doesn't disable the others on the screen.
  const [isBusy, setBusy] = useState(false);
  const run = async (makeChange: (change: PollChange) => Promise<void>) => {
    setBusy(true);
    await makeChange({
      channel: root.currentChannel,
      traceContext: root.chat.joinObserver.getRuntimeTraceContext(),
      reconcileCurrentPolls: () => syncCurrentChannelPolls(root, 'manual'),
      // The error's own message is preferred; the text given by the button is used when that
      // message is empty.
      onError: (error) => chatSnackbars.show(chatErrorMessage(error) || t(failureText)),
    });
    setBusy(false);
  };
  return { isBusy, run };
}
