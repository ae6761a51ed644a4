import { createContext } from 'react';

/** The pattern of the route that shows this page, one of `AppRoute`. */
export const RoutePattern = createContext('');
