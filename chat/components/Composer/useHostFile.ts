import { useCallback, useEffect, useRef, useState } from 'react';
import { ChatBusEvent, HostBusEvent, type HostEvents } from '../../boundary.ts';
import { useChatRoot } from '../../models/Root.ts';

type Listener = (answer: HostEvents['hostFileSelected']) => void;

/** The file that a person on a phone or tablet chooses in the client's menu. `ask` opens the menu, where there is one. */
export function useHostFile() {
  const { hostEventBus } = useChatRoot().chat;
  const [file, setFile] = useState<File | null>(null);
  const listener = useRef<Listener>(null);

  const forget = useCallback(() => {
    if (listener.current) hostEventBus?.removeListener(HostBusEvent.FileSelected, listener.current);
    listener.current = null;
  }, [hostEventBus]);
  useEffect(() => forget, [forget]);

  const ask = () => {
    // A menu that was closed without a choice has left its listener behind.
    forget();
    listener.current = (answer) => {
      forget();
      const input = document.getElementById(answer?.fileInputId ?? '') as HTMLInputElement | null;
      const chosen = input?.files?.[0];
      if (!chosen) return;
      setFile(chosen);
      hostEventBus!.emit(ChatBusEvent.FileAccepted);
    };
    hostEventBus!.on(HostBusEvent.FileSelected, listener.current);
    hostEventBus!.emit(ChatBusEvent.OpenFileSelectMenu);
  };
  return { file, ask: hostEventBus ? ask : undefined, reset: () => setFile(null) };
}
