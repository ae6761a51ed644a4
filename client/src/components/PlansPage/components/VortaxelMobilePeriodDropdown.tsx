/*
 * Draws a wide button with the chosen period, which opens a menu of all periods. The parent owns
 * the choice: a press on an item only reports it through onPeriodChange, and the button changes
 * when another selectedPeriodId comes back. Button and items share PeriodLabel, so a badge looks
 * alike in both.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { Badge } from '#ui-kit/components/Badge.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { Popup } from '#ui-kit/components/Popup.tsx';
import type { PlanPeriodOption } from '../usePlanPeriodOptions.ts';
import styles from './PeriodDropdown.module.css';

interface PeriodDropdownProps {
  selectedPeriodId: string;
  periodOptions: readonly PlanPeriodOption[];
  /**
   * The badge and the selected flag are not handed over.
   */
  onPeriodChange(option: Pick<PlanPeriodOption, 'id' | 'value' | 'text'>): void;
}

/** The periods on a phone. */
export const VortaxelMobilePeriodDropdown = ({
  selectedPeriodId,
  periodOptions,
  onPeriodChange,
}: PeriodDropdownProps) => {
  // Found by id, not by the option's own selected flag. An id that no option has leaves the button
  // without a label.
  const selected = periodOptions.find(({ id }) => id === selectedPeriodId);
  return (
    <DropDownButton
      id="vortaxel-period-select"
      size="large"
      fullWidth
      iconAtEnd={<Icon of={ChevronDown} />}
      menu={
        <Popup alignment="left-bottom">
          <Menu>
            {periodOptions.map(({ id, value, text, badgeText }) => (
              <MenuItem
                key={id}
                id={id}
                isSelected={id === selectedPeriodId}
                onClick={() => onPeriodChange({ id, value, text })}
              >
                <PeriodLabel text={text} badgeText={badgeText} />
              </MenuItem>
            ))}
          </Menu>
        </Popup>
      }
    >
      {selected && <PeriodLabel {...selected} />}
    </DropDownButton>
  );
};

/**
 * An empty badgeText draws no badge.
 */
const PeriodLabel = ({ text, badgeText }: Pick<PlanPeriodOption, 'text' | 'badgeText'>) => (
  <span className={styles.label}>
    {badgeText && <Badge variant="red">{badgeText}</Badge>}
    {text}
  </span>
);
