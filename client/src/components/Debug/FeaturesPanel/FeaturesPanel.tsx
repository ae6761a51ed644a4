/*
 * Shows a movable card with a checkbox for each feature in the store. The store holds both the
 * switches and whether the panel is hidden, so a click only calls the store and the observer draws
 * the result.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { getFeaturesParam } from '#modules/Features/FeatureStore.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { DraggableCard } from '../../Common/DraggableCard/DraggableCard.tsx';
import styles from './FeaturesPanel.module.css';
import { MicNotificationTuningPanel } from './MicNotificationTuningPanel.tsx';

/** The switches of `FeatureStore`, for developers. Their own tool: it speaks no language but theirs. */
const FeaturesPanel = observer(() => {
  const { featureStore } = useStores();
  const canTuneSpeech = useFeatureFlag('offMicSpeechNotification');
  // Any value but '0' activates the toggle: '1' gives true, '0' gives false. An absent or empty
  // parameter leaves the store as it is.
  useEffect(() => {
    const wish = getFeaturesParam();
    if (wish) featureStore.setIsFeaturesToggleActivated(wish !== '0');
  }, [featureStore]);

  // Has to stay below the hooks, whose number may not change between renders. The effect above
  // therefore runs for a hidden panel too.
  if (featureStore.isFeatureToggleHidden) return null;
  return (
    <DraggableCard storageKey="FeaturesPanelPosition" start={corner} className={styles.panel}>
      <FigmaTypography size="h3">Feature toggle panel</FigmaTypography>
      <FigmaTypography size="label-text-medium">Press F to hide/open panel</FigmaTypography>
      {featureStore.featureList.map((key) => (
        <Checkbox
          key={key}
          id={`toggle-feature-${key}`}
          label={featureStore.getFeatures[key]?.title}
          checked={featureStore.isFeatureOn(key)}
          onChange={() => featureStore.toggleFeatureStatus(key)}
        />
      ))}
      {canTuneSpeech && <MicNotificationTuningPanel />}
    </DraggableCard>
  );
});

export default FeaturesPanel;

/**
 * One object for all renders: `DraggableCard` has `start` among its effect's dependencies, so a
 * new literal each time would put the card back to its stored place whenever the panel is drawn
 * again.
 */
const corner = { x: 0, y: 0 };
