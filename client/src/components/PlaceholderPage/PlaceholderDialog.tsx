import { Dialog } from '../../ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '../../ui-kit/components/FigmaTypography.tsx';

interface PlaceholderDialogProps {
  name: string;
  onClose(): void;
}

/** Stands where a dialog is still to come, as `PlaceholderPage` does for pages. */
export const PlaceholderDialog = ({ name, onClose }: PlaceholderDialogProps) => (
  <Dialog title={name} onClose={onClose}>
    <FigmaTypography>This dialog is not built yet.</FigmaTypography>
  </Dialog>
);
