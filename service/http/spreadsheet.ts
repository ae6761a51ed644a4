/*
 * Builds an .xlsx file in memory, as an archive of small XML parts. The rows become the sheet's
 * XML, and the other parts lead to it: the package points to the book, and the book to the sheet,
 * so their names and ids have to agree. `zip` writes the parts one after another and notes where
 * each starts for the directory at the end.
 */
import { crc32 } from 'node:zlib';

/** A spreadsheet file (.xlsx) with one sheet of texts and numbers. */
export function createSpreadsheet(rows: readonly Row[]): Buffer {
  const sheet = rows.map((row) => `<row>${cells(row)}</row>`).join('');
  // Names and addresses are longer than the usual column.
  const columns = '<col min="1" max="3" width="30" customWidth="1"/>';
  const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
  const relations = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
  const packageRelations = 'http://schemas.openxmlformats.org/package/2006/relationships';
  const type = 'application/vnd.openxmlformats-officedocument.spreadsheetml';
  // Each relations file holds a single entry, so `r1` can serve in both; the book refers to its
  // sheet by it.
  const relation = (kind: string, target: string) =>
    `<Relationships xmlns="${packageRelations}"><Relationship Id="r1" Type="${relations}/${kind}" Target="${target}"/></Relationships>`;

  return zip({
    '[Content_Types].xml':
      '<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types">' +
      '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>' +
      `<Override PartName="/book.xml" ContentType="${type}.sheet.main+xml"/>` +
      `<Override PartName="/sheet.xml" ContentType="${type}.worksheet+xml"/></Types>`,
    '_rels/.rels': relation('officeDocument', 'book.xml'),
    'book.xml': `<workbook xmlns="${main}" xmlns:r="${relations}"><sheets><sheet name="Call" sheetId="1" r:id="r1"/></sheets></workbook>`,
    '_rels/book.xml.rels': relation('worksheet', 'sheet.xml'),
    'sheet.xml': `<worksheet xmlns="${main}"><cols>${columns}</cols><sheetData>${sheet}</sheetData></worksheet>`,
  });
}

type Row = readonly (string | number)[];

/**
 * Texts stand in their own cells, which spares a separate part for shared texts. Numbers stay
 * numbers, so programs can calculate with them.
 */
const cells = (row: Row) =>
  row
    .map((cell) =>
      typeof cell === 'number' ? `<c><v>${cell}</v></c>` : `<c t="inlineStr"><is><t>${escape(cell)}</t></is></c>`,
    )
    .join('');

/**
 * The signs are replaced in a single pass, so the `&` of a new `&#60;` isn't escaped again: `a<b`
 * becomes `a&#60;b`.
 */
const escape = (text: string) =>
  text
    // No program opens a file that holds them, and names that were copied from somewhere do.
    .replace(/[^\t\n\r\u{20}-\u{fffd}\u{10000}-\u{10ffff}]/gu, ' ')
    .replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** An archive of uncompressed XML files. */
function zip(files: Record<string, string>): Buffer {
  const entries: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const [fileName, xml] of Object.entries(files)) {
    // Lengths and offsets in the archive count bytes, not characters, hence the buffers.
    const name = Buffer.from(fileName);
    const data = Buffer.from(`<?xml version="1.0" encoding="UTF-8" standalone="yes"?>${xml}`);
    // What the entry and its line in the directory have in common: version, no flags, stored, 1 January 1980, sum, sizes.
    const common = Buffer.alloc(26);
    common.writeUInt16LE(20, 0);
    // Month 1 × 32 + day 1 = 0x21, with the year counted from 1980.
    common.writeUInt16LE(0x21, 8);
    common.writeUInt32LE(crc32(data), 10);
    // The packed and the plain size are the same because nothing is compressed.
    common.writeUInt32LE(data.length, 14);
    common.writeUInt32LE(data.length, 18);
    common.writeUInt16LE(name.length, 22);

    const place = Buffer.alloc(14);
    // Where the entry starts, so this has to be written before `offset` moves past it; the first
    // one starts at 0.
    place.writeUInt32LE(offset, 10);
    directory.push(Buffer.from('PK\x01\x02\x14\0', 'latin1'), common, place, name);
    const entry = Buffer.concat([Buffer.from('PK\x03\x04', 'latin1'), common, name, data]);
    entries.push(entry);
    offset += entry.length;
  }

  const list = Buffer.concat(directory);
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06', 'latin1');
  // The number of entries appears twice, for this disk and for the whole archive. After it come
  // the directory's length and its start, which is where the last entry ends.
  end.writeUInt16LE(entries.length, 8);
  end.writeUInt16LE(entries.length, 10);
  end.writeUInt32LE(list.length, 12);
  end.writeUInt32LE(offset, 16);
  return Buffer.concat([...entries, list, end]);
}
