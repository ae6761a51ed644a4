/*
 * Draws series of numbers as lines in an SVG whose coordinates are real pixels. `useSize` measures
 * the element once it is mounted and again when it changes, and each new size redraws the chart.
 * The paddings leave a box for the plot, `scaleTicks` chooses the values of the horizontal lines,
 * and `x` and `y` turn a position and a value into a place in that box. Grid, labels, lines, areas
 * and points all use these two, which keeps them aligned.
 */
import { type ComponentPropsWithoutRef, useEffect, useRef, useState } from 'react';
import styles from './Chart.module.css';

export interface ChartData {
  /** Below the points, in their order; an empty one is not drawn. */
  labels: readonly (string | null)[];
  /** A series takes its colour from the `color` of its class. */
  series: readonly { className?: string; data: readonly number[] }[];
}

interface AxisOptions {
  /**
   * Leaving it out shows the lines; it takes an explicit false to hide them.
   */
  showGrid?: boolean;
  /** Least pixels between two lines of the grid. */
  scaleMinSpace?: number;
  labelOffset?: { x?: number; y?: number };
}

export interface ChartOptions {
  showArea?: boolean;
  showPoint?: boolean;
  chartPadding?: { top?: number; right?: number; bottom?: number; left?: number };
  axisX?: AxisOptions;
  axisY?: AxisOptions & {
    onlyInteger?: boolean;
    showLabel?: boolean;
    /** Room for the labels. */
    offset?: number;
    low?: number;
  };
}

interface ChartProps extends Omit<ComponentPropsWithoutRef<'svg'>, 'type'> {
  data: ChartData;
  options?: ChartOptions;
}

/** Room for the labels below the lines. */
const LABELS_HEIGHT = 20;

/** Lines over time, half as high as wide unless a class gives another height. */
export const Chart = ({ data, options = {}, className = '', ...svgProps }: ChartProps) => {
  // Both are 0 at first, and the SVG stays empty until its width is known. The element itself is
  // still rendered, since the observer needs it.
  const [element, { width, height }] = useSize();
  const { showArea = false, showPoint = true, chartPadding = {}, axisX = {}, axisY = {} } = options;

  // By default 10 + 20 = 30 pixels. The room for the labels is kept even when they are hidden,
  // unless `offset` is 0.
  const left = (chartPadding.left ?? 10) + (axisY.offset ?? 20);
  // In an element narrower than its margins the box shrinks to no width instead of turning inside
  // out; `bottom` is guarded likewise.
  const right = Math.max(width - (chartPadding.right ?? 10), left);
  const top = chartPadding.top ?? 10;
  const bottom = Math.max(height - (chartPadding.bottom ?? 5) - LABELS_HEIGHT, top);

  const values = data.series.flatMap((series) => series.data);
  // Unless the caller sets the lower end, the axis includes zero: values from 3 to 9 start at 0,
  // values from -4 to 9 at -4. The extra 0 also covers a chart without values.
  const low = axisY.low ?? Math.min(...values, 0);
  // With `low + 1` among the values the scale spans at least 1, so series that are empty or all
  // zero do not make `y` divide by zero.
  const ticks = scaleTicks(
    low,
    Math.max(...values, low + 1),
    (bottom - top) / (axisY.scaleMinSpace ?? 20),
    axisY.onlyInteger,
  );
  // The scale ends at the last tick rather than at the largest value, which puts the highest grid
  // line at the top of the box.
  const high = ticks.at(-1)!;

  // The number of gaps between points, taken from the longest of labels and series. The 2 makes it
  // at least 1, so a single point lands at the left edge without a division by zero.
  const lastPoint = Math.max(data.labels.length, ...data.series.map((series) => series.data.length), 2) - 1;
  const x = (index: number) => left + ((right - left) * index) / lastPoint;
  // Subtracted because y grows downwards in SVG. With a scale from 0 to 10 and a box from 10 down
  // to 110, the value 5 lies at 110 - 100 * 5 / 10 = 60.
  const y = (value: number) => bottom - ((bottom - top) * (value - low)) / (high - low);

  return (
    <svg {...svgProps} ref={element} className={`${styles.chart} ${className}`}>
      {width > 0 && (
        <>
          {ticks.map((tick) => (
            <g key={tick}>
              {axisY.showGrid !== false && (
                <line className={styles.grid} x1={left} x2={right} y1={y(tick)} y2={y(tick)} />
              )}
              {axisY.showLabel !== false && (
                <text
                  className={styles.label}
                  textAnchor="end"
                  x={left - 6 + (axisY.labelOffset?.x ?? 0)}
                  y={y(tick) + (axisY.labelOffset?.y ?? 0)}
                >
                  {tick}
                </text>
              )}
            </g>
          ))}
          {data.labels.map((label, index) =>
            label ? (
              // oxlint-disable-next-line react/no-array-index-key -- a label is its place
              <g key={index}>
                {axisX.showGrid !== false && (
                  <line className={styles.grid} x1={x(index)} x2={x(index)} y1={top} y2={bottom} />
                )}
                <text
                  className={styles.label}
                  x={x(index) + (axisX.labelOffset?.x ?? 0)}
                  y={bottom + 12 + (axisX.labelOffset?.y ?? 0)}
                >
                  {label}
                </text>
              </g>
            ) : null,
          )}
          <g>
            {data.series.map((series, index) => {
              // Shared by the line and the area. The area adds a bottom corner at the left edge
              // and one below the series' own last point, so a short series is not filled to the
              // right edge.
              const points = series.data.map((value, point) => `${x(point)},${y(value)}`);
              return (
                // oxlint-disable-next-line react/no-array-index-key -- series may lack a name
                <g key={series.className ?? index} className={`${styles.series} ${series.className ?? ''}`}>
                  {showArea && points.length > 1 && (
                    <polygon
                      className={styles.area}
                      points={[`${left},${bottom}`, ...points, `${x(points.length - 1)},${bottom}`].join(' ')}
                    />
                  )}
                  <polyline className={styles.line} points={points.join(' ')} />
                  {showPoint &&
                    series.data.map((value, point) => (
                      // oxlint-disable-next-line react/no-array-index-key -- a point is its place
                      <circle key={point} fill="currentColor" cx={x(point)} cy={y(value)} r={3} />
                    ))}
                </g>
              );
            })}
          </g>
        </>
      )}
    </svg>
  );
};

/** Round numbers from `low` to `high` or just above it, at most so many steps. */
export function scaleTicks(low: number, high: number, maxSteps: number, onlyInteger = false): number[] {
  // From 0 to 37 with room for 5.8 steps, 5 are allowed, and each must cover at least 7.4.
  const wanted = (high - low) / Math.max(Math.floor(maxSteps), 1);
  const power = 10 ** Math.floor(Math.log10(wanted));
  // Takes the first of 1, 2, 5 and 10 times the power of ten that is large enough: for 7.4 the
  // power is 1 and the step 10. Rounding up is what keeps the number of steps within the limit.
  const round = [1, 2, 5, 10].map((factor) => factor * power).find((step) => step >= wanted) ?? wanted;
  // A step such as 0.5 becomes 1. The ticks are whole numbers as long as `low` is one.
  const step = onlyInteger ? Math.max(Math.ceil(round), 1) : round;
  // In the example 3.7 becomes 4 steps: 0, 10, 20, 30, 40. The small subtraction stops a quotient
  // that floating point leaves just above a whole number from adding a needless line.
  const count = Math.ceil((high - low) / step - 1e-9);
  // Twelve digits cut off the noise of floating point, which would show in the labels: 3 * 0.1
  // becomes 0.3 instead of 0.30000000000000004.
  return Array.from({ length: count + 1 }, (_, index) => Number((low + index * step).toPrecision(12)));
}

function useSize() {
  const element = useRef<SVGSVGElement>(null);
  const [size, setSize] = useState({ width: 0, height: 0 });
  // The observer also reports once right after it starts, which gives the first size.
  useEffect(() => {
    const observer = new ResizeObserver(([entry]) => entry && setSize(entry.contentRect));
    observer.observe(element.current!);
    return () => observer.disconnect();
  }, []);
  return [element, size] as const;
}
