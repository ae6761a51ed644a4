/*
 * Keeps the running measurements of each kind in a first-in, first-out list and turns the end of
 * each into one telemetry event. `startMeasurement` appends to the list and sets up one interval
 * for all kinds. Stopping, cancelling and timing out all go through `takeResult`, which removes
 * the oldest measurement and works out its duration, and `push` then sends the fields as texts.
 * The interval is cleared when the last measurement goes. A refused call is logged and leaves the
 * running measurements as they were.
 */
import { getErrorText } from '../Api/apiErrors.ts';
import { logger } from './logger.ts';
import { TelemetryCollector, TelemetryEvent } from './TelemetryCollector.ts';

export const RumMeasurementId = {
  RoomLoad: 'room-load',
  RoomJoinCall: 'room-join-call',
  SpaceLoad: 'space-load',
  SpacesListLoad: 'spaces-list-load',
  CameraEnable: 'camera-enable',
  MicrophoneEnable: 'microphone-enable',
  ChatInit: 'chat-init',
  ChatMessageSend: 'chat-message-send',
  EffectsPanelOpen: 'effects-panel-open',
  ScreenSharingStart: 'screen-sharing-start',
  PdfSharingStart: 'pdf-sharing-start',
} as const;
export type RumMeasurementId = (typeof RumMeasurementId)[keyof typeof RumMeasurementId];

/** Why a measurement ended: the field `reason` of its metadata. */
export const RumReason = {
  CanvasNotCreated: 'canvasNotCreated',
  DemoSlotTaken: 'demoSlotTaken',
  EnableFailed: 'enableFailed',
  Error: 'error',
  FirstFrame: 'firstFrame',
  PermissionCancelled: 'permissionCancelled',
  Publish: 'publish',
  PublishFailed: 'publishFailed',
  Resume: 'resume',
  ResumeFailed: 'resumeFailed',
  Success: 'success',
  Unmounted: 'unmounted',
  VideoTrackEnded: 'videoTrackEnded',
} as const;
export type RumReason = (typeof RumReason)[keyof typeof RumReason];

/** What was done with a camera or microphone: the field `action` of its measurement. */
export const DeviceChangeReason = {
  ChangeCamera: 'changeCamera',
  ChangeMicrophone: 'changeMicrophone',
  Publish: 'publish',
  Resume: 'resume',
} as const;
export type DeviceChangeReason = (typeof DeviceChangeReason)[keyof typeof DeviceChangeReason];

/**
 * Values may be of any type here; they become texts just before they are sent.
 */
export type RumMetadata = Record<string, unknown>;

interface Measurement {
  /**
   * Milliseconds on the clock of `Date.now()`. A caller who passes a time of their own must use
   * the same clock, since the timeout check compares against it.
   */
  startTime: number;
  timeout: number;
  metadata: RumMetadata;
}

/**
 * Measures how long people wait for what matters and reports every wait once: as completed, cancelled or timed out.
 * Several waits of one kind may run at a time; they end in the order in which they began.
 */
export class RUM {
  /** Oldest first; a kind without a running measurement is not in it. */
  private readonly measurements = new Map<RumMeasurementId, Measurement[]>();
  private timeoutCheckInterval: ReturnType<typeof setInterval> | undefined;

  constructor(
    private readonly defaultTimeout = 30_000,
    private readonly checkIntervalMs = 1000,
  ) {}

  startMeasurement(
    id: RumMeasurementId,
    metadata: RumMetadata = {},
    startTime = Date.now(),
    timeout = this.defaultTimeout,
  ) {
    // Without this, a timeout of zero would already be overdue at the next check.
    if (timeout <= 0) {
      logger.warn(`RUM.startMeasurement: Invalid timeout ${timeout}ms for id "${id}". Ignoring start call.`);
      return;
    }
    // The copy keeps `updateMeasurementMetadata` from writing into the caller's object.
    const measurement = { startTime, timeout, metadata: { ...metadata } };
    const running = this.measurements.get(id) ?? [];
    // Compared with the metadata as it stands now: once a running measurement has been updated
    // with a new field, the same start call no longer counts as its duplicate.
    if (running.some((other) => isSame(other, measurement))) {
      const message = `RUM: Duplicate measurement for id "${id}" with identical metadata and startTime. Ignoring.`;
      logger.debug(message, { metadata });
      return;
    }
    // The list follows the order of the calls and is not sorted by `startTime`.
    this.measurements.set(id, [...running, measurement]);
    // Keeps a running interval, so any number of measurements share one.
    this.timeoutCheckInterval ??= setInterval(() => this.checkForTimeouts(), this.checkIntervalMs);
    logger.debug(`RUM: Measurement started for id "${id}" with timeout ${timeout}ms`, { metadata });
  }

  /** The wait is over. */
  stopMeasurement(id: RumMeasurementId, metadata: RumMetadata = {}, endTime = Date.now()) {
    try {
      // Throws when nothing runs or the end lies before the start; the catch turns that into a
      // warning, so a misplaced call does not break the caller.
      const result = this.takeResult(id, metadata, endTime);
      push(TelemetryEvent.MeasurementCompleted, result);
      logger.debug(`RUM: Measurement stopped for id "${id}" with duration ${result.duration}ms`, { result });
    } catch (error) {
      const message = `RUM.stopMeasurement: Failed to stop measurement for id "${id}". Error: ${getErrorText(error)}`;
      logger.warn(message, { metadata: { id, ...metadata } });
    }
  }

  /** What was waited for will not come. */
  cancelMeasurement(id: RumMeasurementId, metadata: RumMetadata = {}, endTime = Date.now()) {
    try {
      // Takes the oldest measurement just as a stop does, so a cancelled wait reports its duration
      // too.
      const result = this.takeResult(id, metadata, endTime);
      push(TelemetryEvent.MeasurementCanceled, result);
      logger.debug(`RUM: Measurement canceled for id "${id}"`, { result });
    } catch (error) {
      const text = getErrorText(error);
      const message = `RUM.cancelMeasurement: Failed to cancel measurement for id "${id}". Error: ${text}`;
      logger.warn(message, { metadata: { id, ...metadata } });
    }
  }

  /** Adds to every running measurement of the kind. */
  updateMeasurementMetadata(id: RumMeasurementId, metadata: RumMetadata) {
    const running = this.measurements.get(id);
    if (!running) {
      logger.warn(`RUM.updateMeasurementMetadata: No active measurement found for id "${id}". Ignoring call.`);
      return;
    }
    // Changes the records in place; a field that is already there gets the new value.
    for (const measurement of running) Object.assign(measurement.metadata, metadata);
    logger.debug(`RUM: Metadata updated for id "${id}"`, { metadata });
  }

  isActive(id: RumMeasurementId): boolean {
    // Enough as a test, because `takeResult` deletes the key together with its last measurement
    // and no empty list is stored.
    return this.measurements.has(id);
  }

  getMeasurements() {
    const pairs = [...this.measurements].flatMap(([id, running]) => running.map((record) => [id, record] as const));
    // The freeze covers the outer list alone; the records in it are the live ones.
    return Object.freeze(pairs);
  }

  destroy() {
    // What still runs is dropped without an event.
    this.measurements.clear();
    this.stopTimeoutCheck();
  }

  /**
   * Checks first and removes afterwards, so a call that throws leaves the measurement running and
   * a later end can still succeed.
   */
  private takeResult(id: RumMeasurementId, metadata: RumMetadata, endTime: number) {
    const [oldest, ...others] = this.measurements.get(id) ?? [];
    if (!oldest) throw new Error(`No active measurement found for id "${id}". Ignoring call.`);
    const duration = endTime - oldest.startTime;
    if (duration < 0) throw new Error(`Negative duration ${duration}ms for id "${id}". Ignoring call.`);

    if (others.length) this.measurements.set(id, others);
    else this.measurements.delete(id);
    if (!this.measurements.size) this.stopTimeoutCheck();
    // Later fields win: page 1 at the start and page 2 at the end give page 2, and no metadata can
    // replace the duration or the timeout.
    return { id, ...oldest.metadata, ...metadata, duration: String(duration), timeout: oldest.timeout };
  }

  private checkForTimeouts() {
    const now = Date.now();
    // A `Map` allows the current key to be deleted during the walk, which `takeResult` does with
    // the last measurement of a kind.
    for (const id of this.measurements.keys()) {
      // Looks at the head of the list alone, again after each removal, so several overdue waits go
      // in one round. A wait of 5 s behind one of 30 s stays until that one has ended.
      while (isOverdue(this.measurements.get(id)?.[0], now)) {
        // Does not throw here: an overdue measurement exists, and its duration is at least its
        // timeout, which is above zero. The duration is the time that really passed, so it can
        // exceed the timeout by the gap between two checks.
        const result = this.takeResult(id, {}, now);
        push(TelemetryEvent.MeasurementTimeout, result);
        const { duration, timeout } = result;
        const message = `RUM: Measurement timed out for id "${id}" after ${duration}ms (timeout: ${timeout}ms)`;
        logger.warn(message, { result });
      }
    }
  }

  private stopTimeoutCheck() {
    clearInterval(this.timeoutCheckInterval);
    // Reset so that `??=` in `startMeasurement` sets up a new interval next time.
    this.timeoutCheckInterval = undefined;
  }
}

function push(event: TelemetryEvent, result: RumMetadata) {
  // Empty fields are left out instead of being sent as the texts "null" or "undefined".
  const texts = Object.entries(withValues(result)).map(([name, value]) => [name, String(value)]);
  TelemetryCollector.pushEvent(event, Object.fromEntries(texts) as Record<string, string>);
}

function isOverdue(measurement: Measurement | undefined, now: number) {
  return measurement !== undefined && now - measurement.startTime >= measurement.timeout;
}

function isSame(a: Measurement, b: Measurement) {
  if (a.startTime !== b.startTime || a.timeout !== b.timeout) return false;
  const [left, right] = [withValues(a.metadata), withValues(b.metadata)];
  const names = Object.keys(left);
  // Values are compared by identity, so two equal but separate objects count as different. With
  // equal counts, checking the names of one side is enough: a name missing on the other gives
  // undefined, which no value left here equals.
  return names.length === Object.keys(right).length && names.every((name) => left[name] === right[name]);
}

function withValues(metadata: RumMetadata): RumMetadata {
  return Object.fromEntries(Object.entries(metadata).filter(([, value]) => value !== undefined && value !== null));
}

export const rum = new RUM();
