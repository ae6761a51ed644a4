import { observer } from 'mobx-react-lite';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Portal } from '#ui-kit/components/Portal.tsx';
import { DraggableCard } from '../../Common/DraggableCard/DraggableCard.tsx';
import { PulseChart } from '../../PulseChart/PulseChart.tsx';
import type { PulseChartData } from '../../PulseChart/pulseRecords.ts';
import styles from './PulseStats.module.css';

/** How lively the call is, in a window that can be moved. It comes back where it was left. */
export const PulseStats = observer(({ data }: { data: PulseChartData }) => {
  const { pulseChartOpacityPercents } = useStores().uiStore;
  return (
    <Portal>
      <DraggableCard
        storageKey="pulse-dialog-coordinates"
        className={styles.card}
        style={{ opacity: pulseChartOpacityPercents / 100 }}
      >
        <PulseChart data={data} />
      </DraggableCard>
    </Portal>
  );
});
