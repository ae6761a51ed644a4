/*
 * Lays out the settings dialog's body: a menu of sections, the fields of the open one, and the two
 * buttons below. The open section is state kept here and shared by both panels, while saving,
 * cancelling and the busy flags belong to the parent.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './DevicesSettingsDialog.module.css';
import { FieldsPanel } from './FieldsPanel.tsx';
import { DevicesSettingsPanel, MenuPanel } from './MenuPanel.tsx';

interface DevicesProps {
  onCancel(): void;
  onSave(): void;
  /**
   * Blocks the cancel button only; the save button follows `isSaveDisabled` alone, so the parent
   * has to count being busy into that too.
   */
  isBusy: boolean;
  isSaveDisabled: boolean;
}

export const Devices = observer(({ onCancel, onSave, isBusy, isSaveDisabled }: DevicesProps) => {
  const { t } = useTranslation();
  const { isCompact } = useStores().uiStore;
  // Read once on mount. A compact screen starts with no section, so just the menu is filled until
  // an entry is pressed.
  const [panel, setPanel] = useState<DevicesSettingsPanel | null>(isCompact ? null : DevicesSettingsPanel.Audio);
  return (
    <>
      <div className={`${styles.sections} ${isCompact ? styles.compact : ''}`}>
        <MenuPanel state={panel} setPanelState={setPanel} />
        <FieldsPanel state={panel} />
      </div>
      <div className={styles.buttons}>
        <IconButton
          id="cancel"
          size="large"
          text={t('common.cancel2')}
          fullWidth={isCompact}
          disabled={isBusy}
          onClick={onCancel}
        />
        <IconButton
          id="save"
          size="large"
          variant="primary"
          text={t('common.saveChanges')}
          fullWidth={isCompact}
          disabled={isSaveDisabled}
          onClick={onSave}
        />
      </div>
    </>
  );
});
