/*
 * Draws the small sign of a connection's or a device's state: three rising bars for the network or
 * a processor for the device, in a colour looked up by tone.
 */
import Cpu from 'lucide-react/icons/cpu';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { colors } from '#ui-kit/palettes.ts';

export type ConnectionTone = 'warn' | 'bad' | 'recovering';

interface ConnectionQualityIconProps {
  tone: ConnectionTone;
  /** What has the problem: the network or the device. */
  glyph?: 'network' | 'device';
  size?: number;
  className?: string;
}

/** How bad a connection is, or how hard a device struggles. */
export const ConnectionQualityIcon = ({
  tone,
  glyph = 'network',
  size = 18,
  className,
}: ConnectionQualityIconProps) => {
  const color = toneColors[tone];
  if (glyph === 'device') {
    return <Icon of={Cpu} size={size} color={color} strokeWidth={2.25} className={className} style={still} />;
  }
  // The bars take their colour from the fill of the svg. While recovering, the shortest one alone
  // has a fill of its own, the success colour.
  return (
    <svg width={size} height={size} viewBox="0 0 18 18" fill={color} className={className} style={still} aria-hidden>
      <rect x="1" y="11" width="4" height="6" rx="1.5" fill={tone === 'recovering' ? colors.successBase : undefined} />
      <rect x="7" y="6" width="4" height="11" rx="1.5" />
      <rect x="13" y="1" width="4" height="16" rx="1.5" />
    </svg>
  );
};

const toneColors: Record<ConnectionTone, string> = {
  warn: colors.warningBase,
  bad: colors.errorBase,
  recovering: colors.secondary03,
};

/**
 * Keeps a flex row from squeezing the icon when the text beside it is long.
 */
const still = { flexShrink: 0 };
