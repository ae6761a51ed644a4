import { action, computed, observable } from 'mobx';
import { hotkeysManager } from '../Hotkeys/HotkeysManager.ts';
import { AppState } from '#shared/busEvents.ts';
import { LOCAL_FEATURE_KEY_PREFIX } from '#shared/constants.ts';
import { getLocalStorageItem, setLocalStorageItem } from '#shared/storage.ts';
import { Hotkey } from '#shared/ui.ts';

const ACTIVATED_KEY = 'isFeaturesToggleActivated';
const HIDDEN_KEY = 'isFeatureToggleHidden';

interface FeatureToggle {
  title: string;
  /** Local storage: 1 or 0. */
  lsKey: string;
  isOn: boolean;
}

/**
 * Features that developers and testers switch on for their own browser. The panel with the switches exists once the
 * page was opened with the parameter `ft`; F hides and shows it during a call.
 */
export class FeatureStore {
  @observable accessor isFeaturesToggleActivated =
    Boolean(getLocalStorageItem(ACTIVATED_KEY)) || Boolean(getFeaturesParam());
  @observable accessor isFeatureToggleHidden = Boolean(getLocalStorageItem(HIDDEN_KEY));
  @observable accessor features: Record<string, FeatureToggle> = {};

  constructor() {
    this.addEventListener();
  }

  /** The ids, in the order in which they were first added. */
  @computed get featureList() {
    return Object.keys(this.features);
  }

  @computed get getFeatures() {
    return this.features;
  }

  isFeatureOn(id: string): boolean {
    return this.features[id]?.isOn ?? false;
  }

  @action addFeature(title: string, id: string) {
    this.features[id] = { title, lsKey: `${LOCAL_FEATURE_KEY_PREFIX}${id}`, isOn: false };
    this.setFeaturesInitState();
  }

  @action setFeaturesInitState() {
    for (const feature of Object.values(this.features)) feature.isOn = Boolean(getLocalStorageItem(feature.lsKey));
  }

  @action toggleFeatureStatus(id: string) {
    const feature = this.features[id];
    if (!feature) return;
    feature.isOn = !feature.isOn;
    setLocalStorageItem(feature.lsKey, Number(feature.isOn));
  }

  toggleFeaturesToggle() {
    this.setIsFeatureToggleHidden(!this.isFeatureToggleHidden);
  }

  @action setIsFeatureToggleHidden(isHidden: boolean) {
    this.isFeatureToggleHidden = isHidden;
    setLocalStorageItem(HIDDEN_KEY, isHidden);
  }

  @action setIsFeaturesToggleActivated(isActivated: boolean) {
    this.isFeaturesToggleActivated = isActivated;
    setLocalStorageItem(ACTIVATED_KEY, Number(isActivated));
    this.setIsFeatureToggleHidden(!isActivated);
  }

  private addEventListener() {
    if (!this.isFeaturesToggleActivated) return;
    hotkeysManager.registerHotkey(() => this.toggleFeaturesToggle(), { key: Hotkey.Feature }, AppState.RoomJoined);
  }
}

/** The value of `ft` in the page's address, however it is written there. "0" asks to switch the panel off. */
export function getFeaturesParam(): string | null {
  return new URLSearchParams(globalThis.location?.search.toLowerCase()).get('ft');
}
