import type { SpaceInfo } from '../../../../modules/Api/records.ts';
import { useTheme } from '../../../../ui-kit/AppliedTheme.tsx';
import styles from './EditSpace.module.css';

interface SpaceImageWithUploaderProps {
  space: SpaceInfo;
  setLogo(address: string): void;
  isSaving: boolean;
}

/** The space's logo, or the brand's where it has none. */
export const SpaceImageWithUploader = ({ space }: SpaceImageWithUploaderProps) => {
  const { LogoMax } = useTheme();
  return <div className={styles.logo}>{space.logo ? <img src={space.logo} alt="" /> : <LogoMax alt="" />}</div>;
};
