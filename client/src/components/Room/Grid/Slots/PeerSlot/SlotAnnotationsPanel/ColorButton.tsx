/*
 * Lets the person choose the stroke colour with a native colour input. Where that input is hidden,
 * a button with a swatch of the current colour stands in and passes its click on to it. Either way
 * the choice ends in the same change handler, which joins the new colour with the current opacity.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { colorWithOpacity } from '#modules/Sketch/colorWithOpacity.ts';
import { isSafari } from '#shared/clientInfo.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import type { AnnotationToolSettings } from './AnnotationToolSettings.ts';
import styles from './Annotations.module.css';

/** Opens the browser's own palette. On Safari the field for it is seen, and takes the button's place. */
export const ColorButton = observer(({ tools }: { tools: AnnotationToolSettings }) => {
  const { t } = useTranslation();
  const input = useRef<HTMLInputElement>(null);
  const isFieldShown = isSafari();
  // A native colour input takes only # and six digits, so the opacity is cut off: #ff000080
  // becomes #ff0000. The change handler puts it back from the tools. While hidden, the input is
  // also out of the tab order and the accessibility tree, so only the button is met there.
  return (
    <div className={styles.color}>
      <input
        ref={input}
        id="color-picker"
        type="color"
        className={isFieldShown ? undefined : styles.hidden}
        tabIndex={isFieldShown ? undefined : -1}
        aria-hidden={!isFieldShown}
        aria-label={t('annotations.color')}
        value={tools.strokeColor.slice(0, 7) || '#000000'}
        onChange={({ target }) => tools.setStrokeColor(colorWithOpacity(target.value, tools.opacity))}
      />
      {!isFieldShown && (
        <IconButton
          id="color-tool"
          size="small"
          subVariant="clear"
          tooltip={t('annotations.color')}
          icon={<span className={styles.swatch} style={{ background: tools.strokeColor }} />}
          onClick={() => input.current?.click()}
        />
      )}
    </div>
  );
});
