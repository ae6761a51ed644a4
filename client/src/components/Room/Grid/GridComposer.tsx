/*
 * Lays out one page of tiles in up to two areas, big slots and small slots, with the panels and
 * the pagination beside or below them. GridComposer waits until it may draw, then Areas finds the
 * place for the panels and sets the style of the root. BigArea and SmallArea measure through their
 * first cell, cap their tiles by the result and report the tile size back to gridComposer. The
 * layout string links them: Areas builds it, and the areas hand it to the measuring hooks.
 */
import { observer } from 'mobx-react-lite';
import { type CSSProperties, type ReactNode, useEffect, useMemo, useState } from 'react';
import type { GridComposerStore, TemplateOptions } from '#modules/Grid/GridComposerStore.ts';
import { gridRootAreasStyle, lastRowCenteringRules, smallGridStyle } from '#modules/Grid/gridStyles.ts';
import type { SmallGridPattern } from '#modules/Grid/gridTemplates.ts';
import type { SlotsPage } from '#modules/Grid/SlotsPagination.ts';
import { useStores } from '#modules/Root/StoresContext.ts';
import { deviceDetector } from '#shared/deviceDetector.ts';
import { Divider } from '#ui-kit/components/Divider.tsx';
import { HiddenFromRecorder } from '../../Common/Visibility/Visibility.tsx';
import styles from './GridComposer.module.css';
import { GridPagination } from './pagination/GridPagination.tsx';
import { HybridPagination } from './pagination/HybridPagination.tsx';
import { useHybridPagination } from './pagination/useHybridPagination.ts';
import { ActiveSpeakerPanel } from './panels/ActiveSpeakerPanel.tsx';
import { RaisedHandsPanel } from './panels/RaisedHandsPanel.tsx';
import { SlotList } from './SlotList.tsx';
import { useBigSlotSizes, useSmallSlotSizes } from './slotSizes.ts';
import { useGridSwipe } from './useGridSwipe.ts';
import { useSmoothMoves } from './useSmoothMoves.ts';

export interface GridComposerProps {
  page: SlotsPage;
  /** There is more than one page. */
  isPagination: boolean;
  /**
   * Speaks of the grid as a whole, while page.hasBigSlots speaks of the page being shown; the two
   * can differ.
   */
  hasBigSlots: boolean;
  hasSmallSlots: boolean;
  gridComposer: GridComposerStore;
  templateOptions?: TemplateOptions;
  isSpeakerPanelOn: boolean;
  isRaisedHandsPanelOn: boolean;
  smallGridPattern: SmallGridPattern;
  gap: number;
  isCompactWidth: boolean;
  isCompactWithSidePanel: boolean;
  isSidePanelVisible: boolean;
  noOuterPadding: boolean;
  /**
   * When left out, SlotList uses 'slots'.
   */
  gridId?: string;
}

/** Sizes settle while the room opens; tiles drawn before would jump. */
const SETTLING_MS = 300;

/**
 * Draws nothing in three cases: within 300 ms of mounting, without template options, and when the
 * grid has neither kind of slot. The wait counts from the mount alone, so a template that changes
 * later shows at once.
 */
export const GridComposer = (props: GridComposerProps) => {
  const [isSettled, setSettled] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(true), SETTLING_MS);
    // An unmount within the wait would otherwise leave a timer that sets the state of a component
    // that is gone.
    return () => clearTimeout(timer);
  }, []);

  const { templateOptions, hasBigSlots, hasSmallSlots } = props;
  if (!isSettled || !templateOptions || !(hasBigSlots || hasSmallSlots)) return null;
  // Named again after the spread because the check above narrows only the local variable; within
  // props its type still allows undefined, which Areas does not accept.
  return <Areas {...props} templateOptions={templateOptions} />;
};

const Areas = observer((props: GridComposerProps & { templateOptions: TemplateOptions }) => {
  const { page, templateOptions, hasBigSlots, hasSmallSlots, gap, noOuterPadding } = props;
  const { isSpeakerPanelOn, isRaisedHandsPanelOn } = props;
  const { hybridPagination, areasDirection, smallSlotsDirection, panelsPosition } = templateOptions;
  // Called whatever the template is, since hooks have to run on every render in the same order.
  const { totalPages } = useHybridPagination(hybridPagination);

  const arePanelsOn = isSpeakerPanelOn || isRaisedHandsPanelOn;
  // Asks about the whole grid, not the page, so on a page without big slots a wish for the big
  // area does not move the panels over to the small one.
  const areWantedBesideBig = panelsPosition === 'big-slots' && hasBigSlots;
  // The panels get at most one place: the last row under hybrid pagination, otherwise the big
  // area, otherwise the small one. With a panel on, big slots on the page and areasDirection
  // 'row', areBesideBig is true and thereby areBesideSmall is false. With another areasDirection,
  // no wish for the big area and smallSlotsDirection 'row', it is the other way round.
  const areBesideBig =
    !hybridPagination && page.hasBigSlots && arePanelsOn && (areasDirection === 'row' || areWantedBesideBig);
  const areBesideSmall =
    !hybridPagination && !areBesideBig && smallSlotsDirection === 'row' && arePanelsOn && !areWantedBesideBig;

  // A compact width is enough by itself; the other flag counts only while the side panel is
  // visible. A compact grid has no dividers, whatever the template says.
  const isCompact = props.isCompactWidth || (props.isCompactWithSidePanel && props.isSidePanelVisible);
  const hasDividers = !isCompact && !templateOptions.dividersHidden;
  const panels = <Panels {...props} />;
  const { columns, rows } = props.smallGridPattern;
  const { bigSlots, hasSmallSlots: hasSmallArea } = page;
  // Joined into a string so that it compares by value: equal parts give an equal string on every
  // render, where a new array would look like a change each time. One more big slot turns
  // 'row,70,1,true,2,3' into 'row,70,2,true,2,3'.
  const layout = [
    areasDirection,
    templateOptions.bigAreaInPercent,
    bigSlots.length,
    hasSmallArea,
    columns,
    rows,
  ].join();

  return (
    <div
      data-hybrid-pagination={hybridPagination ? 1 : 0}
      className={`${styles.root} ${noOuterPadding ? styles.noOuterPadding : ''}`}
      style={
        {
          '--gap': `${gap}px`,
          ...gridRootAreasStyle({
            ...templateOptions,
            gap,
            hasBigSlots,
            hasSmallSlots,
            isSpeakerPanelOn,
            isRaisedHandsPanelOn,
            hasSeveralHybridPages: totalPages > 1,
          }),
        } as CSSProperties
      }
    >
      {page.hasBigSlots && (
        <BigArea {...props} layout={layout} panels={areBesideBig && panels} hasDivider={hasDividers} />
      )}
      {page.hasSmallSlots && (
        <SmallArea
          {...props}
          layout={layout}
          panels={areBesideSmall && panels}
          hasDivider={hasDividers && smallSlotsDirection === 'row'}
        />
      )}
      {hybridPagination && (
        <div className={styles.lastRow}>
          {panels}
          <HybridPagination />
        </div>
      )}
    </div>
  );
});

/**
 * The element made from this is truthy even when both panels are off and it renders nothing. The
 * areas test their panels prop for truth, so Areas has to check arePanelsOn before passing it;
 * areBesideBig and areBesideSmall include that check.
 */
const Panels = ({
  isSpeakerPanelOn,
  isRaisedHandsPanelOn,
}: Pick<GridComposerProps, 'isSpeakerPanelOn' | 'isRaisedHandsPanelOn'>) => (
  <>
    {isSpeakerPanelOn && <ActiveSpeakerPanel />}
    {isRaisedHandsPanelOn && <RaisedHandsPanel />}
  </>
);

interface AreaProps extends GridComposerProps {
  templateOptions: TemplateOptions;
  /** Changes with all that gives the areas and their tiles another size. */
  layout: string;
  /**
   * False when the panels stand elsewhere, which also leaves out their wrapper.
   */
  panels: ReactNode;
  hasDivider: boolean;
}

/**
 * Directions are crossed here: when the areas lie in a row, this one stacks its content in a
 * column, so the panels come below the big slots and a divider may part them. Otherwise the panels
 * stand beside the slots, without a divider.
 */
const BigArea = ({ page, templateOptions, gridComposer, gridId, layout, panels, hasDivider }: AreaProps) => {
  const { areasDirection, bigSlotsDirection } = templateOptions;
  const { bigSlots } = page;
  const sizes = useBigSlotSizes(bigSlotsDirection, bigSlots.length, layout);
  const { bigSlotWidth, bigSlotHeight } = sizes;
  // Reported from an effect because a store must not be changed while rendering. It runs again
  // only when a size or the store is another one, not on every render.
  useEffect(
    () => gridComposer.setBigSlotBounds(bigSlotWidth, bigSlotHeight),
    [gridComposer, bigSlotWidth, bigSlotHeight],
  );

  return (
    <div id="big-slots" className={styles.area} style={{ flexDirection: areasDirection === 'row' ? 'column' : 'row' }}>
      <div
        className={`${styles.bigSlots} ${bigSlotsDirection === 'column' ? styles.stacked : ''}`}
        style={{ maxWidth: sizes.bigSlotsMaxWidth, maxHeight: sizes.bigSlotsMaxHeight }}
      >
        <SlotList slots={bigSlots} gridId={gridId} firstRef={sizes.ref} slotStyle={sizes.slotStyle} />
      </div>
      {panels && hasDivider && areasDirection === 'row' && <Divider />}
      {panels && <div className={styles.panels}>{panels}</div>}
    </div>
  );
};

const SmallArea = observer((props: AreaProps) => {
  const { page, templateOptions, gridComposer, smallGridPattern, gridId, gap, panels, hasDivider } = props;
  const { smallSlotsDirection, hybridPagination } = templateOptions;
  const { smallSlots } = page;
  const sizes = useSmallSlotSizes(smallGridPattern, gap, props.layout);
  const { smallSlotWidth, smallSlotHeight } = sizes;
  useEffect(
    () => gridComposer.setSmallSlotBounds(smallSlotWidth, smallSlotHeight),
    [gridComposer, smallSlotWidth, smallSlotHeight],
  );
  // The hook runs on every device, but its handlers are attached only on a mobile one; elsewhere
  // false is spread, which adds no props.
  const swipe = useGridSwipe();
  const grid = useSmoothMoves(useStores().roomStore.grid.slots.fullScreen.isOpen);

  const { columns, rows } = smallGridPattern;
  // Depends on the two numbers rather than on the pattern object, so a new object with the same
  // columns and rows keeps the earlier map. SlotList looks the rules up by a slot's index in
  // smallSlots, so they hold only for this number of slots.
  const places = useMemo(
    () => lastRowCenteringRules(smallSlotsDirection, { columns, rows }, smallSlots.length),
    [smallSlotsDirection, columns, rows, smallSlots.length],
  );

  // Under hybrid pagination the control stands in the last row of Areas instead. Dots and panels
  // share one block below, which appears when either is there; dots alone get the wide look.
  const hasDots = props.isPagination && !hybridPagination;
  return (
    <div id="small-slots" className={`${styles.area} ${styles.small}`} {...(deviceDetector.isMobileDevice && swipe)}>
      <div
        ref={grid}
        className={styles.smallSlots}
        style={{
          ...smallGridStyle(smallSlotsDirection, smallGridPattern),
          maxWidth: sizes.smallSlotsMaxWidth,
          maxHeight: sizes.smallSlotsMaxHeight,
        }}
      >
        <SlotList slots={smallSlots} gridId={gridId} firstRef={sizes.ref} slotStyle={sizes.slotStyle} places={places} />
      </div>
      {(hasDots || panels) && hasDivider && <Divider />}
      {(hasDots || panels) && (
        <div className={styles.panels}>
          {panels && <div className={styles.smallPanels}>{panels}</div>}
          {hasDots && (
            <HiddenFromRecorder>
              <div className={`${styles.dots} ${panels ? '' : styles.wide}`}>
                <GridPagination />
              </div>
            </HiddenFromRecorder>
          )}
        </div>
      )}
    </div>
  );
});
