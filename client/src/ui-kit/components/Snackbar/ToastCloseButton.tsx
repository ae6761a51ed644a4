import X from 'lucide-react/icons/x';
import { useTranslation } from '#locales/useTranslation.ts';
import { Icon } from '../Icon.tsx';

/** The toast that it stands in says how to close it. */
export const ToastCloseButton = ({ closeToast }: { closeToast?: (isByPerson: true) => void }) => {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      className="Toastify__close-button"
      aria-label={t('common.close')}
      onClick={(event) => {
        event.stopPropagation();
        closeToast?.(true);
      }}
    >
      <Icon of={X} size={16} />
    </button>
  );
};
