/*
 * Renders tooltip specimens: one button for each listed placement, one tooltip held open by a
 * prop, and one whose content can be entered with the pointer. There is no state here.
 */
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import type { Placement } from '#ui-kit/tooltipPosition.ts';
import { Specimen } from '../Specimen.tsx';

/**
 * The type rejects a misspelt placement. Each name is also the button's text and its React key, so
 * it must not be repeated.
 */
const placements: Placement[] = [
  'top',
  'bottom',
  'left',
  'right',
  'top-start',
  'top-end',
  'bottom-start',
  'bottom-end',
];

/**
 * The interactive title holds a link, which can be followed only if the tooltip stays while the
 * pointer moves onto it.
 */
const Tooltips = () => (
  <>
    <Specimen of="Shown after half a second of rest">
      {placements.map((placement) => (
        <IconButton key={placement} text={placement} tooltip="Copy the link" tooltipProps={{ placement }} />
      ))}
    </Specimen>
    <Specimen of="Open, also on a phone">
      <Tooltip title="Only you see this" placement="right" isOpen showOnMobile>
        <FigmaTypography>Your notes</FigmaTypography>
      </Tooltip>
    </Specimen>
    <Specimen of="Interactive">
      <Tooltip
        title={
          <>
            Select me, or <a href="#Tooltips">follow me</a>
          </>
        }
        isInteractive
      >
        <FigmaTypography>Rest here, then move onto the tooltip</FigmaTypography>
      </Tooltip>
    </Specimen>
  </>
);

export default Tooltips;
