import { observer } from 'mobx-react-lite';
import { useContext, useEffect, useState } from 'react';
import { useFeatureValue } from '#hooks/useFeatureFlag.ts';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { NEWCOMER_TOUR_KEY, SIGNED_UP_STORAGE_KEY } from '#shared/constants.ts';
import { AppRoute } from '#shared/routes.ts';
import { getSessionStorageItem, removeSessionStorageItem, setSessionStorageItem } from '#shared/storage.ts';
import { RoutePattern } from '../../App/Routes/RoutePattern.ts';
import { OnboardingTour } from '../OnboardingTour.tsx';
import { afterRegistrationOnboardingSteps } from './afterRegistrationOnboardingSteps.tsx';

// The tab remembers how far its newcomer got: the first and the last of these hold their e-mail.
const STARTED_KEY = `${NEWCOMER_TOUR_KEY}_started`;
const STEP_KEY = `${NEWCOMER_TOUR_KEY}_step`;
const COMPLETED_KEY = `${NEWCOMER_TOUR_KEY}_completed`;

/** The tour of the space page for somebody who has signed up in this tab, once. */
export const AfterRegistrationOnboarding = observer(() => {
  const { t } = useTranslation();
  const { authStore, userStore, uiStore } = useStores();
  const { email } = userStore;
  const route = useContext(RoutePattern);
  const isSwitchedOn = useFeatureValue('afterRegistrationOnboarding');
  const [isVisible, setVisible] = useState(false);

  const isNewcomer = authStore.isUser && Boolean(email) && getSessionStorageItem(SIGNED_UP_STORAGE_KEY) !== null;
  const isCompleted = getSessionStorageItem(COMPLETED_KEY) === email;
  // The tour points at the rooms: the page shows recorded events instead, or a list of recordings lies over them.
  const areRoomsHidden =
    route === AppRoute.Playbacks || route === AppRoute.RoomRecords || uiStore.isSpaceRecordsDialogOpen;
  const isWanted =
    isSwitchedOn && isNewcomer && !isCompleted && !areRoomsHidden && !uiStore.isMobileDeviceOrCompactView;

  useEffect(() => {
    const isStarted = getSessionStorageItem(STARTED_KEY) === email;
    if (!isWanted || (isStarted && getSessionStorageItem(STEP_KEY) === null)) return;
    const timer = setTimeout(() => {
      setSessionStorageItem(STARTED_KEY, email);
      setVisible(true);
    }, 1000);
    return () => {
      clearTimeout(timer);
      setVisible(false);
    };
  }, [isWanted, email]);

  const complete = () => {
    setSessionStorageItem(COMPLETED_KEY, email);
    removeSessionStorageItem(STARTED_KEY);
    setVisible(false);
  };
  if (!isVisible) return null;
  return <OnboardingTour steps={afterRegistrationOnboardingSteps(t)} storageKey={STEP_KEY} onComplete={complete} />;
});
