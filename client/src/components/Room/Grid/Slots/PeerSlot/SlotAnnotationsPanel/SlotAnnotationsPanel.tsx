/*
 * Draws the toolbar in which a participant picks a drawing tool, deletes paths and, when host
 * actions are passed in, undoes and redoes. The tools object holds the active tool, the current
 * shape and whether the pencil and eraser settings are open. Clicks write to that object, and the
 * observed panel renders again from what it reads there. Deleting, undoing and redoing leave
 * through callbacks instead, so the owner of the panel decides what they act on. ToolButton turns
 * two separate flags, tool in use and settings open, into one look.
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
import { useTranslation } from '#locales/useTranslation.ts';
import type { AnnotationTool, Shape } from '#modules/Sketch/drawingModel.ts';
import { VerticalDivider } from '#ui-kit/components/Divider.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton, type IconButtonProps } from '#ui-kit/components/IconButton.tsx';
import type { AnnotationToolSettings } from './AnnotationToolSettings.ts';
import styles from './Annotations.module.css';
import { ColorButton } from './ColorButton.tsx';
import { PencilToolbar, type StrokeWidths } from './PencilToolbar.tsx';
import { ShapeButton } from './ShapeButton.tsx';

/**
 * The inherited stroke widths aren't read here: they are gathered by the rest parameter and handed
 * on to PencilToolbar.
 */
interface SlotAnnotationsPanelProps extends StrokeWidths {
  tools: AnnotationToolSettings;
  onDeleteMyPaths(): void;
  /** Text and shapes can be placed here. */
  draftToolsAvailable: boolean;
  /** What only the one who shares may do. */
  hostActions?: {
    /**
     * These functions are given to onClick as they are, so they are called without their object
     * and with the click event as argument. They must not rely on "this".
     */
    deleteOthersPaths(): void;
    undo(): void;
    redo(): void;
    canUndo: boolean;
    canRedo: boolean;
  };
}

/** The toolbar for drawing on a demonstration. */
export const SlotAnnotationsPanel = observer(
  ({ tools, onDeleteMyPaths, draftToolsAvailable, hostActions, ...widths }: SlotAnnotationsPanelProps) => {
    const { t } = useTranslation();
    // Reading these inside the render is what makes the observer follow them. The setters are
    // called on tools itself, so they keep their object.
    const { activeTool, isPencilSettingsVisible, isEraserSettingsVisible } = tools;

    // Closes the settings of the tools that are left and leaves those of the chosen tool as they
    // were. From an open pencil to text, both flags end up false; from an open pencil to the
    // eraser, just the pencil flag is cleared, so the two settings don't stay open together.
    const take = (tool: AnnotationTool) => {
      tools.setActiveTool(tool);
      if (tool !== 'pencil') tools.setIsPencilSettingsVisible(false);
      if (tool !== 'eraser') tools.setIsEraserSettingsVisible(false);
    };
    // Choosing a shape also makes shapes the active tool, which closes any open pencil or eraser
    // settings.
    const takeShape = (shape: Shape) => {
      tools.setCurrentShape(shape);
      take('shape');
    };
    const isActive = (tool: AnnotationTool) => activeTool === tool;

    // Pencil and eraser share one PencilToolbar, shown while the settings of either are open. The
    // current shape goes to ShapeButton just while shapes are in use, so no shape is marked under
    // another tool.
    return (
      <div role="toolbar" id="slot-annotations-panel" data-testid="slot-annotations-panel" className={styles.panel}>
        <div className={styles.tools}>
          {hostActions && (
            <ToolButton
              id="trash-tool-all"
              variant="red"
              of={Trash2}
              tooltip={t('desktop.trashMenu.deleteAll')}
              onClick={hostActions.deleteOthersPaths}
            />
          )}
          <ToolButton id="trash-tool" of={Trash2} tooltip={t('desktop.trashMenu.deleteMy')} onClick={onDeleteMyPaths} />
          <VerticalDivider margin={2} />
          {hostActions && (
            <>
              <ToolButton
                id="undo"
                of={Undo2}
                tooltip={t('annotations.undo')}
                disabled={!hostActions.canUndo}
                onClick={hostActions.undo}
              />
              <ToolButton
                id="redo"
                of={Redo2}
                tooltip={t('annotations.redo')}
                disabled={!hostActions.canRedo}
                onClick={hostActions.redo}
              />
              <VerticalDivider margin={2} />
            </>
          )}
          <ToolButton
            id="eraser-tool"
            of={Eraser}
            tooltip={t('annotations.eraser')}
            isSelected={isEraserSettingsVisible}
            isInUse={isActive('eraser')}
            aria-expanded={isEraserSettingsVisible}
            onClick={() => {
              // The eraser's own flag is not touched by take, so the toggle starts from what the
              // person sees: a first click opens the settings, a second closes them, and the
              // eraser stays in use both times.
              take('eraser');
              tools.toggleIsEraserSettingsVisible();
            }}
          />
          <VerticalDivider margin={2} />
          <ColorButton tools={tools} />
          <ToolButton
            id="pencil-tool"
            of={Pencil}
            tooltip={t('annotations.pencil')}
            isSelected={isPencilSettingsVisible}
            isInUse={isActive('pencil')}
            aria-expanded={isPencilSettingsVisible}
            onClick={() => {
              // Works as for the eraser: another click on the pencil hides its settings without
              // putting the pencil down.
              take('pencil');
              tools.toggleIsPencilSettingsVisible();
            }}
          />
          <VerticalDivider margin={2} />
          {draftToolsAvailable && (
            <>
              <ToolButton
                id="text-tool"
                of={Type}
                tooltip={t('annotations.text')}
                isInUse={isActive('text')}
                onClick={() => take('text')}
              />
              <ShapeButton
                isActive={isActive('shape')}
                activeShape={isActive('shape') ? tools.currentShape : undefined}
                onClick={takeShape}
              />
            </>
          )}
          <ToolButton
            id="pointer-tool"
            of={MousePointer2}
            tooltip={t('annotations.pointer')}
            isInUse={isActive('pointer')}
            onClick={() => take('pointer')}
          />
        </div>
        {(isPencilSettingsVisible || isEraserSettingsVisible) && <PencilToolbar tools={tools} {...widths} />}
      </div>
    );
  },
);

interface ToolButtonProps extends IconButtonProps {
  of: LucideIcon;
  /**
   * When isSelected is left out it follows this flag, but an explicit false is kept. A pencil in
   * use with closed settings thus has isInUse true and isSelected false: it is drawn as primary
   * and pressed, but not as selected.
   */
  isInUse?: boolean;
}

/** Below them the settings open. */
const aboveTools = { placement: 'top' } as const;

/** Pencil and eraser are selected while their settings are open; the tool that is in use is always marked. */
const ToolButton = ({ of, isInUse, isSelected = isInUse, ...props }: ToolButtonProps) => (
  <IconButton
    size="small"
    variant={isInUse ? 'primary' : 'secondary'}
    subVariant={isInUse || isSelected ? undefined : 'clear'}
    isSelected={isSelected}
    aria-pressed={isInUse}
    icon={<Icon of={of} />}
    tooltipProps={aboveTools}
    {...props}
  />
);
