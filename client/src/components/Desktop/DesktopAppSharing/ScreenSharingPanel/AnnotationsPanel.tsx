/*
 * Renders the drawing toolbar and keeps the application's overlay in step with it. The tool and
 * the shape live here, while colour, sizes and opacity come from the parent and go back to it as
 * partial changes. After each render an effect hands the whole choice to OverlayTools, which sends
 * on only what differs from the last time. Undo, redo and clearing bypass that path and call the
 * global APIs directly, and those calls do nothing where the API is absent.
 */
import Eraser from 'lucide-react/icons/eraser';
import MousePointer2 from 'lucide-react/icons/mouse-pointer-2';
import Pencil from 'lucide-react/icons/pencil';
import Redo2 from 'lucide-react/icons/redo-2';
import Trash2 from 'lucide-react/icons/trash-2';
import Type from 'lucide-react/icons/type';
import Undo2 from 'lucide-react/icons/undo-2';
import type { LucideIcon } from 'lucide-react';
import { observer } from 'mobx-react-lite';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { type AnnotationTool, Shape } from '#modules/Sketch/drawingModel.ts';
import { VerticalDivider } from '#ui-kit/components/Divider.tsx';
import { DropDownButton } from '#ui-kit/components/DropDownButton.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import { Slider } from '#ui-kit/components/Slider.tsx';
import { ShapeButton } from '../../../Room/Grid/Slots/PeerSlot/SlotAnnotationsPanel/ShapeButton.tsx';
import styles from './AnnotationsPanel.module.css';
import { type DrawSettings, inkOf, OverlayTools } from './OverlayTools.ts';
import panelStyles from './ScreenSharingPanel.module.css';
import { TrashMenu } from './TrashMenu.tsx';

interface AnnotationsPanelProps {
  drawSettings: DrawSettings;
  setDrawSettings(change: Partial<DrawSettings>): void;
  /** The panel may have changed its size. */
  onDrawPanelToggle(): void;
}

/** What the person draws with on the shared screen. Each opening begins with the pencil. */
export const AnnotationsPanel = observer(
  ({ drawSettings, setDrawSettings, onDrawPanelToggle }: AnnotationsPanelProps) => {
    const { t } = useTranslation();
    const { participantStore, roomStore, uiStore } = useStores();
    const { isSketchReady } = uiStore;
    const [tool, setTool] = useState<AnnotationTool>('pencil');
    const [shape, setShape] = useState<Shape>(Shape.Line);
    // Until the overlay is ready this is a placeholder colour with the chosen opacity, and the
    // swatch of the colour button shows it too.
    const usedColor = inkOf(drawSettings, isSketchReady);
    // Only the eraser has a size of its own; the other tools are sent the pencil's.
    const width = tool === 'eraser' ? drawSettings.eraserSize : drawSettings.pencilSize;

    // Kept in state so that one instance lasts as long as the panel. It remembers what it has
    // sent, and a new one at each render would send everything again.
    const [overlay] = useState(() => new OverlayTools());
    // Takes only the annotations out of the opened panels and leaves the others. As an effect
    // event it isn't a dependency, so it can't make the overlay open again.
    const giveUp = useEffectEvent((error: Error) => {
      participantStore.screenTrackSharing.setToggleError(error);
      uiStore.setDesktopAppOpenedPanel((opened) => opened.filter((panel) => panel !== 'annotations'));
    });
    // Stands before the effect that calls tell, because effects run in order and the layout should
    // be opened before tools are sent. The function that open returns serves as the cleanup.
    useEffect(() => overlay.open((error) => giveUp(error)), [overlay]);
    // Has no dependency list, since tell itself compares. Going from a pencil of 16 to an eraser
    // of 40 sends only the eraser and then the width 40.
    useEffect(() => overlay.tell({ tool, shape, color: usedColor, width, isReady: isSketchReady }));
    // Switching between pencil and eraser keeps this true, so the effect below stays quiet; going
    // from pencil to text hides the sliders and reports the change.
    const hasSettings = tool === 'pencil' || tool === 'eraser';
    // The window takes its height from the panel.
    useEffect(() => onDrawPanelToggle(), [hasSettings, onDrawPanelToggle]);

    const toolProps = (own: AnnotationTool) => ({
      id: `${own}-tool`,
      isSelected: tool === own,
      'aria-pressed': tool === own,
      onClick: () => setTool(own),
    });
    const erase = (isMine: boolean) => {
      const drawerId = roomStore.myPeer?.peerId;
      // Both kinds of clearing are expressed through the person's own id, so without it nothing is
      // erased.
      if (!drawerId) return;
      // The id alone selects the person's own paths; with notThis it selects those of everybody
      // else.
      void globalThis.desktopRemoteDrawingApi?.deleteDrawerPaths(isMine ? { drawerId } : { drawerId, notThis: true });
      if (!isMine) roomStore.remoteDrawing.forgetErasableDrawers({ drawerId, notThis: true });
    };

    return (
      <div role="toolbar" className={panelStyles.box}>
        <div className={styles.tools}>
          <Tool of={MousePointer2} tooltip={t('common.cursor')} {...toolProps('pointer')} />
          <Tool
            id="undo"
            of={Undo2}
            tooltip={t('common.undo')}
            onClick={() => void globalThis.sketchApi?.undoDrawing()}
          />
          <Tool
            id="redo"
            of={Redo2}
            tooltip={t('common.redo')}
            onClick={() => void globalThis.sketchApi?.redoDrawing()}
          />
          <Tool of={Eraser} tooltip={t('common.eraser')} {...toolProps('eraser')} />
          <VerticalDivider margin={4} />
          <Tool of={Pencil} tooltip={t('common.pencil')} {...toolProps('pencil')} />
          <Tool of={Type} tooltip={t('annotations.text')} {...toolProps('text')} />
          <ShapeButton
            iconsOnly
            isActive={tool === 'shape'}
            activeShape={tool === 'shape' ? shape : undefined}
            onClick={(chosen) => {
              // React applies both changes in one render, so the overlay gets the new shape and
              // the tool together.
              setShape(chosen);
              setTool('shape');
            }}
          />
          <ColorTool
            color={drawSettings.color}
            usedColor={usedColor}
            disabled={!isSketchReady}
            onChange={(color) => setDrawSettings({ color })}
          />
          <VerticalDivider margin={4} />
          <DropDownButton
            id="trash-tool"
            size="small"
            subVariant="clear"
            tooltip={t('common.clear')}
            icon={<Icon of={Trash2} />}
            menu={<TrashMenu handleTrashTool={erase} />}
          />
        </div>
        {hasSettings && (
          <PencilToolbar isEraser={tool === 'eraser'} settings={drawSettings} onChange={setDrawSettings} />
        )}
      </div>
    );
  },
);

/**
 * Undo and redo pass no isSelected and so keep the clear look. The other props are spread last and
 * can replace what is set here.
 */
const Tool = ({ of, isSelected, ...props }: IconButtonProps & { of: LucideIcon }) => (
  <IconButton
    size="small"
    subVariant={isSelected ? undefined : 'clear'}
    isSelected={isSelected}
    icon={<Icon of={of} />}
    {...props}
  />
);

interface ColorToolProps {
  /**
   * The plain colour for the input, which has no notion of opacity; usedColor is the ink with
   * opacity applied.
   */
  color: string;
  usedColor: string;
  disabled: boolean;
  onChange(color: string): void;
}

/** Opens the system's own palette. */
const ColorTool = ({ color, usedColor, disabled, onChange }: ColorToolProps) => {
  const { t } = useTranslation();
  // The input is hidden from the keyboard and from assistive technology, so the button clicks it
  // on the person's behalf.
  const input = useRef<HTMLInputElement>(null);
  return (
    <div className={styles.color}>
      <input
        ref={input}
        type="color"
        tabIndex={-1}
        aria-hidden
        value={color}
        disabled={disabled}
        onChange={({ target }) => onChange(target.value)}
      />
      <IconButton
        id="color-tool"
        size="small"
        subVariant="clear"
        tooltip={t('common.color')}
        disabled={disabled}
        icon={<span className={styles.swatch} style={{ background: usedColor }} />}
        onClick={() => input.current?.click()}
      />
    </div>
  );
};

interface PencilToolbarProps {
  isEraser: boolean;
  settings: DrawSettings;
  onChange(change: Partial<DrawSettings>): void;
}

/**
 * Opacity starts at 32, so the ink can't be made fully transparent here, and its slider is
 * disabled for the eraser.
 */
const PencilToolbar = ({ isEraser, settings, onChange }: PencilToolbarProps) => {
  const { t } = useTranslation();
  // Chooses both the value shown and the key of the change: moving the slider to 40 with the
  // eraser reports { eraserSize: 40 } and doesn't mention the pencil.
  const size = isEraser ? 'eraserSize' : 'pencilSize';
  return (
    <div className={styles.settings}>
      <Slider
        id="width"
        label={t('desktop.thickness')}
        min={0}
        max={100}
        value={settings[size]}
        onChange={({ target }) => onChange({ [size]: target.valueAsNumber })}
      />
      <Slider
        id="opacity"
        label={t('desktop.opacity')}
        min={32}
        max={255}
        value={settings.opacity}
        disabled={isEraser}
        onChange={({ target }) => onChange({ opacity: target.valueAsNumber })}
      />
    </div>
  );
};
