import { observer } from 'mobx-react-lite';
import { useMediaQuery } from '#ui-kit/hooks/useMediaQuery.ts';
import { ButtonSelect } from '#ui-kit/components/ButtonSelect.tsx';
import { MediaQuery } from '#ui-kit/constants.ts';
import { type PlanPeriodOption, usePlanPeriodOptions } from '../usePlanPeriodOptions.ts';
import { VortaxelMobilePeriodDropdown } from './VortaxelMobilePeriodDropdown.tsx';

interface PeriodSelectorProps {
  selectedPeriodId: string;
  onPeriodChange(option: Pick<PlanPeriodOption, 'id' | 'value' | 'text'>): void;
  /** Short texts at every width, and a list in place of the buttons a little earlier. */
  isBrief?: boolean;
}

/** For how long the person wants to buy. */
export const PeriodSelector = observer(({ selectedPeriodId, onPeriodChange, isBrief = false }: PeriodSelectorProps) => {
  const options = usePlanPeriodOptions(selectedPeriodId, isBrief);
  const isNarrow = useMediaQuery(isBrief ? MediaQuery.WIDTH_640 : MediaQuery.WIDTH_568);
  if (!isNarrow) return <ButtonSelect size="small" options={options.vortaxelPeriodOptions} onChange={onPeriodChange} />;
  return (
    <VortaxelMobilePeriodDropdown
      selectedPeriodId={selectedPeriodId}
      periodOptions={options.vortaxelMobilePeriodOptions}
      onPeriodChange={onPeriodChange}
    />
  );
});
