import { observer } from 'mobx-react-lite';
import { useCallback, useEffect, useState } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { useHardwareInfo } from '../../JoinForm/useHardwareInfo.ts';
import { UnsupportedBrowser } from '../../App/UnsupportedBrowser/UnsupportedBrowser.tsx';
import { JoinFormDesktop } from './Desktop/JoinFormDesktop.tsx';
import { JoinFormMobile } from './Mobile/JoinFormMobile.tsx';

export interface EventJoinFormProps {
  /** Ends with the attempt, whatever came of it. */
  joinRoom(userName: string): Promise<void>;
}

export interface JoinFormVariantProps extends EventJoinFormProps {
  userName: string;
  setUserName(name: string): void;
}

/** Asks who comes to the event. */
export const JoinForm = observer(({ joinRoom }: EventJoinFormProps) => {
  const { eventStore, uiStore } = useStores();
  const [userName, setUserName] = useEventUserName();
  if (eventStore.isEventJoined) return null;

  const props = { joinRoom, userName, setUserName };
  if (deviceDetector.isMobileDevice) return <JoinFormMobile {...props} />;
  return (
    <UnsupportedBrowser>
      {uiStore.isCompact ? <JoinFormMobile {...props} /> : <JoinFormDesktop {...props} />}
    </UnsupportedBrowser>
  );
});

/** The name that the person already goes by, without the default one. */
function useEventUserName() {
  const { participantInfo } = useStores().participantStore;
  const [userName, setName] = useState(() => (participantInfo.isDefaultName ? '' : participantInfo.username));
  useHardwareInfo();
  useEffect(() => {
    // Remembered with the join: until then the contacts of an earlier visit stand under its name.
    if (userName) participantInfo.setUsername(userName, false);
  }, [participantInfo, userName]);
  return [userName, useCallback((name: string) => setName(name), [])] as const;
}
