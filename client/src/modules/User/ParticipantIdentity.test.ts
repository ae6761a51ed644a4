// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { ParticipantIdentity } from './ParticipantIdentity.ts';
import { UserStore } from './UserStore.ts';

beforeEach(() => localStorage.clear());

function identityOf(query: string, username?: string) {
  history.replaceState(null, '', `/${query}`);
  return new ParticipantIdentity({ userStore: { username, email: undefined, phone: undefined } });
}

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
  identity.setUsername('');
  expect([identity.username, identity.isDefaultName, localStorage.getItem('username')]).toEqual(['Guest', true, null]);
});

test('what an old version left behind is no name unless it is text', () => {
  localStorage.setItem('username', '2024');
  localStorage.setItem('phone', '79123456789');
  expect(identityOf('')).toMatchObject({ username: 'Guest', phone: '' });
});

test.each([
  ['the same person keeps the phone that they once typed', '1', '+79121112233'],
  ['another one does not get it', '2', ''],
])('after a session that ran out %s', (_, userId, phone) => {
  const signIn = (id: string) =>
    new UserStore({} as never).setUserInfo({ userId: id, username: 'Somebody', email: '', createdAt: new Date() });
  signIn('1');
  identityOf('').setInfo({ username: 'Olga', email: 'olga@work.example', phone: '+79121112233' });
  signIn(userId);
  expect(identityOf('').phone).toBe(phone);
});
