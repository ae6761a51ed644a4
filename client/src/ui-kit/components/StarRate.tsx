/*
 * Draws a row of star buttons and reports a click as a number from 1 to `length`. The rating lives
 * with the parent, which has to pass the new `value` back for the choice to show. The star under
 * the pointer is the only state here; it previews a rating without setting it.
 */
import Star from 'lucide-react/icons/star';
import { type ComponentPropsWithRef, useState } from 'react';
import { useMediaQuery } from '../hooks/useMediaQuery.ts';
import { MediaQuery } from '../constants.ts';
import { Icon } from './Icon.tsx';
import { IconButton } from './IconButton.tsx';
import styles from './StarRate.module.css';

interface StarRateProps extends Omit<ComponentPropsWithRef<'div'>, 'onChange'> {
  id: string;
  /** The number of chosen stars. */
  value?: number;
  onChange(value: number): void;
  length?: number;
}

/** A row of stars to rate with. */
export const StarRate = ({ id, value = 0, onChange, length = 5, className = '', ...rowProps }: StarRateProps) => {
  const isNarrow = useMediaQuery(MediaQuery.WIDTH_375);
  const [hovered, setHovered] = useState(0);
  return (
    <div {...rowProps} className={`${styles.row} ${className}`}>
      {Array.from({ length }, (_, index) => index + 1).map((star) => {
        // A `hovered` of 0 means no star is pointed at, so the fill falls back to `value`. With 4
        // chosen and the pointer on 2, stars 1 and 2 are filled, while 3 and 4 keep the chosen
        // look unfilled.
        const isFilled = star <= (hovered || value);
        const look = star <= value ? styles.chosen : star <= hovered ? styles.hovered : '';
        return (
          <IconButton
            key={star}
            id={`${id}-star-${star}`}
            size={isNarrow ? 'small' : 'large'}
            icon={<Icon of={Star} fill={isFilled ? 'currentColor' : 'none'} />}
            aria-label={String(star)}
            aria-pressed={star === value}
            className={`${styles.star} ${look}`}
            onMouseEnter={() => setHovered(star)}
            onMouseLeave={() => setHovered(0)}
            onClick={() => onChange(star)}
          />
        );
      })}
    </div>
  );
};
