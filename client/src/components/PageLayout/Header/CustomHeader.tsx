/*
 * Picks the mobile or desktop frame by the view in uiStore and hands it the matching controls.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { DesktopHeaderLayout, MobileHeaderLayout } from './HeaderLayout.tsx';

interface CustomHeaderProps {
  mobileControlsSlot?: ReactNode;
  /**
   * The desktop frame gets no left slot here, so unlike the mobile one it shows no trail.
   */
  desktopControlsSlot?: ReactNode;
}

/** The frame of the header around a page's own controls. */
export const CustomHeader = observer(({ mobileControlsSlot, desktopControlsSlot }: CustomHeaderProps) => {
  const { uiStore } = useStores();
  return uiStore.isMobileDeviceOrCompactView ? (
    <MobileHeaderLayout controlsSlot={mobileControlsSlot} />
  ) : (
    <DesktopHeaderLayout controlsSlot={desktopControlsSlot} />
  );
});
