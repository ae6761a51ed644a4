/*
 * Loads the spaces of the signed-in person and the plan, then shows them as a grid. Both stores
 * are reset first; after that the list and the plan are fetched side by side, with a limit on the
 * wait for the plan. The page can appear before loading has finished if the spaces and the plan
 * are already there. Once loading ends, the app state is announced, or an error page shown as well
 * if there is no space to show.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { ErrorCode } from '#modules/Api/errorCodes.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { sleep } from '#shared/timing.ts';
import { hasQueryParam } from '#shared/urlQueryService.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { rum, RumMeasurementId, RumReason } from '#modules/Telemetry/rum.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { showWarningToast } from '#ui-kit/toasts.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import styles from './Spaces.module.css';
import { SpacesGrid } from './SpacesGrid.tsx';

/** Every space that the signed-in person belongs to. */
export const Spaces = observer(() => {
  const { currentPlan } = useStores().paymentStore;
  const isLoaded = useSpaces();
  // Needs the plan as well as the end of loading. If the wait for the plan runs out, the
  // measurement goes on until the plan arrives, or is cancelled when the page is left.
  useLoadMeasurement(isLoaded && currentPlan !== null);
  // Comes after useSpaces on purpose of order: effects run in the order of their hooks, so the
  // payment store is reset there before the price flag is raised here.
  usePriceHint();

  if (!spacesListStore.spaces) return <FullPageLoader />;
  // With spaces but no plan the page stays empty until loading ends, so the looks that depend on
  // the plan do not change a moment later. After that the grid is drawn without a plan.
  if (!currentPlan && !isLoaded) return null;
  return (
    <PageLayout className={styles.page}>
      <SpacesGrid isWhiteLabel={currentPlan?.features.whiteLabel} isCustomSpaceImageAllowed />
    </PageLayout>
  );
});

/** Only a few looks depend on the plan: while the service does not tell it, people still get to their rooms. */
const PLAN_PATIENCE_MS = 3000;

function useSpaces(): boolean {
  const { spaceStore, paymentStore, uiStore } = useStores();
  const [isLoaded, setLoaded] = useState(false);

  const load = useEffectEvent(async () => {
    spaceStore.reset();
    paymentStore.reset();
    const plan = paymentStore.setCurrentPlanBySpace();
    // The limit covers the plan only. With spaces after 1 s and a plan after 5 s, loading ends at
    // 3 s; with spaces after 4 s and a plan after 1 s, it ends at 4 s. The race does not cancel
    // the plan's request, so a late plan can still reach the store.
    await Promise.all([Promise.race([plan, sleep(PLAN_PATIENCE_MS)]), spacesListStore.fetchSpaces()]);
  });
  const finish = useEffectEvent(() => {
    setLoaded(true);
    // A failed fetch with a count above zero keeps the page, since there are still spaces to show.
    if (spacesListStore.error && !spacesListStore.totalCount) uiStore.showErrorPage(ErrorCode.FAILED_TO_FETCH_GROUPS);
    eventBus.post(AppEvent.ChangeAppState, AppState.SpacesListNavigate);
  });
  useEffect(() => {
    let isHere = true;
    void load().then(() => isHere && finish());
    return () => {
      isHere = false;
      spacesListStore.cancelAllRequests();
      spacesListStore.resetError();
      spacesListStore.setSpaceToEdit(null);
    };
  }, []);
  return isLoaded;
}

function useLoadMeasurement(isLoaded: boolean) {
  const { clientUniqueId } = useStores().participantStore;
  useEffect(() => {
    rum.startMeasurement(RumMeasurementId.SpacesListLoad, { clientUniqueId });
    return () => {
      if (!rum.isActive(RumMeasurementId.SpacesListLoad)) return;
      rum.cancelMeasurement(RumMeasurementId.SpacesListLoad, { reason: RumReason.Unmounted });
    };
  }, [clientUniqueId]);
  useEffect(() => {
    if (isLoaded) rum.stopMeasurement(RumMeasurementId.SpacesListLoad, { status: 'loaded' });
  }, [isLoaded]);
}

/** Who came for the prices chooses first which space is to get a plan. */
function usePriceHint() {
  const { t } = useTranslation();
  const { paymentStore } = useStores();
  const show = useEffectEvent(() => {
    if (!hasQueryParam('showPrice')) return;
    paymentStore.setIsShowPriceParamInURL(true);
    // The space page dismisses the toast by this same id, so the two must stay equal.
    showWarningToast(t('admin.spaces.buyPlanHint'), { toastId: 'showPrice', autoClose: 10_000 });
  });
  useEffect(() => show(), []);
}
