import { isSafari } from '#shared/clientInfo.ts';
import { isMobileDevice } from '#shared/deviceDetector.ts';
import { logger } from '../Telemetry/logger.ts';

/** The notification sounds. */
export const Sounds = {
  Silence: '/static/sounds/silence.mp3',
  JoinRequest: '/static/sounds/join-request.mp3',
  DemoStarted: '/static/sounds/demo-started.mp3',
  RaiseHand: '/static/sounds/raise-hand.mp3',
} as const;
export type Sounds = (typeof Sounds)[keyof typeof Sounds];

/** Plays a sound on an output device, the system's own without one. Settles once it plays; never rejects. */
export async function playSound(url: string, sinkId?: string) {
  try {
    const sound = getSoundElement();
    const keepAlive = getKeepAliveElement();
    keepAlive.pause();
    if (!sound.paused) sound.pause();
    sound.currentTime = 0;
    sound.src = url;
    await chooseOutput(sound, url, sinkId ?? '');
    await sound.play();
  } catch (error) {
    logger.warn('Audio: Play sound using Audio error', { url, error });
  }
}

/** Fetches sounds before they are needed. */
export function prefetchSounds(...urls: (string | null | undefined)[]) {
  for (const url of urls) {
    if (!url) continue;
    const element = createElement(url);
    element.addEventListener('error', () => logger.error('Asset: Preload audio error', { url }), { once: true });
    element.load();
  }
}

/** Plays the notification sounds, one at a time. */
export const getSoundElement = () => elements().sound;

/** Plays on, all but silent, between the sounds, so that the output device stays awake. */
export const getKeepAliveElement = () => elements().keepAlive;

let usedSinkId: string | undefined;

async function chooseOutput(sound: HTMLAudioElement, url: string, sinkId: string) {
  if (sinkId === usedSinkId || isMobileDevice || isSafari()) return;
  try {
    await sound.setSinkId(sinkId);
    usedSinkId = sinkId;
  } catch (error) {
    logger.warn('Play sound sink change error', { url, sinkId, error });
  }
}

let shared: { sound: HTMLAudioElement; keepAlive: HTMLAudioElement } | undefined;

function elements() {
  return (shared ??= createSharedElements());
}

function createSharedElements() {
  const sound = createElement(Sounds.Silence);
  const keepAlive = Object.assign(createElement(Sounds.Silence), { loop: true, volume: 0.01 });
  sound.addEventListener('ended', () => void keepAlive.play().catch(() => {}));
  return { sound, keepAlive };
}

function createElement(url: string): HTMLAudioElement {
  return Object.assign(new Audio(url), { preload: 'auto', autoplay: false });
}
