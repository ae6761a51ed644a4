import { action, computed, observable } from 'mobx';
import { PlaybackEventType } from '../Api/families/PlaybackEventsApi.ts';
import type { PlaybacksApi } from '../Api/families/PlaybacksApi.ts';
import { lock } from '../Api/lock.ts';
import type { JoinField } from '../Api/records.ts';
import { PlaybacksModule } from './PlaybacksModule.ts';

/** Makes autowebinars. */
export class PlaybackEditorStore {
  @observable accessor isBusy = false;
  /** Somebody is about to make one: the dialog that asks for its name is open. */
  @observable accessor isNew = false;
  readonly playbacks: PlaybacksModule;

  constructor(readonly params: { spaceId: string; playbacksApi: PlaybacksApi }) {
    this.playbacks = new PlaybacksModule(params);
  }

  /** The key of a text. */
  @computed get error() {
    return this.playbacks.error;
  }

  @action setIsNew(isNew: boolean) {
    this.isNew = isNew;
  }

  @lock()
  async createPlayback(name: string, joinSettingsFields: JoinField[]) {
    return this.playbacks.createPlayback({ name, type: PlaybackEventType.Webinar, joinSettingsFields });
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

  resetError() {
    this.playbacks.resetError();
  }

  dispose() {
    this.playbacks.dispose();
  }
}
