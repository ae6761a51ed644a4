/*
 * Shows the poll that the chat's first channel asks now as a sheet in a container at the end of
 * the page's body. `PollPortalMount` decides whether there is anything to show, and `PollPortal`
 * draws either the form for voting or the results. Both observe the models, so a new poll, a vote
 * or a stop changes the sheet without further calls. The cover, the button and the drag share one
 * way to close it.
 */
import { observer } from 'mobx-react-lite';
import { createPortal } from 'react-dom';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { MediaQuery, ZIndex } from '#ui-kit/constants.ts';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { isMobileDevice, isMobileOrTabletPortrait, isPhoneDevice, isTabletDevice } from '../../device.ts';
import type { Channel } from '../../models/Channel.ts';
import type { Poll } from '../../models/Poll.ts';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { CloseCircleIcon } from '../../theme/icons.tsx';
import styles from './PollPortal.module.css';
import { PollResultsBars } from './PollResultsBars.tsx';
import { PollVote } from './PollVote.tsx';
import { useDraggableSheet } from './useDraggableSheet.ts';

/** Asks the members of the chat's own channel what the channel asks now, unless the client does. */
export const PollPortalMount = observer(() => {
  const { initialChannel, settings, hasHostPollsUI } = useChatRoot();
  const poll = initialChannel?.getActivePoll;
  if (!settings.showPolls || hasHostPollsUI || !poll) return null;
  // The key gives each poll a fresh sheet, so nothing picked or dragged in one carries over to the
  // next.
  return createPortal(<PollPortal key={poll.id} channel={initialChannel} poll={poll} />, findContainer());
});

/** A sheet over the page, outside the chat. Closing it only hides the poll on this page. */
const PollPortal = observer(({ channel, poll }: { channel: Channel; poll: Poll }) => {
  const { auth } = useChatRoot();
  const { t } = useChatTexts();
  const close = () => channel.closePollPortal();
  const isDraggable = isMobileOrTabletPortrait();
  const { sheet, startDrag } = useDraggableSheet(close);
  // There the client's chat may fill the page, and lies as high: the poll stands after it.
  const isOverChat = useMediaQuery(MediaQuery.IS_COMPACT) || deviceDetector.isMobileDevice;
  // Undefined leaves the layer to the stylesheet.
  const layer = isOverChat ? { zIndex: ZIndex.DIALOG } : undefined;

  // Either mark is enough: the one on the poll or one on an option.
  const isAnswered = poll.isVoted || poll.options.some(({ isVoted }) => isVoted);
  // A moderator who hasn't answered still gets the form while the poll runs, and the results once
  // it is done. Others who haven't answered keep the form.
  const areResultsShown = isAnswered || (auth.isModerator && poll.status === 'done');
  return (
    <>
      {(isMobileDevice || isTabletDevice) && (
        <div role="presentation" className={styles.cover} style={layer} onClick={close} />
      )}
      <section ref={sheet} id="poll" aria-label={poll.question} className={styles.sheet} style={layer}>
        {isDraggable && <div data-qa="poll-drag-handle" className={styles.handle} onPointerDown={startDrag} />}
        {!isPhoneDevice && (
          <ChatIconButton
            variant="transparent"
            aria-label={t('controls.close')}
            className={styles.close}
            onClick={close}
          >
            <CloseCircleIcon />
          </ChatIconButton>
        )}
        <div className={styles.content}>
          <div role="alert">
            <h2 className={styles.question}>{poll.question}</h2>
            <div className={styles.kind}>{t(poll.getPollKindKey)}</div>
          </div>
          {areResultsShown ? <PollResultsBars poll={poll} /> : <PollVote poll={poll} channel={channel} />}
        </div>
      </section>
    </>
  );
});

const containerId = 'vortaxel-chat-poll';

/**
 * Runs during rendering, so it must find the container it made before: otherwise each render would
 * add another one to the page.
 */
function findContainer() {
  const known = document.getElementById(containerId);
  if (known) return known;
  // Presses in a popup close no dialog under it.
  const container = Object.assign(document.createElement('div'), { id: containerId, className: 'popup' });
  document.body.append(container);
  return container;
}
