/*
 * One test takes a single shared i18next instance through three languages, so later steps rely on
 * texts that earlier ones added.
 */
import { expect, test } from 'vitest';
import { initializeI18n, switchLanguage, text } from './texts.ts';

test('the host speaks the page’s language with the page’s texts beside its own', async () => {
  await initializeI18n('en-GB');
  // No table exists for 'en-GB', so 'en' answers; an unknown key comes back as itself.
  expect([text('autoUpdater.updateNow'), text('common.allow')]).toEqual(['Update', 'common.allow']);

  await switchLanguage('en', {
    common: { allow: 'Allow', ok: 'Ok' },
    moderator: { participantAwaits: '{{name}} wants to join room' },
    remoteControl: { confirmControlRequest: '{{ name }} asks' },
  });
  expect(text('moderator.participantAwaits', { name: 'Anna <3' })).toBe('Anna <3 wants to join room');
  expect(text('remoteControl.confirmControlRequest', { name: 'Anna' })).toBe('Anna asks');

  await switchLanguage('ru', { common: { allow: 'Разрешить' } });
  expect(text('autoUpdater.updateNow')).toBe('Обновить');
  // The Russian table lacks 'ok', so the English one answers.
  expect([text('common.allow'), text('common.ok')]).toEqual(['Разрешить', 'Ok']);
});
