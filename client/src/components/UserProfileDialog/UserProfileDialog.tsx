/*
 * Shows the placeholder dialog under the translated profile title and hands onClose straight on to
 * it.
 */
import { useTranslation } from '../../locales/useTranslation.ts';
import { PlaceholderDialog } from '../PlaceholderPage/PlaceholderDialog.tsx';

export default function UserProfileDialog({ onClose }: { onClose(): void }) {
  const { t } = useTranslation();
  return <PlaceholderDialog name={t('common.profile')} onClose={onClose} />;
}
