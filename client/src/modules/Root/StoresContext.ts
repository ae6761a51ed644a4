import { createContext, useContext } from 'react';
import { rootStore } from './RootStore.ts';

/** Has no provider anywhere: every screen gets the one record of stores. */
export const StoresContext = createContext(rootStore.getStores());

export const useStores = () => useContext(StoresContext);
