import { createContext, useContext } from 'react';

/** What a step of the tour can ask of it. */
export interface OnboardingTourControls {
  next(): void;
  info(): { index: number; size: number };
}

const ControlsContext = createContext<OnboardingTourControls | null>(null);

export const OnboardingTourControlsProvider = ControlsContext.Provider;

/** Null outside the tour. */
export const useOnboardingTourControls = () => useContext(ControlsContext);
