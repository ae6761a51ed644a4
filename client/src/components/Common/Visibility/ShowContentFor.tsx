import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useStores } from '#modules/Root/StoresContext.ts';
import { isSpeakerRole } from '#shared/roles.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';

interface Audience {
  children: ReactNode;
  /** Any one of the named roles is enough. */
  moderator?: boolean;
  speaker?: boolean;
  user?: boolean;
  guest?: boolean;
  /** With one of these two: only in that type of room. */
  conference?: boolean;
  webinar?: boolean;
  /** With one of these two: only on that kind of device. */
  desktop?: boolean;
  mobile?: boolean;
}

/** Shows its children to some people in some rooms; without a condition to everybody. */
export const ShowContentFor = observer(({ allExcept = false, ...audience }: Audience & { allExcept?: boolean }) => {
  const { children, conference, webinar, desktop, mobile } = audience;
  const { participantStore, roomStore, userStore } = useStores();
  const { isMobileDevice } = deviceDetector;
  if (isMobileDevice ? desktop : mobile) return null;

  const { myPeer, isWebinar } = roomStore;
  const isModerator = Boolean(myPeer?.isModerator);
  const isSpeaker = Boolean(myPeer && isSpeakerRole(myPeer.appData.roleInRoom));
  const isSignedIn = Boolean(userStore.id);
  const { isWebinarGuest } = participantStore;
  const roles = {
    moderator: isModerator,
    speaker: isSpeaker,
    user: webinar ? isWebinarGuest : !isModerator && isSignedIn,
    guest: webinar ? isWebinarGuest : !isSignedIn && !isModerator && !isSpeaker,
  };
  const asked = (Object.keys(roles) as (keyof typeof roles)[]).filter((role) => audience[role]);
  const isRoleMeant = asked.length === 0 || asked.some((role) => roles[role]);
  const isRoomMeant = Boolean(conference) === Boolean(webinar) || Boolean(webinar) === isWebinar;

  return (isRoleMeant && isRoomMeant) !== allExcept ? children : null;
});

export const DontShowContentFor = (audience: Audience) => <ShowContentFor {...audience} allExcept />;
