import type { Page } from 'playwright-core';
import type { startService } from '../../service/main.ts';
import { cookieNames } from '../../service/state/tokens.ts';

type Service = Awaited<ReturnType<typeof startService>>;

/** Gives the page's browser the session of the service's owner, as a sign-in would have left it. */
export const becomeOwner = (page: Page, service: Service) => becomeUser(page, service, service.owner.email);

export async function becomeUser(page: Page, { hosted, origin }: Service, email: string) {
  const pair = hosted.tokens.open('user', hosted.userByEmail(email)!.id);
  await page.context().addCookies([
    { name: cookieNames.access, value: pair.access_token, url: origin },
    { name: cookieNames.refresh, value: pair.refresh_token, url: origin },
  ]);
}

/** Goes to another address of the client without loading the page anew. */
export function navigate(page: Page, address: string) {
  return page.evaluate((path) => {
    history.pushState(null, '', path);
    dispatchEvent(new PopStateEvent('popstate'));
  }, address);
}
