import { EXTRACTED_TEXT_MAX } from '../../core/files/kinds.ts';
import { readSheets, type SheetField } from '../../core/files/text/sheetTable.ts';
import { formatNumber } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';

/** A longer table would hold up the page, and is read in a program for tables. */
const ROWS_SHOWN = 500;

/** What a workbook or a CSV file says, sheet by sheet. On paper, since it is somebody's document. */
export function SheetTables({ text }: { text: string }) {
  const sheets = readSheets(text).filter(({ lines }) => lines.length > 0);
  // A text that was read from a workbook ends there, or loses half a character more.
  const isCutText = [0, 1].includes(EXTRACTED_TEXT_MAX - text.length);
  const isCut = isCutText || sheets.some(({ lines }) => lines.length > ROWS_SHOWN);
  return (
    <div className="w-max min-w-full bg-white p-3 text-black text-small">
      {sheets.map(({ title, lines }) => (
        <table key={title} className="mb-4 border-collapse tabular-nums">
          {title && <caption className="pb-1 text-left font-semibold">{title}</caption>}
          <tbody>
            {lines.slice(0, ROWS_SHOWN).map((fields, row) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: rows and cells of a file never move
              <tr key={row}>
                {fields.map((field, column) => (
                  <td
                    // biome-ignore lint/suspicious/noArrayIndexKey: as above
                    key={column}
                    className={`max-w-80 border border-black/20 px-2 py-1 align-top ${isNumber(field.text) ? 'text-right' : ''}`}
                  >
                    {fieldText(field)}
                  </td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      ))}
      {isCut && <p>{tx('Показано начало таблицы. Целиком она в файле.')}</p>}
    </div>
  );
}

/** Workbooks keep fractions with a point in every language. */
const fieldText = ({ text, isPlain }: SheetField): string =>
  isPlain && /^-?\d+\.\d+$/.test(text)
    ? formatNumber(Number(text), { maximumFractionDigits: 15, useGrouping: false })
    : text;

const isNumber = (text: string): boolean => /^[-−+]?\d[\d\s.,]*%?$/.test(text);
