import { createContext, useContext } from 'react';

/** Colour and width of what is placed next, in CSS pixels. An open draft takes every change at once. */
export interface StrokeSettings {
  color: string;
  strokeWidth: number;
}

export const StrokeSettingsContext = createContext<StrokeSettings | null>(null);

export function useStrokeSettings(): StrokeSettings {
  const settings = useContext(StrokeSettingsContext);
  if (!settings) throw new Error('useStrokeSettings must be used within StrokeSettingsContext');
  return settings;
}
