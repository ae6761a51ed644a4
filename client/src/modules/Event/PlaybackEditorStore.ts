import { action, compareStructural, computed, observable, observableRef, runInAction } from 'mobx';
import { AssetContentType, AssetKind, type AssetsApi } from '../Api/families/AssetsApi.ts';
import { PlaybackEventType } from '../Api/families/PlaybackEventsApi.ts';
import type { Playback, PlaybackChange, PlaybacksApi } from '../Api/families/PlaybacksApi.ts';
import { lock } from '../Api/lock.ts';
import type { JoinField } from '../Api/records.ts';
import type { EventTimeline } from '../OutsideData/timeline.ts';
import { formatDateTime } from '#shared/dates.ts';
import { getVideoDuration, saveJsonFile } from '#shared/page.ts';
import { logger } from '../Telemetry/logger.ts';
import { playbackEventsHolder } from './PlaybackEventsModule.ts';
import { countChange, type PlaybackSettings, PlaybacksModule, settingsSaves } from './PlaybacksModule.ts';
import { readTimeline } from './readTimeline.ts';

/** Makes autowebinars, and holds the one in the editor with its video and what is replayed beside it. */
export class PlaybackEditorStore {
  /** Of overlapping calls the first that settles clears it. */
  @observable accessor isBusy = false;
  /** Somebody is about to make one: the dialog that asks for its name is open. */
  @observable accessor isNew = false;
  @observableRef accessor playback: Playback | null = null;
  /** Null when there is nothing to replay. */
  @observableRef accessor timeLine: EventTimeline | null = null;
  /** What the preview plays. */
  @observable accessor videoUrl: string | null = null;
  /** The platform that plays it, such as "kinescope". */
  @observable accessor videoSource: string | null = null;
  @observable private accessor ownError: string | null = null;
  @observableRef private accessor lastSaveTime: Date | null = null;
  readonly playbacks: PlaybacksModule;
  readonly playbackEvents = playbackEventsHolder.getInstance();

  constructor(readonly params: { spaceId: string; playbacksApi: PlaybacksApi; assetsApi: AssetsApi }) {
    this.playbacks = new PlaybacksModule(params);
  }

  @computed get isPublished() {
    return this.playback?.readinessStatus === 'published';
  }
  @computed get hasPlaybackContent() {
    return Boolean(this.playback?.assetId);
  }
  @computed get hasPlaybackEvents() {
    return this.playbackEvents.store.hasPlaybackEvents;
  }
  /** In percent, while a video is being uploaded. */
  @computed get uploadProgress(): number | null {
    return this.upload?.percent ?? null;
  }
  /** An editor that has closed sent it on its way, and will attach the video without this one. */
  @computed get isUploadOfEarlierEditor() {
    return Boolean(this.upload && this.upload.editor !== this);
  }
  /** Empty until something was saved. */
  @computed get lastSaveDate() {
    return this.lastSaveTime ? formatDateTime(this.lastSaveTime) : '';
  }
  /** A text or the key of one. */
  @computed get error(): string | null {
    return this.playbacks.error || this.playbackEvents.error || this.ownError;
  }

  @action setIsNew(isNew: boolean) {
    this.isNew = isNew;
    if (isNew) this.playback = null;
  }

  @lock()
  async editPlayback(id: string) {
    await settingsSaves.get(id);
    const { data } = await this.playbacks.fetchPlayback(id);
    if (!data) return;
    this.hold(data);
    if (data.assetId) void this.fetchVideoUrl();
    void this.fetchTimeline();
  }

  @lock()
  async createPlayback(name: string, joinSettingsFields: JoinField[]) {
    return this.playbacks.createPlayback({ name, type: PlaybackEventType.Webinar, joinSettingsFields });
  }

  /**
   * Only the change travels, so that several at once don't undo each other. One that fails is not kept here either. Whether
   * it is saved.
   */
  @lock()
  async savePlayback(change: PlaybackSettings, id = this.heldPlayback.id): Promise<boolean> {
    const { playback: before } = this;
    const { data } = await this.playbacks.updatePlayback({ ...change, id });
    if (data) this.holdSaved(data, before);
    return Boolean(data);
  }

  async publish() {
    if (this.playback) await this.savePlayback({ readinessStatus: 'published' });
  }
  async unPublish() {
    if (this.playback) await this.savePlayback({ readinessStatus: 'draft' });
  }
  removePlayback(id: string) {
    return this.playbacks.removePlayback(id);
  }

  /** Where a video file goes; nothing when the service gives no place. */
  @lock()
  async signPlaybackAsset(objectName: string) {
    const file = { objectName, contentType: AssetContentType.Video, kind: AssetKind.PlaybackVideos };
    const { data } = await this.callPlaybacksApi('signVideoFailed', ({ spaceId }) =>
      this.params.assetsApi.signSpaceAsset({ spaceId, ...file }),
    );
    return data;
  }

  /**
   * Makes an uploaded file the video of the playback that it was sent for, which may no longer be the held one. Without
   * the length, in seconds, it is looked for at the address. Whether it is the video now.
   */
  @lock()
  async updatePlaybackVideoFromFile(
    fileName: string,
    filePath: string,
    url: string,
    target: Playback,
    length: number | null,
  ): Promise<boolean> {
    const { assetsApi } = this.params;
    const file = { fileName, filePath, url };
    const createAsset = ({ spaceId }: PlaybackAddress) =>
      assetsApi.createAsset({
        ...file,
        spaceId,
        name: fileName,
        type: AssetContentType.Video,
        kind: AssetKind.PlaybackVideos,
      });
    const { data: asset } = await this.callPlaybacksApi('createAssetFailed', createAsset, target);
    if (!asset) {
      logger.error('Playbacks: failed to create asset', { case: 'createAsset' });
      return false;
    }

    let duration: number;
    try {
      duration = length ?? (await getVideoDuration(url));
    } catch (error) {
      this.fail('updatePlaybackFailed');
      const context = { case: 'getVideoDuration', error, assetId: asset.id };
      logger.error('Playbacks: failed to get video duration', context);
      return false;
    }

    const video = { assetId: asset.id, duration: Math.round(duration * 1000) };
    const { playback: before } = this;
    const data = await this.updateVideo('updatePlaybackFailed', video, target);
    if (!data) {
      const context = { case: 'updatePlayback', duration, assetId: asset.id };
      logger.error('Playbacks: failed to update playback', context);
      return false;
    }
    if (this.playback?.id === target.id) {
      this.holdNews(data, before);
      this.setVideo(url, 'default');
    }
    return true;
  }

  /** Makes the record of a room the video. */
  @lock()
  async updatePlaybackVideoFromRecord(recordId: string) {
    const { playback: before } = this;
    const data = await this.updateVideo('updatePlaybackFailed', { recordId });
    if (!data || !this.playback) return;
    this.holdNews(data, before);
    this.setVideo(null, null);
    await this.fetchVideoUrl();
    void this.fetchTimeline();
  }

  @lock()
  async deleteVideo() {
    const { playback: before } = this;
    const data = await this.updateVideo('deleteVideoFailed', { assetId: null });
    if (!data) return;
    // Without a video the service may name none.
    this.holdSaved({ ...data, assetId: data.assetId ?? null }, before);
    this.setVideo(null, null);
  }

  /** Answers the new address, or null once the failure is reported. */
  @lock()
  async fetchVideoUrl() {
    const { data } = await this.callPlaybacksApi('signVideoFailed', (playback) =>
      this.params.playbacksApi.previewPlayback(playback),
    );
    if (data) this.setVideo(data.mediaUrl, data.source);
    return data?.mediaUrl ?? null;
  }

  @lock()
  async fetchTimeline() {
    const { data } = await this.callPlaybacksApi('downloadTimelineFailed', (playback) =>
      this.params.playbacksApi.fetchPlaybackTimeline(playback),
    );
    if (data) this.setTimeLine(readTimeline(data));
  }

  /** The service judges the document, and what it keeps is shown. */
  @lock()
  async uploadTimeLine(timeline: object) {
    const { data } = await this.callPlaybacksApi(
      (error) => (error === 'bad_request' ? 'timeLineWrongFormat' : 'uploadTimelineFailed'),
      (playback) => this.params.playbacksApi.uploadPlaybackTimeline({ ...playback, timeline }),
    );
    if (!data) return;
    this.setTimeLine(readTimeline(data));
    this.updateLastSaveDate();
  }

  @lock()
  async downloadTimeline() {
    const { data } = await this.callPlaybacksApi('downloadTimelineFailed', (playback) =>
      this.params.playbacksApi.fetchPlaybackTimeline(playback),
    );
    if (data) saveJsonFile(data, 'timeline.json');
  }

  @lock()
  async deleteTimeline() {
    const { error } = await this.callPlaybacksApi('deleteTimelineFailed', (playback) =>
      this.params.playbacksApi.deletePlaybackTimeline(playback),
    );
    if (!error) this.setTimeLine(null);
  }

  /** What viewers are asked for: they leave their e-mail. */
  getDefaultJoinFields(): JoinField[] {
    return [
      { slug: 'email', title: 'admin.classrooms.email', type: 'email', enabled: true, required: true },
      { slug: 'phone', title: 'admin.classrooms.phone', type: 'phone', enabled: false, required: false },
    ];
  }

  /** The known fields in their order, as they are given or else by default. */
  normalizeJoinSettings(fields: readonly JoinField[] = []): JoinField[] {
    return this.getDefaultJoinFields().map((field) => ({
      ...(fields.find(({ slug }) => slug === field.slug) ?? field),
    }));
  }

  /** Editors come and go while a file is on its way. */
  @action setUploadProgress(playbackId: string, percent: number | null) {
    if (percent === null) runningUploads.delete(playbackId);
    else runningUploads.set(playbackId, { percent, editor: this });
  }

  @action resetError() {
    this.playbacks.resetError();
    this.playbackEvents.resetError();
    this.ownError = null;
  }

  @action dispose() {
    this.playbacks.dispose();
    // An answer that is still on its way must not reach the next editor.
    playbackEventsHolder.dispose();
    this.isBusy = false;
    this.ownError = null;
    this.playback = null;
    this.timeLine = null;
    this.lastSaveTime = null;
  }

  private get upload() {
    return runningUploads.get(this.playback?.id ?? '');
  }
  private get heldPlayback(): Playback {
    if (!this.playback) throw new Error('Playback is not available');
    return this.playback;
  }

  /** The list counts it too, also when the editor has closed by then. */
  private async updateVideo(
    failure: EditorFailure,
    video: Pick<PlaybackChange, 'recordId' | 'assetId' | 'duration'>,
    target?: PlaybackAddress,
  ) {
    const update = (playback: PlaybackAddress) => this.params.playbacksApi.updatePlayback({ ...playback, ...video });
    const { data } = await this.callPlaybacksApi(failure, update, target);
    if (data) countChange();
    return data;
  }

  private async callPlaybacksApi<Answer extends { error?: string }>(
    failure: EditorFailure | ((error: string) => EditorFailure),
    call: (playback: PlaybackAddress) => Promise<Answer>,
    { id, spaceId }: PlaybackAddress = this.heldPlayback,
  ): Promise<Answer> {
    const answer = await call({ id, spaceId });
    if (answer.error !== undefined) this.fail(typeof failure === 'string' ? failure : failure(answer.error));
    return answer;
  }

  @action private fail(failure: EditorFailure) {
    this.ownError = `admin.playbacks.${failure}`;
  }
  @action private hold(playback: Playback) {
    this.playback = playback;
  }
  /** Of several changes at once no answer knows of all others: each brings what is new since its change was sent. */
  private holdNews(answer: Playback, before: Playback | null) {
    // The editor may have closed meanwhile.
    if (!this.playback) return;
    const news = Object.entries(answer).filter(([field, value]) => !compareStructural(value, before?.[field]));
    this.hold({ ...this.playback, ...Object.fromEntries(news) });
  }
  private holdSaved(answer: Playback, before: Playback | null) {
    this.holdNews(answer, before);
    this.updateLastSaveDate();
  }
  private updateLastSaveDate() {
    runInAction(() => (this.lastSaveTime = new Date()));
  }
  @action private setVideo(url: string | null, source: string | null) {
    this.videoUrl = url;
    this.videoSource = source;
  }
  @action private setTimeLine(timeline: EventTimeline | null) {
    const isEmpty = !timeline?.announcements.length && !timeline?.chat.messages.length;
    this.timeLine = isEmpty ? null : timeline;
  }
}

/** By the ids of the playbacks. */
const runningUploads = observable.map<string, { percent: number; editor: PlaybackEditorStore }>([], { deep: false });

type PlaybackAddress = Pick<Playback, 'id' | 'spaceId'>;

type EditorFailure =
  | 'signVideoFailed'
  | 'createAssetFailed'
  | 'updatePlaybackFailed'
  | 'deleteVideoFailed'
  | 'downloadTimelineFailed'
  | 'uploadTimelineFailed'
  | 'timeLineWrongFormat'
  | 'deleteTimelineFailed';
