/*
 * Shows one of four screens for polls: the list, the editor, its settings or the results. The
 * screen and the selected poll live in the store, while this component keeps only which dialog is
 * open. Actions of the list go to the store, some after a question to the moderator, and a toast
 * follows a start or a deletion that worked. The hook at the end picks the first screen and loads
 * the list.
 */
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type CSSProperties, useEffect, useState } from 'react';
import { t } from '#locales/i18n.ts';
import { isSavedPoll, type PollForm, type PollId, PollStatus, PollsUIScreen } from '#modules/Polls/polls.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { showSuccessToast } from '#ui-kit/toasts.tsx';
import { PollDeleteDialog, PollResetStatsDialog } from './PollDialogs.tsx';
import { PollEditor } from './PollEditor/PollEditor.tsx';
import { PollSettingsForm } from './PollEditor/PollSettingsForm.tsx';
import { PollResultsOfStore } from './PollResults/PollResultsOfStore.tsx';
import { PollsList } from './PollsList/PollsList.tsx';
import styles from './PollsPanel.module.css';

/**
 * The outer style is for the whole panel; the other two reach the editor alone.
 */
interface PollsPanelProps {
  style?: CSSProperties;
  pollEditorStyle?: CSSProperties;
  pollEditorContentStyle?: CSSProperties;
}

/** The polls of the room: one of their screens, as the store says. */
export const PollsPanel = observer(({ style, pollEditorStyle, pollEditorContentStyle }: PollsPanelProps) => {
  const { polls: store } = useStores().roomStore;
  // The editor, the settings and the results need a selected poll, and the results a saved one.
  // Without it the panel stays empty. Editor and settings change the same selected poll in the
  // store, so going from one to the other loses nothing.
  const { selectedPoll, uiScreen } = store.panel;
  // The id of the finished poll that somebody wants to edit; null keeps the dialog closed.
  const [pollToReset, setPollToReset] = useState<PollId | null>(null);
  const [pollToDelete, setPollToDelete] = useState<PollId | null>(null);
  const { getConfirmation } = useConfirmation();
  useFirstScreen();

  // The toast waits for the store to report success, so a start that failed shows none here.
  const start = async (id: PollId) => {
    if (await store.startPoll(id)) showShortSuccess(t('polls.toasts.started'));
  };
  /** The list shows only the answers of the last time. */
  const startAgain = (id: PollId) =>
    getConfirmation({
      title: t('polls.dialogs.restartPoll.title'),
      body: t('polls.dialogs.restartPoll.description'),
      type: 'warn',
      // A colleague may have started it meanwhile.
      onAccept: () => void (store.currentPoll || start(id)),
    });
  // A finished poll has answers to lose, so its id goes to the reset dialog, and the editor opens
  // from there. Any other known poll opens at once, and an unknown id is logged and changes
  // nothing.
  const edit = (id: PollId) => {
    const poll = store.findPoll(id);
    if (!poll) logger.error(`Polls: Poll with id ${id} not found`, { case: 'onPollEdit' });
    else if (poll.status === PollStatus.Done) setPollToReset(id);
    else store.editPoll(id);
  };
  const remove = async (id: PollId) => {
    // The dialog stays open during the request and closes with either outcome; the toast comes
    // after a success alone.
    const isDeleted = await store.deletePoll(id);
    setPollToDelete(null);
    if (isDeleted) showShortSuccess(t('polls.toasts.deleted'));
  };
  // Goes back to the list after a successful save. The selectedPoll compared below belongs to the
  // render that made this function, while the store is read after the wait, so a different poll in
  // the editor keeps its screen.
  const save = async (poll: PollForm) => {
    const isSaved = await store.savePoll(poll);
    // The next poll may be open by now.
    if (isSaved && store.panel.selectedPoll === selectedPoll) store.panel.setUIScreen(PollsUIScreen.PollsList);
  };

  return (
    <div data-panel-name="polls" className={styles.panel} style={style}>
      {uiScreen === PollsUIScreen.PollsList && (
        <PollsList
          polls={store.polls}
          isBusy={store.isBusy}
          onCreate={() => store.panel.editNewPoll()}
          onStart={(id) => void (store.findPoll(id)?.status === PollStatus.Done ? startAgain(id) : start(id))}
          onStop={() => void store.stopPoll()}
          onEdit={edit}
          onDelete={setPollToDelete}
          onResults={(id) => store.openPollResultsById(id)}
        />
      )}
      {uiScreen === PollsUIScreen.PollSettings && selectedPoll && (
        <PollSettingsForm
          settings={selectedPoll}
          saveSettings={(settings) => store.panel.updateSelectedPoll(settings)}
        />
      )}
      {uiScreen === PollsUIScreen.PollEdit && selectedPoll && (
        <PollEditor
          value={selectedPoll}
          style={pollEditorStyle}
          contentStyle={pollEditorContentStyle}
          onChange={(poll) => store.panel.updateSelectedPoll(poll)}
          onSave={save}
          onOpenSettings={() => store.panel.setUIScreen(PollsUIScreen.PollSettings)}
        />
      )}
      {uiScreen === PollsUIScreen.PollResults && selectedPoll && isSavedPoll(selectedPoll) && (
        <PollResultsOfStore key={selectedPoll.id} poll={selectedPoll} />
      )}
      {pollToReset !== null && (
        <PollResetStatsDialog
          onClose={() => setPollToReset(null)}
          onResetStatsAndEdit={() => {
            store.editPoll(pollToReset);
            setPollToReset(null);
          }}
        />
      )}
      {pollToDelete !== null && (
        <PollDeleteDialog onClose={() => setPollToDelete(null)} onDelete={() => remove(pollToDelete)} />
      )}
    </div>
  );
});

/**
 * Somebody without a screen gets the first one, and every return to the list loads it anew. So does a new start of the
 * chat: a new role brings one.
 */
function useFirstScreen() {
  // These fields are read while PollsPanel renders, and as an observer it renders again when they
  // change. That is what starts the effect anew.
  const { chat, myPeer, polls } = useStores().roomStore;
  const { hasError } = chat;
  const { channelId } = polls;
  const { uiScreen } = polls.panel;
  // The disposer of when is returned as the cleanup: leaving the list before the store is idle
  // cancels the load that was waiting.
  useEffect(() => {
    // The role is unknown without the own peer, so the choice of a first screen waits for it.
    if (!myPeer) return undefined;
    // uiScreen still holds the value of this render, so this run ends at the next line. The screen
    // set here brings another run, which loads the list if that is the screen.
    if (!uiScreen) polls.setInitialUIScreen(myPeer.isModerator);
    // Loading waits for a channel, unless the chat has failed: then it goes ahead without one.
    if (uiScreen !== PollsUIScreen.PollsList || (!channelId && !hasError)) return undefined;
    // Who has just become a moderator comes here while the store still asks for the poll that runs.
    return when(
      () => !polls.isBusy,
      () => void polls.getPolls(),
    );
  }, [channelId, hasError, myPeer, polls, uiScreen]);
}

/**
 * Keeps the short message on one line.
 */
const showShortSuccess = (text: string) => showSuccessToast(text, { style: { whiteSpace: 'nowrap' } });
