import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { hotkeysManager } from '#modules/Hotkeys/HotkeysManager.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { useGridSlot } from '../../../useGridSlot.ts';
import { RemoteDrawingLayer } from './RemoteDrawingLayer.tsx';
import styles from './RemoteSurface.module.css';
import { useRemoteControlInput } from './useRemoteControlInput.ts';

interface RemoteSurfaceProps {
  /** Of the tile. */
  root: HTMLElement | null;
  /** This participant controls the computer that the tile shows. */
  isSlotRemoteControlled: boolean;
  /** This participant draws on what the tile shows. */
  isSlotRemoteDrawed: boolean;
  onDoubleClick(): void;
}

/** Lies over another's screen in place of the tile's controls while this participant works on it. */
export const RemoteSurface = observer(
  ({ root, isSlotRemoteControlled, isSlotRemoteDrawed, onDoubleClick }: RemoteSurfaceProps) => {
    const { remoteDrawing } = useStores().roomStore;
    useWholeScreenForControl(isSlotRemoteControlled);
    usePictureWithoutButton(root);
    const isDrawing = isSlotRemoteDrawed && ['pencil', 'eraser'].includes(remoteDrawing.activeTool);
    const isPointing = !isSlotRemoteDrawed || remoteDrawing.activeTool === 'pointer';

    return (
      // oxlint-disable-next-line jsx-a11y/no-static-element-interactions -- a shortcut for the full-screen button in the header
      <div
        data-testid="remote-surface"
        className={`${styles.surface} ${isDrawing ? styles.drawing : ''}`}
        onDoubleClick={isDrawing ? undefined : onDoubleClick}
      >
        {isSlotRemoteControlled && isPointing && <RemoteControlInput root={root} />}
        {isDrawing && <RemoteDrawingLayer root={root} />}
      </div>
    );
  },
);

const RemoteControlInput = ({ root }: Pick<RemoteSurfaceProps, 'root'>) => (
  <div
    ref={useRemoteControlInput(root)}
    data-testid="remote-control-input"
    role="application"
    tabIndex={-1}
    className={styles.input}
  />
);

/** No shortcut of this page may act on what is meant for the other computer. */
function useWholeScreenForControl(isControlled: boolean) {
  const { fullScreen } = useStores().roomStore.grid.slots;
  const { slotId } = useGridSlot().slot;
  useEffect(() => {
    if (!isControlled) return;
    fullScreen.open(slotId);
    hotkeysManager.disableHotkeys();
    return () => {
      fullScreen.close();
      hotkeysManager.enableHotkeys();
    };
  }, [isControlled, fullScreen, slotId]);
}

/** Some browsers lay a button for a small window over each video, and a stroke or click that begins there is lost. */
function usePictureWithoutButton(root: HTMLElement | null) {
  useEffect(() => {
    if (!root) return;
    let video: HTMLVideoElement | null = null;
    const takeFrom = (next: HTMLVideoElement | null) => {
      if (next === video) return;
      // Another tile may use the element next.
      if (video) setSmallWindowOffered(video, true);
      if (next) setSmallWindowOffered(next, false);
      video = next;
    };
    const follow = () => takeFrom(root.querySelector('video'));
    // On its way down to the element, which may be another one any time.
    root.addEventListener('loadedmetadata', follow, true);
    follow();
    return () => {
      root.removeEventListener('loadedmetadata', follow, true);
      takeFrom(null);
    };
  }, [root]);
}

function setSmallWindowOffered(video: HTMLVideoElement, isOffered: boolean) {
  video.toggleAttribute('disablepictureinpicture', !isOffered);
  // Firefox looks at the attribute only then.
  video.dispatchEvent(new Event('durationchange'));
}
