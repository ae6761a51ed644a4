/*
 * Answers a change of connected devices by comparing the browser's list with the lists in the
 * store, then hands over the new speakers and, on phones, may move the microphone. On iOS a
 * headset is known by a speaker and a microphone of one group, on Android by a microphone that the
 * store has not listed yet. Both ways end in one method that writes the list and the choice to the
 * store. The comparisons need the store's old lists, so they come before those writes.
 */
import { isAndroid, isIOS } from '#shared/clientInfo.ts';
import { logger } from '../Telemetry/logger.ts';
import { type Device, SYSTEM_DEVICE_ID } from './Device.ts';
import type { DeviceStore } from './DeviceStore.ts';

/**
 * Keeps the speakers up to date for the life of the page. Phones get the rest of what people expect there: the
 * microphone of a headset that was just connected is the one to use, and afterwards the one before it.
 */
export function followPlatformDevices(store: DeviceStore) {
  const headsets = new HeadsetOnPhone(store);

  globalThis.navigator?.mediaDevices?.addEventListener?.('devicechange', async () => {
    const listed = await navigator.mediaDevices.enumerateDevices();
    const devices = listed.filter(({ deviceId }) => deviceId);
    const speakers = devices.filter(({ kind }) => kind === 'audiooutput');
    const microphones = devices.filter(({ kind }) => kind === 'audioinput');
    // The store adds a nameless one for the system's own.
    const knownSpeakers = store.availableAudioOutputDevicesLocal.filter(({ deviceId }) => deviceId);
    // Taken before the store gets the new speakers below: compared afterwards, the lists would no
    // longer show what changed.
    const hasNewSpeakers = !hasSameIds(speakers, knownSpeakers);
    const hasNewMicrophones = !hasSameIds(microphones, store.availableAudioDevicesLocal);

    store.setAvailableAudioOutputDevices(listed.filter(({ kind }) => kind === 'audiooutput'));
    if (isIOS && (hasNewSpeakers || hasNewMicrophones))
      await headsets.syncMicrophoneWithBluetoothOutputOnIOS(microphones, speakers);
    // A microphone that the person chose stays.
    const isFree = !store.currentAudioDeviceId || store.currentAudioDeviceId === SYSTEM_DEVICE_ID;
    if (!isAndroid || !isFree || !hasNewMicrophones) return;
    try {
      await headsets.syncMicrophoneWithAndroid(microphones);
    } catch (error) {
      logger.error('Devices: Android — failed to sync microphone on devicechange', { error });
    }
  });
}

/** The microphone that sits in one unit with a speaker, as in a Bluetooth headset. */
export function findBluetoothMatchedInputDevice(
  microphones: readonly Device[],
  speakers: readonly Device[],
): Device | undefined {
  const units = speakers.filter(isInUnit).map(({ groupId }) => groupId);
  // The order of the speakers decides. With speakers in groups a and b and a microphone only in b,
  // the map gives undefined and that microphone, and the last find skips the gap.
  return units.map((unit) => microphones.filter(isInUnit).find(({ groupId }) => groupId === unit)).find(Boolean);
}

class HeadsetOnPhone {
  private androidPreviousAudioDeviceId: string | undefined;

  constructor(private readonly store: DeviceStore) {}

  async syncMicrophoneWithBluetoothOutputOnIOS(microphones: readonly Device[], speakers: readonly Device[]) {
    const { currentAudioDeviceId: currentId } = this.store;
    const headset = findBluetoothMatchedInputDevice(microphones, speakers);
    // A matched headset takes over from whatever microphone is current. If it is current already,
    // the next check finds it in the list and nothing happens.
    if (headset && headset.deviceId !== currentId) {
      const bluetoothInputId = headset.deviceId;
      logger.info('Devices: iOS — switching microphone to Bluetooth device', { bluetoothInputId });
      await this.use(headset, microphones);
      return;
    }
    // Only a concrete microphone that has gone needs a replacement.
    if (!currentId || currentId === SYSTEM_DEVICE_ID || find(microphones, currentId)) return;
    const builtIn = findDefaultMicrophone(microphones);
    if (!builtIn) return;
    const { deviceId } = builtIn;
    logger.info('Devices: iOS — Bluetooth disconnected, switching microphone to built-in', { deviceId });
    await this.use(builtIn, microphones);
  }

  async syncMicrophoneWithAndroid(microphones: readonly Device[]) {
    // The known list must still be the one from before this event, or no microphone would count as
    // a newcomer.
    const { availableAudioDevicesLocal: known, currentAudioDeviceId: currentId } = this.store;
    // Android lists the phone's own earpiece only while no headphones are plugged in: its return is no new headset.
    const newcomer = microphones.find(({ deviceId, label }) => !find(known, deviceId) && !/earpiece/i.test(label));
    if (newcomer) {
      // Leaves before the next line, which would otherwise remember the headset as its own
      // predecessor.
      if (newcomer.deviceId === currentId) return;
      this.androidPreviousAudioDeviceId = currentId;
      const context = { deviceId: newcomer.deviceId, previousDeviceId: currentId };
      logger.info('Devices: Android — switching microphone to newly connected device', context);
      await this.use(newcomer, microphones);
      return;
    }
    // An unset id matches no device, so without a current microphone the search for one goes on.
    if (find(microphones, currentId)) return;

    const previous = find(microphones, this.androidPreviousAudioDeviceId);
    if (previous) {
      const { deviceId } = previous;
      logger.info('Devices: Android — restoring previous microphone after disconnect', { deviceId });
      // Forgotten once used, so that a later disconnect does not return to it again.
      this.androidPreviousAudioDeviceId = undefined;
      await this.use(previous, microphones);
      return;
    }
    const fallback = findDefaultMicrophone(microphones);
    if (!fallback) return;
    const { deviceId } = fallback;
    logger.info('Devices: Android — current mic disconnected, switching to default', { deviceId });
    await this.use(fallback, microphones);
  }

  private async use({ deviceId }: Device, microphones: readonly Device[]) {
    // The list goes first, so that the store already has the chosen device in it when the choice
    // arrives.
    this.store.setAvailableAudioDevices(microphones);
    await this.store.setCurrentAudioDevice(deviceId);
  }
}

function find(devices: readonly Device[], wantedId: string | undefined): Device | undefined {
  return devices.find(({ deviceId }) => deviceId === wantedId);
}

/**
 * Undefined only for an empty list, on which both callers leave the store as it is.
 */
function findDefaultMicrophone(devices: readonly Device[]): Device | undefined {
  return find(devices, SYSTEM_DEVICE_ID) ?? devices[0];
}

/**
 * Without a group id, unrelated devices would all seem to be one unit. The system's entry is left
 * out so that a match names a concrete device.
 */
function isInUnit({ deviceId, groupId }: Device): boolean {
  return Boolean(groupId) && deviceId !== SYSTEM_DEVICE_ID;
}

/** In whatever order. */
function hasSameIds(one: readonly Device[], other: readonly Device[]): boolean {
  // Equal lengths and no unknown id mean equal lists as long as no id repeats within a list: a, b
  // equals b, a but not a, c.
  const ids = new Set(one.map(({ deviceId }) => deviceId));
  return one.length === other.length && other.every(({ deviceId }) => ids.has(deviceId));
}
