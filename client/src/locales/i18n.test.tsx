// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getCurrentLanguage, getWordEnding } from '#shared/language.ts';
import i18n, { switchLanguage, t } from './i18n.ts';
import { MarkedText } from './MarkedText.tsx';
import { useTranslation } from './useTranslation.ts';

// React expects this flag wherever act is used and warns without it.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const page = document.createElement('div');
/**
 * One root serves all the tests here, so it is emptied after each of them.
 */
const root = createRoot(page);

// The tests share one i18n instance, and some leave it in Russian; each has to begin in English.
beforeEach(() => act(() => i18n.changeLanguage('en')));
afterEach(() => act(() => root.render(null)));

// In the first four rows the source under test disagrees with those after it, so a wrong order
// would show. The Russian "Ок" is in Cyrillic letters and therefore differs from the Latin "Ok".
test.each([
  { from: 'the address before the cookie', address: '?lang=ru', cookie: 'en', stored: 'en', browser: 'en', ok: 'Ок' },
  { from: 'the cookie before the storage', address: '', cookie: 'en', stored: 'ru', browser: 'ru', ok: 'Ok' },
  { from: 'the storage before the browser', address: '', cookie: '', stored: 'ru', browser: 'en', ok: 'Ок' },
  { from: 'the browser, region and all', address: '', cookie: '', stored: '', browser: 'ru-RU', ok: 'Ок' },
  { from: 'nowhere, when the browser is German', address: '', cookie: '', stored: '', browser: 'de-DE', ok: 'Ok' },
])('the language comes from $from', async ({ address, cookie, stored, browser, ok }) => {
  history.replaceState(null, '', `/${address}`);
  // An age of zero deletes the cookie that an earlier row may have left.
  document.cookie = cookie ? `lang=${cookie}` : 'lang=; max-age=0';
  localStorage.clear();
  if (stored) localStorage.setItem('lang', stored);
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue([browser]);
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(browser);

  // Called without a language, i18next runs the detector again over the sources set up above.
  await i18n.changeLanguage();

  expect(t('common.ok')).toBe(ok);
  // Detection must not store what it found: the storage holds the row's own value, or null where
  // the row put none in.
  expect(localStorage.getItem('lang')).toBe(stored || null);
});

// "de" is a well-formed code without a table, so the fallback answers. The other three fail the
// pattern in convertDetectedLanguage (six letters, a point, an underscore) and become "en" there.
test.each(['de', 'cimode', 'en.translation', 'ru_RU'])(
  'a link with the language %s is read in English',
  async (code) => {
    history.replaceState(null, '', `/?lang=${code}`);

    await i18n.changeLanguage();

    // The language code, the text and the word ending are compared together, since a page that
    // mixed two languages could still pass one of these checks.
    expect([getCurrentLanguage(), t('common.yes'), getWordEnding('day', 5)]).toEqual(['en', 'Yes', 'days']);
  },
);

test('a switch by hand changes what is on the page and is remembered', async () => {
  act(() => root.render(<Title />));
  expect(page.textContent).toBe('Settings');

  // The promise from switchLanguage is awaited inside act, so the new render is done before the
  // page is read.
  await act(() => switchLanguage('ru'));
  expect(page.textContent).toBe('Настройки');
  expect(document.cookie).toContain('lang=ru');
  expect(localStorage.getItem('lang')).toBe('ru');
});

test('what people typed is shown as they typed it', () => {
  // Holds what some layer might interpret: HTML, a placeholder, an i18next nested lookup, a
  // replacement pattern of String.replace and the slot's own tags.
  const name = '<b>x</b> {{email}} $t(common.ok) $& <0>y</0>';

  expect(t('moderator.participantAwaits', { name })).toBe(`${name} wants to join room`);
  // Values go in once: a brand that looks like a placeholder stays as it is, although a value for
  // company is at hand.
  expect(t('auth.agree', { brand: '{{company}}', company: 'Acme' })).toContain(
    '{{company}}-related newsletters from Acme',
  );

  // Here the value brings the slot. The outermost pair of tags marks it, so the pair inside the
  // name remains part of the words.
  act(() => root.render(<MarkedText text="auth.checkYourEmail" slot={inBold} values={{ email: `<0>${name}</0>` }} />));
  expect(page.textContent).toBe(`Check your email ${name}`);
  expect(page.querySelector('b')?.textContent).toBe(name);
});

// The rows cover a plain slot, a value inside the slot, a slot left empty because its value is not
// given, and a finished text used in place of a key.
test.each([
  ['auth.readAndAgreeTOS', 'I have read and agree to <b>Terms of Use</b>.'],
  ['payment.freeFeatures', 'Everything from the <b>Basic</b> plan'],
  ['appPage.title', 'Download <b></b> to your device'],
  [' on <0>a finished text</0>', ' on <b>a finished text</b>'],
])('the slot of %s is marked', (text, html) => {
  act(() => root.render(<MarkedText text={text} slot={inBold} values={{ freePlanName: 'Basic' }} />));
  expect(page.innerHTML).toBe(html);
});

test('a key without a text, a count and a context', async () => {
  // The casts to string get past the key check of the types; a key that no table has comes back
  // unchanged, its placeholders included.
  expect(t('common.noSuchText' as string)).toBe('common.noSuchText');
  expect(t('Trovemund: 50% {{x}}' as string)).toBe('Trovemund: 50% {{x}}');
  expect(t('join.step4.participantsInRoom', { count: 1, participant: 'participant' })).toBe(
    '1 participant on the event',
  );
  expect(t('breakoutRooms.enterParticipantRoomName', { context: 'new' })).toBe(
    t('breakoutRooms.enterParticipantRoomName_new'),
  );
  // With returnObjects the list itself comes back, its entries already filled.
  expect(t('afterRegisterPopup.checkList', { returnObjects: true, spaceName: 'A', roomName: 'B' })[2]).toContain('«A»');

  await i18n.changeLanguage('ru');
  // In Russian, a key without a Russian text is answered from the English table, the fallback
  // language.
  expect(t('errors.screenSharing.togglePolicyError')).toMatch(/^Failed to enable screen share/);
});

/**
 * Takes its text through the hook, so it shows whether a mounted component follows a switch.
 */
function Title() {
  return <h1>{useTranslation().t('common.settings')}</h1>;
}

function inBold(words: string) {
  return <b>{words}</b>;
}
