/*
 * Keeps one ReactionsAnimator subscribed while the component is mounted. It takes the theme's
 * avatar colours once, at mounting.
 */
import { useEffect, useEffectEvent } from 'react';
import { useTheme } from '#ui-kit/AppliedTheme.tsx';
import { ReactionsAnimator } from './ReactionsAnimator.ts';

export function useReactionsAnimator() {
  const { avatarColors } = useTheme();
  const create = useEffectEvent(() => new ReactionsAnimator(avatarColors));
  useEffect(() => {
    const animator = create();
    return () => animator.dispose();
  }, []);
}
