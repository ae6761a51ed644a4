import { buildWindowFeatures } from '#shared/page.ts';
import { AppRoute } from '#shared/routes.ts';

/** The plans in a window of their own, for pages that must stay. */
export function openPlansWindow() {
  const [width, height] = [1080, 720];
  const left = (screen.availWidth - width) / 2;
  const top = (screen.availHeight - height) / 2;
  window.open(`${AppRoute.Plans}?noheader`, '', buildWindowFeatures({ width, height, left, top }));
}
