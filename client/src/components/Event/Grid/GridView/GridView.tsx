import { observer } from 'mobx-react-lite';
import { type ComponentProps, useEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { ZIndex } from '#ui-kit/constants.ts';
import { Controls } from './Controls/Controls.tsx';
import { useSlotControls } from './Controls/useSlotControls.ts';
import { EventVideoPlayer, VIDEO_PLAYER_ID } from './EventVideoPlayer/EventVideoPlayer.tsx';
import styles from './GridView.module.css';

/** The frame around the video, which can fill the page. */
export const GridView = observer((props: ComponentProps<'div'>) => {
  const { eventStore, uiStore } = useStores();
  const { isSlotFullScreen, mediaUrl } = eventStore;
  const { toggleSlotControls, isSlotControlsVisible } = useSlotControls();
  usePictureInPicture();
  useEffect(
    () => () => {
      // The bars of the next page must not stay away.
      if (eventStore.isSlotFullScreen) eventStore.setIsSlotFullScreen(false);
    },
    [eventStore],
  );

  if (!mediaUrl) return null;
  return (
    <div
      {...props}
      data-testid="room-info"
      className={`${styles.root} ${isSlotFullScreen ? styles.fullScreen : ''}`}
      style={isSlotFullScreen ? { zIndex: ZIndex.PEER_TRUE_FULLSCREEN } : undefined}
    >
      {/* oxlint-disable-next-line jsx-a11y/click-events-have-key-events, jsx-a11y/no-static-element-interactions -- keys reach the hidden controls too */}
      <div className={styles.frame} onClick={uiStore.isCompact ? toggleSlotControls : undefined}>
        <EventVideoPlayer />
        <Controls isVisible={isSlotControlsVisible} />
      </div>
    </div>
  );
});

function usePictureInPicture() {
  const { mediaUrl, pictureInPicture } = useStores().eventStore;
  // The element outlasts a renewal of its address, and so must the small window.
  const hasVideo = Boolean(mediaUrl);
  useEffect(() => {
    if (hasVideo) pictureInPicture.init(document.getElementById(VIDEO_PLAYER_ID) as HTMLVideoElement | null);
    return () => pictureInPicture.dispose();
  }, [hasVideo, pictureInPicture]);
}
