/** What becomes of every colour: a cube of colours, red changing first. */
export interface ColorTable {
  /** Of each edge. */
  size: number;
  /** Red, green, blue and 1. */
  colors: Float32Array;
}

/** Reads a colour look-up file (".cube"). */
export function readColorTable(text: string): ColorTable {
  const size = Number(/^LUT_3D_SIZE\s+(\d+)/m.exec(text)?.[1]);
  const rows = text.split('\n').filter((line) => /^\s*[-+.\d]/.test(line));
  if (!size || rows.length !== size ** 3) throw new Error('This is no file of a colour filter');
  const colors = new Float32Array(rows.length * 4);
  for (const [index, row] of rows.entries()) colors.set([...row.trim().split(/\s+/, 3).map(Number), 1], index * 4);
  return { size, colors };
}
