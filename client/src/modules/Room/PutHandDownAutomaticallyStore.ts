import { t } from '#locales/i18n.ts';
import { dismissToast, hasToast, showSuccessToast } from '#ui-kit/toasts.tsx';
import { type BusEvent, eventBus, subscribe } from '../Bus/eventBus.ts';
import type { MyPeer } from '../Peers/MyPeer.ts';
import { CallEvent } from '#shared/busEvents.ts';

/** `dismissToast` with it keeps the hand up. */
export const PUT_HAND_DOWN_TOAST = 'put-hand-automatically';

/** Whoever raised a hand and has spoken since gets it taken down, unless they say no within ten seconds. */
export class PutHandDownAutomaticallyStore {
  private dominantSpeakerTimer: ReturnType<typeof setTimeout> | undefined;
  private putDownTimer: ReturnType<typeof setTimeout> | undefined;
  private lastAudioAtInMs = 0;

  constructor(private readonly room: { readonly myPeer: MyPeer | null }) {
    eventBus.register(this);
  }

  @subscribe(CallEvent.ActiveSpeakerChanged)
  handleDominantSpeakerChange({ payload }: BusEvent<typeof CallEvent.ActiveSpeakerChanged>) {
    const { myPeer } = this.room;
    this.reset();
    if (!myPeer?.isHandRaised || payload.peer.id !== myPeer.peerId) return;
    this.dominantSpeakerTimer = setTimeout(() => this.checkIsStillActiveSpeaker(), CHECK_DELAY_MS);
  }

  @subscribe(CallEvent.MyPeerAudioVolumeChanged)
  handleMyAudioVolumeChange({ payload }: BusEvent<typeof CallEvent.MyPeerAudioVolumeChanged>) {
    if (payload.volume > 0) this.lastAudioAtInMs = Date.now();
  }

  /** A cough makes somebody the dominant speaker too. */
  checkIsStillActiveSpeaker() {
    const hasSpoken = Date.now() - this.lastAudioAtInMs <= CHECK_DELAY_MS;
    if (!hasSpoken || !this.room.myPeer?.isHandRaised || hasToast(PUT_HAND_DOWN_TOAST)) return;
    showSuccessToast(t('room.putHandDown.toastMessage'), {
      toastId: PUT_HAND_DOWN_TOAST,
      autoClose: false,
      closeOnClick: false,
      draggable: false,
      buttonProps: {
        id: 'keep-hand-raised',
        size: 'small',
        text: t('room.putHandDown.keepRaised'),
        onClick: () => dismissToast(PUT_HAND_DOWN_TOAST),
      },
      // Behind other toasts it may have to wait, and so has the hand.
      onOpen: () => (this.putDownTimer = setTimeout(() => this.putHandDown(), COUNTDOWN_MS)),
      onClose: () => clearTimeout(this.putDownTimer),
    });
  }

  /** Forgets who began to speak. */
  reset() {
    clearTimeout(this.dominantSpeakerTimer);
  }

  dispose() {
    this.reset();
    dismissToast(PUT_HAND_DOWN_TOAST);
    eventBus.unregister(this);
  }

  private putHandDown() {
    dismissToast(PUT_HAND_DOWN_TOAST);
    const { myPeer } = this.room;
    if (myPeer?.isHandRaised) void myPeer.toggleRaiseHand();
  }
}

/** Also the longest silence after which a person still counts as speaking. */
const CHECK_DELAY_MS = 2000;
const COUNTDOWN_MS = 10_000;
