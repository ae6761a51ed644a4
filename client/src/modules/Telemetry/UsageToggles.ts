import { DemoType } from '#shared/media.ts';

/** What is on or off in a call besides the person's own demonstrations. */
export const ToggleKind = { Microphone: 'microphone', Camera: 'camera', ActiveTab: 'activeTab' } as const;
export type ToggleKind = (typeof ToggleKind)[keyof typeof ToggleKind];

interface Toggle {
  isOn: boolean;
  /** Time in the stretches that ended since the last report. */
  onMs: number;
  offMs: number;
  /** When the present stretch began, or the last report was made. */
  since: number;
  hasChanged: boolean;
}

/** How long each thing was on in every period of the usage reports. */
export class UsageToggles {
  private readonly toggles: ReadonlyMap<string, Toggle>;

  constructor(
    private readonly periodSec: number,
    isTabVisible: boolean,
  ) {
    const since = Date.now();
    this.toggles = new Map(
      [...Object.values(ToggleKind), ...Object.values(DemoType)].map((kind) => {
        const isOn = kind === ToggleKind.ActiveTab && isTabVisible;
        return [kind, { isOn, onMs: 0, offMs: 0, since, hasChanged: false }];
      }),
    );
  }

  set(kind: ToggleKind | DemoType, isOn: boolean) {
    const toggle = this.toggles.get(kind);
    if (!toggle || toggle.isOn === isOn) return;
    const now = Date.now();
    toggle[toggle.isOn ? 'onMs' : 'offMs'] += now - toggle.since;
    Object.assign(toggle, { isOn, since: now, hasChanged: true });
  }

  /** The seconds that each was on since the last report. With those that it was off they make a whole period. */
  takeSeconds(): Record<ToggleKind | DemoType, number> {
    const now = Date.now();
    const seconds = [...this.toggles].map(([kind, toggle]) => {
      const { isOn, since, hasChanged } = toggle;
      const inStateMs = now - since + (isOn ? toggle.onMs : toggle.offMs);
      // Timers run late: what did not change fills the period whatever the clock says.
      const inState = hasChanged ? Math.min(this.periodSec, Math.round(inStateMs / 1000)) : this.periodSec;
      Object.assign(toggle, { onMs: 0, offMs: 0, since: now, hasChanged: false });
      return [kind, isOn ? inState : this.periodSec - inState];
    });
    return Object.fromEntries(seconds);
  }
}
