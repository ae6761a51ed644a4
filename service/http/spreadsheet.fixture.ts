/** The rows of a file that `createSpreadsheet` has made. Its archive isn't compressed. */
export const readSpreadsheet = (file: Uint8Array) =>
  [...String(Buffer.from(file)).matchAll(/<row>(.*?)<\/row>/gs)].map(([, row]) =>
    [...row!.matchAll(/<v>(.*?)<\/v>|<t>(.*?)<\/t>/gs)].map(([, number, text = '']) =>
      number ? Number(number) : text.replace(/&#(\d+);/g, (_, code) => String.fromCharCode(code)),
    ),
  );
