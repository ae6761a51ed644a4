import type { ReactNode } from 'react';
import { deviceDetector } from '#shared/deviceDetector.ts';
import animations from '../animations.module.css';
import { usePresence } from '../hooks/usePresence.ts';

/** Shows its children or not; on phones and tablets they come in from the right and leave to the left. */
export const WithCSSTransition = ({ inValue, children }: { inValue: boolean; children: ReactNode }) => {
  const { isMobileDevice } = deviceDetector;
  const presence = usePresence(inValue, isMobileDevice ? 500 : 0);
  if (!isMobileDevice) return inValue && children;
  return (
    presence && (
      <div className={`${animations.animated} ${presence === 'in' ? animations.fadeInRight : animations.fadeOutLeft}`}>
        {children}
      </div>
    )
  );
};
