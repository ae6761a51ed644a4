/*
 * Turns the window of the desktop application into the presenter's panel for as long as the
 * component is mounted. On mounting, usePanelMode tells the host who the participant is, asks it
 * for the panel and has FittedWindow fit the window; on unmounting it gives back the former size.
 * Which sub-panels are open is kept in uiStore: a click in the toolbar goes through
 * toggleSubPanel, and the new list comes back to the toolbar and to the boxes under it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { randomColor } from '#shared/names.ts';
import { colors } from '#ui-kit/palettes.ts';
import { BroadcastIndicator } from '../../../Room/Layout/Header/Record/BroadcastIndicator.tsx';
import { RecordingPanel } from '../../../Room/Layout/Header/Record/RecordingPanel.tsx';
import { createHostHook } from '../../../Room/notices/hostMessages.ts';
import { AnnotationsPanel } from './AnnotationsPanel.tsx';
import { FittedWindow } from './FittedWindow.ts';
import type { DrawSettings } from './OverlayTools.ts';
import { ParticipantsGridPanel } from './ParticipantsGridPanel.tsx';
import { ReactionsPanel } from './ReactionsPanel.tsx';
import styles from './ScreenSharingPanel.module.css';
import { ScreenSharingPanelToolbar } from './ScreenSharingPanelToolbar.tsx';
import { type SubPanel, toggleSubPanel } from './subPanels.ts';
import { UsersPanel } from './UsersPanel.tsx';

const useOverlayOpened = createHostHook<void>((listener) => globalThis.sketchApi?.onSketchMounted(listener));

/** All that a presenter needs, in a small window over the shared screen that the others don't see. */
export const ScreenSharingPanel = observer(() => {
  const { recordStore, roomStore, uiStore } = useStores();
  const [drawSettings, setDrawSettings] = useState(initialDrawSettings);
  const panel = useRef<HTMLDivElement>(null);
  const toolbar = useRef<HTMLDivElement>(null);
  // The initializer keeps one FittedWindow for all renders. It is given a function and not the
  // elements, since both refs are still null while the first render runs.
  const [fittedWindow] = useState(() => new FittedWindow(() => ({ panel: panel.current, toolbar: toolbar.current })));
  usePanelMode(fittedWindow);
  // Holds only while the panel is open: the cleanup in usePanelMode sets the flag back to false.
  useOverlayOpened(() => uiStore.setIsSketchReady(true));

  const opened = uiStore.desktopAppOpenedPanel;
  const isRecording = recordStore.cloudRoomRecorder.isActive;
  const isBroadcast = roomStore.recordBroadcast.isStarted;
  // These values decide which boxes stand under the toolbar, so a change in one of them calls for
  // another fit, after React has put the boxes in the page.
  useEffect(() => fittedWindow.fit(), [fittedWindow, opened, isRecording, isBroadcast]);

  // The updater form starts from the list the store holds at the click, not from the one of the
  // last render.
  const toggle = (name: SubPanel) => uiStore.setDesktopAppOpenedPanel((before) => toggleSubPanel(before, name));
  return (
    <div ref={panel} id="panel" className={styles.panel}>
      <ScreenSharingPanelToolbar ref={toolbar} currentPanels={opened} onOpenPanel={toggle} />
      {(isRecording || isBroadcast || opened.length > 0) && (
        <div className={styles.subPanels}>
          {(isRecording || isBroadcast) && (
            <div className={`${styles.box} ${styles.recording}`}>
              {isRecording && <RecordingPanel skipConfirmation isCentered />}
              <BroadcastIndicator />
            </div>
          )}
          {opened.includes('reactions') && <ReactionsPanel />}
          {opened.includes('annotations') && (
            <AnnotationsPanel
              drawSettings={drawSettings}
              setDrawSettings={(change) => setDrawSettings((settings) => ({ ...settings, ...change }))}
              onDrawPanelToggle={fittedWindow.fit}
            />
          )}
          {opened.includes('users') && <UsersPanel onCloseClick={() => toggle('users')} />}
          {opened.includes('grid') && <ParticipantsGridPanel />}
        </div>
      )}
    </div>
  );
});

/**
 * Made once when the module loads, so the random colour is the same whenever the panel is opened
 * again before a reload. What the presenter changes is in the component's state and goes with it.
 */
const initialDrawSettings: DrawSettings = { color: randomColor(), pencilSize: 16, opacity: 255, eraserSize: 16 };

/** Has the application turn its window into the panel, and back into what it was. */
function usePanelMode(fittedWindow: FittedWindow) {
  const { roomStore, uiStore } = useStores();
  const introduce = useEffectEvent(() => {
    const { myPeer } = roomStore;
    // The host gets empty strings, never undefined, when there is no own peer yet.
    globalThis.desktopApi?.setMyPeerInfo({ peerId: myPeer?.peerId ?? '', peerName: myPeer?.name ?? '' });
  });
  // Before the tools open the overlay, which takes the name of that moment.
  useLayoutEffect(() => introduce(), []);
  // The calls are made in this order, but none waits for the host to finish the one before. As an
  // effect event it is no dependency, so a new render does not enter the mode again.
  const enter = useEffectEvent(() => {
    const host = globalThis.desktopApi;
    void host?.openScreenSharingPanel();
    fittedWindow.fit();
    void host?.setMainWindowInCenter();
  });
  useEffect(() => {
    // The page fills the window; with the room hidden its own height says nothing any more.
    const before = { width: window.innerWidth, height: window.innerHeight };
    const app = document.querySelector<HTMLElement>('.App');
    enter();
    if (app) app.style.background = colors.secondary01;
    const stopWatching = fittedWindow.watchPopups();
    // Undoes what was done on entering. The size was measured before enter() ran, so a window of
    // 1280 by 720 gets 1280 by 720 back, whatever the panel measured in between.
    return () => {
      if (app) app.style.background = '';
      void globalThis.desktopApi?.closeScreenSharingPanel();
      uiStore.setIsSketchReady(false);
      void globalThis.desktopApi?.setMainWindowSize({ ...before, canResize: true });
      stopWatching();
    };
  }, [fittedWindow, uiStore]);
}
