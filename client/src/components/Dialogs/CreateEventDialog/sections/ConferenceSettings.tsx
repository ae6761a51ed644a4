/*
 * Holds two sections, one for devices and one for showing and drawing, built from switches that
 * forbid something. They write to the "forbid" fields of the form, which are inverted into
 * permissions on saving and sent for rooms of type Lesson alone.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import { SettingToggle } from './Setting.tsx';

/**
 * The two switches are independent, and off means that the device is allowed.
 */
export const ConferenceDevicesSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  return (
    <PanelView title={t('events.dialog.devices.title')} onClose={onClose}>
      <SettingToggle
        id="forbid-audio"
        name="forbidMicrophone"
        label={t('events.dialog.devices.forbidAudio')}
        hints={[t('events.dialog.devices.forbidAudioHint')]}
        data-stats="ui_rooms_disable_microphone_for_regular_users_state"
      />
      <SettingToggle
        id="forbid-video"
        name="forbidCamera"
        label={t('events.dialog.devices.forbidVideo')}
        hints={[t('events.dialog.devices.forbidVideoHint')]}
        data-stats="ui_rooms_disable_camera_for_regular_users_state"
      />
    </PanelView>
  );
};

/**
 * The first switch stands for two permissions, screen media and custom media. If a room has just
 * one of them forbidden, the switch opens as on, and saving then forbids both.
 */
export const ConferenceDemoSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  return (
    <PanelView title={t('events.dialog.demo.title')} onClose={onClose}>
      <SettingToggle
        id="forbid-demo"
        name="forbidScreenSharing"
        label={t('events.dialog.demo.forbidDemo')}
        hints={[t('events.dialog.demo.forbidDemoHint1'), t('events.dialog.demo.forbidDemoHint2')]}
        data-stats="ui_rooms_disable_screenmedia_for_regular_users_state"
      />
      <SettingToggle
        id="forbid-remote-drawing"
        name="forbidRemoteDrawing"
        label={t('events.dialog.demo.forbidRemoteDrawing')}
        hints={[t('events.dialog.demo.forbidRemoteDrawingHint')]}
        data-stats="ui_rooms_disable_drawing_for_regular_users_state"
      />
    </PanelView>
  );
};
