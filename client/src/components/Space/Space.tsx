/*
 * Draws the home of a space once the space store holds the one that the address names, directly or
 * through a room. The outer component finds the id and measures the loading; the inner one obtains
 * the rooms module, which both panels share, and ties payments, plan and dialogs to its own
 * lifetime. The rooms module lives as long as the space id stays the same, and its first fetched
 * rooms end the measurement.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useEffectEvent, useState } from 'react';
import { useParams } from 'react-router';
import { usePlanOfSpace } from '#hooks/usePlanOfSpace.ts';
import { useRedirectToPlansPage } from '#hooks/useRedirectToPlansPage.ts';
import { eventBus } from '#modules/Bus/eventBus.ts';
import { followPayments } from '#modules/Payment/takeUpPayment.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { AppEvent, AppState } from '#shared/busEvents.ts';
import { AppRoute } from '#shared/routes.ts';
import type { RoomsModule } from '#modules/Space/RoomsModule.ts';
import { roomsModuleHolder } from '#modules/Space/roomsModuleHolder.ts';
import { spacesListStore } from '#modules/Space/SpacesListStore.ts';
import { dismissToast } from '#ui-kit/toasts.tsx';
import { rum, RumMeasurementId, RumReason } from '#modules/Telemetry/rum.ts';
import { AfterRegistrationOnboarding } from '../OnboardingTour/AfterRegistrationOnboarding/AfterRegistrationOnboarding.tsx';
import { PageLayout } from '../PageLayout/PageLayout.tsx';
import { InvitesAndRolesDialog } from '../Room/RoomRoles/InvitesAndRolesDialog/InvitesAndRolesDialog.tsx';
import { RoutePattern } from '../App/Routes/RoutePattern.ts';
import { EditSpace } from '../Spaces/dialogs/space/EditSpace.tsx';
import { IOSDownloadAlert } from './IOSDownloadAlert.tsx';
import { LeftPanel } from './LeftPanel.tsx';
import { PaymentPlanNotification } from './Notices/PaymentPlanNotification.tsx';
import { RightPanel } from './RightPanel/RightPanel.tsx';
import styles from './Space.module.css';
import { SpacePanel } from './SpacePanel.ts';
import { useRecordsPageRoom } from './useRecordsPageRoom.ts';

/** The home of a space: its rooms and recorded events, and what its administrators set up. */
const Space = observer(() => {
  const { spaceStore } = useStores();
  const spaceId = useSpaceId();
  useLoadMeasurement();
  // The space of the page before may still be there.
  const isReady = Boolean(spaceId) && spaceStore.space?.id === spaceId;
  // On the way from space A to space B the content is unmounted while the store still holds A, so
  // the cleanups of A's hooks run and nothing of A is drawn under B's address.
  return <PageLayout spaceId={spaceId}>{isReady && <SpaceContent />}</PageLayout>;
});
export default Space;

const SpaceContent = observer(() => {
  const { rootStore, spaceStore } = useStores();
  const isPlaybacks = useContext(RoutePattern) === AppRoute.Playbacks;
  // The panel follows the route pattern and is not kept as state, so the browser's back button
  // switches it too.
  const selected = isPlaybacks ? SpacePanel.AutoWebinars : SpacePanel.OnlineMeetings;
  const rooms = useRoomsModule(spaceStore.space?.id);
  useEffect(() => followPayments(rootStore), [rootStore]);
  usePlanOfSpace();
  useSpaceOpened();
  useDialogsOfSpace();

  const { spaceToEdit } = spacesListStore;
  // This return has to stay below the hooks, since React needs the same hooks in the same order on
  // every render.
  if (!rooms) return null;
  return (
    <>
      {spaceStore.isSpaceOwner && <PaymentPlanNotification />}
      <div className={styles.panels}>
        <LeftPanel spaceName={spaceStore.space?.name ?? ''} selected={selected} rooms={rooms} />
        <RightPanel selected={selected} rooms={rooms} />
      </div>
      {spaceToEdit && <EditSpace space={spaceToEdit} />}
      <IOSDownloadAlert />
      <AfterRegistrationOnboarding />
      {spaceStore.accessLinks.isDialogOpen && <InvitesAndRolesDialog inSpace />}
    </>
  );
});

/** The one in the address, or that of the room in the address. */
function useSpaceId(): string | undefined {
  const { rootStore } = useStores();
  const { spaceId } = useParams();
  const spaceIdOfRoom = useRecordsPageRoom();

  useEffect(() => {
    // Counts an entry only for an id in the address. On the page of a room's records spaceId is
    // undefined here, and the id found through the room is not tracked.
    if (spaceId) rootStore.metrics.marketing.trackEnterSpace(spaceId);
  }, [spaceId, rootStore]);
  return spaceId ?? spaceIdOfRoom;
}

/** The rooms of the space, for as long as its page is open. */
function useRoomsModule(spaceId: string | undefined): RoomsModule | null {
  const [rooms, setRooms] = useState<RoomsModule | null>(null);
  useEffect(() => {
    if (!spaceId) return;
    const module = roomsModuleHolder.getInstance();
    // oxlint-disable-next-line react/set-state-in-effect -- the one of the space before ends first
    setRooms(module);
    // The totals are asked for here because both panels need this module, whichever of them is
    // open; the list of rooms is fetched by the rooms panel itself.
    void module.fetchTotalRooms();
    return () => roomsModuleHolder.dispose();
  }, [spaceId]);

  const isFetched = rooms?.isRoomsFetched;
  useEffect(() => {
    // The measurement may already have been stopped or cancelled, for instance when a second
    // module in the same visit finishes fetching, so it is stopped only while active.
    if (isFetched && rum.isActive(RumMeasurementId.SpaceLoad)) rum.stopMeasurement(RumMeasurementId.SpaceLoad);
  }, [isFetched]);
  // State lags behind the id by one effect. When the id changes from A to B, the first render
  // still holds A's module, so null is returned until the effect has put B's in its place.
  return rooms?.params.spaceId === spaceId ? rooms : null;
}

/** Who leaves with the browser's own buttons must not meet them again over another space. */
function useDialogsOfSpace() {
  const { spaceStore, uiStore } = useStores();
  // The effect does nothing on mount and returns only a cleanup. These flags live in shared stores
  // and would outlast the page if they were not reset here.
  useEffect(
    () => () => {
      spacesListStore.setSpaceToEdit(null);
      uiStore.setIsSpaceUsersDialogVisible(false);
      spaceStore.accessLinks.closeDialog();
    },
    [spaceStore, uiStore],
  );
}

function useLoadMeasurement() {
  const { clientUniqueId } = useStores().participantStore;
  useEffect(() => {
    rum.startMeasurement(RumMeasurementId.SpaceLoad, { clientUniqueId });
    return () => {
      // If the rooms were fetched, the measurement has been stopped by now and there is nothing to
      // cancel. One that is still active here belongs to a page left before it had loaded.
      if (!rum.isActive(RumMeasurementId.SpaceLoad)) return;
      rum.cancelMeasurement(RumMeasurementId.SpaceLoad, { reason: RumReason.Unmounted });
    };
  }, [clientUniqueId]);
}

/** Who came for the prices and has chosen a space of their own gets to see them, once. */
function useSpaceOpened() {
  const { spaceStore, paymentStore } = useStores();
  const { redirectToPlansPage } = useRedirectToPlansPage();
  const { space } = spaceStore;
  const open = useEffectEvent(() => {
    dismissToast('showPrice');
    if (spaceStore.isSpaceOwner && paymentStore.isShowPriceParamInURL) {
      // The flag is lowered before the redirect, so that a later run of this effect for another
      // space does not send the owner to the plans again. Someone who is not the owner leaves it
      // raised, and it still works in the next space they own.
      paymentStore.setIsShowPriceParamInURL(false);
      redirectToPlansPage();
    }
    eventBus.post(AppEvent.ChangeAppState, AppState.RoomsListNavigate);
  });
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- again for every space
  useEffect(() => open(), [space]);
}
