import { useEffect } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { getBrandConfig } from '#modules/Branding/getBrandConfig.ts';

/** Names the page in the browser's tab, behind the brand. The application's own title stands wherever no page has one. */
export const PageTitle = ({ title }: { title?: string }) => {
  const { t } = useTranslation();

  useEffect(() => {
    const show = (text: string) => (document.title = `${t<string>(getBrandConfig().pageTitle)} - ${text}`);
    const usual = t('common.pageTitle.description');
    show(title || usual);
    return () => void show(usual);
  }, [t, title]);

  return null;
};
