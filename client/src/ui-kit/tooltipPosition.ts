export type Side = 'top' | 'bottom' | 'left' | 'right';
/** A side of the trigger and where along it the box stands; "auto" takes the side with the most room. */
export type Placement = Side | `${Side}-${'start' | 'end'}` | 'auto';

interface Box {
  left: number;
  top: number;
  width: number;
  height: number;
}

export interface PositionRules {
  placement: Placement;
  /** May move to the opposite side when there is no room. */
  flip: boolean;
  /** Stays inside the window even where that takes the box away from its trigger. */
  keepInsideViewport: boolean;
  /** Gets no higher than the room that the window leaves. */
  constrainVerticalHeight: boolean;
  /** Margin kept from the window's edges. */
  viewportPadding: number;
}

/** Between the trigger and the box; the arrow lies in it. */
const DISTANCE = 10;

const opposite = { top: 'bottom', bottom: 'top', left: 'right', right: 'left' } as const;

/** Where a tooltip's box stands in the window, at which side of its trigger, and where along that side its arrow points. */
export function positionTooltip(
  trigger: Box,
  box: Pick<Box, 'width' | 'height'>,
  viewport: Pick<Box, 'width' | 'height'>,
  rules: PositionRules,
) {
  const padding = rules.viewportPadding;
  const room: Record<Side, number> = {
    top: trigger.top - DISTANCE - padding,
    bottom: viewport.height - trigger.top - trigger.height - DISTANCE - padding,
    left: trigger.left - DISTANCE - padding,
    right: viewport.width - trigger.left - trigger.width - DISTANCE - padding,
  };

  const side = chooseSide(rules, room, box);
  const isVertical = side === 'top' || side === 'bottom';
  const align = rules.placement.split('-')[1];

  const availableHeight = Math.max(isVertical ? room[side] : viewport.height - 2 * padding, 0);
  const height = rules.constrainVerticalHeight ? Math.min(box.height, availableHeight) : box.height;

  const along = (start: number, length: number, size: number) =>
    align === 'start' ? start : align === 'end' ? start + length - size : start + (length - size) / 2;
  const beside = {
    top: trigger.top - DISTANCE - height,
    bottom: trigger.top + trigger.height + DISTANCE,
    left: trigger.left - DISTANCE - box.width,
    right: trigger.left + trigger.width + DISTANCE,
  }[side];

  let left = isVertical ? along(trigger.left, trigger.width, box.width) : beside;
  let top = isVertical ? beside : along(trigger.top, trigger.height, height);
  const insideLeft = within(left, padding, viewport.width - padding - box.width);
  const insideTop = within(top, padding, viewport.height - padding - height);
  if (rules.keepInsideViewport) {
    left = insideLeft;
    top = insideTop;
  } else if (isVertical) {
    // Along the trigger the box gives way to the window's edges, but it leaves the window together with its trigger.
    left = within(insideLeft, trigger.left - box.width, trigger.left + trigger.width);
  } else {
    top = within(insideTop, trigger.top - height, trigger.top + trigger.height);
  }

  const arrow = isVertical ? trigger.left + trigger.width / 2 - left : trigger.top + trigger.height / 2 - top;
  return { side, left, top, availableHeight, arrow };
}

function chooseSide(
  { placement, flip, constrainVerticalHeight }: PositionRules,
  room: Record<Side, number>,
  box: Pick<Box, 'width' | 'height'>,
): Side {
  if (placement === 'auto') return (Object.keys(room) as Side[]).reduce((a, b) => (room[b] > room[a] ? b : a));

  const wanted = placement.split('-')[0] as Side;
  const other = opposite[wanted];
  const needed = wanted === 'top' || wanted === 'bottom' ? box.height : box.width;
  if (!flip || room[wanted] >= needed) return wanted;
  if (room[other] >= needed) return other;
  // Neither side has the room. A box that can shrink stays where it was asked to be.
  return constrainVerticalHeight || room[wanted] >= room[other] ? wanted : other;
}

const within = (value: number, min: number, max: number) => Math.max(Math.min(value, max), min);
