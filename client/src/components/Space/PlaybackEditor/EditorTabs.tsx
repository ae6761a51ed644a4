/*
 * Lays out the three tabs of the editor: schedule, content and common settings. The editor store
 * comes from the context and decides which headers carry a red badge for something not yet added.
 * The form of the settings is made here, once, and handed down to its tab.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { PlaybackSettingsForm } from '#modules/Event/PlaybackSettingsForm.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { PlaybackContent } from './Content/PlaybackContent.tsx';
import { usePlaybackEditor } from './editorContext.ts';
import { PlaybackCommonSettings } from './PlaybackCommonSettings.tsx';
import styles from './PlaybackEditor.module.css';
import { PlaybackSchedule } from './Schedule/PlaybackSchedule.tsx';

/** Their content stands in the element with the given id. */
export const EditorTabs = observer(({ id }: { id: string }) => {
  const { t } = useTranslation();
  // The playback must be loaded before the first render, as the form below takes its id then and
  // keeps it. Another playback therefore needs a fresh mount of this component.
  const editor = usePlaybackEditor();
  const { hasPlaybackContent, hasPlaybackEvents, playbackEvents } = editor;
  // It outlives its tab: who comes back there finds what is still being saved.
  const [form] = useState(() => new PlaybackSettingsForm(editor, editor.playback!.id));
  // Before the showings are fetched, having none proves nothing, so the badge waits: not fetched
  // and none gives no badge, fetched and none gives one.
  const hasNoSchedule = playbackEvents.store.isFetched && !hasPlaybackEvents;
  const header = (title: string, isMissing = false) => (
    <span className={styles.tab}>
      {title}
      {isMissing && <Badge variant="red">{t('common.notAdded')}</Badge>}
    </span>
  );
  return (
    <Tabs contentElementId={id}>
      <Tab id={`${id}-schedule`} header={header(t('admin.playbackEdit.schedule'), hasNoSchedule)}>
        <PlaybackSchedule />
      </Tab>
      <Tab id={`${id}-content`} header={header(t('admin.playbackEdit.content'), !hasPlaybackContent)}>
        <PlaybackContent />
      </Tab>
      <Tab id={`${id}-common-setting`} header={header(t('admin.playbackEdit.commonSettings'))}>
        <PlaybackCommonSettings form={form} />
      </Tab>
    </Tabs>
  );
});
