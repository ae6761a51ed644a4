/*
 * Holds the state of the dialogs, warnings and notices as MobX observables, changed in actions so
 * that fields which belong together switch at once. The picture cropper is the flow with steps: an
 * opener hides the dialog it came from and sets the source, `setCroppedImage` stores the result,
 * and a waiting `preprocessImage` turns that canvas into a file and clears it. Cancelling brings
 * the hidden dialog back instead. `imageCropperState` ties this together: it tells which dialog to
 * restore and keeps the profile from closing meanwhile.
 */
import { action, computed, observable, observableRef, runInAction, when } from 'mobx';
import { getLocalStorageItem } from '#shared/storage.ts';
import { type NoticeLevel, UploadKind } from '#shared/ui.ts';
import { logger } from '../Telemetry/logger.ts';
import { WindowState } from './WindowState.ts';

/** The pages of the profile dialog. */
export const ProfileDialogState = {
  PROFILE_DATA: 'PROFILE_DATA',
  CHANGE_EMAIL: 'CHANGE_EMAIL',
  CHANGE_PASSWORD: 'CHANGE_PASSWORD',
  CHANGE_EMAIL_REQUEST_SUCCESS: 'CHANGE_EMAIL_REQUEST_SUCCESS',
  CHANGE_PASSWORD_REQUEST_SUCCESS: 'CHANGE_PASSWORD_REQUEST_SUCCESS',
} as const;
/**
 * The union of the values above, so a page added to the object is accepted here without a second
 * edit.
 */
export type ProfileDialogState = (typeof ProfileDialogState)[keyof typeof ProfileDialogState];

/** A text key alone is a notice of the level `Info`. */
export type CommonToast = string | { message: string; type: NoticeLevel };

/** The dialogs, warnings and notices that are open, and the picture that a dialog has cropped. */
export class DialogState extends WindowState {
  /** Hidden, not closed, while the space's logo is cropped. The profile does the same for the person's picture. */
  @observable accessor isSpaceEditDialogShown = true;
  /**
   * Stays true while the avatar is cropped; only `isUserProfileVisible` drops then, so the profile
   * returns on the page where it was left.
   */
  @observable accessor isUserProfileOpen = false;
  @observable accessor isUserProfileVisible = true;
  @observable accessor userProfileDialogState: ProfileDialogState = ProfileDialogState.PROFILE_DATA;

  @observable accessor isDevicesDialogOpen = false;
  @observable accessor isDevicesSettingsDialogMounted = false;
  @observable accessor isDeviceAccessDialogOpen = false;
  @observable accessor isVideoEffectsDialogOpen = false;
  @observable accessor isRecordBroadcastSettingsDialogOpen = false;
  @observable accessor isDesktopAppScreensharingDialogOpen = false;
  @observable accessor isSpaceUsersDialogVisible = false;
  @observable accessor isSpaceRecordsDialogOpen = false;
  @observable accessor isIntegrationDialogOpen = false;
  /**
   * Both the switch and the subject of the dialog: null means that nobody is being renamed.
   */
  @observable accessor participantRenameDialogPeerId: string | null = null;
  /** How long the person has to say that they are still here; 0 while nobody asks. */
  @observable accessor timeoutForParticipantInRoomDialogInSec = 0;

  @observable accessor isPulseDialogVisible = false;
  @observable accessor pulseValue = 0;
  @observable accessor pulseChartOpacityPercents = 100;
  /**
   * Read once, when the object is created. Anything but a stored `true`, a missing entry included,
   * leaves the overlay off.
   */
  @observable accessor isConnectionStatsOverlayVisible = getLocalStorageItem('printConnectionStats') === true;

  @observable accessor isAntivirusBlocksConnectionWarningOpen = false;
  @observable accessor isFireWallBlocksConnectionWarningOpen = false;
  /**
   * Tracked by reference: a new notice must be a new value, as a change inside the same object
   * would notify nobody.
   */
  @observableRef accessor commonToast: CommonToast | null = null;

  /** What the open cropper edits. */
  @observable accessor imageCropperState: UploadKind | null = null;
  /** The address of the picture's data. */
  @observable accessor croppingImage: string | null = null;
  @observableRef accessor croppedImage: HTMLCanvasElement | null = null;
  /**
   * The mark of the latest `preprocessImage` call. It is not observable because only that method
   * compares it.
   */
  private imgProcessingOperationHash = 0;

  /**
   * Derived from the seconds, so there is no second flag to keep in step: 30 opens the dialog and
   * 0 closes it.
   */
  @computed get isParticipantInRoomDialogOpen() {
    return this.timeoutForParticipantInRoomDialogInSec !== 0;
  }

  @action openUserProfile() {
    this.isUserProfileOpen = true;
    this.isUserProfileVisible = true;
  }

  @action closeUserProfile() {
    // The cropper still needs the profile to come back to, so closing is ignored until the
    // cropping has been finished or cancelled.
    if (this.imageCropperState) return;
    this.isUserProfileOpen = false;
    this.isUserProfileVisible = false;
    // `openUserProfile` does not choose a page, so without this reset the profile would open next
    // time where it was left.
    this.userProfileDialogState = ProfileDialogState.PROFILE_DATA;
  }

  @action openUserAvatarCropper(source: string) {
    this.imageCropperState = UploadKind.userAvatar;
    this.isUserProfileVisible = false;
    this.openImageCropper(source);
  }

  @action openSpaceLogoCropper(source: string) {
    this.imageCropperState = UploadKind.spaceLogo;
    this.isSpaceEditDialogShown = false;
    this.openImageCropper(source);
  }

  @action openImageCropper(source: string) {
    this.croppingImage = source;
    // A result nobody has collected is dropped; otherwise `preprocessImage` would take the earlier
    // picture for the new one.
    this.croppedImage = null;
  }

  /** Cancels the cropping. */
  @action closeImageCropper() {
    // Both checks read `imageCropperState`, so they have to run before it is cleared below. After
    // a finished crop it is already null, and neither dialog is touched here.
    if (this.imageCropperState === UploadKind.userAvatar) this.isUserProfileVisible = true;
    if (this.imageCropperState === UploadKind.spaceLogo) this.isSpaceEditDialogShown = true;
    this.imageCropperState = null;
    this.croppedImage = null;
    this.croppingImage = null;
  }

  /** Closes the cropper; who opened it shows its own dialog again. */
  @action setCroppedImage(canvas: HTMLCanvasElement | null | undefined) {
    // Without a canvas there is no result, and the cropper stays open.
    if (!canvas) return;
    this.croppedImage = canvas;
    this.imageCropperState = null;
  }

  /** Waits for the next cropped picture. When several wait, only the last who asked gets it. */
  async preprocessImage(mimeType: string): Promise<File | null> {
    // Say the first caller stores 0.3 and a second one 0.7. One picture wakes both; the first
    // finds 0.7 in the field and returns null, the second goes on.
    const operation = Math.random();
    this.imgProcessingOperationHash = operation;
    // Resolves at once if a picture is already there. Cancelling leaves the field null, so the
    // wait then lasts until a later crop.
    await when(() => this.croppedImage !== null);
    // Checked before the picture is read or cleared, so that an outdated caller leaves it to the
    // latest one.
    if (operation !== this.imgProcessingOperationHash) return null;

    const image = await encode(this.croppedImage, mimeType);
    // `encode` answers failures with null instead of throwing, so this runs after them too. The
    // next call then waits for a new picture. An own action is needed because the code after an
    // `await` is outside any earlier one.
    runInAction(() => (this.croppedImage = null));
    // Browsers encode what they can: a drawing or an animation comes back as a plain picture.
    return image && new File([image], 'image', { type: image.type || mimeType });
  }

  @action setCommonToast(toast: CommonToast) {
    // There is one place for a notice and no queue: a new one replaces the one on show.
    this.commonToast = toast;
  }
  @action disposeCommonToast() {
    this.commonToast = null;
  }

  /** Those of a page, which close with it. */
  @action closeDialogs() {
    // Has to come before `closeUserProfile`, which does nothing while a cropper is open. This may
    // mark the profile as visible again, but observers run only after the whole action and see it
    // closed.
    this.closeImageCropper();
    this.closeUserProfile();
    this.isDevicesDialogOpen = false;
    this.isDeviceAccessDialogOpen = false;
    this.isVideoEffectsDialogOpen = false;
    this.isRecordBroadcastSettingsDialogOpen = false;
    this.isDesktopAppScreensharingDialogOpen = false;
    this.isIntegrationDialogOpen = false;
    this.isPulseDialogVisible = false;
    this.participantRenameDialogPeerId = null;
    this.timeoutForParticipantInRoomDialogInSec = 0;
  }

  @action setParticipantRenameDialogPeerId(peerId: string) {
    this.participantRenameDialogPeerId = peerId;
  }
  @action resetParticipantRenameDialogPeerId() {
    this.participantRenameDialogPeerId = null;
  }

  @action openDevicesDialog() {
    this.isDevicesDialogOpen = true;
  }
  @action closeDevicesDialog() {
    this.isDevicesDialogOpen = false;
  }

  @action togglePulseDialog() {
    this.isPulseDialogVisible = !this.isPulseDialogVisible;
  }
  @action toggleConnectionStatsOverlay() {
    // Changes the field alone; the stored flag that gave the first value is not written here.
    this.isConnectionStatsOverlayVisible = !this.isConnectionStatsOverlayVisible;
  }

  @action setIsSpaceEditDialogShown(value: boolean) {
    this.isSpaceEditDialogShown = value;
  }
  @action setIsUserProfileVisible(value: boolean) {
    this.isUserProfileVisible = value;
  }
  @action setUserProfileDialogState(value: ProfileDialogState) {
    this.userProfileDialogState = value;
  }
  @action setIsDevicesSettingsDialogMounted(value: boolean) {
    this.isDevicesSettingsDialogMounted = value;
  }
  @action setIsDeviceAccessDialogOpen(value: boolean) {
    this.isDeviceAccessDialogOpen = value;
  }
  @action setIsVideoEffectsDialogOpen(value: boolean) {
    this.isVideoEffectsDialogOpen = value;
  }
  @action setIsRecordBroadcastSettingsDialogOpen(value: boolean) {
    this.isRecordBroadcastSettingsDialogOpen = value;
  }
  @action setIsDesktopAppScreensharingDialogOpen(value: boolean) {
    this.isDesktopAppScreensharingDialogOpen = value;
  }
  @action setIsSpaceUsersDialogVisible(value: boolean) {
    this.isSpaceUsersDialogVisible = value;
  }
  @action setIsSpaceRecordsDialogOpen(value: boolean) {
    this.isSpaceRecordsDialogOpen = value;
  }
  @action setIsIntegrationDialogOpen(value: boolean) {
    this.isIntegrationDialogOpen = value;
  }
  @action setTimeoutForParticipantInRoomDialog(seconds: number) {
    this.timeoutForParticipantInRoomDialogInSec = seconds;
  }
  @action setPulseValue(value: number) {
    this.pulseValue = value;
  }
  @action setIsAntivirusBlocksConnectionWarningOpen(value: boolean) {
    this.isAntivirusBlocksConnectionWarningOpen = value;
  }
  @action setIsFirewallBlocksConnectionWarningOpen(value: boolean) {
    this.isFireWallBlocksConnectionWarningOpen = value;
  }
}

/**
 * Gives null both when the browser cannot encode the canvas and when `toBlob` throws, for instance
 * on a canvas tainted by a picture from another origin.
 */
async function encode(canvas: HTMLCanvasElement | null, mimeType: string): Promise<Blob | null> {
  try {
    // The `await` matters: with a bare `return` a rejected promise would leave the function past
    // the `catch`. The 1 asks for the best quality in formats that lose detail.
    return await new Promise<Blob | null>((resolve) => canvas!.toBlob(resolve, mimeType, 1));
  } catch (error) {
    logger.warn('Failed to encode the cropped image', { case: 'preprocessImage', error });
    return null;
  }
}
