/*
 * Builds the grids for one to twelve videos when the module is loaded, each under the number of
 * videos it holds. Rows share the height equally, and the videos of a row share its width.
 */
import type { PipGridTemplate, PipTemplates } from './pipFrame.ts';

/** How many videos stand in each row, from the top, for every number of videos. */
const rowsBySize = [[1], [2], [3], [2, 2], [3, 2], [3, 3], [4, 3], [4, 4], [3, 3, 3], [3, 3, 4], [3, 4, 4], [4, 4, 4]];

export const pipTemplates: PipTemplates = new Map(
  rowsBySize.map((rows) => {
    const template = createTemplate(rows);
    return [template.size, template];
  }),
);

function createTemplate(rows: readonly number[]): PipGridTemplate {
  const height = 1 / rows.length;
  // For [3, 2] the fifth video is the second in the second row: slotId 5, width 1/2, height 1/2,
  // top 1/2, left 1/2.
  const grid = rows
    .flatMap((count, row) =>
      Array.from({ length: count }, (_, column) => ({
        width: 1 / count,
        height,
        top: row * height,
        left: column / count,
      })),
    )
    .map((cell, index) => ({ slotId: index + 1, ...cell }));
  return { size: grid.length, grid };
}
