import { reaction } from 'mobx';
import { useCallback, useEffect, useRef, useState } from 'react';
import type { Slot } from '#modules/Grid/Slot.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { useTimeout } from '#ui-kit/hooks/useTimer.ts';

const AUTO_HIDE_MS = 3000;
const TRANSITION_MS = 200;

/**
 * Whether the zoom buttons of a tile are seen: for a while after the mouse moved in the zone, a finger touched it or the
 * picture was magnified. Without a mouse they come only while there is something to take back. For components that observe.
 */
export function useHoverVisibility(slot: Slot, interactionZone: HTMLElement | null) {
  const { demoSlotZoom } = useStores().roomStore.grid.slots;
  const [look, setLook] = useState<'hidden' | 'collapsed' | 'expanded'>('hidden');
  const panelRef = useRef<HTMLDivElement>(null);
  const isVisible = look !== 'hidden' && (!deviceDetector.isMobileDevice || demoSlotZoom.isZoomed(slot));

  const disappear = useCallback(() => setLook('hidden'), []);
  const [startFade, stopFade] = useTimeout(disappear, TRANSITION_MS);
  const hide = useCallback(() => {
    // The row of buttons closes before it goes.
    setLook((current) => (current === 'expanded' ? 'collapsed' : 'hidden'));
    startFade();
  }, [startFade]);
  const [startTimer] = useTimeout(hide, AUTO_HIDE_MS);

  const show = useCallback(() => {
    stopFade();
    setLook((current) => (current === 'hidden' ? 'collapsed' : current));
    startTimer();
  }, [stopFade, startTimer]);
  const expandPanel = useCallback(() => {
    setLook('expanded');
    show();
  }, [show]);
  const collapsePanel = useCallback(() => {
    setLook((current) => (current === 'expanded' ? 'collapsed' : current));
    startTimer();
  }, [startTimer]);

  useEffect(
    () => reaction(() => demoSlotZoom.getState(slot).scale, show, { name: 'Zoom buttons', fireImmediately: true }),
    [demoSlotZoom, slot, show],
  );

  useEffect(() => {
    if (!interactionZone) return;
    const listening = new AbortController();
    for (const sign of ['mouseenter', 'mousemove', 'pointerdown']) {
      interactionZone.addEventListener(sign, show, { signal: listening.signal });
    }
    return () => listening.abort();
  }, [interactionZone, show]);

  useEffect(() => {
    if (!isVisible) return;
    const collapseFromOutside = ({ target }: PointerEvent) => {
      if (!panelRef.current?.contains(target as Node)) collapsePanel();
    };
    document.addEventListener('pointerdown', collapseFromOutside, { capture: true });
    return () => document.removeEventListener('pointerdown', collapseFromOutside, { capture: true });
  }, [isVisible, collapsePanel]);

  return { isVisible, isExpanded: look === 'expanded', panelRef, expandPanel, collapsePanel };
}
