import { type RefObject, useEffect } from 'react';

type ElementRef = RefObject<Element | null>;

/**
 * Calls back when a mouse button goes down outside the element. Presses in a toast, inside `ignoreElement` or inside any
 * element with the class `ignoreClass` don't count; every popup carries the default one.
 */
export function useClickOutside(
  element: ElementRef,
  callback: (event: MouseEvent) => void,
  isDisabled = false,
  ignoreClass = 'popup',
  ignoreElement?: ElementRef,
) {
  useEffect(() => {
    if (isDisabled) return;

    const onPress = (event: MouseEvent) => {
      const target = event.target as Element;
      if (!element.current || element.current.contains(target)) return;
      if (ignoreElement?.current?.contains(target) || target.closest(`.${ignoreClass}, .Toastify__toast`)) return;
      callback(event);
    };

    document.addEventListener('mousedown', onPress);
    return () => document.removeEventListener('mousedown', onPress);
  }, [element, callback, isDisabled, ignoreClass, ignoreElement]);
}
