/*
 * Puts the grid view menu behind a toolbar button with its own icon, tooltip and statistics id. It
 * holds no state: the menu reads and changes the stores itself.
 */
import LayoutGrid from 'lucide-react/icons/layout-grid';
import { useTranslation } from '#locales/useTranslation.ts';
import type { DropDownButtonProps } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { ToolbarDropDownButton } from '#ui-kit/components/ToolbarButtons.tsx';
import { GridViewMenu } from './GridViewMenu/GridViewMenu.tsx';

/** How the call is shown. */
export const GridViewButton = (props: Partial<DropDownButtonProps>) => {
  const { t } = useTranslation();
  // The caller's props are spread last, so they replace the defaults above them, even the menu or
  // the id.
  return (
    <ToolbarDropDownButton
      id="grid-view-button"
      data-stats="ui_display_grid_settings"
      aria-label="grid-view-button"
      icon={<Icon of={LayoutGrid} />}
      tooltip={t('room.gridViewMenu.tooltip')}
      tooltipProps={{ id: 'grid-view-button-tooltip' }}
      keepMenuOpen="click-inside"
      closeMenuOnClickOnly
      menu={<GridViewMenu />}
      {...props}
    />
  );
};
