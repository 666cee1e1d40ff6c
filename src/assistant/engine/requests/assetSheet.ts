import { EXTRACTED_TEXT_MAX, type NamedFile } from '../../../core/files/kinds.ts';
import { roundQuantity } from '../../../core/text/formatQuantity.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';

export interface AssetSheetRow {
  name: string;
  quantity: number;
  unit: string;
  /** From a column of that name. */
  section?: string;
  /** A text that may well be something else, such as a supplier. */
  maybeSection?: string;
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

/** The columns that a heading may name; the others, and those of a list without one, go by their look. */
const COLUMNS = {
  name: russian`^(?:названи|наименовани|номенклатур|товары?\>|name)`,
  quantity: russian`^(?:кол(?:ич|\>)|остат|(?:в )?налич|qty|quantity)`,
  unit: russian`^(?:ед|unit)`,
  section: russian`^(?:раздел|секци|section)`,
  serial: russian`^(?:серий|serial)`,
};

/** Columns whose numbers are no stock: a price list would bring 3,200 taps at 3,200 roubles. */
const UNCOUNTED = russian`^(?:цен|стоим|сумм|price|артикул|код\>|штрих)|\<(?:цен[аы]|стоимость)\>`;

export const isSpreadsheet = ({ name, type }: NamedFile): boolean =>
  /\.(?:xlsx?|[ct]sv)$/i.test(name ?? '') || /spreadsheet|excel|csv|tab-separated/i.test(type ?? '');

/** Stock items from the texts of attached lists: a name and a quantity a line. */
export function parseAssetSheet(...texts: string[]): AssetSheet {
  const read = texts.flatMap(readSheet);
  const rows = read.filter((row) => row !== null);
  const skipped = read.length - rows.length;
  const warning = rows.length > 0 && texts.some(isCut) ? ' Файл прочитан не до конца: остаток пришлите отдельно.' : '';
  return { rows, skipped, report: reportOf(rows.length, skipped) + warning };
}

const isCut = (text: string): boolean => text.length >= EXTRACTED_TEXT_MAX - 1;

function readSheet(text: string): (AssetSheetRow | null)[] {
  // The last line of a cut text may end in the middle of its quantity.
  const whole = isCut(text) ? text.slice(0, text.lastIndexOf('\n') + 1) : text;
  const lines = whole
    .split(/\r?\n/)
    .map(splitSheetLine)
    .filter((fields) => fields.some(Boolean));
  let heading: readonly string[] = [];
  return lines.flatMap((fields, place) => {
    if (!hasNoNumber(fields)) return readRow(fields, heading);
    // «Болты;;под заказ» names no columns, and those of the lines behind it stay what they are.
    const isHeading = namesColumns(fields) || (place === 0 && fields.filter(Boolean).length > 1);
    if (isHeading) heading = fields;
    return isHeading || place === 0 ? [] : null;
  });
}

const hasNoNumber = (fields: readonly string[]): boolean =>
  fields.every((field) => readNumber(field.replace(/^-/, '')) === null);

const namesColumns = (fields: readonly string[]): boolean =>
  fields.filter((field) => [...Object.values(COLUMNS), UNCOUNTED].some((title) => says(field, title))).length > 1;

/** Beside semicolons or tabs a comma is a decimal sign. A field in double quotes may hold any separator. */
function splitSheetLine(line: string): string[] {
  const separators = /[;\t]/.test(line.replace(/"[^"]*"/g, '')) ? ';\t' : ',';
  const field = new RegExp(`[${separators}](?: *"((?:[^"]|"")*)" *(?=[${separators}]|$)|([^${separators}]*))`, 'g');
  return [...(separators[0] + line).matchAll(field)].map(([, quoted, plain]) =>
    (quoted?.replaceAll('""', '"') ?? plain.trim().replace(/^'(.*)'$/, '$1')).trim(),
  );
}

/** «1 200,5» as a spreadsheet writes it; null for anything but a number. */
function readNumber(field: string): number | null {
  const digits = field.replace(/[ \u00a0\u202f](?=\d{3}(?!\d))/g, '');
  return /^\d+(?:[.,]\d+)?$/.test(digits) ? roundQuantity(Number(digits.replace(',', '.'))) : null;
}

const ROW_NUMBER = russian`^(?:(?:№|#|n|номер) ?(?:п/?п)?|п/п)$`;

const TOTAL = russian`^(?:итого|всего)\>`;

function readRow(fields: readonly string[], heading: readonly string[]): AssetSheetRow | null {
  const columnOf = (column: keyof typeof COLUMNS) => heading.findIndex((title) => says(title, COLUMNS[column]));
  const named = (column: keyof typeof COLUMNS) => fields[columnOf(column)] || undefined;
  const isNumbered = says(heading[0], ROW_NUMBER) && readNumber(fields[0]) !== null;
  const given = fields.slice(isNumbered ? 1 : 0).filter(Boolean);

  // An empty cell is no reason to take the price for the quantity.
  const countable = fields.filter((_, at) => !(isNumbered && at === 0) && !says(heading[at], UNCOUNTED));
  const counted = columnOf('quantity') >= 0 ? named('quantity') : countable.find((field) => readNumber(field) !== null);
  const quantity = readNumber(counted ?? '');
  const name = named('name') ?? given[given[0] === counted ? 1 : 0] ?? '';
  if (quantity === null || name.length < 2 || says(name, TOTAL)) return null;

  const others = given.filter((field) => field !== name && readNumber(field) === null);
  return {
    name: name.slice(0, NAME_MAX),
    quantity,
    unit: keptUnit(named('unit') ?? others.find((field) => says(field, UNIT)) ?? 'шт'),
    section: named('section'),
    maybeSection: heading.length > 0 ? undefined : others.find((field) => field.length > 1 && !says(field, UNIT)),
    serial: named('serial') ?? others.find((field) => /[a-z\d-]{4}/i.test(field) && field.length <= SERIAL_MAX),
  };
}

/** Totals are made by unit, and «м2» must not stand beside «м²». */
const keptUnit = (unit: string): string => unit.replace(/^м2$/i, 'м²').replace(/^м3$/i, 'м³');

function reportOf(read: number, skipped: number): string {
  if (read > 0) return `Разобрала ${read} позиций${skipped > 0 ? `, пропустила ${skipped}` : ''}.`;
  return skipped > 0 ? `Не нашла валидных строк, пропустила ${skipped}.` : 'В файле нет списка ресурсов.';
}

export const assetSheetActions = (rows: readonly AssetSheetRow[]): ProposedAction[] =>
  rows.map(({ name, quantity, unit, section, maybeSection, serial }) => ({
    type: 'CREATE_ASSET_DRAFT',
    payload: {
      name,
      quantity,
      unit,
      description: '',
      serial_number: serial ?? '',
      status: 'available',
      ...(section && { section_name: section }),
      ...(maybeSection && { _maybe_section: maybeSection }),
    },
    confidence: 'HIGH',
    requires_human_confirmation: false,
  }));
