import { EXTRACTED_TEXT_MAX, type NamedFile } from '../../../core/files/kinds.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';

export interface AssetSheetRow {
  name: string;
  quantity: number;
  unit: string;
  section?: string;
  serial?: string;
}

export interface AssetSheet {
  rows: AssetSheetRow[];
  skipped: number;
  /** One line for the user. */
  report: string;
}

const NAME_MAX = 120;
const SERIAL_MAX = 40;
const UNIT = russian`^(?:шт|штук[аи]?|м[23²³]?|метр(?:а|ов)?|меш(?:ок|ка|ков)?|кг|л|литр(?:а|ов)?|уп(?:ак(?:овк[аи]|овок)?)?|комп(?:л(?:ект(?:а|ов)?)?)?)\.?$`;

export const isSpreadsheet = ({ name, type }: NamedFile): boolean =>
  /\.(?:xlsx?|[ct]sv)$/i.test(name ?? '') || /spreadsheet|excel|csv|tab-separated/i.test(type ?? '');

/** Stock items from the texts of attached lists: a name and a quantity a line, the other columns by their look. */
export function parseAssetSheet(...texts: string[]): AssetSheet {
  const read = texts.flatMap(dataLines).map(readRow);
  const rows = read.filter((row) => row !== null);
  const skipped = read.length - rows.length;
  const warning = rows.length > 0 && texts.some(isCut) ? ' Файл прочитан не до конца: остаток пришлите отдельно.' : '';
  return { rows, skipped, report: reportOf(rows.length, skipped) + warning };
}

const isCut = (text: string): boolean => text.length >= EXTRACTED_TEXT_MAX - 1;

function dataLines(text: string): string[][] {
  // The last line of a cut text may end in the middle of its quantity.
  const whole = isCut(text) ? text.slice(0, text.lastIndexOf('\n') + 1) : text;
  const lines = whole
    .split(/\r?\n/)
    .filter((line) => line.trim())
    .map(splitSheetLine);
  const hasHeader = lines.length > 0 && isHeading(lines[0]);
  return withoutRowNumbers(lines).slice(hasHeader ? 1 : 0);
}

const isHeading = (fields: readonly string[]): boolean =>
  !fields.some((field) => isPlainNumber(field.replace(/^-/, '')));

const ROW_NUMBER = russian`^(?:(?:№|#|n|номер) ?(?:п/?п)?|п/п)$`;

/** Under a heading that begins with «№», the first number of a line counts the lines and is no quantity. */
function withoutRowNumbers(lines: readonly string[][]): string[][] {
  let isNumbered = false;
  return lines.map((fields) => {
    if (fields.length > 1 && isHeading(fields)) isNumbered = says(fields[0], ROW_NUMBER);
    return isNumbered && isPlainNumber(fields[0]) ? fields.slice(1) : fields;
  });
}

/** Beside semicolons or tabs a comma is a decimal sign. A field in double quotes may hold any separator. */
function splitSheetLine(line: string): string[] {
  const separators = /[;\t]/.test(line.replace(/"[^"]*"/g, '')) ? ';\t' : ',';
  const field = new RegExp(` *"((?:[^"]|"")*)" *(?=[${separators}]|$)|[^${separators}]+`, 'g');
  return [...line.matchAll(field)]
    .map(([plain, quoted]) => (quoted?.replaceAll('""', '"') ?? plain.trim().replace(/^'(.*)'$/, '$1')).trim())
    .filter(Boolean);
}

const isPlainNumber = (field: string): boolean => /^\d+(?:[.,]\d+)?$/.test(field);

function readRow(fields: string[]): AssetSheetRow | null {
  const quantityPlace = fields.findIndex(isPlainNumber);
  const namePlace = quantityPlace === 0 ? 1 : 0;
  const name = fields[namePlace] ?? '';
  if (quantityPlace < 0 || name.length < 2) return null;
  const others = fields.filter((field, place) => place !== namePlace && !isPlainNumber(field));
  return {
    name: name.slice(0, NAME_MAX),
    quantity: Number(fields[quantityPlace].replace(',', '.')),
    unit: others.find((field) => says(field, UNIT)) ?? 'шт',
    section: others.find((field) => field.length > 1 && !says(field, UNIT)),
    serial: others.find((field) => /[a-z\d-]{4}/i.test(field) && field.length <= SERIAL_MAX),
  };
}

function reportOf(read: number, skipped: number): string {
  if (read > 0) return `Разобрала ${read} позиций${skipped > 0 ? `, пропустила ${skipped}` : ''}.`;
  return skipped > 0 ? `Не нашла валидных строк, пропустила ${skipped}.` : 'В файле нет списка ресурсов.';
}

export const assetSheetActions = (rows: readonly AssetSheetRow[]): ProposedAction[] =>
  rows.map(({ name, quantity, unit, section, serial }) => ({
    type: 'CREATE_ASSET_DRAFT',
    payload: {
      name,
      quantity,
      unit,
      description: '',
      serial_number: serial ?? '',
      status: 'available',
      ...(section && { section_name: section }),
    },
    confidence: 'HIGH',
    requires_human_confirmation: false,
  }));
