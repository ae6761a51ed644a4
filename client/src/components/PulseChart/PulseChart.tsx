/*
 * Draws three lines over time, with a card above for each that shows a number and switches its
 * line on or off. The cards table ties it together: its names are the keys of the data, and both
 * the buttons and the drawn series come from it in the same order. What is hidden lives in the
 * component alone and is forgotten when it unmounts. The data comes in through the props and is
 * not changed here.
 */
import CircleQuestionMark from 'lucide-react/icons/circle-question-mark';
import Eye from 'lucide-react/icons/eye';
import Smile from 'lucide-react/icons/smile';
import User from 'lucide-react/icons/user';
import X from 'lucide-react/icons/x';
import type { LucideIcon } from 'lucide-react';
import { useState } from 'react';
import { useTranslation } from '#locales/useTranslation.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { Chart, type ChartOptions } from '#ui-kit/components/Chart.tsx';
import { FigmaTypography } from '#ui-kit/components/FigmaTypography.tsx';
import { Icon } from '#ui-kit/components/Icon.tsx';
import { IconButton } from '#ui-kit/components/IconButton.tsx';
import styles from './PulseChart.module.css';
import { getTimeLabels, type PulseChartData } from './pulseRecords.ts';

interface PulseChartProps {
  data: PulseChartData;
  /**
   * Added to the root element beside its own class, so that a parent can place the chart.
   */
  className?: string;
  /** For a call that is over; otherwise the cards show the latest values. */
  showMaxValuesInLegend?: boolean;
  /**
   * Without it there is no close button, and so nothing here touches uiStore.
   */
  canClose?: boolean;
}

/** How many people were there, looked on and took part, as lines over time. */
export const PulseChart = ({
  data,
  className = '',
  showMaxValuesInLegend = false,
  canClose = true,
}: PulseChartProps) => {
  const { t } = useTranslation();
  const { uiStore } = useStores();
  // Holds the names that are switched off, so the empty list at the start means that all lines
  // show.
  const [hidden, setHidden] = useState<readonly SeriesName[]>([]);
  // Builds a new list either way, as React would not redraw for the same array changed in place. A
  // second click on a card takes its name out again.
  const toggle = (name: SeriesName) =>
    setHidden(hidden.includes(name) ? hidden.filter((other) => other !== name) : [...hidden, name]);
  // For the values 2, 5, 3 the card shows 5 with showMaxValuesInLegend and 3 without it. With no
  // points yet both ways give 0: the maximum through its first argument, the latest value through
  // the fallback at the end.
  const valueOf = ({ data: values }: { data: readonly number[] }) =>
    (showMaxValuesInLegend ? Math.max(0, ...values) : values.at(-1)) ?? 0;

  return (
    <div className={`${styles.root} ${className}`}>
      <div className={styles.titleRow}>
        <FigmaTypography size="h3">{t('pulse.activityInClass')}</FigmaTypography>
        {canClose && (
          <IconButton
            id="close-pulse-chart"
            size="small"
            subVariant="clear"
            icon={<Icon of={X} />}
            aria-label={t('common.close')}
            onClick={() => uiStore.togglePulseDialog()}
          />
        )}
      </div>
      <div className={styles.legend}>
        {cards.map(({ name, icon, label, hint }) => (
          <button
            key={name}
            type="button"
            aria-pressed={!hidden.includes(name)}
            className={`${styles.card} ${styles[data[name].className]}`}
            onClick={() => toggle(name)}
          >
            <span className={styles.hint}>
              <Icon of={CircleQuestionMark} size={14} />
              {t(hint)}
            </span>
            <span className={styles.value}>
              <Icon of={icon} size={20} />
              {valueOf(data[name])}
            </span>
            <span>{t(label)}</span>
          </button>
        ))}
      </div>
      <Chart
        className={`pulse-chart ${styles.chart}`}
        data={{
          labels: getTimeLabels(data.participantsTotal.data.length),
          series: cards
            .filter(({ name }) => !hidden.includes(name))
            .map(({ name }) => ({ ...data[name], className: styles[data[name].className] })),
        }}
        options={chartOptions}
      />
    </div>
  );
};

/**
 * Follows from the data type, so a series renamed there makes the table below fail to compile.
 */
type SeriesName = keyof PulseChartData;

/**
 * The order here is that of the cards and of the series given to the chart. "as const" keeps the
 * names and translation keys as exact strings, which lets a name index the data, while "satisfies"
 * still checks the shape of each row.
 */
const cards = [
  { name: 'participantsTotal', icon: User, label: 'pulse.totalOnline', hint: 'pulse.totalOnlineHint' },
  { name: 'participantsWithActiveTab', icon: Eye, label: 'pulse.activeTab', hint: 'pulse.activeTabHint' },
  { name: 'participantsWithActivities', icon: Smile, label: 'pulse.interactives', hint: 'pulse.interactivesHint' },
] as const satisfies { name: SeriesName; icon: LucideIcon; label: string; hint: string }[];

/**
 * The vertical axis starts at 0 and has whole numbers alone, since the lines count people.
 * Declared outside the component, the object stays the same from one render to the next.
 */
const chartOptions: ChartOptions = {
  showPoint: false,
  showArea: true,
  chartPadding: { top: 35, left: 20, right: 25 },
  axisX: { scaleMinSpace: 30, showGrid: true, labelOffset: { x: -15, y: 10 } },
  axisY: {
    scaleMinSpace: 25,
    onlyInteger: true,
    showGrid: true,
    showLabel: true,
    offset: 10,
    low: 0,
    labelOffset: { y: 5 },
  },
};
