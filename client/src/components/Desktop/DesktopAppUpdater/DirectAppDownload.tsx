/*
 * Asks the desktop host once for its system and turns the answer into a download link. Until the
 * answer comes, when it fails, or when getInstaller knows no file for the platform, nothing is
 * rendered.
 */
import { useEffect, useState } from 'react';
import type { OSInfo } from '#bridge/types.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { settings } from '../../../settings.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './UpdateScreen.module.css';

/** Offers the installer for this computer, where there is one. */
export const DirectAppDownload = () => {
  const { t } = useTranslation();
  const [system, setSystem] = useState<OSInfo | null>(null);
  useEffect(() => {
    // Without an answer there is nothing to offer.
    globalThis.desktopApi?.getOSInfo().then(setSystem, () => {});
  }, []);

  const installer = system && getInstaller(system);
  if (!installer) return null;
  // The translation is a pair: the words before the link and those of the link itself. Each
  // language must keep that order.
  const [text, link] = t('desktop.alsoTryDownloadInstaller', { returnObjects: true });
  return (
    <FigmaTypography as="p" center className={styles.download}>
      {text}
      <a href={`${settings.desktopDownloadsOrigin}/vortaxel-desktop/${installer}`} target="_blank" rel="noreferrer">
        {link}
      </a>
    </FigmaTypography>
  );
};

/**
 * The architecture matters on 'darwin' alone: 'arm64' gets its own image and any other value the
 * general one. On 'win32' there is one installer for all.
 */
function getInstaller({ platform, arch }: OSInfo): string | undefined {
  if (platform === 'win32') return 'vortaxel_Setup_latest.exe';
  if (platform === 'darwin') return arch === 'arm64' ? 'vortaxel-arm64-latest.dmg' : 'vortaxel-latest.dmg';
  return undefined;
}
