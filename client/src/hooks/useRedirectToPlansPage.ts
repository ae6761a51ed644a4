import { useNavigate } from 'react-router';
import { buildWindowFeatures } from '../modules/Shared/page.ts';
import { AppRoute } from '../modules/Shared/routes.ts';

/** Opens the plans: here, or in a window of their own where the page must stay. */
export function useRedirectToPlansPage() {
  const navigate = useNavigate();
  const redirectToPlansPage = (inPopup = false) => {
    if (location.pathname === AppRoute.MobileProfile) void navigate(AppRoute.MobileProfilePlans);
    else if (inPopup) openPlansWindow();
    else void navigate(AppRoute.Plans);
  };
  return { redirectToPlansPage };
}

function openPlansWindow() {
  const [width, height] = [1080, 720];
  const left = (screen.availWidth - width) / 2;
  const top = (screen.availHeight - height) / 2;
  window.open(`${AppRoute.Plans}?noheader`, '', buildWindowFeatures({ width, height, left, top }));
}
