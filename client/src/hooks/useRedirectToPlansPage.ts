import { useNavigate } from 'react-router';
import { openPlansWindow } from '#modules/Payment/openPlansWindow.ts';
import { AppRoute } from '#shared/routes.ts';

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
