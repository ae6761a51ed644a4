import type { GivenTokens } from '#modules/Auth/AuthApi.ts';
import type { AuthStore } from '#modules/Auth/AuthStore.ts';
import { askOpenerForAccessToken, isRoomChatPopup } from '#modules/Chat/chatWindows.ts';
import { takeSignInCode } from './signInCode.ts';

let session: Promise<void> | undefined;

/** Once per page: a sign-in code works a single time. */
export function startSession(authStore: AuthStore): Promise<void> {
  return (session ??= start(authStore));
}

async function start(authStore: AuthStore) {
  const signIn = takeSignInCode();
  const isWanted = signIn && (signIn.isAskedFor || !(await authStore.isSomebodySignedIn()));
  if (isWanted && (await authStore.exchangeAuthCode(signIn.code))) return;
  await authStore.init(isRoomChatPopup() ? await tokensOfOpener() : undefined);
}

/** The window of a chat works as the person in the page beside it, who may not be the one whose browser this is. */
async function tokensOfOpener(): Promise<GivenTokens | undefined> {
  const access_token = await askOpenerForAccessToken();
  return access_token ? { access_token, askForNext: askOpenerForAccessToken } : undefined;
}
