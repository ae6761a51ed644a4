import { useEffect, useMemo } from 'react';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { SurfaceInput } from '#modules/RemoteControl/SurfaceInput.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';

/**
 * Sends pointer and keyboard over a tile to the computer that it shows. Answers a `ref` for the element that lies over
 * the picture.
 */
export function useRemoteControlInput(root: HTMLElement | null) {
  const actions = useRemoteControlActions();

  useEffect(() => {
    if (!root) return;
    // The right button is for the other computer's menu.
    const suppress = (event: Event) => event.preventDefault();
    root.addEventListener('contextmenu', suppress);
    return () => root.removeEventListener('contextmenu', suppress);
  }, [root]);

  return useMemo(() => {
    const input = new SurfaceInput({
      send: (event) => actions.remoteControlSession?.postEvent(event),
      getVideo: () => root?.querySelector('video'),
      isMobile: deviceDetector.isMobileDevice,
    });
    return (surface: HTMLElement | null) => (surface ? input.listen(surface) : undefined);
  }, [actions, root]);
}
