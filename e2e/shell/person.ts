import type { Page } from 'playwright-core';
import type { startService } from '../../service/main.ts';
import { cookieNames } from '../../service/tokens.ts';

type Service = Awaited<ReturnType<typeof startService>>;

/** Gives the page's browser the session of the service's owner, as a sign-in would have left it. */
export async function becomeOwner(page: Page, { hosted, origin, owner }: Service) {
  const pair = hosted.tokens.open('user', hosted.userByEmail(owner.email)!.id);
  await page.context().addCookies([
    { name: cookieNames.access, value: pair.access_token, url: origin },
    { name: cookieNames.refresh, value: pair.refresh_token, url: origin },
  ]);
}

/** The page is the one that this chunk of the build brings. */
export async function waitForChunk(page: Page, name: string) {
  await page.waitForFunction(
    (chunk) => performance.getEntriesByType('resource').some(({ name: address }) => address.includes(chunk)),
    `/assets/${name}-`,
  );
}
