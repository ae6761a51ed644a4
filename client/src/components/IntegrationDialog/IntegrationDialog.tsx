/*
 * Shows the placeholder dialog under the translated name of the integration and leaves closing to
 * the caller.
 */
import { useTranslation } from '../../locales/useTranslation.ts';
import { PlaceholderDialog } from '../PlaceholderPage/PlaceholderDialog.tsx';

export default function IntegrationDialog({ onClose }: { onClose(): void }) {
  const { t } = useTranslation();
  return <PlaceholderDialog name={t('common.integration')} onClose={onClose} />;
}
