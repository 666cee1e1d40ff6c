/** Signs that office programs and accounting programs write by name. */
const SIGNS = new Map(
  Object.entries({
    nbsp: ' ',
    lt: '<',
    gt: '>',
    quot: '"',
    apos: "'",
    laquo: '«',
    raquo: '»',
    ndash: '–',
    mdash: '—',
    hellip: '…',
    deg: '°',
    times: '×',
    sup2: '²',
    sup3: '³',
    euro: '€',
  }),
);
const LAST_CHARACTER = 0x10ffff;

/** «&laquo;», «&#171;» or «&#xAB;»; what is none of these stays as it is written. */
function readSign(written: string, name: string): string {
  if (!name.startsWith('#')) return SIGNS.get(name) ?? written;
  const code = Number(name.slice(1).replace(/^x/i, '0x'));
  if (code === 160) return ' ';
  return code <= LAST_CHARACTER ? String.fromCodePoint(code) : written;
}

/** What markup says. No pattern may backtrack: the markup comes from foreign files. */
export function htmlToPlainText(markup: string): string {
  return markup
    .replace(/<(script|style)\b.*?(?:<\/\1>|$)/gis, ' ')
    .replace(/<br\s*\/?>|<\/(?:p|div|tr|h[1-6]|li)>/gi, '\n')
    .replace(/<[^<>]+>/g, ' ')
    .replaceAll('&amp;', '&')
    .replace(/&(#?\w{2,8});/g, readSign)
    .replace(/[ \t]{2,}/g, ' ')
    .replace(/[ \t]\n/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
