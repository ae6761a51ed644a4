import { createContext } from 'react';
import type { OuterSnackbar } from './boundary.ts';

/** The client's toasts. A chat on a page of its own has none. */
export const OuterSnackbarContext = createContext<OuterSnackbar | undefined>(undefined);
