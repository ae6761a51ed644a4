/**
 * Holds the table of grid layouts by width and height, together with the short builders it is
 * written with. The table is evaluated once, when the module loads: `row`, `column` and `pattern`
 * spell out how big and small tiles share the space, and `template` adds defaults and turns texts
 * such as "2x2" into numbers. The builders stand below the table and can be called there because
 * function declarations are hoisted; as `const` arrows they would throw on load. The templates are
 * shared objects, so readers must not change them.
 */
export type Direction = 'row' | 'column';

export interface Size {
  readonly width: number;
  readonly height: number;
}

/** The shares of the big tiles and of the small ones, in percent. */
export interface AreasDistribution {
  /**
   * The two shares must add up to 100, as they do throughout the table. `gridRootAreasStyle` takes
   * half the gap off each percentage it gets: with 76, 24 and a gap of 8 the tracks are 76% - 4px
   * and 24% - 4px, which fill the grid together with the gap.
   */
  readonly big: number;
  readonly small: number;
}

/**
 * Holds `columns * rows` tiles at most. `lastRowCenteringRules` centres a last row that is not
 * full for 2 to 6 columns, so a pattern of seven columns would leave such a row at the start.
 */
export interface SmallGridPattern {
  readonly columns: number;
  readonly rows: number;
}

/** How big and small tiles share the grid. */
export interface AreasOptions {
  readonly areasDirection: Direction;
  readonly areasDistribution: AreasDistribution;
  /** While as many people as possible shall be seen. */
  readonly maxModeAreasDistribution?: AreasDistribution;
  /** Without these two, tiles run across the direction of the areas. */
  readonly specialBigSlotsDirection?: Direction;
  readonly smallSlotsDirection?: Direction;
  readonly withBigSlotSmallGridPattern: WithBigSlotPattern;
  /** By rising capacity. The one that holds the small tiles goes before all else here. */
  readonly smallGridPatterns?: readonly SpecialGridPattern[];
}

/**
 * Both counts are optional. In the table, areas side by side give the rows and stacked areas give
 * the columns; just the first template, with one column and five rows, fixes both.
 */
export interface WithBigSlotPattern extends Partial<SmallGridPattern> {
  /** The rows when the small tiles need several pages. */
  readonly rowsWithPagination?: number;
}

/**
 * A pattern may bring its own shares and direction of big tiles, so that the small area can widen
 * as more people come: at 1024 by 340 it grows from 25 percent for "1x2" to 60 for "4x2".
 */
export interface SpecialGridPattern extends SmallGridPattern {
  readonly areasDistribution?: AreasDistribution;
  readonly bigSlotsDirection?: Direction;
}

export interface GridTemplate extends Size {
  /** Beside which tiles the panels of speakers and raised hands stand; the small ones when not set. */
  readonly panelsPosition?: 'big-slots' | 'small-slots';
  readonly dividersHidden: boolean;
  /** Big and small tiles have pages of their own. */
  readonly hybridPagination: boolean;
  /**
   * Required, whereas the options for two big tiles below are undefined in the many templates that
   * give no `twoBig`.
   */
  readonly commonBigSlotsAreasOptions: AreasOptions;
  readonly twoBigSlotsAreasOptions?: AreasOptions;
  /** By rising capacity. */
  readonly noBigSlotSmallGridPattern: readonly SmallGridPattern[];
  readonly miniSlotSize: Size;
}

/** From wide to narrow, and each group's templates from tall to low. */
export const gridBreakpoints: readonly { breakPointWidth: number; templates: readonly GridTemplate[] }[] = [
  {
    breakPointWidth: 1024,
    templates: [
      template(1024, 1024, {
        dividersHidden: true,
        common: row(76, 24, { columns: 1, rows: 5, max: [61.2, 38.8], small: 'row' }, [
          pattern('1x6', 75, 25, 'column'),
          pattern('2x4', 60, 40, 'column'),
        ]),
        noBig: '1x2 2x2 2x3 2x4 3x3 3x4',
      }),
      template(1024, 800, {
        dividersHidden: true,
        common: row(81, 19, { rows: 4, max: [62, 38] }),
        noBig: '2x1 2x2 3x2 3x3 4x3',
      }),
      template(1024, 640, {
        dividersHidden: true,
        common: row(81, 19, { rows: 4, max: [62, 38] }),
        twoBig: column(68, 32, { columns: 5, max: [56, 44], big: 'row' }),
        noBig: '2x1 2x2 3x2 3x3 4x3',
      }),
      template(1024, 520, {
        dividersHidden: true,
        common: row(76, 24, { rows: 2, max: [62, 38], big: 'row', small: 'row' }, [
          pattern('1x4', 76, 24, 'column'),
          pattern('2x3', 62, 38, 'column'),
          pattern('2x4', 62, 38, 'column'),
        ]),
        noBig: '2x1 2x2 3x2 4x2 4x3',
      }),
      template(1024, 480, {
        dividersHidden: true,
        panelsPosition: 'big-slots',
        common: row(75, 25, { rows: 3, max: [62, 38], big: 'row', small: 'row' }, [
          pattern('1x2', 75, 25, 'row'),
          pattern('1x3', 75, 25, 'row'),
          pattern('2x2', 60, 40, 'row'),
          pattern('3x2', 40, 60, 'column'),
          pattern('3x3', 40, 60, 'column'),
        ]),
        noBig: '2x1 2x2 3x2 4x2 5x2 4x3',
      }),
      template(1024, 340, {
        dividersHidden: true,
        panelsPosition: 'big-slots',
        common: row(75, 25, { rows: 2, max: [40, 60], big: 'row', small: 'row' }, [
          pattern('1x2', 75, 25),
          pattern('2x2', 60, 40),
          pattern('3x2', 50, 50),
          pattern('4x2', 40, 60),
        ]),
        noBig: '2x1 3x1 4x1 5x1 4x2 5x2 6x2',
      }),
      template(1024, 180, {
        dividersHidden: true,
        common: row(81, 19, { rows: 1, rowsWithPagination: 1, max: [62, 38], big: 'row', small: 'row' }, [
          pattern('1x1', 81, 19),
          pattern('2x1', 62, 38),
        ]),
        noBig: '2x1 3x1 4x1',
      }),
    ],
  },
  {
    breakPointWidth: 880,
    templates: [
      template(880, 1024, {
        common: column(75, 25, { columns: 5, max: [62, 38], big: 'column' }),
        noBig: '1x1 1x2 2x2 2x3 3x3 4x3',
      }),
      template(880, 800, {
        common: column(66, 34, { columns: 4, max: [58, 42] }),
        noBig: '1x1 1x2 2x2 2x3 3x3 4x3',
      }),
      template(880, 640, {
        common: row(81, 19, { rows: 4, max: [62, 38] }),
        noBig: '2x1 2x2 3x2 3x3 4x3',
      }),
      template(880, 480, {
        common: row(81, 19, { rows: 3, max: [62, 38] }),
        twoBig: column(56, 44, { columns: 5, max: [43, 57], big: 'row' }),
        noBig: '2x1 2x2 4x1 4x2 4x3',
      }),
      template(880, 340, {
        common: row(81, 19, { rows: 2, max: [62, 38], big: 'row' }),
        noBig: '2x1 3x1 4x1 4x2',
      }),
      template(880, 180, {
        common: row(81, 19, { rows: 1, rowsWithPagination: 1, max: [62, 38], big: 'row' }),
        noBig: '2x1 3x1 4x1',
      }),
    ],
  },
  {
    breakPointWidth: 560,
    templates: [
      template(560, 1024, {
        common: column(75, 25, { columns: 3, max: [62, 38], big: 'column' }),
        noBig: '1x2 2x2 2x3 2x4 3x3 3x4',
      }),
      template(560, 800, {
        common: column(75, 25, { columns: 3, max: [56, 44] }),
        twoBig: row(75, 25, { rows: 4, max: [56, 44] }),
        noBig: '1x2 2x2 2x3 3x3 3x4',
      }),
      template(560, 640, {
        common: column(62, 38, { columns: 3, max: [56, 44] }),
        twoBig: row(75, 25, { rows: 4, max: [56, 44] }),
        noBig: '1x2 2x2 2x3 3x3 3x4',
      }),
      template(560, 480, {
        dividersHidden: true,
        hybridPagination: true,
        common: row(75, 25, { rows: 4, max: [56, 44], big: 'column', small: 'row' }),
        twoBig: column(75, 25, { columns: 2, max: [56, 44] }),
        noBig: '2x1 2x2 3x2 3x3 4x3',
      }),
      template(560, 340, {
        panelsPosition: 'big-slots',
        common: row(75, 25, { rows: 2, big: 'row' }),
        noBig: '2x1',
      }),
      template(560, 180, {
        panelsPosition: 'big-slots',
        common: row(66, 34, { rows: 2, rowsWithPagination: 1, big: 'row' }),
        noBig: '2x1',
      }),
    ],
  },
  {
    breakPointWidth: 460,
    templates: [
      template(460, 480, { panelsPosition: 'big-slots', common: row(66, 34, { rows: 3 }), noBig: '1x2 2x2' }),
      template(460, 340, { panelsPosition: 'small-slots', common: row(66, 34, { rows: 3 }), noBig: '2x1 2x2' }),
      lowTemplate(460),
    ],
  },
  { breakPointWidth: 375, templates: [narrowTemplate(375, 480), narrowTemplate(375, 340), lowTemplate(375)] },
  { breakPointWidth: 320, templates: [narrowTemplate(320, 480), narrowTemplate(320, 340), lowTemplate(320)] },
];

/**
 * One layout for both narrow widths and both of their upper heights, so a change here reaches four
 * templates. It names no `max`, which leaves `maxModeAreasDistribution` undefined.
 */
function narrowTemplate(width: number, height: number) {
  const common = column(58, 42, { columns: 2 });
  return template(width, height, { panelsPosition: 'small-slots', common, noBig: '1x2 2x2' });
}

/**
 * The lowest template of the three narrowest groups. Small tiles stand in two rows, or in one as
 * soon as they need several pages.
 */
function lowTemplate(width: number) {
  const common = row(66, 34, { rows: 2, rowsWithPagination: 1 });
  return template(width, 180, { panelsPosition: 'small-slots', common, noBig: '2x1' });
}

function template(
  width: number,
  height: number,
  { common, twoBig, noBig, ...traits }: TemplateTraits & { common: AreasOptions; twoBig?: AreasOptions; noBig: string },
): GridTemplate {
  // The widths are compared for equality, so a new breakpoint gets the lesser size until it is
  // named here. At 880 the height does not matter: 880 by 180 has the large picture, while 1024 by
  // 480 has the lesser one because 480 is below 520.
  const hasLargeMiniSlot = width === 880 || (width === 1024 && height >= 520);
  // The order counts: `traits` comes after the two `false` defaults, so that a template can switch
  // them on, and before the computed fields. `panelsPosition` has no default and stays unset
  // unless a template gives it.
  return {
    width,
    height,
    dividersHidden: false,
    hybridPagination: false,
    ...traits,
    commonBigSlotsAreasOptions: common,
    twoBigSlotsAreasOptions: twoBig,
    noBigSlotSmallGridPattern: noBig.split(' ').map(gridOf),
    miniSlotSize: hasLargeMiniSlot ? { width: 180, height: 122 } : { width: 124, height: 80 },
  };
}

type TemplateTraits = Partial<Pick<GridTemplate, 'panelsPosition' | 'dividersHidden' | 'hybridPagination'>>;

/**
 * The short spelling used in the table. Whatever is not `max`, `big` or `small` ends up in the
 * pattern for small tiles beside a big one, so a new trait for another purpose must be taken out
 * by name in `areas`.
 */
interface AreasTraits extends WithBigSlotPattern {
  max?: readonly [big: number, small: number];
  big?: Direction;
  small?: Direction;
}

/**
 * Big tiles stand beside the small ones. Special patterns can be given here but not to `column`,
 * so stacked layouts have none.
 */
function row(bigShare: number, smallShare: number, traits: AreasTraits, patterns?: readonly SpecialGridPattern[]) {
  return areas('row', { big: bigShare, small: smallShare }, traits, patterns);
}

function column(bigShare: number, smallShare: number, traits: AreasTraits) {
  return areas('column', { big: bigShare, small: smallShare }, traits);
}

function areas(
  areasDirection: Direction,
  areasDistribution: AreasDistribution,
  { max, big, small, ...withBigSlotSmallGridPattern }: AreasTraits,
  smallGridPatterns?: readonly SpecialGridPattern[],
): AreasOptions {
  // For example, `row(81, 19, { rows: 4, max: [62, 38] })` gives shares of 81 and 19, shares of 62
  // and 38 for the max mode, and `{ rows: 4 }` as the pattern. Without `max` the `&&` yields
  // undefined, not an empty distribution.
  return {
    areasDirection,
    areasDistribution,
    maxModeAreasDistribution: max && { big: max[0], small: max[1] },
    specialBigSlotsDirection: big,
    smallSlotsDirection: small,
    withBigSlotSmallGridPattern,
    smallGridPatterns,
  };
}

/**
 * `pattern('2x4', 60, 40, 'column')` means two columns and four rows of small tiles on 40 percent
 * of the space, with the big tiles in a column.
 */
function pattern(grid: string, big: number, small: number, bigSlotsDirection?: Direction): SpecialGridPattern {
  return { ...gridOf(grid), areasDistribution: { big, small }, bigSlotsDirection };
}

/** "3x2": three columns, two rows. */
function gridOf(text: string): SmallGridPattern {
  // Nothing checks the text, and the `!` below merely quiets the compiler: "3" would leave the
  // rows undefined. The lists in `noBig` are split at single spaces, so a doubled space would
  // yield a broken pattern as well.
  const [columns, rows] = text.split('x').map(Number);
  return { columns: columns!, rows: rows! };
}
