/*
 * Lets an editor watch, download, delete or replace the video of an autowebinar. A video comes
 * either from a file, chosen through a hidden input and passed to useVideoUpload, or from a room's
 * record, picked in a dialog and given to the editor by id. The editor store holds the address,
 * the source and the progress, and the section redraws from them. Watching and downloading both
 * ask getFreshUrl for the address at the moment of the click, so neither relies on the one known
 * when the section was drawn.
 */
import Download from 'lucide-react/icons/download';
import { observer } from 'mobx-react-lite';
import { useRef, useState } from 'react';
import { useFeatureFlag } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { downloadOnDesktop } from '#modules/DesktopApp/downloadOnDesktop.ts';
import { isMediaUrlExpired } from '#modules/Event/mediaUrlExpiry.ts';
import { roomRecordsStoreHolder } from '#modules/Record/roomRecordsStoreHolder.ts';
import { FigmaTypography, FigmaTypographyBR } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { RoomRecordsDialog } from '../../../Dialogs/RoomRecordsDialog/RoomRecordsDialog.tsx';
import { KinescopePlayer } from '../../../KinescopePlayer/KinescopePlayer.tsx';
import { usePlaybackEditor } from '../editorContext.ts';
import { DeleteButton } from './DeleteButton.tsx';
import styles from './PlaybackContent.module.css';
import { PlaybackVideoPlayer } from './PlaybackVideoPlayer.tsx';
import { useVideoUpload } from './useVideoUpload.ts';

/** The video of the autowebinar: a file, or the record of a room. */
export const PlaybackVideo = observer(() => {
  const { t } = useTranslation();
  const editor = usePlaybackEditor();
  // Takes away the choice of a record as a replacement for an existing video; where there is no
  // video yet, the choice remains.
  const isRecordFixed = useFeatureFlag('kinescopeHLS');
  // The dialog is mounted just while this is true, so each opening starts it afresh.
  const [isRecordPickerOpen, setRecordPickerOpen] = useState(false);
  const input = useRef<HTMLInputElement>(null);
  const upload = useVideoUpload(editor);
  const { hasPlaybackContent, videoUrl, videoSource, uploadProgress } = editor;
  // Compared with null because 0 is a real state: the upload has begun. A first upload at 0
  // already shows the player with its progress, though there is no content yet. When a kinescope
  // video is being replaced, the same flag swaps its player for the one that takes the progress.
  const isUploading = uploadProgress !== null;
  // An upload locks the buttons even when the editor does not call itself busy.
  const isBusy = editor.isBusy || isUploading;

  /**
   * An editor may stay open for longer than the address of its video holds. A new one is taken whatever end it names:
   * the computer's clock may be ahead.
   */
  const getFreshUrl = async () => (isMediaUrlExpired(editor.videoUrl) ? editor.fetchVideoUrl() : editor.videoUrl);
  // The input is drawn below both layouts, so the ref is filled whether or not there is a video.
  const chooseFile = () => input.current!.click();
  const chooseRecord = () => setRecordPickerOpen(true);
  return (
    <section className={styles.section}>
      <FigmaTypography size="h3" as="h2">
        {t('common.video')}
      </FigmaTypography>
      {hasPlaybackContent || isUploading ? (
        <>
          {videoUrl && videoSource === 'kinescope' && !isUploading ? (
            <KinescopePlayer iframeOnly url={videoUrl} place="autowebinar-editor" />
          ) : (
            // Another video begins anew. Its address may come after the click on its picture.
            <PlaybackVideoPlayer
              key={editor.playback?.assetId}
              url={videoUrl}
              uploadProgress={uploadProgress}
              onOpen={getFreshUrl}
            />
          )}
          <div className={styles.buttons}>
            <DownloadButton getUrl={getFreshUrl} disabled={isBusy || !videoUrl || videoSource === 'kinescope'} />
            <DeleteButton
              id="delete-video"
              disabled={isBusy}
              title={t('admin.playbacks.videoDeleteTitle')}
              body={t('admin.playbacks.videoDeleteWarn')}
              onDelete={() => editor.deleteVideo()}
            />
            <IconButton
              id="upload-replace-video"
              text={t('events.uploadAndReplaceVideo')}
              disabled={isBusy}
              onClick={chooseFile}
            />
            {!isRecordFixed && (
              <IconButton
                id="choose-replace-video"
                text={t('events.chooseAndReplaceVideo')}
                disabled={isBusy}
                onClick={chooseRecord}
              />
            )}
          </div>
        </>
      ) : (
        <div className={styles.nothing}>
          <FigmaTypographyBR text={t('events.noVideo')} />
          <div className={styles.buttons}>
            <IconButton
              id="upload-video"
              variant="primary"
              text={t('events.uploadVideo')}
              disabled={isBusy}
              onClick={chooseFile}
            />
            <IconButton id="choose-video" text={t('events.chooseVideo')} disabled={isBusy} onClick={chooseRecord} />
          </div>
        </div>
      )}
      <input
        ref={input}
        id="file-input"
        type="file"
        accept="video/*"
        hidden
        onChange={({ target }) => {
          // Read before the value is cleared, since clearing would empty the list. The list may
          // hold no file, and then no upload starts.
          const [file] = target.files ?? [];
          // The same file may be chosen again.
          target.value = '';
          if (file) void upload(file);
        }}
      />
      {isRecordPickerOpen && (
        <RoomRecordsDialog
          cloudRecords={roomRecordsStoreHolder.getInstance()}
          title={t('records.recordSelectTitle')}
          isRecordSelector
          isRecordReplaceDialog={hasPlaybackContent}
          noUrlUpdateOnRecordSelect
          onSelectRecord={(id) => void editor.updatePlaybackVideoFromRecord(id)}
          onClose={() => setRecordPickerOpen(false)}
        />
      )}
    </section>
  );
});

/** Only the desktop application saves videos. */
const DownloadButton = ({ getUrl, disabled }: { getUrl(): Promise<string | null>; disabled: boolean }) => {
  // The button gets a function instead of an address because the address may end between drawing
  // and clicking. An ended address does not disable the button; it is renewed on the click.
  const { t } = useTranslation();
  // Absent in an ordinary browser, where the button is drawn but disabled.
  const { desktopApi } = globalThis;
  const download = async () => {
    // Null means that no valid address could be had, and the download then ends without saving
    // anything. Waiting here first also keeps an ended address from being handed to the desktop
    // application.
    const url = await getUrl();
    if (url && desktopApi) await downloadOnDesktop(desktopApi, url);
  };
  return (
    <IconButton
      id="download-video"
      icon={<Icon of={Download} />}
      aria-label={t('common.download2')}
      disabled={disabled || !desktopApi}
      onClick={() => void download()}
    />
  );
};
