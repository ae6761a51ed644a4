import Info from 'lucide-react/icons/info';
import { Icon } from './Icon.tsx';
import { IconWithTooltip, type IconWithTooltipProps } from './IconWithTooltip.tsx';
import styles from './IconsWithTooltip.module.css';

/** More about the text beside it. */
export const InfoIconWithTooltip = (props: IconWithTooltipProps) => (
  <IconWithTooltip {...props}>
    <Icon of={Info} size={18} className={styles.muted} />
  </IconWithTooltip>
);
