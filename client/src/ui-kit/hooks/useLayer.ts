import { useEffect, useEffectEvent } from 'react';
import { ZIndex } from '../constants.ts';

interface LayerOptions {
  /** Without it the layer takes no keys, and keeps them from those below it. */
  close?(): void;
  /** Of a menu: no toast may cover it. */
  menuZIndex?: number;
}

/** For what lies over the page: Escape closes what was opened last, wherever the focus is. */
export function useLayer(isOpen: boolean, { close, menuZIndex }: LayerOptions = {}) {
  const closeNow = useEffectEvent(() => close?.());
  useEffect(() => {
    if (!isOpen) return;
    const layer = { menuZIndex };
    const onKey = ({ key }: KeyboardEvent) => {
      if (key === 'Escape' && layers.at(-1) === layer) closeNow();
    };
    layers.push(layer);
    placeToasts();
    document.addEventListener('keydown', onKey);
    return () => {
      document.removeEventListener('keydown', onKey);
      layers.splice(layers.indexOf(layer), 1);
      placeToasts();
    };
  }, [isOpen, menuZIndex]);
}

/** The uppermost is the last. */
const layers: Pick<LayerOptions, 'menuZIndex'>[] = [];

/** Over everything, or right under the menu that was opened last. */
function placeToasts() {
  const menuZIndex = layers.at(-1)?.menuZIndex;
  document.documentElement.style.setProperty('--toasts', String(menuZIndex ? menuZIndex - 1 : ZIndex.MAX));
}
