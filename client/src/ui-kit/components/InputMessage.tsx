import { use } from 'react';
import { colors } from '../palettes.ts';
import { FieldMessageContext } from './FieldMessageContext.ts';
import { FigmaTypography, type FigmaTypographyProps } from './FigmaTypography.tsx';

type InputMessageProps = FigmaTypographyProps & {
  /** A hint, not an error. */
  isHint?: boolean;
};

/** The line under a field; an empty one keeps its place. */
export const InputMessage = ({ isHint = false, style, ...props }: InputMessageProps) => (
  <FigmaTypography
    id={use(FieldMessageContext)}
    size="label-text-medium"
    color={isHint ? colors.secondaryBase : colors.errorBase}
    {...props}
    style={{ display: 'block', minHeight: 24, lineHeight: '24px', ...style }}
  />
);
