import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useRef } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { OnAirRoot, OnAirRootHolder } from '../Layout/Frames/OnAirFrame.tsx';
import styles from './OnAir.module.css';
import { OnAirPicture } from './OnAirPicture.tsx';

interface OnAirBannerProps {
  /** The element that the banner stands in; without it the page. */
  targetId?: string;
  title: string;
  hint: string;
  /** In place of title and hint. */
  children?: ReactNode;
}

/** Says in the middle of an empty stage what is to come. */
export const OnAirBanner = observer(({ targetId, title, hint, children }: OnAirBannerProps) => {
  const { isCompact } = useStores().uiStore;
  return (
    <Portal hostElementId={targetId}>
      <OnAirRootHolder showCompactView={deviceDetector.isMobileDevice}>
        <OnAirRoot showCompactView={isCompact}>
          <div className={styles.content}>
            <OnAirPicture />
            {children || <OnAirText title={title} hint={hint} />}
            {isCompact && <ScrolledTo />}
          </div>
        </OnAirRoot>
      </OnAirRootHolder>
    </Portal>
  );
});

export const OnAirText = observer(({ title, hint }: { title: string; hint: string }) => {
  const { isCompact } = useStores().uiStore;
  return (
    <div className={styles.text}>
      <FigmaTypography as="h1" size={isCompact ? 'h2' : 'h1'} center className={isCompact ? undefined : styles.oneLine}>
        {title}
      </FigmaTypography>
      <FigmaTypography as="p" center>
        {hint}
      </FigmaTypography>
    </div>
  );
});

/** The buttons at the end of the banner are seen first where it is higher than the screen. */
const ScrolledTo = () => {
  const end = useRef<HTMLSpanElement>(null);
  useEffect(() => {
    void end.current?.scrollIntoView({ block: 'end' });
  }, []);
  return <span ref={end} style={{ position: 'absolute' }} />;
};
