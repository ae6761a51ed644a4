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
export const SHAPE_MENU_ITEMS: Record<Shape, ReactNode> = {
  [Shape.Line]: <Icon of={Slash} size={20} />,
  [Shape.Rhombus]: <Icon of={Diamond} size={20} />,
  [Shape.ArrowSingle]: <Icon of={MoveUpRight} size={20} />,
  [Shape.ArrowDouble]: <Icon of={MoveDiagonal} size={20} />,
  [Shape.Circle]: <Icon of={Circle} size={20} />,
  [Shape.CircleFill]: <Icon of={Circle} size={20} fill="currentColor" />,
  [Shape.Square]: <Icon of={Square} size={20} />,
  [Shape.SquareFill]: <Icon of={Square} size={20} fill="currentColor" />,
};
