/*
 * Prepares the icon sets of the microphone and camera buttons, one icon for each way such a button
 * can stand. The elements are built once, while the module loads, and reused by whoever imports
 * them.
 */
import Info from 'lucide-react/icons/info';
import Lock from 'lucide-react/icons/lock';
import LockOpen from 'lucide-react/icons/lock-open';
import Mic from 'lucide-react/icons/mic';
import MicOff from 'lucide-react/icons/mic-off';
import Video from 'lucide-react/icons/video';
import VideoOff from 'lucide-react/icons/video-off';
import type { LucideIcon } from 'lucide-react';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './DeviceGlyph.module.css';
import type { DeviceIcons } from './deviceToggle.ts';

/**
 * Calls `iconsOf` above its declaration, which works because function declarations are hoisted. As
 * a `const` arrow, `iconsOf` or `DeviceGlyph` would throw here when the module loads.
 */
export const microphoneIcons = iconsOf(Mic, MicOff);
export const cameraIcons = iconsOf(Video, VideoOff);

function iconsOf(on: LucideIcon, off: LucideIcon): DeviceIcons {
  return {
    onIcon: <Icon of={on} />,
    offIcon: <Icon of={off} />,
    offIconLock: <DeviceGlyph of={off} mark={Lock} />,
    offIconUnLock: <DeviceGlyph of={off} mark={LockOpen} />,
    offIconAttention: <DeviceGlyph of={off} mark={Info} />,
  };
}

/** A device with a small mark at its corner. The mark has the colour `--lock-color`. */
function DeviceGlyph({ of, mark }: { of: LucideIcon; mark: LucideIcon }) {
  return (
    <span className={styles.glyph}>
      <Icon of={of} className={styles.device} />
      <Icon of={mark} size={10} strokeWidth={3} className={styles.mark} />
    </span>
  );
}
