import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { colorWithOpacity } from '#modules/Sketch/colorWithOpacity.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import type { AnnotationToolSettings } from './AnnotationToolSettings.ts';
import styles from './Annotations.module.css';

/** Opens the browser's own palette. */
export const ColorButton = observer(({ tools }: { tools: AnnotationToolSettings }) => {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  return (
    <div className={styles.color}>
      <input
        ref={input}
        id="color-picker"
        type="color"
        tabIndex={-1}
        aria-hidden
        value={tools.strokeColor.slice(0, 7) || '#000000'}
        onChange={({ target }) => tools.setStrokeColor(colorWithOpacity(target.value, tools.opacity))}
      />
      <IconButton
        id="color-tool"
        size="small"
        subVariant="clear"
        tooltip={t('annotations.color')}
        icon={<span className={styles.swatch} style={{ background: tools.strokeColor }} />}
        onClick={() => input.current?.click()}
      />
    </div>
  );
});
