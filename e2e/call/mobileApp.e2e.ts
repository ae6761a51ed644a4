import { plans } from '../../service/state/plans.ts';
import { check, expect } from '../support/check.ts';

check(
  'a phone goes on in the mobile application, and stays when it comes back from there',
  async ({ open, service }) => {
    service.hosted.userByEmail(service.owner.email)!.planId = plans[0]!.id;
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
    expect(back).toBe(`${service.origin}/room/demo?x=1&fromAppPage=1`);
    await phone.goto(back);
    await phone.locator('#join-icon-button').waitFor();
  },
);
