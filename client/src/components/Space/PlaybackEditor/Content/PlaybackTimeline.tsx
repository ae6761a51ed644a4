/*
 * Shows the chat and announcements that accompany the video, and lets an editor download, delete,
 * replace or upload them. The editor store holds the timeline, and its presence decides between
 * the previews with their buttons and an invitation to upload. Uploading and replacing take the
 * same path: useTimelineFile opens a hidden file input, checks and parses the chosen file, then
 * hands the result to the store. Buttons that choose a file are locked both while the store is
 * busy and while a file is being read.
 */
import Download from 'lucide-react/icons/download';
import Megaphone from 'lucide-react/icons/megaphone';
import MessageSquare from 'lucide-react/icons/message-square';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import type { EventTimeline } from '#modules/OutsideData/timeline.ts';
import { formatSizeInBytes } from '#shared/language.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showErrorToast } from '#ui-kit/toasts.tsx';
import { usePlaybackEditor } from '../editorContext.ts';
import { DeleteButton } from './DeleteButton.tsx';
import styles from './PlaybackContent.module.css';
import { AnnouncementsPreview, ChatPreview } from './TimelinePreviews.tsx';

/** What is replayed beside the video. It comes and goes as one file. */
export const PlaybackTimeline = observer(() => {
  const { t } = useTranslation();
  const editor = usePlaybackEditor();
  const { isBusy, timeLine } = editor;
  // One input serves both the upload and the replace button. It is drawn outside the condition
  // below, so it stays mounted when the timeline appears or goes away.
  const { input, isReading, choose } = useTimelineFile();

  return (
    <section className={styles.section}>
      <FigmaTypography size="h3" as="h2">
        {t('events.chatInteractions')}
      </FigmaTypography>
      {timeLine ? (
        <>
          <Previews timeline={timeLine} />
          <div className={styles.buttons}>
            <IconButton
              id="download-timeline"
              icon={<Icon of={Download} />}
              aria-label={t('common.download2')}
              disabled={isBusy}
              onClick={() => void editor.downloadTimeline()}
            />
            <DeleteButton
              id="delete-timeline"
              disabled={isBusy}
              title={t('admin.playbacks.timeLineDeleteTitle')}
              body={t('admin.playbacks.timeLineDeleteWarn')}
              onDelete={() => editor.deleteTimeline()}
            />
            <IconButton
              id="replace-timeline"
              text={t('events.replaceJson')}
              disabled={isBusy || isReading}
              onClick={choose}
            />
          </div>
        </>
      ) : (
        <div className={styles.nothing}>
          <FigmaTypographyBR text={t('events.noChatInteractions')} />
          <IconButton
            id="upload-timeline"
            variant="primary"
            text={t('events.uploadJson')}
            disabled={isBusy || isReading}
            onClick={choose}
          />
        </div>
      )}
      {input}
    </section>
  );
});

/**
 * Switches between the two previews of one timeline. The choice is local state and is kept when
 * another timeline arrives while this component stays mounted.
 */
const Previews = ({ timeline }: { timeline: EventTimeline }) => {
  const { t } = useTranslation();
  // Must name the option marked as selected below, or the highlighted tab and the preview would
  // disagree at first.
  const [shown, setShown] = useState('chat-tab');
  // Held in state so that ButtonSelect receives the same array on each render. The labels are
  // therefore translated once, on mount.
  const [options] = useState(() => [
    { id: 'chat-tab', text: t('common.chat'), icon: <Icon of={MessageSquare} />, selected: true },
    { id: 'announcements-tab', text: t('events.announcements'), icon: <Icon of={Megaphone} /> },
  ]);
  return (
    <>
      <ButtonSelect size="small" variant="space-equal" options={options} onChange={({ id }) => setShown(id)} />
      {shown === 'chat-tab' ? <ChatPreview timeline={timeline} /> : <AnnouncementsPreview timeline={timeline} />}
    </>
  );
};

/**
 * 1,048,576 bytes. The comparison is strict, so a file of exactly this size is accepted and one
 * byte more is refused.
 */
const MAX_TIMELINE_BYTES = 1024 ** 2;

/** `input` must be drawn; `choose` lets the person choose a file, which is read and uploaded. */
function useTimelineFile() {
  const { t } = useTranslation();
  const editor = usePlaybackEditor();
  const element = useRef<HTMLInputElement>(null);
  const [isReading, setReading] = useState(false);

  // Goes through size, reading, parsing and upload in turn. A failure in the first three shows a
  // toast and ends there, so the timeline in the store is left as it was.
  const read = async (file: File) => {
    // The size is known without opening the file, so an oversized one is refused before its text
    // is loaded into memory.
    if (file.size > MAX_TIMELINE_BYTES) {
      showErrorToast(t('admin.playbacks.timeLineFileSizeError', { size: formatSizeInBytes(MAX_TIMELINE_BYTES) }));
      return;
    }
    setReading(true);
    let timeline: object;
    // Covers reading and parsing alone. The upload stands outside, so its failure is not reported
    // as a wrong format.
    try {
      timeline = JSON.parse(await file.text());
    } catch {
      showErrorToast(t('admin.playbacks.timeLineWrongFormat'));
      return;
    } finally {
      // Runs after the return in the catch as well, so a malformed file does not leave the buttons
      // locked.
      setReading(false);
    }
    await editor.uploadTimeLine(timeline);
  };

  const input = (
    <input
      ref={element}
      id="timeline-input"
      type="file"
      accept="application/json, .json"
      hidden
      onChange={({ target }) => {
        // The file must be taken out before the value is cleared, because clearing empties the
        // input's list. A list without files gives undefined, and nothing is read.
        const [file] = target.files ?? [];
        // Browsers report no change when the same file is picked twice. Clearing the value lets a
        // person correct a file and choose it again.
        target.value = '';
        if (file) void read(file);
      }}
    />
  );
  // The assertion holds as long as the caller has drawn the input, since the ref is filled on
  // mount.
  return { input, isReading, choose: () => element.current!.click() };
}
