import { type ReactNode, useState } from 'react';
import { Navigate } from 'react-router';
import { deviceDetector } from '#shared/deviceDetector.ts';

/** For the pages that only the mobile applications show. */
export const MobileOnly = ({ children }: { children: ReactNode }) => {
  const [isMobile] = useState(deviceDetector.isMobileDevice);
  return isMobile ? children : <Navigate replace to="/" />;
};
