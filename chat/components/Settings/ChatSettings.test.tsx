// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { ChannelType } from '../../models/records.ts';
import { chatRoot } from '../../models/Root.ts';
import { ChatUiStatsId } from '../../theme/ChatUiStatsId.ts';
import { chatRootId } from '../chatRootId.ts';
import { ChatSettings } from './ChatSettings.tsx';

// Tells React that updates are wrapped in act here; without it, act logs warnings.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('closing saves what was changed here, and what others have changed meanwhile stays', () => {
  const settings = {
    disallowLinks: false,
    disallowPreviews: true,
    moderatorAttachmentsOnly: false,
    moderatorSendsMessagesOnly: false,
    moderatorStartsDirectsOnly: false,
    slowModeInSecs: 0,
  };
  // The channel has to be in the store and be the current one before the panel is drawn, as the
  // panel reads its settings from there.
  const room = { id: 7, name: 'Room', externalId: 'room', type: ChannelType.Public, messages: [], settings };
  chatRoot.chat.addChannels([room]);
  chatRoot.ui.setParams({ id: '7' });
  // The first element is the host that the panel's portal looks for, the second holds the React
  // root.
  document.body.innerHTML = `<div id="${chatRootId}"></div><div id="root"></div>`;
  const page = createRoot(document.getElementById('root')!);
  const onSave = vi.fn();
  // Closing renders null in place of the panel, and it is this unmounting that saves.
  const open = () => act(() => page.render(<ChatSettings onClose={() => page.render(null)} onSave={onSave} />));
  const press = (selector: string) => act(() => document.querySelector<HTMLElement>(selector)!.click());

  // Nothing to save: an earlier change may still be on its way.
  open();
  press('[data-qa=close-chat-settings]');
  expect(onSave).not.toHaveBeenCalled();
  open();
  press(`[data-stats=${ChatUiStatsId.ChatSettingsDisableLinks}]`);
  const theirs = { ...settings, moderatorSendsMessagesOnly: true, slowModeInSecs: 15 };
  // The id is an extra field, which must not turn up in what is saved.
  act(() => chatRoot.currentChannel!.setSettings({ ...theirs, id: 3 } as typeof theirs));
  // Off and on again: the period is none of those that can be chosen.
  for (const _ of ['off', 'on']) press(`[data-stats=${ChatUiStatsId.ChatSettingsMessagesRateLimit}]`);
  // Changes are only collected while the panel is open.
  expect(onSave).not.toHaveBeenCalled();
  press('[data-qa=close-chat-settings]');
  // Exactly one call. Only disallowLinks is one's own change; moderatorSendsMessagesOnly comes
  // from the others. The period is 15 because switching on again takes the channel's present
  // value, not the default.
  expect(onSave.mock.calls).toEqual([[{ ...theirs, disallowLinks: true }]]);
  act(() => page.unmount());
});
