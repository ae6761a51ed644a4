// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { ParticipantIdentity } from './ParticipantIdentity.ts';
import { UserStore } from './UserStore.ts';

// Names and contacts outlive an identity in local storage, so a leftover from one test would count
// as an earlier visit in the next.
beforeEach(() => localStorage.clear());

/**
 * Puts the query into the page's address and makes a fresh identity for it. Two calls in one test
 * share only local storage, so the first can play the earlier visit.
 */
function identityOf(query: string, username?: string, email?: string) {
  history.replaceState(null, '', `/${query}`);
  return new ParticipantIdentity({ userStore: { username, email, phone: undefined } });
}

// The identity takes the address's name as it comes, so `urlQueryService` has to drop the blank
// one and cut 50 letters to 40.
test.each([
  ['the address first', '?participantName=Linked', 'Account', 'Linked'],
  ['a blank one is none', '?participantName=%20', 'Account', 'Account'],
  ['a long one is cut', `?participantName=${'n'.repeat(50)}`, 'Account', 'n'.repeat(40)],
  ['then the account', '', 'Account', 'Account'],
  ['then an earlier visit', '', undefined, 'Earlier'],
])('the name: %s', (_, query, account, expected) => {
  identityOf('').setUsername('Earlier');
  expect(identityOf(query, account).username).toBe(expected);
});

test('an emptied name is forgotten and hides that of the address; an unsaved one is not remembered', () => {
  const identity = identityOf('?participantName=Linked');
  identity.setUsername('Saved');
  identity.setUsername('For now', false);
  expect([identity.username, localStorage.getItem('username')]).toEqual(['For now', '"Saved"']);
  // An empty string is not undefined, so `??` stops at it and `Linked` does not come back.
  identity.setUsername('');
  expect([identity.username, identity.isDefaultName, localStorage.getItem('username')]).toEqual(['Guest', true, null]);
});

// Storage holds JSON: `2024` without quotes is read as a number, which `readText` turns down.
test('what an old version left behind is no name unless it is text', () => {
  localStorage.setItem('username', '2024');
  localStorage.setItem('phone', '79123456789');
  expect(identityOf('')).toMatchObject({ username: 'Guest', phone: '' });
});

test.each([
  ['under the same name they go on', '', undefined, 'Anna', {}, 'anna@mail.example', '+491701234567'],
  ['under another one they are gone', '', undefined, 'Boris', {}, '', ''],
  ['so they are for who gives no name', '', undefined, '', {}, '', ''],
  ['what was typed counts', '', undefined, 'Boris', { email: 'boris@mail.example' }, 'boris@mail.example', ''],
  ['the address gives its own', '?phone=%2B100', undefined, 'Boris', {}, '', '+100'],
  ['the account too', '', 'olga@mail.example', 'Olga at school', {}, 'olga@mail.example', ''],
])('contacts of an earlier visit: %s', (_, query, accountEmail, username, typed, email, phone) => {
  identityOf('').setInfo({ username: 'Anna', email: 'anna@mail.example', phone: '+491701234567' });
  const identity = identityOf(query, undefined, accountEmail);
  identity.setInfo({ username, ...typed });
  expect(identity).toMatchObject({ email, phone });
  // A new identity starts with `isSomebodyElse` false. It finds no contacts of Anna's because
  // `setInfo` has stored the empty ones over them.
  expect(identityOf(query, undefined, accountEmail)).toMatchObject({ email, phone });
});

test.each([
  ['the same person keeps it after a session that ran out', '1', '1', '+79121112233'],
  ['another one does not get it', '1', '2', ''],
  ['nor does who signs in after a guest', undefined, '2', ''],
])('a phone that somebody typed here: %s', (_, earlierId, userId, phone) => {
  // An auth without a token makes the store fetch nothing, so the record given here is the only
  // one.
  const signIn = (id: string) =>
    new UserStore({} as never).setUserInfo({ userId: id, username: 'Somebody', email: '', createdAt: new Date() });
  if (earlierId) signIn(earlierId);
  identityOf('').setInfo({ username: 'Olga', email: 'olga@work.example', phone: '+79121112233' });
  // The record has no phone. Owner `1` after `1` leaves the typed number alone, `2` after `1`
  // empties it, and without a stored owner the names `Olga` and `Somebody` are compared and
  // differ.
  signIn(userId);
  expect(identityOf('').phone).toBe(phone);
});
