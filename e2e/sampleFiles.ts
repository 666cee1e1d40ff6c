import { utils, write } from '@e965/xlsx';
import { Document, Packer, Paragraph } from 'docx';
import ExcelJS from 'exceljs';
import type { Browser } from 'playwright-core';

/** A file as a file chooser takes it. */
export const chosenFile = (name: string, content: Buffer | string, mimeType = '') => ({
  name,
  mimeType,
  buffer: Buffer.from(content),
});

export const wordFile = (text: string): Promise<Buffer> =>
  Packer.toBuffer(new Document({ sections: [{ children: [new Paragraph(text)] }] }));

export async function workbookFile(sheets: Record<string, unknown[][]>): Promise<Buffer> {
  const book = new ExcelJS.Workbook();
  for (const [name, rows] of Object.entries(sheets)) book.addWorksheet(name).addRows(rows);
  return Buffer.from(await book.xlsx.writeBuffer());
}

export function oldWorkbookFile(rows: unknown[][]): Buffer {
  return write(utils.book_new(utils.aoa_to_sheet(rows), 'Лист1'), { type: 'buffer', bookType: 'xls' });
}

/** What the browser makes of the markup: a PDF file as it prints it, and a photo of it. */
export async function printedFiles(browser: Browser, html: string): Promise<{ pdf: Buffer; photo: Buffer }> {
  const page = await browser.newPage({ viewport: { width: 480, height: 320 } });
  await page.setContent(html);
  const files = { pdf: await page.pdf(), photo: await page.screenshot({ type: 'jpeg' }) };
  await page.context().close();
  return files;
}
