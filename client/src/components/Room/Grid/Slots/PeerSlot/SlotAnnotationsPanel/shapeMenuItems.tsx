import Circle from 'lucide-react/icons/circle';
import Diamond from 'lucide-react/icons/diamond';
import MoveDiagonal from 'lucide-react/icons/move-diagonal';
import MoveUpRight from 'lucide-react/icons/move-up-right';
import Slash from 'lucide-react/icons/slash';
import Square from 'lucide-react/icons/square';
import type { ReactNode } from 'react';
import { Shape } from '#modules/Sketch/drawingModel.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';

/** The shapes that can be placed, in the order of the menu. */
export const SHAPE_MENU_ITEMS: Record<Shape, { icon: ReactNode; labelKey: string }> = {
  [Shape.Line]: { icon: <Icon of={Slash} />, labelKey: 'annotations.shapes.line' },
  [Shape.Rhombus]: { icon: <Icon of={Diamond} />, labelKey: 'annotations.shapes.rhombus' },
  [Shape.ArrowSingle]: { icon: <Icon of={MoveUpRight} />, labelKey: 'annotations.shapes.arrowSingle' },
  [Shape.ArrowDouble]: { icon: <Icon of={MoveDiagonal} />, labelKey: 'annotations.shapes.arrowDouble' },
  [Shape.Circle]: { icon: <Icon of={Circle} />, labelKey: 'annotations.shapes.circle' },
  [Shape.CircleFill]: {
    icon: <Icon of={Circle} fill="currentColor" />,
    labelKey: 'annotations.shapes.circleFill',
  },
  [Shape.Square]: { icon: <Icon of={Square} />, labelKey: 'annotations.shapes.square' },
  [Shape.SquareFill]: {
    icon: <Icon of={Square} fill="currentColor" />,
    labelKey: 'annotations.shapes.squareFill',
  },
};
