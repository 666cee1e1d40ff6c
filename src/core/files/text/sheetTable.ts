/** A field of a list. */
export interface SheetField {
  text: string;
  /** A number of a workbook or of a comma-separated file: whatever sign it has stands before its fraction. */
  isPlain: boolean;
}

const SEPARATORS = [';', '\t', ','];
const QUOTED = '"(?:[^"]|"")*"';
/** A quoted field may hold line breaks. */
const LINE = new RegExp(`(?:(?:^|[;\\t,]) *${QUOTED} *(?=[;\\t,\\r\\n]|$)|[^\\n])+`, 'gm');
const TITLE = /^Лист «(.*)»$/;

interface Sheet {
  /** Only where a workbook has several. */
  title: string;
  lines: SheetField[][];
}

/** The tables of a text, one for each sheet of a workbook, as lines of fields. */
export function readSheets(text: string): Sheet[] {
  const lines = (text.match(LINE) ?? []).map((line) => line.trim()).filter(Boolean);
  const sheets = [{ title: '', rows: [] as string[] }];
  for (const line of lines) {
    const title = line.match(TITLE);
    if (title) sheets.push({ title: title[1], rows: [] });
    else sheets[sheets.length - 1].rows.push(line);
  }
  return sheets.map(({ title, rows }) => {
    const separator = separatorOf(rows);
    const fieldsOfRows = rows.map((row) => splitLine(row, separator));
    return { title, lines: fieldsOfRows.filter((fields) => fields.some((field) => field.text)) };
  });
}

const withoutQuoted = (line: string): string => line.replace(new RegExp(QUOTED, 'g'), '');

/** The one that gives most lines the same number of fields: a name may hold any of the others. */
function separatorOf(lines: readonly string[]): string {
  const evenLines = (separator: string): number => {
    const lengths = new Map<number, number>();
    for (const line of lines) {
      const { length } = withoutQuoted(line).split(separator);
      if (length > 1) lengths.set(length, (lengths.get(length) ?? 0) + 1);
    }
    return Math.max(0, ...lengths.values());
  };
  return SEPARATORS.reduce((best, separator) => (evenLines(separator) > evenLines(best) ? separator : best));
}

function splitLine(line: string, usual: string): SheetField[] {
  const bare = withoutQuoted(line);
  const separator = bare.includes(usual) ? usual : (SEPARATORS.find((sign) => bare.includes(sign)) ?? usual);
  const field = new RegExp(`${separator}(?: *(${QUOTED}) *(?=${separator}|$)|([^${separator}]*))`, 'g');
  return [...(separator + line).matchAll(field)].map(([, quoted, plain = '']) => ({
    text: (quoted?.slice(1, -1).replaceAll('""', '"') ?? plain.trim().replace(/^'(.*)'$/, '$1'))
      .replace(/\s+/g, ' ')
      .trim(),
    isPlain: separator === ',' && quoted === undefined,
  }));
}
