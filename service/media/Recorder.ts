import type { CloudRecord } from '#modules/Api/records.ts';
import { Refusal } from '../http/module.ts';
import type { Hosted } from '../state/hosted.ts';
import {
  activeRecordOf,
  changeRecord,
  endStreaming,
  isGrowing,
  isRunning,
  recordedMs,
  setGrowing,
} from '../state/recording.ts';
import { Clip, NoCamera, type Camera } from './Camera.ts';

/** Takes records from their beginning to their file, and tells the rooms how far they are. */
export class Recorder {
  /** Of the records that have no file yet. */
  private readonly cameras = new Map<string, Camera>();

  constructor(private readonly hosted: Hosted) {}

  /** The record runs as soon as the camera does. */
  async begin(record: CloudRecord, camera: Camera): Promise<void> {
    this.cameras.set(record.id, camera);
    camera.onBroken = () => this.fail(record, new Error('The camera broke'));
    this.change(record, {});
    try {
      await camera.begin();
      if (record.state === 'new') this.run(record);
    } catch (error) {
      const isWanted = this.cameras.has(record.id);
      if (!isWanted || !(error instanceof NoCamera)) return this.fail(record, error);
      console.error(`A short clip is recorded in place of the call: ${error.message}`);
      await this.begin(record, new Clip());
    }
  }

  async pause(record: CloudRecord) {
    await this.switch(record, 'recording', (camera) => camera.pause());
    return this.change(record, { state: 'paused' });
  }

  async resume(record: CloudRecord) {
    await this.switch(record, 'paused', (camera) => camera.resume());
    return this.run(record);
  }

  /** While nobody is in the call only the film waits: whoever comes back finds the record running. */
  followPeople(roomId: string) {
    const record = activeRecordOf(this.hosted, roomId);
    const isAnybodyThere = this.hosted.calls.membersOf(roomId).length > 0;
    if (record?.state !== 'recording' || isGrowing(record) === isAnybodyThere) return;
    setGrowing(record, isAnybodyThere);
    const camera = this.cameras.get(record.id);
    const switching = isAnybodyThere ? camera?.resume() : camera?.pause();
    switching?.catch((error: unknown) => this.fail(record, error));
  }

  /** The file comes later. A call that everybody left before anything was recorded leaves none. */
  end(record: CloudRecord, at = Date.now()) {
    const camera = this.cameras.get(record.id);
    // The service itself has ended.
    if (!camera) return record;
    const isEmpty = !record.startedAt || Date.parse(record.startedAt) > at;
    if (isEmpty) {
      this.release(record);
      this.hosted.records.delete(record.id);
      return this.change(record, { state: 'aborted' });
    }
    const stopping = camera.stop();
    this.change(record, { state: 'stopping', stoppedAt: new Date(at).toISOString() });
    stopping.then(
      () => {
        if (!this.keep(record)) return;
        this.change(record, { state: 'stopped' });
        this.change(record, { state: 'finished', finishedAt: new Date().toISOString() });
      },
      (error: unknown) => this.fail(record, error),
    );
    return record;
  }

  /** For a record that is deleted, which may still run. */
  discard(record: CloudRecord) {
    if (!this.cameras.has(record.id)) return;
    this.release(record);
    this.change(record, { state: 'deleted' });
  }

  async close() {
    const cameras = [...this.cameras.values()];
    this.cameras.clear();
    await Promise.all(cameras.map((camera) => camera.close()));
  }

  private fail(record: CloudRecord, error: unknown) {
    // A camera that was sent away fails too.
    if (!this.keep(record)) return;
    console.error('Recording', String(error).replace(/secret=[^\s"]+/g, 'secret=…'));
    this.change(record, { state: 'failed', finishedAt: new Date().toISOString() });
  }

  /** What was recorded, if anything was. False for a record that nobody wants any more. */
  private keep(record: CloudRecord): boolean {
    const camera = this.cameras.get(record.id);
    if (!camera) return false;
    this.release(record);
    const bytes = camera.cut(recordedMs(record));
    if (record.startedAt && bytes.length) {
      this.hosted.files.set(record.id, { bytes, type: camera.type });
      record.fileSize = bytes.length;
    } else this.hosted.records.delete(record.id);
    return true;
  }

  private release({ id }: CloudRecord) {
    void this.cameras.get(id)?.close();
    this.cameras.delete(id);
  }

  private run(record: CloudRecord) {
    this.change(record, { state: 'recording' });
    // Whoever asked for it may have left meanwhile.
    this.followPeople(record.roomId);
    return record;
  }

  /** A colleague may have done the same or ended the recording, also while the camera took its time. */
  private async switch(record: CloudRecord, from: CloudRecord['state'], act: (camera: Camera) => Promise<void>) {
    const check = () => {
      if (record.state !== from) throw new Refusal(409, { code: 'conflict_request' });
    };
    check();
    await act(this.cameras.get(record.id)!);
    check();
  }

  /** What is streamed is the recorder's picture, and ends with it. */
  private change(record: CloudRecord, fields: Partial<CloudRecord>) {
    changeRecord(this.hosted, record, fields);
    const call = isRunning(record) ? undefined : this.hosted.calls.of(record.roomId);
    const isBrokenOff = record.state === 'failed';
    if (call?.streaming?.recordId === record.id) endStreaming(this.hosted, call, isBrokenOff ? 'failed' : 'stopped');
    return record;
  }
}
