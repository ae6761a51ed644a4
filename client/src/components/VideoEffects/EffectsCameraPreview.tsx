/*
 * Frames the video of the own camera; the hook is handed the video element through the ref and
 * puts the preview into it.
 */
import { observer } from 'mobx-react-lite';
import type { ComponentPropsWithoutRef } from 'react';
import { DevicesVideo } from '../Devices/DevicesVideo.tsx';
import { useCameraPreview } from '../Devices/useCameraPreview.ts';
import styles from './VideoEffects.module.css';

interface EffectsCameraPreviewProps extends ComponentPropsWithoutRef<'div'> {
  /**
   * True unless given. A caller passes false when the preview was already running for somebody
   * else and has to outlive this component.
   */
  stopCameraPreviewOnUnmount?: boolean;
}

/** The own camera with the effects that are being chosen. It starts by itself. */
export const EffectsCameraPreview = observer(
  ({ stopCameraPreviewOnUnmount = true, className = '', ...frameProps }: EffectsCameraPreviewProps) => {
    const setVideoElement = useCameraPreview({ stopCameraPreviewOnUnmount, hasInitialCameraPreview: true });
    return (
      <div {...frameProps} className={`${styles.preview} ${className}`}>
        <DevicesVideo ref={setVideoElement} />
      </div>
    );
  },
);
