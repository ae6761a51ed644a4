import { type Ref, useEffect, useImperativeHandle, useLayoutEffect, useRef, useState } from 'react';
import { type EphemeralStrokeInputs, EphemeralStroke } from '#modules/Sketch/canvas/EphemeralStroke.ts';

interface EphemeralSketchCanvasProps extends EphemeralStrokeInputs {
  ref?: Ref<{ clear(): void }>;
  className?: string;
}

/** Shows the stroke that is being drawn on another's screen, and keeps it until `clear`. The screen shows the rest. */
export const EphemeralSketchCanvas = ({ ref, className, ...inputs }: EphemeralSketchCanvasProps) => {
  const [stroke] = useState(() => new EphemeralStroke());
  const canvas = useRef<HTMLCanvasElement>(null);
  useLayoutEffect(() => stroke.setInputs(inputs));
  useEffect(() => stroke.mount(canvas.current!), [stroke]);
  useImperativeHandle(ref, () => stroke, [stroke]);

  return (
    <canvas
      ref={canvas}
      className={className}
      style={{ border: 'none', width: '100%', height: '100%', touchAction: 'none' }}
    />
  );
};
