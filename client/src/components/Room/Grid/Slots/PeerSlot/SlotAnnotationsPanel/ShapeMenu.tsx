/*
 * Lists the shapes in a popup menu and reports the one picked. The entries, with their icons and
 * labels, come from the same table as the face of the shape button, and appear in that table's
 * order. Closing the popup is not done here.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import type { Shape } from '#modules/Sketch/drawingModel.ts';
import { Menu } from '#ui-kit/components/Menu.tsx';
import { MenuItem } from '#ui-kit/components/MenuItem.tsx';
import { NewPopup, type NewPopupProps } from '#ui-kit/components/NewPopup.tsx';
import styles from './Annotations.module.css';
import { SHAPE_MENU_ITEMS } from './shapeMenuItems.tsx';

interface ShapeMenuProps extends NewPopupProps {
  activeShape: Shape;
  onSelectShape(shape: Shape): void;
  /** Two rows of pictures, also on a phone. */
  iconsOnly?: boolean;
}

export const ShapeMenu = observer(
  ({ activeShape, onSelectShape, iconsOnly = false, ...popupProps }: ShapeMenuProps) => {
    const { t } = useTranslation();
    // The row of pictures wins over the compact layout: with iconsOnly this is false even on a
    // compact screen.
    const isCompact = useStores().uiStore.isCompact && !iconsOnly;
    // The caller's popup props are spread last and so override the alignment set here. Each item
    // keeps its aria-label, because with iconsOnly it has no visible text. Object.entries types
    // its keys as plain strings, hence the cast back to Shape.
    return (
      <NewPopup alignment="bottom-right" isCompact={isCompact} {...popupProps}>
        <Menu isCompact={isCompact} className={`${styles.shapes} ${iconsOnly ? styles.iconsOnly : ''}`}>
          {Object.entries(SHAPE_MENU_ITEMS).map(([shape, { icon, labelKey }]) => (
            <MenuItem
              key={shape}
              id={`shape-${shape}`}
              aria-label={t(labelKey)}
              icon={icon}
              isSelected={shape === activeShape}
              onClick={() => onSelectShape(shape as Shape)}
            >
              {!iconsOnly && t(labelKey)}
            </MenuItem>
          ))}
        </Menu>
      </NewPopup>
    );
  },
);
