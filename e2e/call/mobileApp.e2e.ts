/*
 * Follows phones and tablets that open a room or the main page, to see whether they are led to the
 * application and how they come back. Where a phone is led away, `route` answers in place of the
 * application's address, and the check reads the way back from the `to` parameter of the address
 * the phone has reached. Where a room is opened, the plan of its owner is set beforehand.
 */
import { plans } from '../../service/state/plans.ts';
import { check, expect } from '../support/check.ts';
import { becomeOwner } from '../support/person.ts';

check(
  'a phone goes on in the mobile application, and stays when it comes back from there',
  async ({ open, service }) => {
    service.hosted.userByEmail(service.owner.email)!.planId = plans[0]!.id;
    // Any page of the service will do at first: the script and the route have to be in place
    // before the room is loaded.
    const phone = await open('/v1/health', { isPhone: true });
    await phone.addInitScript(() => {
      const userAgent =
        'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 Chrome/140.0.0.0 Mobile Safari/537.36';
      Object.defineProperty(navigator, 'userAgent', { value: userAgent });
    });
    await phone.route('https://get.vortaxel.example/**', (route) => route.fulfill({ body: 'The application' }));
    await phone.goto('/room/demo?x=1&fromAppPage=2');
    await phone.getByText('The application').waitFor();
    const link = new URL(phone.url());
    expect(link.pathname).toBe('/room/demo');
    const back = link.searchParams.get('to')!;
    // The 2 did not keep the phone from being led away. The way back carries a 1 in its place, and
    // with that the phone stays.
    expect(back).toBe(`${service.origin}/room/demo?x=1&fromAppPage=1`);
    await phone.goto(back);
    await phone.locator('#join-icon-button').waitFor();
  },
);

const underMaker = check.extend('settings', () => ({ productOrigin: 'https://skarnovetic.example' }));

underMaker("on the maker's own domain a phone stays", async ({ open, service }) => {
  service.hosted.userByEmail(service.owner.email)!.planId = plans[0]!.id;
  const phone = await open('/room/demo', { device: 'phone' });
  await phone.locator('#join-icon-button').waitFor();
});

check('a tablet that asks for the pages of computers is offered its application', async ({ open }) => {
  const tablet = await open('/app', { isPhone: true });
  await tablet.getByRole('link', { name: 'Available on' }).first().waitFor({ timeout: 5000 });
  // The list must have exactly one entry, so a link to a second store would fail here.
  expect(await tablet.getByRole('link', { name: 'Available on' }).allInnerTexts()).toEqual([
    expect.stringContaining('Google Play'),
  ]);
});

check("the application's page sent on to a friend does not sign them in", async ({ open, service }) => {
  service.hosted.userByEmail(service.owner.email)!.planId = plans[0]!.id;
  const phone = await open('/v1/health', { device: 'phone' });
  await becomeOwner(phone, service);
  await phone.route('https://get.vortaxel.example/**', (route) => route.fulfill({ body: 'The application' }));
  await phone.goto('/room/demo');
  await phone.getByText('The application').waitFor();
  const back = new URL(phone.url()).searchParams.get('to')!.replace(service.origin, 'https://localhost');
  const code = new URL(back).searchParams.get('code')!;

  // The same page as at that host.
  await phone.goto(`/app?${new URLSearchParams({ to: back })}`);
  const goOn = phone.getByRole('link', { name: 'Open in browser' });
  // The code leaves the address bar but stays in the link, even after a reload.
  await expect.poll(() => phone.url()).not.toContain(code);
  expect(await goOn.getAttribute('href')).toBe(back);
  await phone.reload();
  expect(await goOn.getAttribute('href')).toBe(back);

  const friend = await open(phone.url(), { device: 'phone' });
  const offered = await friend.getByRole('link', { name: 'Open in browser' }).getAttribute('href');
  // The friend gets the same link without the code. The pattern takes the `&` along, so it counts
  // on another parameter after the code.
  expect(offered).toBe(back.replace(`code=${code}&`, ''));
});
