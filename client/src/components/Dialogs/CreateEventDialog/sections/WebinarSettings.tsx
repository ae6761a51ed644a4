import { useTranslation } from '#locales/useTranslation.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import { Hint } from './Setting.tsx';

// The guests of a webinar only watch: there is nothing to choose, and the sections say so.

export const WebinarDevicesSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  return (
    <PanelView title={t('events.dialog.devices.title')} onClose={onClose}>
      <Hint>{t('events.dialog.devices.webinarMicrophonesHint')}</Hint>
      <Hint>{t('events.dialog.devices.webinarCamerasHint')}</Hint>
    </PanelView>
  );
};

export const WebinarDemoSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  return (
    <PanelView title={t('events.dialog.demo.title')} onClose={onClose}>
      <Hint>{t('events.dialog.demo.webinarHint')}</Hint>
    </PanelView>
  );
};
