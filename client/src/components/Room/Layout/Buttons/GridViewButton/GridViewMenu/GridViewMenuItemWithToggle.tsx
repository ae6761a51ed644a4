/*
 * Draws a menu row with a switch and a tooltip, both worded from one translation key. The row
 * keeps no state: the caller passes the current value and changes it when called back.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Toggle } from '#ui-kit/components/Toggle.tsx';
import { Tooltip } from '#ui-kit/components/Tooltip.tsx';
import styles from './GridViewMenu.module.css';

interface GridViewMenuItemWithToggleProps {
  id: string;
  /** The key of a group of texts, with `text` and `hint`. */
  l10nKey: string;
  /**
   * Must follow the caller's own state, or the switch will not show the change.
   */
  checked: boolean;
  disabled?: boolean;
  loading?: boolean;
  statsId?: StatsId;
  /**
   * Runs on the switch's change, not as the row's click handler, and gets no new value: the caller
   * flips its own state.
   */
  onClick(): void;
}

/** A row with a switch. */
export const GridViewMenuItemWithToggle = (props: GridViewMenuItemWithToggleProps) => {
  const { id, l10nKey, checked, disabled, loading, statsId, onClick } = props;
  const { t } = useTranslation();
  return (
    <Tooltip
      title={t(`${l10nKey}.hint`)}
      placement="left"
      component={
        <MenuItem id={id} data-stats={statsId} noWrap={false} disabled={disabled}>
          <Toggle
            id={id}
            label={<span className={styles.label}>{t(`${l10nKey}.text`)}</span>}
            labelPosition="left"
            checked={checked}
            disabled={disabled}
            loading={loading}
            onChange={onClick}
          />
        </MenuItem>
      }
    />
  );
};
