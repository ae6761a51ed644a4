import { AccessLinks } from '../AccessLinks/AccessLinks.ts';
import type { Metrics } from '../Telemetry/Metrics.ts';

/** The space that the person works in. */
export class SpaceStore {
  readonly accessLinks = new AccessLinks();

  constructor(readonly metrics: Metrics) {}
}
