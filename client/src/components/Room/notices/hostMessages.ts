import { useEffect, useEffectEvent } from 'react';

/**
 * Makes a hook that hears what the desktop application says. The application keeps every listener as long as the page
 * lives, so it gets one, which passes the messages on to the screen that is there now.
 */
export function createHostHook<Message>(subscribe: (listener: (message: Message) => void) => void) {
  let current: ((message: Message) => void) | null = null;
  let isSubscribed = false;

  return function useHostMessages(onMessage: (message: Message) => void) {
    const hear = useEffectEvent(onMessage);
    useEffect(() => {
      const listener = (message: Message) => hear(message);
      current = listener;
      if (!isSubscribed) subscribe((message) => current?.(message));
      isSubscribed = true;
      return () => {
        if (current === listener) current = null;
      };
    }, []);
  };
}
