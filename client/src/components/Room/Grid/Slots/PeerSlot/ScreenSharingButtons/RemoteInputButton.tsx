/*
 * Shows the button that ends remote control and, on a mobile device, the menu for pointing or
 * typing beside it. The chosen mode lives here and starts as the mouse, while the menu only
 * displays it and reports changes. What is typed goes from the menu's field through one
 * TextFieldInput to the current control session.
 */
import MousePointerClick from 'lucide-react/icons/mouse-pointer-click';
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useRemoteControlActions } from '#hooks/useRemoteControlActions.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { RemoteInputMode } from '#modules/RemoteControl/remoteInput.ts';
import { TextFieldInput } from '#modules/RemoteControl/TextFieldInput.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isIOS, isMacOS } from '#shared/clientInfo.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { SlotButton } from '../../SlotButton.tsx';
import { RemoteInputMenu } from './RemoteInputMenu.tsx';
import styles from './ScreenSharingButtons.module.css';

/** Ends the control of another computer; on a phone also chooses between pointing and typing there. */
export const RemoteInputButton = observer(() => {
  const { t } = useTranslation();
  const { isCompact } = useStores().uiStore;
  const actions = useRemoteControlActions();
  const [mode, setMode] = useState<RemoteInputMode>(RemoteInputMode.Mouse);
  // Created once by the state initializer, so the same handlers stay attached to the field over
  // all renders.
  const [inputHandlers] = useState(
    () =>
      new TextFieldInput({
        // The session is looked up at each event, not when the object is made. Without a session
        // the event is dropped.
        send: (event) => actions.remoteControlSession?.postEvent(event),
        isTextFollowed: !isIOS && !isMacOS,
      }),
  );

  const finish = () => {
    // Read at the click, so the state of that moment counts. Nothing is sent unless this
    // participant is the controller and the controlled id is known.
    const { controlledId, isController } = actions;
    if (isController && controlledId) void actions.finishRemoteControl(controlledId);
  };
  return (
    <div className={styles.input}>
      {deviceDetector.isMobileDevice && actions.isController && (
        <RemoteInputMenu
          inputHandlers={inputHandlers}
          isCompact={isCompact}
          selectedInputMode={mode}
          onInputModeChange={setMode}
        />
      )}
      <SlotButton
        id="input-mode"
        isSelected
        icon={<Icon of={MousePointerClick} />}
        tooltip={t('remoteControl.finishRemoteControl')}
        onClick={finish}
      />
    </div>
  );
});
