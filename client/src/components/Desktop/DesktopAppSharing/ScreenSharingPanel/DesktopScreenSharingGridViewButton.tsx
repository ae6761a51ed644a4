/*
 * Wraps the drop-down button that toggles the tiles. The selected state is taken out of the props
 * because it also decides whether the settings menu exists at all. The remaining props are spread
 * last, so a caller can replace anything set here, such as the tooltip or the id.
 */
import LayoutGrid from 'lucide-react/icons/layout-grid';
import { useTranslation } from '#locales/useTranslation.ts';
import { DropDownButton, type DropDownButtonProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { GridViewMenu } from '../../../Room/Layout/Buttons/GridViewButton/GridViewMenu/GridViewMenu.tsx';

/** Shows the tiles under the toolbar; while they are there, a narrow part of it opens their settings. */
export const DesktopScreenSharingGridViewButton = ({ isSelected, ...props }: DropDownButtonProps) => {
  const { t } = useTranslation();
  return (
    <DropDownButton
      id="toggle-grid"
      icon={<Icon of={LayoutGrid} />}
      tooltip={t('room.gridViewMenu.tooltip')}
      menuTooltip={t('room.gridViewMenu.tooltip')}
      isSelected={isSelected}
      indicatorMenu={isSelected ? <GridViewMenu alignment="bottom-right" /> : undefined}
      indicatorButtonProps={{ keepMenuOpen: 'click-inside', closeMenuOnClickOnly: true }}
      {...props}
    />
  );
};
