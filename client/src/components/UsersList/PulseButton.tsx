/*
 * Shows the room's pulse value as a badge on a button that toggles the pulse dialog. The value
 * comes from the UI store, and being an observer, the button redraws with a new colour and number
 * when it changes.
 */
import Zap from 'lucide-react/icons/zap';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './UserList.module.css';

/** How lively the room is; a press shows more. */
export const PulseButton = observer(() => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  const { pulseValue } = uiStore;
  return (
    <IconButton
      id="users-activity"
      data-stats="ui_room_users_activity"
      size="small"
      fullWidth
      iconColor={getPulseValueColor(pulseValue)}
      text={t('pulse.usersActivity')}
      onClick={() => uiStore.togglePulseDialog()}
    >
      <span className={styles.pulse}>
        <Icon of={Zap} fill="currentColor" />
        <Badge variant="purple">{pulseValue}</Badge>
      </span>
    </IconButton>
  );
});

/**
 * Both bounds are exclusive: 48 is green, 47 and 19 take the primary colour, and 18 or less is
 * pink.
 */
export function getPulseValueColor(value: number): string {
  if (value > 47) return '#23BE33';
  return value > 18 ? 'var(--zk-primary)' : '#C0437F';
}
