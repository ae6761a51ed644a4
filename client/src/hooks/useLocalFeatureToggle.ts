import { useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';

/** Offers a developer switch of `LocalFeatureToggles` on the features panel and tells an observer whether it is on. */
export function useLocalFeatureToggle({ title, key }: { title: string; key: string }): boolean {
  const { featureStore } = useStores();
  useEffect(() => featureStore.addFeature(title, key), [featureStore, title, key]);
  return featureStore.isFeatureOn(key);
}
