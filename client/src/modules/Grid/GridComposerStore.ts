/*
 * Turns the measured size of the grid and the two tile counts into a template, the shares of the
 * big and small areas, and the columns and rows of small tiles. Size, counts and the max mode
 * switch are the inputs; what follows from them is derived on reading. findGridTemplate picks a
 * template by size, resolveAreas fits it to the counts, and gridBesideBigSlots or a list of
 * patterns gives the small grid. Mobile devices go their own way in several getters, with lower
 * limits and without max mode.
 */
import { action, computed, computedStruct, observable, observableStruct } from 'mobx';
import { deviceDetector } from '#shared/deviceDetector.ts';
import {
  gridBreakpoints,
  type AreasDistribution,
  type AreasOptions,
  type Direction,
  type GridTemplate,
  type Size,
  type SmallGridPattern,
  type WithBigSlotPattern,
} from './gridTemplates.ts';

/** Decides how the grid is divided, by its size and by how many tiles there are on all pages together. */
export class GridComposerStore {
  /**
   * Compared by structure, so setting an equal size wakes no observer.
   */
  @observableStruct accessor bounds: Size;
  @observableStruct accessor slots: { readonly bigSlotsNumber: number; readonly smallSlotsNumber: number };
  /** As many people as possible shall be seen. */
  @observable accessor isMaxModeToggledOn: boolean;
  /** What one tile measures on the screen; 0 until it is drawn. */
  @observableStruct accessor smallSlotBounds: Size = { width: 0, height: 0 };
  @observableStruct accessor bigSlotBounds: Size = { width: 0, height: 0 };
  readonly isMobileDevice = deviceDetector.isMobileDevice;

  constructor({ width, height, isMaxSmallSlotsModeOn, bigSlotPeersNumber, smallSlotPeersNumber }: GridComposerParams) {
    this.bounds = { width, height };
    this.isMaxModeToggledOn = isMaxSmallSlotsModeOn;
    this.slots = { bigSlotsNumber: bigSlotPeersNumber, smallSlotsNumber: smallSlotPeersNumber };
  }

  get hasBigSlots() {
    return this.slots.bigSlotsNumber > 0;
  }
  get hasSmallSlots() {
    return this.slots.smallSlotsNumber > 0;
  }

  @computed get currentBreakPointOptions(): GridTemplate {
    return findGridTemplate(this.bounds);
  }

  /**
   * Options for two big tiles count only with exactly two of them and only where the template has
   * such options; otherwise the common ones apply. Without big tiles the small ones run in a row,
   * whatever the template says.
   */
  @computed get currentTemplateOptions(): TemplateOptions {
    const { commonBigSlotsAreasOptions, twoBigSlotsAreasOptions, ...template } = this.currentBreakPointOptions;
    const { bigSlotsNumber, smallSlotsNumber } = this.slots;
    const isMaxMode = this.isMaxModeToggledOn && !this.isMobileDevice;
    if (bigSlotsNumber === 2 && twoBigSlotsAreasOptions) {
      return { ...template, ...resolveAreas(twoBigSlotsAreasOptions, smallSlotsNumber, isMaxMode) };
    }
    const areas = resolveAreas(commonBigSlotsAreasOptions, smallSlotsNumber, isMaxMode);
    return { ...template, ...areas, smallSlotsDirection: this.hasBigSlots ? areas.smallSlotsDirection : 'row' };
  }

  get isMaxSmallSlotsModeView() {
    return this.currentTemplateOptions.isMaxSmallSlotsMode;
  }

  /** The grid of small tiles in force. */
  get smallSlotsGridData(): SmallGridPattern {
    return this.hasBigSlots ? this.smallSlotsDataWithBigSlot : this.smallSlotsDataNoBigSlot;
  }

  @computedStruct get smallSlotsDataWithBigSlot(): SmallGridPattern {
    const { smallSlotsNumber } = this.slots;
    // Has to come before gridBesideBigSlots: without small tiles resolveAreas turns the direction
    // to 'row', and a template meant for 'column' may have no rows, which would throw there.
    if (!smallSlotsNumber) return { columns: 0, rows: 0 };
    const { columns, rows } = gridBesideBigSlots(this.currentTemplateOptions, smallSlotsNumber);
    if (!this.isMobileDevice) return { columns, rows };
    return { columns: Math.min(columns, MOST_BESIDE_BIG_ON_MOBILE), rows: Math.min(rows, MOST_BESIDE_BIG_ON_MOBILE) };
  }

  @computedStruct get smallSlotsDataNoBigSlot(): SmallGridPattern {
    if (this.isMobileDevice) return this.smallSlotsDataNoBigSlotMobile;
    const { smallSlotsNumber } = this.slots;
    // A single tile fills the grid even where the smallest pattern of the template is larger.
    if (smallSlotsNumber === 1) return { columns: 1, rows: 1 };
    return smallestThatHolds(smallSlotsNumber, this.currentBreakPointOptions.noBigSlotSmallGridPattern);
  }

  /**
   * Goes by the shape of the grid, not by a template. 900x200 is wider than four heights, so three
   * tiles stand in one row of three. In 400x800 two tiles stand one above the other, and three or
   * more get two by two.
   */
  @computedStruct get smallSlotsDataNoBigSlotMobile(): SmallGridPattern {
    const { width, height } = this.bounds;
    const { smallSlotsNumber } = this.slots;
    if (width > height * 4) return { columns: Math.min(4, smallSlotsNumber), rows: 1 };
    if (height > width * 1.3) return { columns: smallSlotsNumber > 2 ? 2 : 1, rows: smallSlotsNumber > 1 ? 2 : 1 };
    return { columns: smallSlotsNumber > 2 ? 2 : 1, rows: Math.min(2, smallSlotsNumber) };
  }

  /** How many small tiles fit on a page. */
  @computed get maxSmallSlotsOnPage(): number {
    // On desktop the largest pattern counts, not the one in use: two tiles may be drawn in a small
    // pattern while the page still has room for many more. With big tiles, no small ones and no
    // hybridPagination the result is 0.
    const { hybridPagination, noBigSlotSmallGridPattern } = this.currentBreakPointOptions;
    if (this.hasBigSlots && !hybridPagination) {
      const capacity = capacityOf(this.smallSlotsDataWithBigSlot);
      // The grid may be up to 3 by 3 by its sides, but a page beside big tiles still takes no more
      // than three.
      return this.isMobileDevice ? Math.min(capacity, MOST_BESIDE_BIG_ON_MOBILE) : capacity;
    }
    if (this.isMobileDevice) return Math.min(MOST_ON_MOBILE, capacityOf(this.smallSlotsDataNoBigSlotMobile));
    return capacityOf(noBigSlotSmallGridPattern.at(-1)!);
  }

  /**
   * Names the template's own size, not the measured one, and the grid without big tiles even while
   * there are some: two columns in one row give "1024x180-2x1".
   */
  get templateId(): string {
    const { width, height } = this.currentBreakPointOptions;
    const { columns, rows } = this.smallSlotsDataNoBigSlot;
    return `${width}x${height}-${columns}x${rows}`;
  }
  /** Too low for the headers of tiles. */
  get isTemplate1024x180() {
    const { width, height } = this.currentBreakPointOptions;
    return width === 1024 && height === 180;
  }

  @action setBounds(width: number, height: number) {
    this.bounds = { width, height };
  }
  @action setSlotsNumber(bigSlotsNumber: number, smallSlotsNumber: number) {
    this.slots = { bigSlotsNumber, smallSlotsNumber };
  }
  @action setIsMaxModeToggledOn(isOn: boolean) {
    this.isMaxModeToggledOn = isOn;
  }
  @action setSmallSlotBounds(width: number, height: number) {
    this.smallSlotBounds = { width, height };
  }
  @action setBigSlotBounds(width: number, height: number) {
    this.bigSlotBounds = { width, height };
  }

  dispose() {}
}

export interface GridComposerParams extends Size {
  isMaxSmallSlotsModeOn: boolean;
  bigSlotPeersNumber: number;
  smallSlotPeersNumber: number;
}

/** A template made fit for the present number of tiles. */
export interface TemplateOptions
  extends Omit<GridTemplate, 'commonBigSlotsAreasOptions' | 'twoBigSlotsAreasOptions'>, ResolvedAreas {}

interface ResolvedAreas {
  readonly areasDirection: Direction;
  readonly bigAreaInPercent: number;
  readonly smallAreaInPercent: number;
  readonly withBigSlotSmallGridPattern: WithBigSlotPattern;
  /**
   * True only if the switch is on, the small tiles overflow one line and the template has shares
   * for this mode.
   */
  readonly isMaxSmallSlotsMode: boolean;
  readonly bigSlotsDirection: Direction;
  readonly smallSlotsDirection: Direction;
}

/** The widest and then tallest template that fits; the smallest one where none does. */
export function findGridTemplate({ width, height }: Size, breakpoints = gridBreakpoints): GridTemplate {
  // Relies on the order of the lists, wide before narrow and tall before low, because the first
  // match wins. With groups of 1280 and 640, a width of 1000 takes 640, and so does 500. The
  // height is then looked up within that group alone.
  const group = breakpoints.find(({ breakPointWidth }) => breakPointWidth <= width) ?? breakpoints.at(-1);
  const template = group?.templates.find((candidate) => candidate.height <= height) ?? group?.templates.at(-1);
  if (!template) throw new Error(`No grid template for ${width}x${height}`);
  return template;
}

export function resolveAreas(options: AreasOptions, smallSlotsNumber: number, isMaxMode: boolean): ResolvedAreas {
  const areasDirection = smallSlotsNumber ? options.areasDirection : 'row';
  const pattern = options.withBigSlotSmallGridPattern;
  // What a single line of small tiles holds. With four rows and max mode on, a fifth tile switches
  // to the max shares, while four keep the ordinary ones. A missing number counts as 0, so one
  // tile is already too many.
  const capacity = (areasDirection === 'row' ? pattern.rows : pattern.columns) ?? 0;
  const maxDistribution = isMaxMode && smallSlotsNumber > capacity ? options.maxModeAreasDistribution : undefined;
  const special = options.smallGridPatterns && smallestThatHolds(smallSlotsNumber, options.smallGridPatterns);

  // A pattern made for this number of tiles goes before max mode, and that before the ordinary
  // shares.
  const shares = special?.areasDistribution ?? maxDistribution ?? options.areasDistribution;
  const { big, small }: AreasDistribution = smallSlotsNumber ? shares : { big: 100, small: 0 };
  // Tiles run across the areas unless the options say otherwise: areas side by side in a 'row'
  // hold their tiles in a 'column'.
  return {
    areasDirection,
    bigAreaInPercent: big,
    smallAreaInPercent: small,
    withBigSlotSmallGridPattern: special ?? pattern,
    isMaxSmallSlotsMode: Boolean(maxDistribution),
    bigSlotsDirection: special?.bigSlotsDirection ?? options.specialBigSlotsDirection ?? across(areasDirection),
    smallSlotsDirection: options.smallSlotsDirection ?? across(areasDirection),
  };
}

export function gridBesideBigSlots(
  { areasDirection, withBigSlotSmallGridPattern: pattern, isMaxSmallSlotsMode }: ResolvedAreas,
  smallSlotsNumber: number,
): SmallGridPattern {
  const { columns, rows, rowsWithPagination } = pattern;
  // A pattern with both numbers is final; only one with a single number is completed below.
  if (columns && rows) return { columns, rows };

  const lines = isMaxSmallSlotsMode ? 2 : 1;
  if (areasDirection === 'column') {
    if (!columns) throw new Error('Column areas direction should has columns property');
    return { columns, rows: lines };
  }
  if (!rows) throw new Error('Row areas direction should has rows property');
  // Three tiles look lost in four rows.
  const filledRows = rows >= 4 && smallSlotsNumber < 4 ? 3 : rows;
  // With four rows and one line, five tiles overflow and take rowsWithPagination if there is one,
  // else four rows. With two lines the ninth tile is the first to overflow.
  const isOverflowing = smallSlotsNumber > filledRows * lines;
  return { columns: lines, rows: (isOverflowing && rowsWithPagination) || filledRows };
}

/** The last pattern where none is large enough. */
function smallestThatHolds<Pattern extends SmallGridPattern>(slotsNumber: number, patterns: readonly Pattern[]) {
  // Patterns have to go from small to large and there must be at least one. Of patterns with 2, 4
  // and 9 places, three tiles get the one with 4, and twelve get the one with 9.
  return patterns.find((pattern) => slotsNumber <= capacityOf(pattern)) ?? patterns.at(-1)!;
}

const capacityOf = ({ columns, rows }: SmallGridPattern) => columns * rows;
const across = (direction: Direction): Direction => (direction === 'row' ? 'column' : 'row');

const MOST_ON_MOBILE = 4;
/**
 * Limits the columns, the rows and also the whole page.
 */
const MOST_BESIDE_BIG_ON_MOBILE = 3;
