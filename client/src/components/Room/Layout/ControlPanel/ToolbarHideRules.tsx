import type { ReactNode } from 'react';
import styles from './ControlPanel.module.css';
import { getToolbarHideRules, type MovingControl } from './getToolbarHideRules.ts';

/**
 * A place in the bar or in its menu. It has no box of its own: what stands in it is laid out by the toolbar, and a control
 * that decides to stay away leaves no gap.
 */
export const ToolbarPlace = ({ of, children }: { of: MovingControl | StayingControl; children: ReactNode }) => (
  <div data-control={of} className={styles.place}>
    {children}
  </div>
);

type StayingControl = 'leave' | 'camera' | 'microphone' | 'more';

interface ToolbarHideRulesProps {
  /** The id of the toolbar. Bar and menu hold the same controls, and each hides what the other one shows. */
  toolbarId: string;
  isMenu?: boolean;
  isGuestInWebinar: boolean;
}

/** Hides in a toolbar what the window's width leaves no room for. */
export const ToolbarHideRules = ({ toolbarId, isMenu = false, isGuestInWebinar }: ToolbarHideRulesProps) => {
  const rules = getToolbarHideRules(!isMenu, isGuestInWebinar).map(({ control, media }) => {
    const hidden = `#${toolbarId} > [data-control='${control}'] { display: none }`;
    // The button of the menu comes with the first control that is to be found there, or in older browsers always.
    const menuButton = `
      #${toolbarId}:has(> [data-control='${control}'] > *) > [data-control='more'] { display: contents }
      @supports not selector(:has(a)) { #${toolbarId} > [data-control='more'] { display: contents } }`;
    return `@media ${media} { ${hidden} ${isMenu ? '' : menuButton} }`;
  });
  return <style>{[`#${toolbarId} > [data-control='more'] { display: none }`, ...rules].join('\n')}</style>;
};
