/*
 * A split button for shapes: its main part takes the shape tool with the shape shown, and its
 * arrow opens a menu to pick another. The shape shown is the active one or, when another tool is
 * in use, the last one remembered here. Both ways of choosing end in the same onClick of the
 * parent.
 */
import ChevronDown from 'lucide-react/icons/chevron-down';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { Shape } from '#modules/Sketch/drawingModel.ts';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './Annotations.module.css';
import { SHAPE_MENU_ITEMS } from './shapeMenuItems.tsx';
import { ShapeMenu } from './ShapeMenu.tsx';

interface ShapeButtonProps {
  isActive: boolean;
  /** While the shape tool is in use. Otherwise the button keeps the shape that it showed last. */
  activeShape?: Shape;
  /** Takes the shape tool with this shape. */
  onClick(shape: Shape): void;
  iconsOnly?: boolean;
}

export const ShapeButton = ({ isActive, activeShape, onClick, iconsOnly }: ShapeButtonProps) => {
  const { t } = useTranslation();
  // Without an active shape at first, the button starts with the line.
  const [lastShape, setLastShape] = useState<Shape>(activeShape ?? Shape.Line);
  // Only turns the arrow; the drop-down button itself reports when its menu opens and closes.
  const [isMenuOpen, setMenuOpen] = useState(false);
  // Setting state while rendering makes React render again at once, without an effect. The
  // comparison ends the loop. After a rectangle was active and activeShape becomes undefined, the
  // rectangle stays on the button.
  if (activeShape && activeShape !== lastShape) setLastShape(activeShape);
  const shape = activeShape ?? lastShape;

  // Remembers the choice here as well, so the button shows it even if the parent does not make it
  // the active shape.
  const select = (selected: Shape) => {
    setLastShape(selected);
    onClick(selected);
  };
  return (
    <DropDownButton
      id="shape-button"
      size="small"
      subVariant={isActive ? undefined : 'clear'}
      isSelected={isActive}
      icon={SHAPE_MENU_ITEMS[shape].icon}
      tooltip={t(SHAPE_MENU_ITEMS[shape].labelKey)}
      onClick={() => onClick(shape)}
      style={{ paddingRight: 32 }}
      menuTooltip={t('annotations.shapes.tooltip')}
      indicatorMenuIcon={
        <Icon
          of={ChevronDown}
          size={12}
          strokeWidth={3}
          className={`${styles.arrow} ${isMenuOpen ? styles.turned : ''}`}
        />
      }
      indicatorButtonProps={{ isVisibleCallback: setMenuOpen }}
      indicatorMenu={<ShapeMenu activeShape={shape} onSelectShape={select} iconsOnly={iconsOnly} />}
    />
  );
};
