import type { Page } from 'playwright-core';

/** A PDF file with a page for every colour (red, green and blue from 0 to 1), each of one colour with its number on it. */
export function pdfOf(colors: readonly string[]): Buffer {
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Count ${colors.length} /Kids [${colors.map((_, index) => `${4 + index * 2} 0 R`).join(' ')}] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  for (const [index, color] of colors.entries()) {
    const drawing = `${color} rg 0 0 842 595 re f 1 g BT /F1 96 Tf 60 60 Td (Page ${index + 1}) Tj ET`;
    const resources = '<< /Font << /F1 3 0 R >> >>';
    objects.push(
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 842 595] /Resources ${resources} /Contents ${5 + index * 2} 0 R >>`,
      `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
    );
  }
  let text = '%PDF-1.4\n';
  const offsets = objects.map((object, index) => {
    const offset = text.length;
    text += `${index + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(offset).padStart(10, '0')} 00000 n \n`;
  });
  const size = objects.length + 1;
  const table = `xref\n0 ${size}\n0000000000 65535 f \n${offsets.join('')}`;
  return Buffer.from(`${text}${table}trailer\n<< /Size ${size} /Root 1 0 R >>\nstartxref\n${text.length}\n%%EOF\n`);
}

/** Somebody in a call shows such a file to the others. */
export async function sharePdf(page: Page, colors: readonly string[]) {
  const chooser = page.waitForEvent('filechooser');
  await page.locator('#demo-button-icon-button').click();
  await page.locator('#File-sharing').click();
  await (await chooser).setFiles({ name: 'Plan.pdf', mimeType: 'application/pdf', buffer: pdfOf(colors) });
  await page.locator('[data-testid=pdf-page] canvas').first().waitFor();
}
