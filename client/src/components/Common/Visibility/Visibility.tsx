import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { rootStore } from '#modules/Root/RootStore.ts';
import { isRecordPage } from '#shared/address.ts';
import { isIframe } from '#shared/clientInfo.ts';
import { isWhiteLabel } from '#shared/deployment.ts';

interface Props {
  children: ReactNode;
}

/** Whether another site shows this page as its own. */
export function isWhiteLabelIframe(): boolean {
  return isIframe() && (rootStore.roomStore.isWhiteLabel || isWhiteLabel());
}

/** For what names the product or leads out of the page. */
export const NotWhiteLabelIFrame = observer(({ children }: Props) => (isWhiteLabelIframe() ? null : children));

/** For what must not be in a recording. */
export const HiddenFromRecorder = ({ children }: Props) => (isRecordPage() ? null : children);
