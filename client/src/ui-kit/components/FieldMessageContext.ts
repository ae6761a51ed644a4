import { createContext } from 'react';

/** The id under which a field expects its hint or error line. */
export const FieldMessageContext = createContext<string | undefined>(undefined);
