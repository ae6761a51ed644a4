import { useSyncExternalStore } from 'react';
import type { FeatureFlag, FeatureFlagValues } from '#modules/Telemetry/defaultFeatureFlags.ts';
import { featureFlags } from '#modules/Telemetry/featureFlags.ts';

/** Whether the service has switched the flag on. Off until it answers, whatever the flag's default value. */
export function useFeatureFlag(name: FeatureFlag): boolean {
  return useSyncExternalStore(featureFlags.subscribe, () => featureFlags.isOn(name));
}

/** The flag's value: the service's, or the default while it has none. */
export function useFeatureValue<Name extends FeatureFlag>(name: Name): FeatureFlagValues[Name] {
  return useSyncExternalStore(featureFlags.subscribe, () => featureFlags.getFlagValue(name));
}
