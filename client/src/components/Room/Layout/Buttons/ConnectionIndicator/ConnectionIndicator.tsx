/*
 * Feeds the state of networkQualityStore into the indicator and turns the action chosen in its
 * popup into a call on a store. The popup hands back a scenario, act looks it up in a table of
 * remedies, and telemetry hears of both the opening and the action.
 */
import { observer } from 'mobx-react-lite';
import { NetworkQualityIndicator } from '#modules/NetworkQuality/components/NetworkQualityIndicator.tsx';
import { useStores } from '#modules/Root/StoresContext.ts';
import { NetworkNoticeScenario } from '#shared/media.ts';

/** Tells that the own connection or device has trouble, and does what helps. */
export const ConnectionIndicator = observer(() => {
  const { networkQualityStore, participantStore } = useStores();
  const { telemetry, videoPolicy } = networkQualityStore;

  // Partial, so a scenario may lack an entry; the optional call in act then does nothing.
  const remedies: Partial<Record<NetworkNoticeScenario, () => unknown>> = {
    [NetworkNoticeScenario.NetworkIssue]: () => participantStore.disableCameraWithLock(),
    [NetworkNoticeScenario.DeviceOverload]: () => participantStore.disableVideoEffects(),
    [NetworkNoticeScenario.QualityReducedHideOffered]: () => networkQualityStore.hidePeersVideoByUser(),
    [NetworkNoticeScenario.SeverelyDegraded]: () => networkQualityStore.restorePeersVideoByUser(),
    [NetworkNoticeScenario.Recovered]: () => networkQualityStore.restorePeersVideoByUser(),
  };
  const act = (scenario: NetworkNoticeScenario) => {
    // Recorded before the lookup, so an action counts even if its scenario has no remedy.
    telemetry.recordPopupAction();
    void remedies[scenario]?.();
  };
  return (
    <NetworkQualityIndicator
      quality={networkQualityStore.indicated}
      restrictions={networkQualityStore.visibleRestrictions}
      canAct={networkQualityStore.canAct}
      isHideOffered={videoPolicy.isHideOffered}
      isIncomingCritical={networkQualityStore.isIncomingCritical}
      popupAlignment="left-bottom"
      onPopupOpen={() => telemetry.recordPopupOpen()}
      onAction={act}
    />
  );
});
