import { useContext } from 'react';
import { chatSnackbars } from '../ChatSnackbars.ts';
import { OuterSnackbarContext } from '../OuterSnackbarContext.ts';

/** Tells of a failure in the client's toasts, or in the chat's own notices on a page without the client. */
export function useErrorNotice(): (text: string) => void {
  const outer = useContext(OuterSnackbarContext);
  return outer ? (text) => outer.snackbarError(text) : (text) => chatSnackbars.show(text);
}
