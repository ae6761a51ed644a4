import { reaction, when } from 'mobx';
import { useEffect } from 'react';
import { t } from '#locales/i18n.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { dismissToast, showSuccessToast, showWarningToast } from '#ui-kit/toasts.tsx';

interface Notices {
  permission: 'hasCameraPermission' | 'hasMicrophonePermission' | 'hasScreenSharingPermission';
  allowed: 'allowedBroadcastVideo' | 'allowedBroadcastAudio' | 'allowedBroadcastScreen';
  forbidden: 'forbiddenBroadcastVideo' | 'forbiddenBroadcastAudio' | 'forbiddenBroadcastScreen';
}

const notices: readonly Notices[] = [
  {
    permission: 'hasCameraPermission',
    allowed: 'allowedBroadcastVideo',
    forbidden: 'forbiddenBroadcastVideo',
  },
  {
    permission: 'hasMicrophonePermission',
    allowed: 'allowedBroadcastAudio',
    forbidden: 'forbiddenBroadcastAudio',
  },
  {
    permission: 'hasScreenSharingPermission',
    allowed: 'allowedBroadcastScreen',
    forbidden: 'forbiddenBroadcastScreen',
  },
];

/** The breakout rooms of a room count as that room. */
let lastNoticedRoomId: string | null = null;

/** Tells this participant what a moderator does not let them do: once when they come, then at every change. */
export function useBroadcastPermissionNotices() {
  const { roomStore } = useStores();

  useEffect(
    () =>
      when(
        () => roomStore.myPeer !== null,
        () => {
          const roomId = roomStore.parentRoomId || roomStore.id;
          if (roomId === lastNoticedRoomId) return;
          lastNoticedRoomId = roomId;
          for (const { permission, forbidden } of notices) {
            if (!roomStore.myPeer![permission]) showWarningToast(t(`warnings.${forbidden}`), { toastId: forbidden });
          }
        },
      ),
    [roomStore],
  );

  useEffect(() => {
    const stops = notices.map(({ permission, allowed, forbidden }) =>
      reaction(
        () => roomStore.myPeer?.[permission],
        (isAllowed, wasAllowed) => {
          if (isAllowed === undefined || wasAllowed === undefined) return;
          // What was told before, also at the door, no longer holds, and may still wait for its turn.
          dismissToast(allowed, forbidden);
          if (isAllowed) showSuccessToast(t(`warnings.${allowed}`), { toastId: allowed });
          else showWarningToast(t(`warnings.${forbidden}`), { toastId: forbidden });
        },
      ),
    );
    return () => stops.forEach((stop) => stop());
  }, [roomStore]);
}
