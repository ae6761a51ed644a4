import { GrowthBook, type InitResponse } from '@growthbook/growthbook';
import { settings } from '../../settings.ts';
import { PRODUCT_KEY } from '#shared/constants.ts';
import { getClientUniqueId } from '#shared/identifiers.ts';
import { defaultFeatureFlags, type FeatureFlag, type FeatureFlagValues } from './defaultFeatureFlags.ts';
import { logger } from './logger.ts';

const INIT_TIMEOUT_MS = 5000;

/** What the service switches remotely. Changes arrive while the page runs. */
export class FeatureFlags {
  readonly growthbook = new GrowthBook({
    apiHost: settings.flagsOrigin,
    clientKey: settings.flagsKey,
    attributes: { id: getClientUniqueId(), project: PRODUCT_KEY },
  });
  private readonly listeners = new Set<() => void>();
  private readonly initialized: Promise<InitResponse>;

  constructor(readonly defaultFlags: Readonly<FeatureFlagValues> = defaultFeatureFlags) {
    this.growthbook.setRenderer(() => {
      for (const onChange of this.listeners) onChange();
    });
    const watchDogTimer = setTimeout(() => {
      logger.warn('Growthbook: failed to init after 5 seconds');
    }, INIT_TIMEOUT_MS);
    this.initialized = this.growthbook.init({ skipCache: true, timeout: INIT_TIMEOUT_MS });
    void this.initialized.then(({ success }) => {
      if (success) clearTimeout(watchDogTimer);
      this.followChanges();
    });
  }

  /** The service's value, or the default while it has none. */
  getFlagValue<Name extends FeatureFlag>(name: Name): FeatureFlagValues[Name] {
    return this.growthbook.getFeatureValue<unknown>(name, this.defaultFlags[name]) as FeatureFlagValues[Name];
  }

  /** Whether the service has switched the flag on; the defaults do not count. */
  isOn(name: FeatureFlag): boolean {
    return this.growthbook.isOn(name);
  }

  /** Adds to what the service may choose by; an attribute that is undefined is taken away. */
  updateAttributes(attributes: Record<string, unknown>) {
    const current = this.growthbook.getAttributes() as Record<string, unknown>;
    if (Object.entries(attributes).every(([name, value]) => current[name] === value)) return;
    void this.growthbook.updateAttributes(attributes);
    void this.growthbook.refreshFeatures();
  }

  /** Settles when the service has answered or the time for it is over. */
  waitForInit(): Promise<unknown> {
    return this.initialized;
  }

  /** Tells of every change of the flags or of the attributes. */
  readonly subscribe = (onChange: () => void) => {
    this.listeners.add(onChange);
    return () => void this.listeners.delete(onChange);
  };

  /** Opens the stream also when the first answer failed, so that the page hears the service once it is back. */
  private followChanges() {
    if (typeof EventSource === 'undefined') return;
    void this.growthbook.init({ payload: this.growthbook.getPayload(), streaming: true });
  }
}

export const featureFlags = new FeatureFlags();
