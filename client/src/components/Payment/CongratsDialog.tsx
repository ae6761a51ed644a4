/*
 * Congratulates the buyer in a dialog with a drawn check mark and confetti. Being open is the
 * store's state alone: closing calls the store, and the observer then draws nothing. That lets the
 * plan pages render it at all times without passing anything.
 */
import { observer } from 'mobx-react-lite';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Dialog } from '#ui-kit/components/Dialog.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import styles from './CongratsDialog.module.css';

/** Stands while the store says that a plan was bought. */
export const CongratsDialog = observer(() => {
  const { t } = useTranslation();
  const { paymentStore } = useStores();
  if (!paymentStore.isPaymentCongratsDialogOpen) return null;
  return (
    <Dialog onClose={() => paymentStore.closePaymentCongratsDialog()}>
      <div className={styles.content}>
        <CongratulationPicture />
        <FigmaTypography size="h3" as="p" center>
          {t('payment.paymentDone')}
        </FigmaTypography>
      </div>
    </Dialog>
  );
});

/**
 * Both circles are centred at 107, the middle of the 214 box, with the check mark over them and
 * the confetti around them. The picture is hidden from screen readers because the text below it
 * says the same.
 */
const CongratulationPicture = () => (
  <svg width="214" height="214" viewBox="0 0 214 214" fill="none" aria-hidden>
    <circle cx="107" cy="107" r="72" fill="var(--zk-success01)" />
    <circle cx="107" cy="107" r="50" fill="var(--zk-successBase)" />
    <path
      d="m84 108 16 16 31-33"
      stroke="var(--zk-contrast)"
      strokeWidth="10"
      strokeLinecap="round"
      strokeLinejoin="round"
    />
    {confetti.map(([x, y, turn, color]) => (
      <rect
        key={`${x} ${y}`}
        x={x}
        y={y}
        width="16"
        height="7"
        rx="3"
        fill={`var(--zk-${color})`}
        transform={`rotate(${turn} ${x} ${y})`}
      />
    ))}
  </svg>
);

/**
 * Each entry is x, y, turn in degrees and colour name. The first is a strip with its corner at 20,
 * 60, turned 30 degrees counter-clockwise about that corner and filled with var(--zk-accent03).
 * The pair of x and y is also the React key, so no two strips may share it.
 */
const confetti = [
  [20, 60, -30, 'accent03'],
  [54, 16, 40, 'warningBase'],
  [108, 6, 80, 'purpleBase'],
  [160, 26, -40, 'accentBase'],
  [196, 72, 60, 'warningBase'],
  [190, 142, -20, 'purpleBase'],
  [150, 190, 40, 'accent03'],
  [92, 198, -10, 'warningBase'],
  [34, 178, -50, 'accentBase'],
  [8, 122, 70, 'purpleBase'],
] as const;
