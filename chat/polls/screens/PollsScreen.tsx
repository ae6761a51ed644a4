/*
 * Lists the templates of the current channel and lets a moderator create, start, stop, inspect or
 * delete them. Opening the screen loads the list into the channel, and the cards are drawn from
 * the channel rather than from the request's result. Each card takes its status from the
 * template's active or last run, and that status decides which single button it offers. Deleting
 * goes through the screen, which asks first and then removes the template from the channel.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import type { Channel } from '../../models/Channel.ts';
import type { Poll } from '../../models/Poll.ts';
import { useChatRoot } from '../../models/Root.ts';
import { ChatRoute } from '../../models/UI.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { MoreVerticalIcon } from '../../theme/icons.tsx';
import { deletePoll } from '../pollRequests.ts';
import { loadPollList } from '../syncPolls.ts';
import { StartPollButton, StopPollButton } from './PollRunButtons.tsx';
import { PollScreen, PollStatusBadge, PollSummary } from './PollScreen.tsx';
import styles from './PollScreen.module.css';

/** The polls that moderators have prepared for a channel. */
export const PollsScreen = observer(() => {
  const { currentChannel: channel, ui } = useChatRoot();
  const { t } = useChatTexts();
  // The list is loaded when the screen opens and again when the channel changes. The effect stands
  // before the early return because hooks may not be skipped, so it checks for the channel itself.
  useEffect(() => {
    if (channel) void loadPollList(channel);
  }, [channel]);
  if (!channel) return null;

  // The order is what keeps the list true: the person confirms, the server deletes, and only then
  // does the template leave the channel. If the person declines or the request gives a falsy
  // result, the card stays.
  const remove = async (template: Poll) => {
    if (confirm(t('areYouSure')) && (await deletePoll(Number(template.id)))) channel.deletePoll(template);
  };
  return (
    <PollScreen
      footer={
        <IconButton
          data-stats={ChatUiStatsId.ChatPollCreate}
          variant="primary"
          size="large"
          fullWidth
          text={t('newPoll')}
          onClick={() => ui.setRoute(`${ChatRoute.CreatePoll}/${channel.id}/new`)}
        />
      }
    >
      {channel.getPollTemplates.map((template) => (
        <PollTemplateCard
          key={template.id}
          channel={channel}
          template={template}
          onDelete={() => void remove(template)}
        />
      ))}
    </PollScreen>
  );
});

/**
 * The card doesn't delete anything itself; onDelete only tells the screen, which holds the
 * confirmation and the request.
 */
interface PollTemplateCardProps {
  channel: Channel;
  template: Poll;
  onDelete(): void;
}

const PollTemplateCard = observer(({ channel, template, onDelete }: PollTemplateCardProps) => {
  const lastRun = channel.getActiveOrLastPollByTemplateId(template.id);
  // A template that has never been run has only its own status. With a run, the run's status wins:
  // once it is done, the card offers the results instead of a start, and a restart is found on the
  // results screen.
  const { status } = lastRun ?? template;
  return (
    <article className={styles.card}>
      <div className={styles.line}>
        <PollStatusBadge status={status} />
        <TemplateMenu isDeleteDisabled={status === 'in_progress'} onDelete={onDelete} />
      </div>
      <PollSummary poll={template} />
      {status === 'new' && <StartPollButton template={template} data-stats={ChatUiStatsId.ChatPollStart} />}
      {status === 'in_progress' && lastRun && <StopPollButton poll={lastRun} />}
      {status === 'done' && <ResultsButton channel={channel} template={template} />}
    </article>
  );
});

/**
 * Passes the template's id and not the run's, because the results screen looks up the template and
 * gathers its runs from there.
 */
const ResultsButton = ({ channel, template }: { channel: Channel; template: Poll }) => {
  const { ui } = useChatRoot();
  const { t } = useChatTexts();
  return (
    <IconButton
      data-stats={ChatUiStatsId.ChatPollResults}
      size="medium"
      fullWidth
      text={t('seeResults')}
      onClick={() => ui.setRoute(`${ChatRoute.PollResultDetail}/${channel.id}/${template.id}`)}
    />
  );
};

/**
 * Deletion is barred while a run is in progress. The item is then marked as disabled and also gets
 * no handler, so a click does nothing however the item treats its disabled state.
 */
const TemplateMenu = ({ isDeleteDisabled, onDelete }: { isDeleteDisabled: boolean; onDelete(): void }) => {
  const { t } = useChatTexts();
  // The popup is placed against this button, so the ref has to reach the button's element.
  const button = useRef<HTMLButtonElement>(null);
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      <ChatIconButton
        ref={button}
        variant="transparent"
        aria-label={t('controls.settings')}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <MoreVerticalIcon />
      </ChatIconButton>
      <Popup isVisible={isOpen} anchor={button} alignment="bottom-right" onClose={() => setOpen(false)}>
        <Menu>
          <MenuItem variant="red" disabled={isDeleteDisabled} onClick={isDeleteDisabled ? undefined : onDelete}>
            {t('delete')}
          </MenuItem>
        </Menu>
      </Popup>
    </>
  );
};
