import type { ComponentPropsWithRef } from 'react';
import type { Size } from '#shared/containedPicture.ts';
import type { Point } from '#modules/Sketch/drawingModel.ts';
import styles from './draft.module.css';

interface ContainedDraftSurfaceProps extends ComponentPropsWithRef<'div'> {
  /** Where the shared picture lies in its host; without it the surface is not there for the person. */
  bounds: (Point & Size) | null;
  /** A tool that places something is in use. Otherwise presses go to what lies below. */
  isActive: boolean;
}

/** Lies over the shared picture and takes the presses that place notes, figures and lines. */
export const ContainedDraftSurface = ({ bounds, isActive, style, ...divProps }: ContainedDraftSurfaceProps) => (
  <div
    data-draft-surface
    {...divProps}
    className={`${styles.surface} ${isActive ? styles.active : ''}`}
    style={
      bounds
        ? { left: bounds.x, top: bounds.y, width: bounds.width, height: bounds.height, ...style }
        : { display: 'none' }
    }
  />
);
