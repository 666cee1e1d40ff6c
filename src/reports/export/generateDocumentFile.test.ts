// @vitest-environment jsdom
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import mammoth from 'mammoth';
import readExcelFile from 'read-excel-file/node';
import { beforeAll, describe, expect, test, vi } from 'vitest';
import type { GeneratedDocumentFile } from './documentBlocks.ts';
import { generateDocumentFile } from './generateDocumentFile.ts';

/**
 * The documents go to real files because pdftotext, pdffonts and some of the readers are given a
 * path.
 */
const folder = mkdtempSync(join(tmpdir(), 'documents-'));

// The texts expected below are Russian.
beforeAll(() => localStorage.setItem('app_language', 'ru'));

/**
 * Holds the cases that the formats have to get right: an emoji, an article number with leading
 * zeros, a text that looks like a formula, amounts with a sign or a currency, a date with its
 * machine value, and an empty cell. «Try» is also a caption that is removed elsewhere, but has to
 * stay in a cell.
 */
const STOCK = `
<div class="sheet">
  <div class="doc-masthead"><div>Duroz</div><div class="doc-report-meta">
    <div>Период отчёта</div><div>5 марта 2026</div><div>Сформировано</div><div>сейчас</div></div></div>
  <h1>Остатки</h1>
  <div style="text-transform:uppercase;font-weight:700">Сухие смеси</div>
  <table><thead><tr><th>Позиция</th><th>Артикул</th><th>Сумма</th><th>Когда</th></tr></thead><tbody>
    <tr><td>Цемент М500 👍</td><td>007</td><td class="num">12 250,5 ₽</td>
        <td data-type="date" data-value="2026-03-05T14:30:00">5 мар, 14:30</td></tr>
    <tr><td>=cmd()</td><td>Try</td><td class="num">−3</td><td></td></tr>
  </tbody></table>
  <div class="doc-footer">Сформировано в Duroz</div>
</div>`;

/**
 * The file's name already carries its extension, so the path also shows which format was written.
 */
async function save(document: GeneratedDocumentFile): Promise<string> {
  const path = join(folder, document.file.name);
  const bytes = await new Promise<ArrayBuffer>((resolve) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as ArrayBuffer);
    reader.readAsArrayBuffer(document.blob);
  });
  writeFileSync(path, Buffer.from(bytes));
  return path;
}

/** The page's server would answer this request; here the font comes from the package. */
function serveFonts(): void {
  vi.stubGlobal('fetch', async (address: string) => new Response(readFileSync(join(process.cwd(), address))));
}

describe('a stock report, read back by other programs', () => {
  test('PDF', async () => {
    serveFonts();
    const path = await save(await generateDocumentFile('Остатки', 'pdf', STOCK));
    const text = execFileSync('pdftotext', ['-layout', path, '-'], { encoding: 'utf8' });
    expect(text).toContain('Период отчёта: 5 марта 2026');
    expect(text).toMatch(/Цемент М500 \S+\s+007\s+12 250,5 ₽\s+5 мар, 14:30/);
    // The h1 says the same as the title, so it is dropped and the title is printed once.
    expect(text.match(/Остатки/g)).toHaveLength(1);
    // The page number, with or without spaces around the slash.
    expect(text).toMatch(/1 ?\/ ?1/);
    // The emoji needs a font of its own, embedded beside that of the text.
    expect(execFileSync('pdffonts', [path], { encoding: 'utf8' })).toContain('NotoEmoji');
  });

  test('XLSX: amounts and dates can be calculated with, article numbers stay text', async () => {
    // The format may come in capitals and with a dot; «.XLS» ends up as an .xlsx file.
    const path = await save(await generateDocumentFile('Остатки', '.XLS', STOCK));
    const rows = await readExcelFile(path);

    // The reader's result is taken either as a list of sheets with their data or as the rows
    // themselves.
    const table = (rows as unknown as { data?: unknown[][] }[])[0]?.data ?? rows;
    expect(path).toMatch(/\.xlsx$/);
    // 007 stays text, while 12 250,5 ₽ becomes a number. The date has no zone in the source, and
    // its clock time must come back unchanged, here read as UTC.
    expect(table).toContainEqual(['Цемент М500 👍', '007', 12250.5, new Date('2026-03-05T14:30:00Z')]);
    expect(table).toContainEqual(['=cmd()', 'Try', -3, null]);
  });

  test('DOCX', async () => {
    const path = await save(await generateDocumentFile('Остатки', 'docx', STOCK));
    const { value } = await mammoth.convertToHtml({ path });
    expect(value).toContain('Период отчёта: 5 марта 2026');
    // Amounts carry no-break spaces, so that a line can't end inside a figure.
    expect(value).toMatch(/<tr><td><p>Цемент М500 👍<\/p><\/td><td><p>007<\/p><\/td><td><p>12\u00A0250,5\u00A0₽<\/p>/);
  });

  test('CSV: no cell runs as a formula', async () => {
    const text = readFileSync(await save(await generateDocumentFile('Остатки', 'csv', STOCK)), 'utf8');
    // The apostrophe in front makes a spreadsheet take the cell as text; the negative amount gets
    // none.
    expect(text).toContain('"\'=cmd()";"Try";"−3";""');
    // The byte order mark comes first, then brand and title, each followed by an empty line.
    expect(text.startsWith('\uFEFF"Duroz"\r\n\r\n"Остатки"')).toBe(true);
  });

  test('HTML: text from other people stays text', async () => {
    // The paragraph only spells out a script and has to survive as text; the handler of the image
    // and the real script must both be gone.
    const hostile =
      '<p>&lt;script&gt;alert(1)&lt;/script&gt;</p><img src=x onerror="alert(1)"><script>alert(1)</script>';
    const text = readFileSync(await save(await generateDocumentFile('<b>Акт</b>', 'html', hostile)), 'utf8');
    expect(text).toContain('&lt;script&gt;alert(1)&lt;/script&gt;');
    // The title is text as well, so its tags must not turn into bold type.
    expect(text).not.toMatch(/<script|onerror=|<b>Акт/);
  });
});

test('nobody signs a page that holds nothing else', async () => {
  serveFonts();
  // The lines before the tables push the places for signatures towards the end of the page.
  const lines = '<p>Сделано по схеме</p>'.repeat(27);
  const people = '<table><thead><tr><th>Исполнитель</th></tr></thead><tbody><tr><td>Пётр</td></tr></tbody></table>';
  const places =
    '<table class="signatures-table"><tr><td>Сдал<br>подпись</td><td></td><td>Принял<br>подпись</td></tr></table>';
  const path = await save(await generateDocumentFile('Акт', 'pdf', lines + people + places));
  // pdftotext puts a form feed between pages.
  const pages = execFileSync('pdftotext', ['-layout', path, '-'], { encoding: 'utf8' }).split('\f');
  // The page with the signatures must also show the table before them. A page that isn't found
  // fails the test too.
  expect(pages.find((page) => page.includes('Сдал'))).toContain('Пётр');
});

// The two lengths move the heading to different heights near the end of the page. The heading, the
// bold line below it and the table have to move together.
test.each([27, 28])('after %i lines a heading stands on the page of its table', async (count) => {
  serveFonts();
  const lines = '<p>Сделано по схеме</p>'.repeat(count);
  const table = '<table><thead><tr><th>Время</th></tr></thead><tbody><tr><td>Цемент</td></tr></tbody></table>';
  const content = `${lines}<h2>Ушло</h2><p><b>Материалы</b></p>${table}`;
  const path = await save(await generateDocumentFile('Выписка', 'pdf', content));
  const pages = execFileSync('pdftotext', ['-layout', path, '-'], { encoding: 'utf8' }).split('\f');
  expect(pages.find((page) => page.includes('Ушло'))).toContain('Цемент');
});

test.each(['Отчёт', 'Акт: Отчёт'])('markdown in a fence, whose heading the title «%s» says already', async (title) => {
  // The fence is taken off, and the escaped pipe belongs to its cell instead of starting a third
  // one.
  const content = '```md\n# Отчёт\n| A | B |\n|---|---|\n| 1 | x \\| y |\n- **важно**\n```';
  const text = readFileSync(await save(await generateDocumentFile(title, 'txt', content)), 'utf8');
  // The heading is dropped when it equals the title or what follows a colon at its end, so «Отчёт»
  // appears once either way.
  expect(text.match(/Отчёт/g)).toHaveLength(1);
  // Cells are parted by tabs and lines by CRLF; an empty line stands between the table and the
  // list.
  expect(text).toContain('A\tB\r\n1\tx | y\r\n\r\n• важно');
});

test('a title is printed as it was written', async () => {
  const text = readFileSync(await save(await generateDocumentFile('Акт: крыша 1/2', 'txt', 'готово')), 'utf8');
  expect(text).toContain('\r\nАкт: крыша 1/2\r\n');
});

// The colon and the slash each become an underscore, and dots at the end go. A title that has
// nothing left gets the fallback name.
test.each([
  ['Отчёт: 1/2...', 'Отчёт_ 1_2.txt'],
  ['...', 'Документ.txt'],
  ['', 'Документ.txt'],
])('the title «%s» names the file «%s»', async (title, name) => {
  expect((await generateDocumentFile(title, 'txt', 'текст')).file.name).toBe(name);
});

// The first content loses both its elements and is empty, the second has no writer for its format,
// and the third has a picture that can't be loaded.
test.each([
  ['pdf', '<div class="doc-footer">x</div><p hidden>y</p>', 'Документ пуст. Добавьте содержание и попробуйте снова.'],
  ['rtf', 'текст', 'Этот формат выгрузки не поддерживается. Выберите PDF, Excel или Word.'],
  ['docx', '<img src="ftp://x/y.png">', 'Не удалось загрузить изображение документа.'],
])('%s of «%s» is refused in words', async (format, content, message) => {
  await expect(generateDocumentFile('Имя', format, content)).rejects.toThrow(message);
});
