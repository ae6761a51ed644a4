/*
 * Shows a button that marks the playback editor as working on a new playback. The editor is asked
 * of its holder only at the click, so drawing the button doesn't depend on it. What is then shown
 * is up to whoever watches that editor.
 */
import Plus from 'lucide-react/icons/plus';
import { useTranslation } from '#locales/useTranslation.ts';
import { playbackEditorHolder } from '#modules/Event/playbackHolders.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';

export const CreatePlaybackButton = () => {
  const { t } = useTranslation();
  return (
    <IconButton
      id="create-playback-webinar"
      variant="primary"
      size="large"
      icon={<Icon of={Plus} />}
      text={t('admin.playbacks.playbackCreate')}
      hideTextBreakPoint={MediaQuery.WIDTH_640}
      onClick={() => playbackEditorHolder.getInstance().setIsNew(true)}
      data-stats="ui_space_create_playback_webinar"
    />
  );
};
