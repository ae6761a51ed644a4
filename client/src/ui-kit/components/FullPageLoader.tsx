import { absoluteCenterStyle } from '../textStyles.ts';
import { Loader } from './Loader.tsx';
import { Portal } from './Portal.tsx';

/** In the middle of the page while that loads; short loads don't show it. */
export const FullPageLoader = ({ size = 80 }: { size?: number }) => (
  <Portal>
    <div style={{ ...absoluteCenterStyle, position: 'fixed', inset: 0, pointerEvents: 'none' }}>
      <Loader size={size} />
    </div>
  </Portal>
);
