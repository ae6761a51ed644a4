/** The controls that narrow windows move out of the bar. */
export type MovingControl = 'gridView' | 'polls' | 'announcements' | 'users' | 'demo' | 'settings' | 'chat';

/** The widest window in pixels whose bar has no room for the control; null where it always stays in the bar. */
const widths: Record<MovingControl, { others: number | null; webinarGuest: number | null }> = {
  gridView: { others: 740, webinarGuest: 568 },
  polls: { others: 740, webinarGuest: 568 },
  announcements: { others: 680, webinarGuest: 680 },
  users: { others: 630, webinarGuest: 630 },
  demo: { others: 567, webinarGuest: 567 },
  settings: { others: null, webinarGuest: 567 },
  chat: { others: 460, webinarGuest: null },
};

export interface ToolbarHideRule {
  control: MovingControl;
  /** Hidden while this media query matches. */
  media: string;
}

/** What the bar hides (`isMaxWidth`), or what the menu hides because the bar still shows it. */
export function getToolbarHideRules(isMaxWidth: boolean, isGuestInWebinar: boolean): ToolbarHideRule[] {
  return (Object.keys(widths) as MovingControl[]).flatMap((control) => {
    const width = widths[control][isGuestInWebinar ? 'webinarGuest' : 'others'];
    if (width === null) return isMaxWidth ? [] : { control, media: 'all' };
    return { control, media: isMaxWidth ? `(max-width: ${width}px)` : `(min-width: ${width + 1}px)` };
  });
}
