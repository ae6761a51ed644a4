import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { EphemeralSketchCanvas } from '../../../../../Sketch/EphemeralSketchCanvas.tsx';
import type { DrawPath } from '#modules/Sketch/drawingModel.ts';
import styles from './RemoteSurface.module.css';
import { useRemoteDrawingInput } from './useRemoteDrawingInput.ts';

/** So long after its end a stroke is handed over as finished. */
const HAND_OVER_MS = 500;

/**
 * Over another's demonstration while this participant draws on it with pencil or eraser: the stroke in progress. What is
 * finished comes back with the demonstration.
 */
export const RemoteDrawingLayer = observer(({ root }: { root: HTMLElement | null }) => {
  const { remoteDrawing } = useStores().roomStore;
  const input = useRemoteDrawingInput(root);
  const sketch = useRef<{ clear(): void }>(null);
  const { activeTool, eraseWidth, penWidth, strokeColor } = remoteDrawing;
  const isEraser = activeTool === 'eraser';
  const finish = (stroke: DrawPath) => {
    const finishedAt = Date.now();
    // Its last piece, before anything can be deleted.
    input.drawTempPaths.flush();
    setTimeout(() => {
      sketch.current?.clear();
      setTimeout(() => {
        // Deleted since then, it must not come back, nor its last piece stay.
        if (remoteDrawing.ownPathsDeletedAt >= finishedAt) input.deletePaths();
        // Also when the tile has gone by then: the stroke was drawn.
        else input.drawPaths([stroke]);
      }, HAND_OVER_MS);
    });
  };
  return (
    <div
      role="presentation"
      className={styles.input}
      onPointerDown={() => {
        remoteDrawing.setIsPencilSettingsVisible(false);
        remoteDrawing.setIsEraserSettingsVisible(false);
      }}
    >
      <EphemeralSketchCanvas
        ref={sketch}
        className="remote-drawing-canvas"
        measureContent={input.measurePicture}
        strokeWidth={isEraser ? eraseWidth : penWidth}
        strokeColor={strokeColor}
        erase={isEraser}
        onPoint={input.movePointer}
        onChange={input.drawTempPaths}
        onStroke={finish}
        onDrop={input.takeBack}
      />
    </div>
  );
});
