/*
 * Shows the parts of the kit that inform: badges, avatars, icons with tooltips, descriptions and a
 * chart. The data is constant and lives at module level, and the section keeps no state, so
 * whatever opens or closes here does so inside the components. Lists of variants are mapped to one
 * sample each, with the variant's name as its text.
 */
import { Avatar } from '#ui-kit/components/Avatar.tsx';
import { Badge, type BadgeProps } from '#ui-kit/components/Badge.tsx';
import { Chart } from '#ui-kit/components/Chart.tsx';
import { Description } from '#ui-kit/components/Description.tsx';
import { Divider, VerticalDivider } from '#ui-kit/components/Divider.tsx';
import { HelpIconWithTooltip } from '#ui-kit/components/HelpIconWithTooltip.tsx';
import { InfoIconWithTooltip } from '#ui-kit/components/InfoIconWithTooltip.tsx';
import { NarrowTooltipButton } from '#ui-kit/components/NarrowTooltipButton.tsx';
import { Specimen } from '../Specimen.tsx';

/**
 * Typed through BadgeProps, so a variant that Badge no longer accepts fails to compile here. Each
 * name is also the React key and has to stay unique.
 */
const badges: BadgeProps['variant'][] = [
  'primary',
  'secondary',
  'secondaryGreen',
  'accent',
  'red',
  'yellow',
  'green',
  'purple',
];
/**
 * Without "as const" the entries would widen to string and would not fit a variant prop that
 * accepts only certain names.
 */
const notes = ['default', 'success', 'warning', 'clear'] as const;

/**
 * Labels and series are matched by index, so each list has seven entries. The labels name whole
 * minutes at every second point: index 2 is "1 min", which makes index 3 a minute and a half, and
 * null leaves its label blank. At no point does a later series rise above an earlier one (at index
 * 3 they are 7, 5 and 2), so the filled areas lie one within another.
 */
const pulse = {
  labels: ['0 min', null, '1 min', null, '2 min', null, '3 min'],
  series: [{ data: [2, 4, 6, 7, 7, 8, 8] }, { data: [2, 3, 6, 5, 6, 7, 6] }, { data: [0, 1, 2, 2, 4, 3, 1] }],
};

/**
 * Avatars come with a fixed size and with none, and one lacks a userName to show that case. The
 * box for isInContainer has containerType "size", which lets styles inside measure themselves
 * against it; such a box takes no height from its content, so its height must be given. One help
 * icon stands inside a label, where a click would normally reach the checkbox too.
 */
const Indicators = () => (
  <>
    <Specimen of="Badge">
      {badges.map((variant) => (
        <Badge key={variant} variant={variant}>
          {variant}
        </Badge>
      ))}
    </Specimen>
    <Specimen of="Avatar">
      <Avatar userName="Anna Ivanova" fixedSize avatarSize={32} style={{ fontSize: 14 }} />
      <Avatar userName="Boris" fixedSize avatarSize={70} style={{ fontSize: 24 }} />
      <Avatar fixedSize avatarSize={70} />
      <div style={{ display: 'flex', width: 300, height: 200, background: 'var(--zk-secondary01)' }}>
        <Avatar userName="anna maria ivanova" style={{ margin: 'auto' }} />
      </div>
      <div
        style={{ display: 'flex', width: 300, height: 169, containerType: 'size', background: 'var(--zk-secondary01)' }}
      >
        <Avatar userName="Chen Li" isInContainer style={{ margin: 'auto' }} />
      </div>
    </Specimen>
    <Specimen of="Icons that explain">
      <span>
        Text{' '}
        <HelpIconWithTooltip message="What this text means, at some length, so that the lines break in the middle" />
      </span>
      <label>
        <input type="checkbox" id="kit-explained-tick" /> Tick{' '}
        <HelpIconWithTooltip icon="questionOutline" message="Why" className="kit-why" />
      </label>
      <span>
        Text <InfoIconWithTooltip message="More" />
      </span>
      <NarrowTooltipButton id="kit-narrow" tooltip="A click opens this, another one closes it" />
      <VerticalDivider margin={8} />
      <NarrowTooltipButton byHover tooltip="Under the pointer" />
    </Specimen>
    <Divider margin={16} />
    <Specimen of="Description">
      {notes.map((variant) => (
        <Description key={variant} variant={variant}>
          The recording is {variant}
        </Description>
      ))}
    </Specimen>
    <Specimen of="Chart">
      <div style={{ width: 560, maxWidth: '100%' }}>
        <Chart
          data={pulse}
          options={{
            showArea: true,
            showPoint: false,
            chartPadding: { right: 40 },
            axisY: { onlyInteger: true, labelOffset: { y: 4 } },
          }}
        />
      </div>
    </Specimen>
  </>
);

export default Indicators;
