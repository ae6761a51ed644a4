import { useEffect, useEffectEvent } from 'react';
import { ChatBusEvent, HostBusEvent, type HostEvents } from '../../boundary.ts';
import { useChatRoot } from '../../models/Root.ts';

/**
 * Answers what lets somebody choose a file: on a phone or tablet the client's menu, where the page has one, else the
 * system's dialog.
 */
export function useFileMenu(onChoice: (file: File) => void, openFileDialog: () => void): () => void {
  const { chat, ui } = useChatRoot();
  const { hostEventBus } = chat;

  const take = useEffectEvent((answer: HostEvents['hostFileSelected']) => {
    const input = document.getElementById(answer?.fileInputId ?? '') as HTMLInputElement | null;
    const file = input?.files?.[0];
    if (!file) return;
    onChoice(file);
    // The menu goes also when the file was refused: the notice that says so stands behind it.
    hostEventBus!.emit(ChatBusEvent.FileAccepted);
  });
  useEffect(() => {
    if (!hostEventBus) return undefined;
    const listener = (answer: HostEvents['hostFileSelected']) => take(answer);
    hostEventBus.on(HostBusEvent.FileSelected, listener);
    return () => void hostEventBus.removeListener(HostBusEvent.FileSelected, listener);
  }, [hostEventBus]);

  return () => {
    const isMenuOpen = ui.isMobile && hostEventBus?.emit(ChatBusEvent.OpenFileSelectMenu);
    if (!isMenuOpen) openFileDialog();
  };
}
