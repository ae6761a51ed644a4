import Radio from 'lucide-react/icons/radio';
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import styles from './RecordPanel.module.css';

/** Tells everybody that others hear the call. While it is recorded too, the mark of the recording does. */
export const BroadcastIndicator = observer(() => {
  const { t } = useTranslation();
  const { recordStore, roomStore } = useStores();
  if (!roomStore.recordBroadcast.isStarted || recordStore.isRecording) return null;
  return (
    <div className={styles.indicator}>
      <Icon of={Radio} size={20} />
      <FigmaTypography size="main-text-medium">{t('records.broadcast.buttonTooltip')}</FigmaTypography>
    </div>
  );
});
