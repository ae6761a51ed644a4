/*
 * Shows the settings of the current channel in a panel over the chat and collects changes to them
 * until the panel goes. Only what was touched here is kept as state; each render lays it over the
 * channel's present settings, and the controls show the result. Nothing is sent while switches are
 * moved: the unmounting of the panel hands the merged settings to onSave. Clearing the chat is the
 * exception, as it acts at once and has no part in the saved settings.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useEffectEvent, useId, useState } from 'react';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { RadioButton } from '#ui-kit/components/RadioButton.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { deleteAllMessage } from '../../api/messages.ts';
import type { ChannelSettings } from '../../models/records.ts';
import { useChatRoot } from '../../models/Root.ts';
import { useChatTexts } from '../../texts/ChatTexts.tsx';
import { ChatIconButton } from '../../theme/ChatIconButton.tsx';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { DeleteMessagesIcon, SmallCloseIcon } from '../../theme/icons.tsx';
import { chatRootId } from '../chatRootId.ts';
import { defaultSlowModePeriod } from '../Composer/composerRules.ts';
import styles from './ChatSettings.module.css';

/**
 * The settings that are simply on or off. The period is a number and has a switch of its own with
 * a choice below it.
 */
type Switch = Exclude<keyof ChannelSettings, 'slowModeInSecs'>;

interface ChatSettingsProps {
  /**
   * Only asks the parent to take the panel away. It does not save; that follows when the parent
   * really removes the panel.
   */
  onClose(): void;
  /** Called when the panel goes, whatever takes it away, unless nothing was changed. */
  onSave(chosen: ChannelSettings): void;
}

/** What a moderator may change for everybody in the channel. */
export const ChatSettings = observer(({ onClose, onSave }: ChatSettingsProps) => {
  const root = useChatRoot();
  const { t } = useChatTexts();
  const titleId = useId();
  // Undefined while there is no current channel or its settings are not there; the defaults below
  // then apply.
  const known = root.currentChannel?.settings;
  // What others change meanwhile stays.
  const [changes, setChanges] = useState<Partial<ChannelSettings>>({});
  // The order matters: the changes come last and win. If the channel has slow mode at 0 and
  // someone else sets it to 15 while only links were switched here, the result has 15 and the new
  // value for links. The fields are named one by one, so that anything else the settings object
  // carries does not reach onSave.
  const chosen: ChannelSettings = {
    disallowLinks: known?.disallowLinks ?? false,
    disallowPreviews: known?.disallowPreviews ?? false,
    moderatorAttachmentsOnly: known?.moderatorAttachmentsOnly ?? false,
    moderatorSendsMessagesOnly: known?.moderatorSendsMessagesOnly ?? false,
    moderatorStartsDirectsOnly: known?.moderatorStartsDirectsOnly ?? false,
    slowModeInSecs: known?.slowModeInSecs ?? 0,
    ...changes,
  };
  // Zero means that slow mode is off. Switching it on takes the channel's own period, or the
  // default if that is 0 or unknown: a channel at 15 goes to 0 and back to 15.
  const { slowModeInSecs: period } = chosen;
  // Adds to the earlier changes, so that a second switch does not undo the first. A field that was
  // touched stays in here even when it is put back to its old value, and so it still counts as a
  // change.
  const change = (changed: Partial<ChannelSettings>) => setChanges({ ...changes, ...changed });
  // An effect event sees the values of the latest render. A plain function captured by the effect
  // below would still hold the empty changes of the first one and never save.
  const save = useEffectEvent(() => {
    if (Object.keys(changes).length > 0) onSave(chosen);
  });
  // The empty list makes the cleanup wait for the unmounting. With changes as a dependency it
  // would run, and save, after each switch.
  useEffect(() => () => save(), []);

  // The switch is controlled: it shows the merged value, so it also moves when somebody else
  // changes a setting that was not touched here.
  const switchFor = (name: Switch, label: string, stats: StatsId) => (
    <Toggle
      fullWidth
      label={label}
      labelPosition="left"
      data-stats={stats}
      checked={chosen[name]}
      onChange={(event) => change({ [name]: event.target.checked })}
    />
  );

  // The portal draws the panel inside the chat's root element, wherever this component stands in
  // the tree. That element has to exist in the page by then.
  return (
    <Portal hostElementId={chatRootId}>
      <div className={styles.veil}>
        {/* oxlint-disable-next-line jsx-a11y/prefer-tag-over-role -- the browser lays its own dialogs over the whole page, not over the chat */}
        <section role="dialog" aria-modal aria-labelledby={titleId} className={styles.panel}>
          <header className={styles.header}>
            <h3 id={titleId} className={styles.title}>
              {t('settings.chatSettings')}
            </h3>
            <ChatIconButton
              autoFocus
              variant="transparent"
              aria-label={t('controls.close')}
              data-qa="close-chat-settings"
              onClick={onClose}
            >
              <SmallCloseIcon />
            </ChatIconButton>
          </header>
          <div className={styles.groups}>
            <ChatSettingsOption title={t('settings.clearChatTitle')} noTopMargin>
              <ChatIconButton
                variant="danger"
                data-stats={ChatUiStatsId.ChatSettingsDeleteAllMessages}
                data-qa="delete-chat-button"
                onClick={() => deleteAllMessage(root)}
              >
                <DeleteMessagesIcon />
                {t('clearChat')}
              </ChatIconButton>
            </ChatSettingsOption>

            <ChatSettingsOption title={t('settings.sendSettingsTitle')}>
              {switchFor(
                'moderatorStartsDirectsOnly',
                t('settings.moderatorStartsDirectsOnly'),
                ChatUiStatsId.ChatSettingsModeratorDirectsOnly,
              )}
              {switchFor(
                'moderatorSendsMessagesOnly',
                t('settings.moderatorSendsMessagesOnly'),
                ChatUiStatsId.ChatSettingsModeratorMessagesOnly,
              )}
              <Toggle
                fullWidth
                label={t('settings.slowMode')}
                labelPosition="left"
                data-stats={ChatUiStatsId.ChatSettingsMessagesRateLimit}
                checked={period > 0}
                onChange={(event) =>
                  change({ slowModeInSecs: event.target.checked ? known?.slowModeInSecs || defaultSlowModePeriod : 0 })
                }
              />
              {period > 0 && (
                <div role="radiogroup" aria-labelledby="throttle-label" className={styles.periods}>
                  <span id="throttle-label" className={styles.periodsTitle}>
                    {t('settings.slowModePeriod')}
                  </span>
                  {periods.map((seconds) => (
                    <RadioButton
                      key={seconds}
                      name="throttle-period"
                      label={`${seconds} ${t('settings.seconds')}`}
                      checked={seconds === period}
                      onChange={() => change({ slowModeInSecs: seconds })}
                    />
                  ))}
                </div>
              )}
            </ChatSettingsOption>

            <ChatSettingsOption title={t('settings.attachmentsSettingsTitle')}>
              {switchFor(
                'moderatorAttachmentsOnly',
                t('settings.moderatorAttachmentsOnly'),
                ChatUiStatsId.ChatSettingsDisableAttachments,
              )}
              {switchFor('disallowLinks', t('settings.forbidLinks'), ChatUiStatsId.ChatSettingsDisableLinks)}
              {root.settings.showImagesPreview &&
                switchFor('disallowPreviews', t('settings.forbidPreviews'), ChatUiStatsId.ChatSettingsDisablePreviews)}
            </ChatSettingsOption>
          </div>
        </section>
      </div>
    </Portal>
  );
});

/**
 * In seconds. A channel may have a period outside of this list, such as 15; slow mode is then
 * shown as on with no button chosen, and the value stays until one is picked.
 */
const periods = [10, 20, 30, 40, 50];

interface ChatSettingsOptionProps {
  title: string;
  /**
   * For the group that comes first, directly below the header.
   */
  noTopMargin?: boolean;
  children: ReactNode;
}

/**
 * A titled group of controls. It keeps no state, so it can wrap switches, buttons or the choice of
 * periods alike.
 */
const ChatSettingsOption = ({ title, noTopMargin = false, children }: ChatSettingsOptionProps) => (
  <section className={styles.group}>
    <h4 className={styles.groupTitle}>{title}</h4>
    <div className={`${styles.options} ${noTopMargin ? styles.close : ''}`}>{children}</div>
  </section>
);
