/*
 * Connects the measuring of one video element with its reporting. The sender pulls samples from
 * the collector, the collector is given the visibility, and the end of the video makes the sender
 * flush. Attaching starts visibility, collector and sender in that order. The sender and its
 * buffer outlive a single element, but each attachment gets a new view session id.
 */
import { randomUuid } from '#shared/identifiers.ts';
import { logger } from '../../Telemetry/logger.ts';
import { PlaybackSampleCollector } from './PlaybackSampleCollector.ts';
import { PlayerVisibilityObserver } from './PlayerVisibilityObserver.ts';
import { type RecordWatchIdentity, sendRecordWatchBatch, sendRecordWatchBeacon } from './recordWatch.ts';
import { RecordWatchHeartbeatSender } from './RecordWatchHeartbeatSender.ts';

interface TrackerParams {
  getIdentity(): RecordWatchIdentity | null;
  transport?: typeof sendRecordWatchBatch;
  beaconTransport?: typeof sendRecordWatchBeacon;
}

/** Reports what is watched of the recording in one video element. */
export class RecordWatchTracker {
  private element: HTMLVideoElement | null = null;
  private readonly visibility = new PlayerVisibilityObserver();
  private readonly collector = new PlaybackSampleCollector({
    playerVisibility: this.visibility,
    // The sender is assigned later, in the constructor, so it is looked up only when the video
    // ends.
    onEnded: () => this.sender.flushOnVideoEnded(),
  });
  private readonly sender: RecordWatchHeartbeatSender;

  constructor({
    getIdentity,
    transport = sendRecordWatchBatch,
    beaconTransport = sendRecordWatchBeacon,
  }: TrackerParams) {
    const getSample = () => this.collector.takeSample();
    this.sender = new RecordWatchHeartbeatSender({ getIdentity, getSample, transport, beaconTransport });
  }

  attach(element: HTMLVideoElement) {
    // Attaching the same element twice would otherwise split one view into two session ids.
    if (element === this.element) return;
    this.detach();
    this.element = element;
    this.visibility.observe(element);
    this.collector.start(element);
    this.sender.setSessionContext({ viewSessionId: randomUuid() });
    this.sender.start();
    logger.debug('RecordWatchTracking: attached');
  }

  detach() {
    if (!this.element) return;
    // First of all: what follows forgets the last seconds.
    this.sender.flushWithBeacon();
    this.sender.stop();
    this.collector.stop();
    this.visibility.disconnect();
    this.element = null;
  }
}
