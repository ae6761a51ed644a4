import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { type Placement, positionTooltip } from '#ui-kit/tooltipPosition.ts';
import styles from './Spotlight.module.css';
import type { TourStep } from './TourStep.ts';

interface SpotlightProps {
  step: TourStep;
  /** Of the step, beside what the light falls on. */
  children: ReactNode;
  /** Asked for by the Escape key. */
  onClose(): void;
}

/** Dims the page except for the step's target. The page takes neither clicks nor keys meanwhile. */
export const Spotlight = (props: SpotlightProps) => (
  <Portal>
    <Stage {...props} />
  </Portal>
);

/** The target is followed by looking: lists load and windows change their size while people read. */
const FOLLOW_INTERVAL = 100;

const Stage = ({ step, children, onClose }: SpotlightProps) => {
  const stage = useRef<HTMLDialogElement>(null);
  const light = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);

  // A modal dialog lies above everything else, and the browser keeps the focus in it.
  useLayoutEffect(() => {
    const element = stage.current!;
    element.showModal();
    return () => element.close();
  }, []);

  const place = useEffectEvent(() => {
    const target = step.target ? findTarget(step.target, step.margin) : null;
    light.current!.hidden = !target;
    placeBox(box.current!, target, step.placement);
    if (!target) return;
    const { left, top, width, height } = target;
    Object.assign(light.current!.style, {
      left: `${left}px`,
      top: `${top}px`,
      width: `${width}px`,
      height: `${height}px`,
    });
  });
  useLayoutEffect(() => place());
  useEffect(() => {
    const timer = setInterval(place, FOLLOW_INTERVAL);
    window.addEventListener('resize', place);
    return () => {
      clearInterval(timer);
      window.removeEventListener('resize', place);
    };
  }, []);
  // oxlint-disable-next-line react/exhaustive-effect-dependencies -- every step has a box of its own
  useEffect(() => box.current!.focus(), [step.stepId]);

  return (
    <dialog
      ref={stage}
      className={styles.stage}
      onCancel={(event) => {
        event.preventDefault();
        onClose();
      }}
    >
      <div ref={light} className={`${styles.light} ${step.isRound ? styles.round : ''}`} />
      <div key={step.stepId} ref={box} className={styles.box} tabIndex={-1}>
        {children}
      </div>
    </dialog>
  );
};

/** The part of the window that all elements of the selector take up; null when none of them is seen. */
function findTarget(selector: string, margin = 0): DOMRect | null {
  const boxes = [...document.querySelectorAll(selector)]
    .map((element) => element.getBoundingClientRect())
    .filter(({ width, height }) => width > 0 && height > 0);
  if (!boxes.length) return null;

  const left = Math.max(Math.min(...boxes.map((box) => box.left)) - margin, 0);
  const top = Math.max(Math.min(...boxes.map((box) => box.top)) - margin, 0);
  const right = Math.min(Math.max(...boxes.map((box) => box.right)) + margin, window.innerWidth);
  const bottom = Math.min(Math.max(...boxes.map((box) => box.bottom)) + margin, window.innerHeight);
  return right > left && bottom > top ? new DOMRect(left, top, right - left, bottom - top) : null;
}

function placeBox(box: HTMLElement, target: DOMRect | null, placement: Placement = 'bottom') {
  const { offsetWidth: width, offsetHeight: height } = box;
  const viewport = { width: window.innerWidth, height: window.innerHeight };
  const { left, top } = target
    ? positionTooltip(target, { width, height }, viewport, {
        placement,
        flip: true,
        keepInsideViewport: true,
        constrainVerticalHeight: false,
        viewportPadding: 8,
      })
    : { left: (viewport.width - width) / 2, top: (viewport.height - height) / 2 };
  Object.assign(box.style, { left: `${Math.round(left)}px`, top: `${Math.round(top)}px` });
}
