/*
 * Shows the device settings before a call, with either a name form or a plain join button beside
 * them. While the person waits to be let in, a notice takes the place of all this. The settings
 * and effects dialogs are loaded when first opened; one is governed by local state, the other by
 * the interface store.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, Suspense, useState } from 'react';
import { lazyWithRetry } from '#modules/Chunks/lazyWithRetry.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FullPageLoader } from '#ui-kit/components/FullPageLoader.tsx';
import { DevicesSettings } from '../../../Devices/DevicesSettings/DevicesSettings.tsx';
import { JoinButton } from '../../JoinButton.tsx';
import { WaitingBlock } from '../../WaitingRoom/WaitingBlock.tsx';
import { Footer } from '../Step/Footer.tsx';
import { Step } from '../Step/Step.tsx';
import styles from './DeviceSelect.module.css';

/**
 * Lazy loading expects a default export, so the named one is wrapped as such.
 */
const DevicesSettingsDialog = lazyWithRetry(async () => ({
  default: (await import('../../../Dialogs/DevicesSettingsDialog/DevicesSettingsDialog.tsx')).DevicesSettingsDialog,
}));
const VideoEffectsDialog = lazyWithRetry(async () => ({
  default: (await import('../../../VideoEffects/VideoEffectsDialog.tsx')).VideoEffectsDialog,
}));

/**
 * The parent decides on footer and waiting; this component only places them.
 */
interface DeviceSelectProps {
  isFooterVisible: boolean;
  /**
   * Puts the footer inside the card on a wide layout too. A compact layout does so without it.
   */
  isFooterUnderJoinButton: boolean;
  isWaitingRoomVisible: boolean;
  /** The form for the name, with a join button of its own. */
  children?: ReactNode;
}

/** Camera and microphone before the call. */
export const DeviceSelect = observer((props: DeviceSelectProps) => {
  const { children: nameForm, isFooterVisible, isFooterUnderJoinButton, isWaitingRoomVisible } = props;
  const { uiStore } = useStores();
  const [isSettingsDialogOpen, setSettingsDialogOpen] = useState(false);
  const isCompact = uiStore.isMobileDeviceOrCompactView;
  // The footer appears once at most: in the card under the form or button, or else below the page.
  const isFooterInCard = isFooterVisible && (isCompact || isFooterUnderJoinButton);

  // The component stays mounted here, so a settings dialog that was open returns when the waiting
  // ends.
  if (isWaitingRoomVisible) {
    // Children written inside the tag win over those in the spread props, so the name form isn't
    // shown here.
    return (
      <Step {...props} dynamicHeight>
        <WaitingBlock />
      </Step>
    );
  }
  // The children may also be false, which counts as no form: the step keeps its usual width and
  // the join button appears. In a compact view the stacked layout wins, with or without a form.
  // Both dialogs share one full-page loader while their code arrives.
  return (
    <>
      <Step {...props} dynamicWidth={Boolean(nameForm)} dynamicHeight>
        <div className={`${styles.columns} ${isCompact ? styles.stacked : nameForm ? styles.withForm : ''}`}>
          <div className={styles.devices}>
            <DevicesSettings handleRoomSettings={() => setSettingsDialogOpen(true)} />
          </div>
          <div className={nameForm ? styles.form : styles.join}>
            {nameForm || <JoinButton fullWidth />}
            {isFooterInCard && <Footer smallFont />}
          </div>
        </div>
      </Step>
      {isFooterVisible && !isFooterInCard && (
        <div className={styles.pageFooter}>
          <Footer />
        </div>
      )}
      <Suspense fallback={<FullPageLoader />}>
        {uiStore.isVideoEffectsDialogOpen && (
          <VideoEffectsDialog applyEffectsStatsId="ui_room_screen2_click_visual_effects" />
        )}
        {isSettingsDialogOpen && <DevicesSettingsDialog onClose={() => setSettingsDialogOpen(false)} />}
      </Suspense>
    </>
  );
});
