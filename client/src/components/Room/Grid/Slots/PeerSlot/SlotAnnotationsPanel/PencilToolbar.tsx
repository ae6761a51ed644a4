/*
 * Shows the sliders for the width and the opacity of strokes. One width slider serves both pencil
 * and eraser, and the active tool decides which of the two widths it reads and writes. Opacity is
 * held in two places, as a number and inside the stroke colour, and is changed in both together.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { colorWithOpacity } from '#modules/Sketch/colorWithOpacity.ts';
import { Slider } from '#ui-kit/components/Slider.tsx';
import type { AnnotationToolSettings } from './AnnotationToolSettings.ts';
import styles from './Annotations.module.css';

/** In the unit of the tools; without them, fractions of a shared picture's width. */
export interface StrokeWidths {
  minStrokeWidth?: number;
  maxStrokeWidth?: number;
  stepStrokeWidth?: number;
}

type PencilToolbarProps = StrokeWidths & { tools: AnnotationToolSettings };

/** How thick and how opaque the next strokes are. */
export const PencilToolbar = observer((props: PencilToolbarProps) => {
  // The defaults suit fractions: on a picture 1000 pixels wide they reach from 1 to 100 pixels in
  // steps of half a pixel. Tools with another unit must pass all three.
  const { tools, minStrokeWidth = 0.001, maxStrokeWidth = 0.1, stepStrokeWidth = 0.0005 } = props;
  const { t } = useTranslation();
  const isEraser = tools.activeTool === 'eraser';
  const setWidth = (width: number) => (isEraser ? tools.setEraseWidth(width) : tools.setPenWidth(width));
  // Both calls are needed: the colour is what strokes are drawn with, while the number feeds the
  // slider and is applied again when another colour is picked.
  const setOpacity = (opacity: number) => {
    tools.setOpacity(opacity);
    tools.setStrokeColor(colorWithOpacity(tools.strokeColor, opacity));
  };
  // The opacity slider is absent while the eraser's settings are open, and disabled for any tool
  // but the pencil.
  return (
    <div className={styles.settings}>
      <Slider
        id="width"
        label={t(isEraser ? 'common.eraserSize' : 'common.pencilThickness')}
        min={minStrokeWidth}
        max={maxStrokeWidth}
        step={stepStrokeWidth}
        value={isEraser ? tools.eraseWidth : tools.penWidth}
        onChange={({ target }) => setWidth(target.valueAsNumber)}
      />
      {!tools.isEraserSettingsVisible && (
        <Slider
          id="opacity"
          label={t('common.pencilOpacity')}
          min={32}
          max={255}
          value={tools.opacity}
          disabled={tools.activeTool !== 'pencil'}
          onChange={({ target }) => setOpacity(target.valueAsNumber)}
        />
      )}
    </div>
  );
});
