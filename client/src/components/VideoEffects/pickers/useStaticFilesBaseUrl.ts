import { useEffect, useState } from 'react';

/** Where the files of the effects stand: with the page, or where the desktop application says. Null until that is known. */
export function useStaticFilesBaseUrl(): string | null {
  const [baseUrl, setBaseUrl] = useState<string | null>(null);
  useEffect(() => {
    const ask = async () => {
      const answer = await findHost()
        ?.getStaticFilesBaseUrl?.()
        .catch(() => '');
      setBaseUrl(answer || '');
    };
    void ask();
  }, []);
  return baseUrl;
}

const findHost = () => (globalThis as { desktopApi?: { getStaticFilesBaseUrl?(): Promise<string> } }).desktopApi;
