/*
 * Draws nothing itself: it looks up the poll's container by its id and writes classes, distances
 * and a z-index straight onto it. What it writes follows from the device, the orientation and
 * whether the room's bars are on the screen. When one of these changes, the cleanup takes the old
 * placing off before the effect puts on the new one.
 */
import { observer } from 'mobx-react-lite';
import { useLayoutEffect } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { LayoutSize, ZIndex } from '#ui-kit/constants.ts';
import styles from './ChatPoolReposition.module.css';

/**
 * The padding counts twice, once above the bar and once below it.
 */
const MOBILE_BAR = LayoutSize.MOBILE_NAVBAR_HEIGHT + 2 * LayoutSize.MOBILE_NAVBAR_PADDING;
const DESKTOP_BAR = LayoutSize.CONTROLPANEL_HEIGHT_960;

/** Places the poll that the chat draws at the end of the page: beside the tiles, clear of the room's bars. */
export const ChatPoolReposition = observer(() => {
  const { roomStore, uiStore } = useStores();
  const { isLandscape, isRoomFullScreenControlsVisible } = uiStore;
  const { isMobileDevice } = deviceDetector;
  const areBarsHidden = roomStore.isSlotFullScreenOpened && !isRoomFullScreenControlsVisible;
  // Worked out before the effect, so that the effect depends on the resulting number and not on
  // the flags behind it.
  const desktopBottom = LayoutSize.GRID_PADDING + (areBarsHidden ? 0 : DESKTOP_BAR);

  useLayoutEffect(() => {
    const container = document.getElementById('poll-container');
    // Without a container nothing is touched, and there is nothing to undo.
    if (!container) return;
    const place = isMobileDevice
      ? { left: 0, right: 0, top: isLandscape ? 0 : MOBILE_BAR, bottom: MOBILE_BAR }
      : { left: LayoutSize.GRID_PADDING, bottom: desktopBottom };
    const classes = [
      styles.container,
      isMobileDevice ? styles.mobile : styles.desktop,
      isLandscape && styles.landscape,
    ];
    // Leaves out the false of an unfulfilled condition, which classList.add would otherwise turn
    // into a class called "false".
    const added = classes.filter((name) => typeof name === 'string');

    container.classList.add(...added);
    container.style.zIndex = String(ZIndex.DIALOG - 1);
    for (const [side, distance] of Object.entries(place)) container.style.setProperty(side, `${distance}px`);
    container.style.setProperty('--poll-bottom', `${place.bottom}px`);
    // Dropping the whole style attribute takes away the sides, the z-index and the custom property
    // in one go, so no distance of the former placing stays behind.
    return () => {
      container.classList.remove(...added);
      container.removeAttribute('style');
    };
  }, [isMobileDevice, isLandscape, desktopBottom]);

  return null;
});
