/** The rows of a file that `createSpreadsheet` has made. Its archive isn't compressed. */
export function readSpreadsheet(file: Uint8Array) {
  const bytes = Buffer.from(file);
  // Whoever takes it for a text on its way leaves a file that no program opens.
  if (bytes.includes('\uFFFD')) throw new Error('The spreadsheet is damaged');
  return [...String(bytes).matchAll(/<row>(.*?)<\/row>/gs)].map(([, row]) =>
    [...row!.matchAll(/<v>(.*?)<\/v>|<t>(.*?)<\/t>/gs)].map(([, number, text = '']) =>
      number ? Number(number) : text.replace(/&#(\d+);/g, (_, code) => String.fromCharCode(code)),
    ),
  );
}
