/*
 * Lets the person choose a screen, a window or a region of a screen, with or without sound, and
 * starts sharing it. The kind decides which list useSources asks the host for; kind, source and
 * sound together are handed to applyChoiceToCapture at each change, so the capture knows the
 * choice before Start is pressed. Start calls enable on screenTrackSharing, and only its callback
 * closes the dialog and tells the parent. Cancelling also takes back a start under way, while a
 * change of room just closes the dialog.
 */
import AppWindow from 'lucide-react/icons/app-window';
import Monitor from 'lucide-react/icons/monitor';
import SquareDashed from 'lucide-react/icons/square-dashed';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useLayoutEffect, useMemo, useState } from 'react';
import { type CaptureSource, ScreensharingKind } from '#bridge/types.ts';
import { useObserved } from '#hooks/useObserved.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { logger } from '#modules/Telemetry/logger.ts';
import { isMacOS } from '#shared/clientInfo.ts';
import { applyChoiceToCapture } from '#modules/Sharing/desktopCapture.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { Checkbox } from '#ui-kit/components/Checkbox.tsx';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { showWarningToast } from '#ui-kit/toasts.tsx';
import { ScreenSources } from './ScreenSources.tsx';
import styles from './ScreensharingDialog.module.css';

/**
 * The buttons stand in this order. The texts are translation keys, kept as literals by the const
 * assertion.
 */
const kinds = [
  { id: ScreensharingKind.Screen, text: 'room.demo.desktop.screens', icon: Monitor },
  { id: ScreensharingKind.Window, text: 'room.demo.desktop.windows', icon: AppWindow },
  { id: ScreensharingKind.Region, text: 'room.demo.desktop.region', icon: SquareDashed },
] as const;

interface ScreensharingDialogProps {
  /** After the others have begun to see it. */
  onScreensharingStart(kind: ScreensharingKind): void;
}

/** Where the person chooses what of their desktop the others are to see. */
export const ScreensharingDialog = observer(({ onScreensharingStart }: ScreensharingDialogProps) => {
  const { t } = useTranslation();
  const stores = useStores();
  const { participantStore, roomStore, uiStore } = stores;
  const { screenTrackSharing } = participantStore;
  const { isBusy } = screenTrackSharing;

  const [kind, setKind] = useState<ScreensharingKind>(ScreensharingKind.Screen);
  // Null until a source is picked, and Start stays disabled as long as it is.
  const [sourceId, setSourceId] = useState<string | null>(null);
  const [withSound, setWithSound] = useState(false);
  const sources = useSources(kind);

  // Reads the store when it runs and is no dependency, so full screen is left once, on opening,
  // and not each time the store changes.
  const leaveFullScreen = useEffectEvent(() => {
    if (uiStore.isPageFullScreen) void uiStore.exitPageFullscreen();
  });
  useEffect(() => leaveFullScreen(), []);
  // What applyChoiceToCapture returns becomes the cleanup of the effect: React calls it before the
  // next choice is applied and when the dialog goes.
  useEffect(() => applyChoiceToCapture({ sourceId, kind, withSound }, stores), [sourceId, kind, withSound, stores]);

  // The selected mark is only the starting point and must agree with the initial value of kind. It
  // does not follow later clicks, so the options are rebuilt only when the translation changes.
  const options = useMemo(
    () =>
      kinds.map(({ id, text, icon }) => ({
        id,
        text: t(text),
        icon: <Icon of={icon} />,
        selected: id === ScreensharingKind.Screen,
      })),
    [t],
  );

  const close = () => uiStore.setIsDesktopAppScreensharingDialogOpen(false);
  // In another room others would see what is chosen here.
  useObserved(() => roomStore.id, close);
  const cancel = () => {
    close();
    void screenTrackSharing.cancel();
  };
  // The callback uses the kind and the sound of the render in which Start was pressed, but reads
  // audioTrack at the moment it runs, when it can tell whether sound came along.
  const start = () =>
    void screenTrackSharing.enable(kind, () => {
      close();
      onScreensharingStart(kind);
      // Some systems share the picture alone, without a word.
      if (withSound && !screenTrackSharing.audioTrack) showWarningToast(t('room.demo.desktop.withoutSound'));
    });

  return (
    <Dialog title={t('room.demo.screenSharing')} onClose={cancel} contentClassName={styles.dialog}>
      <ButtonSelect
        className={styles.kinds}
        variant="space-equal"
        size="medium"
        options={options}
        onChange={({ id }) => {
          setKind(id);
          // An id from one list means nothing in another, so Start is disabled again. This also
          // happens between screens and regions, though both list screens.
          setSourceId(null);
        }}
      />
      <Divider margin={16} />
      <ScreenSources
        sources={sources}
        selectedId={sourceId}
        hint={kind === ScreensharingKind.Region ? t('room.demo.desktop.regionHint') : undefined}
        onSelect={setSourceId}
      />
      <div className={styles.footer}>
        {!isMacOS && (
          <Checkbox
            id="with-audio"
            label={t('room.demo.desktop.withSound')}
            checked={withSound}
            onChange={({ target }) => setWithSound(target.checked)}
          />
        )}
        <div className={styles.buttons}>
          <IconButton id="cancelScreensharing" size="large" text={t('room.demo.desktop.cancel')} onClick={cancel} />
          <IconButton
            id="startScreensharing"
            size="large"
            variant="primary"
            text={t(kind === ScreensharingKind.Region ? 'room.demo.desktop.startRegion' : 'room.demo.desktop.start')}
            loading={isBusy}
            disabled={!sourceId || isBusy}
            onClick={start}
          />
        </div>
      </div>
    </Dialog>
  );
});

/** A region is marked on a screen. */
function useSources(kind: ScreensharingKind): readonly CaptureSource[] {
  const [sources, setSources] = useState<readonly CaptureSource[]>([]);
  // Screens and regions both give 'screen' here. A switch between them still loads the list again,
  // because the effect depends on kind too.
  const type = kind === ScreensharingKind.Window ? 'window' : 'screen';
  // The pictures of the kind before go before the next click, however busy the page is.
  useLayoutEffect(() => {
    // Belongs to one request. If the person goes from windows to screens before the windows have
    // come, the cleanup sets the flag of the first request to false, and its late answer cannot
    // replace the screens.
    let isWanted = true;
    // Without the desktop host the whole chain is skipped and the list stays empty.
    void globalThis.desktopApi
      ?.getScreenSources({ types: [type], thumbnailSize: { width: 640, height: 480 } })
      .catch((error: unknown) => {
        // A failure is logged and becomes an empty list, so the dialog stays usable and another
        // kind can be tried.
        logger.error('Failed to list what can be shared', { case: 'ScreensharingDialog', kind, error });
        return [];
      })
      .then((found) => isWanted && setSources(found));
    return () => {
      isWanted = false;
      // A click on one would choose what is not shown any more.
      setSources([]);
    };
  }, [type, kind]);
  return sources;
}
