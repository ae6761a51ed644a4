import { action, computed, observableRef, runInAction } from 'mobx';
import type { JoinField } from '../Api/records.ts';
import type { PlaybackEditorStore } from './PlaybackEditorStore.ts';
import { settingsSaves } from './PlaybacksModule.ts';
import { renameShowings } from './renameShowings.ts';

/**
 * The name and the join fields in the editor. It saves by itself what this person has changed, and only that: others may
 * have the same editor open.
 */
export class PlaybackSettingsForm {
  /** Not saved yet. */
  @observableRef private accessor changes: Changes = {};
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** The showings get one name after the other too, and no save waits for that. */
  private renaming = Promise.resolve();

  constructor(
    private readonly editor: PlaybackEditorStore,
    private readonly playbackId: string,
  ) {}

  @computed get name() {
    return this.changes.name ?? this.editor.playback?.name ?? '';
  }
  @computed get fields() {
    return this.withChanges(this.editor.playback?.joinSettings?.fields, this.changes);
  }

  setName(name: string) {
    this.change({ name });
  }
  changeField(slug: JoinField['slug'], change: Partial<JoinField>) {
    const { fields } = this.changes;
    this.change({ fields: { ...fields, [slug]: { ...fields?.[slug], ...change } } });
  }

  /** What still waits is saved now. What can't be is forgotten, unless it is being changed again by then. */
  async close() {
    if (this.timer) this.save();
    const { changes } = this;
    await settingsSaves.get(this.playbackId);
    if (changes === this.changes) runInAction(() => (this.changes = {}));
    await this.renaming;
  }

  @action private change(change: Changes) {
    this.changes = { ...this.changes, ...change };
    clearTimeout(this.timer);
    this.timer = this.name ? setTimeout(() => this.save(), SAVE_DELAY_MS) : undefined;
  }

  private save() {
    clearTimeout(this.timer);
    this.timer = undefined;
    const { changes, playbackId } = this;
    // One after the other, so that the last change wins.
    const earlier = settingsSaves.get(playbackId) ?? Promise.resolve();
    settingsSaves.set(
      playbackId,
      earlier.then(() => this.send(changes)),
    );
  }

  private async send(changes: Changes) {
    const { editor, playbackId } = this;
    let joinSettingsFields: JoinField[] | undefined;
    if (changes.fields) {
      // They travel as one list.
      const { data: newest } = await editor.playbacks.fetchPlayback(playbackId);
      if (!newest) return;
      joinSettingsFields = this.withChanges(newest.joinSettings?.fields, changes);
    }
    const isSaved = await editor.savePlayback({ name: changes.name, joinSettingsFields }, playbackId);
    if (isSaved && changes === this.changes) runInAction(() => (this.changes = {}));
    const { name } = changes;
    if (isSaved && name) this.renaming = this.renaming.then(() => this.renameShowings(name));
  }

  private async renameShowings(name: string) {
    const { params, playbackEvents } = this.editor;
    const show = { spaceId: params.spaceId, playbackId: this.playbackId };
    const isDone = await renameShowings(playbackEvents.PlaybackEventsApi, show, name);
    if (!isDone) playbackEvents.handleApiError('admin.playbackEdit.updateError');
  }

  private withChanges(fields: readonly JoinField[] | undefined, changes: Changes): JoinField[] {
    return this.editor.normalizeJoinSettings(fields).map((field) => ({ ...field, ...changes.fields?.[field.slug] }));
  }
}

const SAVE_DELAY_MS = 700;

interface Changes {
  name?: string;
  fields?: Partial<Record<JoinField['slug'], Partial<JoinField>>>;
}
