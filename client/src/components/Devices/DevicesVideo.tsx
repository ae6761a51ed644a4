import { observer } from 'mobx-react-lite';
import type { Ref } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { getVideoTransformCss } from '#shared/page.ts';
import { Loader } from '#ui-kit/components/Loader.tsx';
import styles from './DevicesVideo.module.css';

interface DevicesVideoProps {
  /** The picture is attached to this element. */
  ref?: Ref<HTMLVideoElement>;
  className?: string;
}

/** The own camera, turned and mirrored as the person has chosen. */
export const DevicesVideo = observer(({ ref, className = '' }: DevicesVideoProps) => {
  const { participantStore } = useStores();
  if (!participantStore.deviceStore.isDevicesLoaded || participantStore.isEnableVideoLock) return <Loader centered />;
  return (
    <video
      ref={ref}
      className={`${styles.video} ${className}`}
      style={{ transform: getVideoTransformCss(participantStore.transformParams) }}
      autoPlay
      muted
      playsInline
    />
  );
});
