/*
 * Gathers the pickers for a picture, a video and a colour in three tabs under one switch. The tabs
 * only decide which picker is seen; the choice itself is written by the pickers into the effects
 * form. Turning the switch off takes the tabs off the screen.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { Tab, Tabs } from '#ui-kit/components/Tabs.tsx';
import { VideoEffectSwitch } from '../VideoEffectSwitch.tsx';
import { BackgroundColorPicker } from './BackgroundColorPicker.tsx';
import { BackgroundFilePicker } from './BackgroundFilePicker.tsx';

/**
 * The three tabs share this name and are told apart by the value beside it.
 */
const kindStats = 'ui_effects_background_kind';

/** What is seen behind the person: a picture, a video or a colour. */
export const BackgroundPicker = observer(() => {
  const { t } = useTranslation();
  // Both fields are named because files go into one and colours into the other. With "background"
  // alone, picking a colour, which empties that field, would turn the section off and hide the
  // picker.
  return (
    <VideoEffectSwitch
      id="background"
      data-stats="ui_effects_enable_background"
      title={t('admin.videoEffects.background')}
      fieldName={['background', 'backgroundColor']}
    >
      <Tabs variant="tabs-select">
        <Tab
          id="tab-image-picker"
          header={t('admin.videoEffects.backgroundImage')}
          data-stats={kindStats}
          data-stats-value="image"
        >
          <BackgroundFilePicker fileType="image" />
        </Tab>
        <Tab
          id="tab-video-picker"
          header={t('admin.videoEffects.backgroundVideo')}
          data-stats={kindStats}
          data-stats-value="video"
        >
          <BackgroundFilePicker fileType="video" />
        </Tab>
        <Tab
          id="tab-color-picker"
          header={t('admin.videoEffects.backgroundColor')}
          data-stats={kindStats}
          data-stats-value="color"
        >
          <BackgroundColorPicker />
        </Tab>
      </Tabs>
    </VideoEffectSwitch>
  );
});
