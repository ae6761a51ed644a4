/*
 * Shows the chat section with a single switch bound to isChatDisabled, whose meaning is reversed
 * on saving: switched on, it sends isChatAllowed as false.
 */
import { useTranslation } from '#locales/useTranslation.ts';
import { PanelView, type SectionProps } from './PanelView.tsx';
import { SettingToggle } from './Setting.tsx';

export const ChatSettings = ({ onClose }: SectionProps) => {
  const { t } = useTranslation();
  return (
    <PanelView title={t('events.dialog.chatSettings.title')} onClose={onClose}>
      <SettingToggle
        id="disable-chat"
        name="isChatDisabled"
        label={t('events.dialog.chatSettings.disableChatToggle')}
        data-stats="ui_rooms_disable_chat_state"
      />
    </PanelView>
  );
};
