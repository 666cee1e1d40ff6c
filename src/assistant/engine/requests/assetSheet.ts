import { EXTRACTED_TEXT_MAX, type NamedFile } from '../../../core/files/kinds.ts';
import { readSheets, type SheetField } from '../../../core/files/text/sheetTable.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD, unitOfWord } from '../../../core/text/unitWords.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { findGroupTotals } from './groupTotals.ts';
import { valuesOf, type WrittenNumber, writtenNumber } from './writtenNumbers.ts';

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
  /** Lines that name an item whose quantity can't be known. */
  unclear: UnclearRow[];
  /** One line for the user. */
  report: string;
}

interface UnclearRow {
  name: string;
  written: string;
}

const SERIAL_MAX = 40;
const NAMES_SHOWN = 10;
const UNIT = russian`^${UNIT_WORD}$`;

/** The columns that a heading may name; the others, and those of a list without one, go by their look. */
const COLUMNS = {
  name: russian`^(?:названи|наименовани|номенклатур|товары?\>|позици|ресурс|материал|продукт|издели|name)`,
  quantity: russian`\<(?:кол(?:ич|\>)|остат|наличи|факт|qty|quantity)|\<на складе\>|^(?:шт|штук[иа]?|кг)\>`,
  unit: russian`^(?:ед|unit)`,
  section: russian`^(?:раздел|секци|полк|стеллаж|section|shelf|location)|\<(?:место|ячейка|адрес) хранени|^(?:место|ячейка|хранение)$`,
  serial: russian`^(?:серий|serial)`,
};

/** Columns whose numbers are no stock: a price list would bring 3,200 taps at 3,200 roubles. */
const UNCOUNTED = [
  russian`^(?:цен|стоим|сумм|price|арт(?:икул)?\>|код\>|штрих|опт|розн|закуп|себестоим|ндс|скидк|наценк|дебет|кредит|сальдо|оборот)|\<(?:цен[аы]|стоимость)\>`,
  // «Мин. остаток», «Кол-во в упаковке»
  russian`\<(?:мин\>|миним|макс|норм)|\<в (?:1 |одной |одном )?(?:уп|кор|ящ|пач|блок)`,
];
/** What was there once or was expected: «Начальный остаток», «По учёту». */
const LESS_LIKELY = russian`\<(?:начал|приход|расход|резерв|заказ|план|учет)`;

export const isSpreadsheet = ({ name, type }: NamedFile): boolean =>
  /\.(?:xlsx?|[ct]sv)$/i.test(name ?? '') || /spreadsheet|excel|csv|tab-separated/i.test(type ?? '');

/** Stock items from the texts of attached lists: a name and a quantity a line. */
export function parseAssetSheet(...texts: string[]): AssetSheet {
  const unread = new Set<string>();
  const lines = texts.flatMap((text) =>
    readSheets(wholeLines(text)).flatMap((sheet) => readTable(sheet.lines, unread)),
  );
  const rows = lines.filter((line) => line !== null && 'quantity' in line);
  const unclear = lines.filter((line) => line !== null && 'written' in line);
  const skipped = lines.length - rows.length;
  const warning = rows.length > 0 && texts.some(isCut) ? ' Файл прочитан не до конца: остаток пришлите отдельно.' : '';
  return {
    rows,
    skipped,
    unclear,
    report:
      reportOf(rows.length, skipped) + tellUnread(rows.length > 0 ? [...unread] : []) + tellUnclear(unclear) + warning,
  };
}

const isCut = (text: string): boolean => text.length >= EXTRACTED_TEXT_MAX - 1;
/** The last line of a cut text may end in the middle of its quantity. */
const wholeLines = (text: string): string => (isCut(text) ? text.slice(0, text.lastIndexOf('\n') + 1) : text);

/** What a line says, before the column has decided how its numbers are written. */
interface SheetLine extends Omit<AssetSheetRow, 'quantity'> {
  counted: SheetField;
  /** The titles of what it says besides. */
  unread: readonly string[];
}

interface Heading {
  titles: readonly string[];
  /** The columns that may hold the stock; null in a list that doesn't name them, where numbers go by their look. */
  counted: readonly number[] | null;
}

/** Gives the lines of a table, and tells the titles of the columns that say more than an item keeps. */
function readTable(table: readonly SheetField[][], unread: Set<string>): (AssetSheetRow | UnclearRow | null)[] {
  let heading: Heading = { titles: [], counted: null };
  const totals = findGroupTotals(table);
  const lines = table.flatMap((fields, place) => {
    const texts = fields.map(({ text }) => text);
    if (totals.has(fields)) return [null];
    if (!hasNoNumber(fields)) return heading.titles.some(namesMovements) ? [null] : readLine(fields, heading);
    // «Болты;;под заказ» names no columns, and those of the lines behind it stay what they are.
    const isHeading = namesColumns(texts) || (place === 0 && texts.filter(Boolean).length > 1);
    if (isHeading) heading = { titles: texts, counted: countedColumns(texts, table) };
    return isHeading || place === 0 ? [] : readLine(fields, heading);
  });
  const column = lines.flatMap((line) => {
    for (const title of line?.unread ?? []) unread.add(title);
    const number = line && writtenNumber(line.counted);
    return number ? { line, number, unit: number.unit || line.unit } : [];
  });
  const values = new Map(valuesOf(column).map((value, at) => [column[at].line, { ...column[at], value }]));
  return lines.map((line) => line && rowOf(line, values.get(line)));
}

function rowOf(
  { counted, unread: _, ...line }: SheetLine,
  read: { value: number | null; number: WrittenNumber } | undefined,
): AssetSheetRow | UnclearRow | null {
  const { unit } = read?.number ?? {};
  // «15 кг» in a list that counts sacks
  const isOther = unit && line.unit && keyOfUnit(unit) !== keyOfUnit(line.unit);
  if (!read || read.value === null || isOther || says(unit, MONEY)) {
    return counted.text && !counted.text.startsWith('-') ? { name: line.name, written: counted.text } : null;
  }
  return { ...line, quantity: read.value, unit: keptUnit(line.unit || unit || 'шт') };
}

const MONEY = russian`^(?:руб|р\>|[₽$€])`;
const keyOfUnit = (unit: string): string => unitOfWord(unit) ?? unit.toLowerCase().replace(/\.$/, '');

const hasNoNumber = (fields: readonly SheetField[]): boolean =>
  fields.every(({ text, isPlain }) => writtenNumber({ text: text.replace(/^-/, ''), isPlain }) === null);

const isUncounted = (title: string | undefined): boolean => UNCOUNTED.some((kind) => says(title, kind));
const namesColumns = (fields: readonly string[]): boolean =>
  fields.filter((field) => isUncounted(field) || Object.values(COLUMNS).some((title) => says(field, title))).length > 1;

/** The lines of such a table, as in our own sheets, tell what came and went, and not what there is. */
const namesMovements = (title: string): boolean => says(title, MOVEMENT);
const MOVEMENT = russian`^(?:(?:вид|тип) )?операци[ия]$`;

const ROW_NUMBER = russian`^(?:(?:№|#|n|номер) ?(?:п/?п)?|п/п)$`;
/** «+1 опер.» is a figure above the tables. */
const TOTAL = russian`^(?:итого|всего)\>|^[+−]\d`;
/** «Остаток, кг» */
const UNIT_OF_COLUMN = russian`[ ,(/](?<unit>${UNIT_WORD})\)?$`;

const isNumber = (field: SheetField | undefined): boolean => field !== undefined && writtenNumber(field)?.unit === '';
const isMeasure = (field: SheetField | undefined): boolean =>
  field !== undefined && says(writtenNumber(field)?.unit, UNIT);

const saysStock = (title: string): boolean =>
  says(title, COLUMNS.quantity) && !isUncounted(title) && !says(title, LESS_LIKELY);
const OTHERS = [ROW_NUMBER, COLUMNS.name, COLUMNS.unit, COLUMNS.serial];

/** Once for a table, which may have a heading above each of its lines. */
const columnsOfNumbers = onceForEach((table: readonly SheetField[][]): number[] => {
  const width = Math.max(...table.map((fields) => fields.length));
  return Array.from({ length: width }, (_, at) => at).filter((at) =>
    table.some((fields) => isNumber(fields[at]) || isMeasure(fields[at])),
  );
});

/** The column of the stock by its title, else all that may be it. Null where columns without a title hold numbers. */
function countedColumns(heading: readonly string[], table: readonly SheetField[][]): number[] | null {
  const stock = heading.flatMap((title, at) => (saysStock(title) ? at : []));
  // «Остаток на 01.12; Остаток на 30.12»
  const isDated = stock.length > 1 && stock.every((at) => /\d/.test(heading[at]));
  if (stock.length > 0) return [isDated ? stock[stock.length - 1] : stock[0]];
  const counted = columnsOfNumbers(table);
  if (counted.some((at) => !heading[at])) return null;
  const open = counted.filter((at) => !isUncounted(heading[at]) && !OTHERS.some((title) => says(heading[at], title)));
  const likely = open.filter((at) => !says(heading[at], LESS_LIKELY));
  return likely.length > 0 ? likely : open;
}

/** Several numbers that may be the stock are shown to the user, who knows. */
function oneOf(fields: readonly (SheetField | undefined)[]): SheetField | undefined {
  const given = fields.filter((field) => field?.text);
  return given.length > 1 ? { text: given.map((field) => field?.text).join(' или '), isPlain: false } : given[0];
}

function readLine(fields: readonly SheetField[], { titles, counted: columns }: Heading): SheetLine | null {
  const columnOf = (column: keyof typeof COLUMNS) => titles.findIndex((title) => says(title, COLUMNS[column]));
  const named = (column: keyof typeof COLUMNS) => fields[columnOf(column)]?.text || undefined;
  const isNumbered = says(titles[0], ROW_NUMBER) && isNumber(fields[0]);
  const given = fields.slice(isNumbered ? 1 : 0).filter(({ text }) => text);
  const counted = columns
    ? oneOf(columns.map((at) => fields[at]))
    : (given.find(isNumber) ?? given.slice(1).find(isMeasure));
  // A line without a name in the column of names is not called after its shelf.
  const mayBeName = (title: string) => (columnOf('name') < 0 ? !isUncounted(title) : says(title, COLUMNS.name));
  const names = fields.filter((field, at) => given.includes(field) && field !== counted && mayBeName(titles[at]));
  const name = names[0]?.text ?? '';
  if (!counted || name.length < 2 || says(name, TOTAL)) return null;

  const others = given.filter((field) => field !== counted && field.text !== name && !isNumber(field));
  const texts = others.map(({ text }) => text);
  const unitOfColumn = columns?.length === 1 ? titles[columns[0]].match(UNIT_OF_COLUMN)?.groups?.unit : undefined;
  const line = {
    name,
    counted,
    unit: named('unit') ?? texts.find((text) => says(text, UNIT)) ?? unitOfColumn ?? '',
    section: named('section'),
    maybeSection: titles.length > 0 ? undefined : texts.find((text) => text.length > 1 && !says(text, UNIT)),
    serial: named('serial') ?? (titles.length > 0 ? undefined : texts.find(isSerial)),
  };
  const read = [name, counted.text, line.unit, line.section, line.serial];
  const unread = fields.flatMap(({ text }, at) =>
    text && titles[at] && !columns?.includes(at) && !read.includes(text) && !says(titles[at], ROW_NUMBER)
      ? titles[at]
      : [],
  );
  return { ...line, unread };
}

const DATE = /^\d{1,4}[./-]\d{1,2}[./-]\d{1,4}(?:\s|$)/;
const isSerial = (text: string): boolean => /[a-z\d-]{4}/i.test(text) && text.length <= SERIAL_MAX && !DATE.test(text);

/** Totals are made by unit, and «м2» must not stand beside «м²». */
const keptUnit = (unit: string): string => unit.replace(/^м2$/i, 'м²').replace(/^м3$/i, 'м³');

function reportOf(read: number, skipped: number): string {
  if (read > 0) return `Разобрала ${read} позиций${skipped > 0 ? `, пропустила ${skipped}` : ''}.`;
  return skipped > 0 ? `Не нашла валидных строк, пропустила ${skipped}.` : 'В файле нет списка ресурсов.';
}

const tellUnread = (titles: readonly string[]): string =>
  titles.length > 0 ? ` Не вошло в учёт: ${titles.map((title) => `«${title}»`).join(', ')}.` : '';

function tellUnclear(rows: readonly UnclearRow[]): string {
  if (rows.length === 0) return '';
  const shown = rows.slice(0, NAMES_SHOWN).map(({ name, written }) => `«${name}» (${written})`);
  const rest = rows.length - shown.length;
  return ` Не поняла количество: ${shown.join(', ')}${rest > 0 ? ` и ещё ${rest}` : ''}. Эти позиции не записаны.`;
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
