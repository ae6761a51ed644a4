/*
 * Draws the bar at the foot of the editor, with the way out and the last save on one side and
 * preview and publishing on the other. Which buttons are there follows from two facts in the
 * store: whether the playback is published and whether it has content. Publishing, unpublishing
 * and removing each go through a confirmation first, and the store is called only from its accept
 * callback. Removal alone leads on to another page.
 */
import Info from 'lucide-react/icons/info';
import Play from 'lucide-react/icons/play';
import { observer } from 'mobx-react-lite';
import { Link, useNavigate } from 'react-router';
import { useTranslation } from '#locales/useTranslation.ts';
import { useConfirmation } from '#ui-kit/components/ConfirmDialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { usePlaybackEditor } from './editorContext.ts';
import styles from './PlaybackEditor.module.css';

/** Leaves the editor, and opens the autowebinar to its viewers or closes it. */
export const PlaybackEditorFooter = observer(() => {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const { getConfirmation } = useConfirmation();
  const editor = usePlaybackEditor();
  const { isPublished, lastSaveDate } = editor;
  // Needs a loaded playback; the editor draws the footer only when there is one.
  const { id, spaceId, name } = editor.playback!;
  const playbacksPage = `/space/${spaceId}/playbacks`;

  // The id was taken at render, while `editor.playback` is read anew after the wait, since leaving
  // may have emptied it. On an error the person stays in the editor. The list replaces the current
  // history entry, so that going back doesn't lead to the editor of a removed playback.
  const remove = async () => {
    const { error } = await editor.removePlayback(id);
    // Whoever has left the editor meanwhile stays where they are.
    if (!error && editor.playback) void navigate(playbacksPage, { replace: true });
  };
  // The name of the change is part of the translation keys: "publish" reads
  // `admin.playbacks.publish.confirmTitle` and `admin.playbacks.publish.confirmText`. A new kind
  // of change therefore needs both texts in the locales. Only a removal is shown as a warning.
  const ask = (change: 'publish' | 'unpublish' | 'remove', acceptText: string, onAccept: () => unknown) =>
    getConfirmation({
      type: change === 'remove' ? 'warn' : 'confirm',
      title: t(`admin.playbacks.${change}.confirmTitle`, { name }),
      body: t(`admin.playbacks.${change}.confirmText`),
      acceptText,
      declineText: t('common.cancel'),
      onAccept,
    });

  // A published playback offers no removal: it has to be unpublished first. Without content there
  // is neither preview nor publishing, only the hint to add some, but unpublishing doesn't depend
  // on content and stays within reach.
  return (
    <footer className={styles.footer}>
      <div className={styles.group}>
        <IconButton as={Link} id="exit-playback-edition" to={playbacksPage} text={t('admin.playbackEdit.exit')} />
        {isPublished ? (
          <IconButton
            id="un-publish"
            text={t('admin.playbackEdit.unPublish')}
            onClick={() => ask('unpublish', t('admin.playbackEdit.unPublish'), () => editor.unPublish())}
          />
        ) : (
          <IconButton
            id="remove"
            variant="red"
            text={t('admin.playbackEdit.remove')}
            onClick={() => ask('remove', t('common.delete'), remove)}
          />
        )}
        {lastSaveDate && (
          <FigmaTypography as="output" size="label-text-medium">
            {t('admin.playbackEdit.autoSave', { autoSaveTime: lastSaveDate })}
          </FigmaTypography>
        )}
      </div>
      <div className={styles.group}>
        {editor.hasPlaybackContent ? (
          <>
            <IconButton
              as={Link}
              id="playback-preview"
              to={`/space/${spaceId}/playback/${id}/preview`}
              icon={<Icon of={Play} />}
              text={t('common.preview')}
            />
            {!isPublished && (
              <IconButton
                id="publish-playback"
                variant="primary"
                text={t('admin.playbackEdit.publish')}
                onClick={() => ask('publish', t('admin.playbackEdit.publish'), () => editor.publish())}
              />
            )}
          </>
        ) : (
          <>
            <Icon of={Info} size={20} />
            {t('admin.playbackEdit.addContent')}
          </>
        )}
      </div>
    </footer>
  );
});
