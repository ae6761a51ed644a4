import { JoinErrorToast, showHelpToast } from '#ui-kit/helpToasts.tsx';
import { devicesHelpUrl } from '../Dialogs/DevicesAccessDialog/devicesHelpUrl.ts';

/** Says why a device can't be turned on, and leads to what one can do. */
export const showDeviceHelp = (text: string) =>
  showHelpToast(<JoinErrorToast text={text} href={devicesHelpUrl} />, { toastId: text });
