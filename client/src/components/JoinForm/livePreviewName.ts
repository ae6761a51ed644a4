import { createContext, useContext } from 'react';

/** The name that the person is typing, for the preview beside the form. */
export interface LivePreviewName {
  livePreviewName: string | null;
  /** The name stands for an empty field. */
  isDefaultName: boolean;
  setLivePreviewName(name: string, isDefaultName?: boolean): void;
}

/** Where no name is typed, there is none to show. */
export const LivePreviewNameContext = createContext<LivePreviewName>({
  livePreviewName: null,
  isDefaultName: true,
  setLivePreviewName: () => {},
});

export const useLivePreviewName = () => useContext(LivePreviewNameContext);
