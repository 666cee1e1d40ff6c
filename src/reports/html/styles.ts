/**
 * The looks of report HTML, as inline styles. Two of them carry meaning for the export: a cell aligned to the right
 * is a number, and bold capitals are the title of a section.
 */
export const REPORT_COLORS = {
  ink: '#1f5752',
  incoming: { ink: '#0a7d4e', wash: '#eef6f0' },
  outgoing: { ink: '#b03a2c', wash: '#fdf0ed' },
  green: { ink: '#15803d', wash: '#f0fdf4', border: '#bbf7d0' },
  red: { ink: '#b91c1c', wash: '#fef2f2', border: '#fecaca' },
  plain: { ink: '#1f5752', wash: '#f0f7f6', border: '#c5dcd8' },
  tableHead: { ink: '#164e48', wash: '#e8f4f2' },
} as const;

const CELL = 'padding:6px 8px;border:1px solid #d1e2df;vertical-align:top';

export const SHEET_STYLE =
  "font-family:'Onest','Onest Variable',-apple-system,BlinkMacSystemFont,'Segoe UI',Roboto,Arial,sans-serif;" +
  'color:#0f172a;line-height:1.5;background:#ffffff;overflow-x:auto';
/** The cells inherit how words are broken: said in each of them it would double the size of a long report. */
export const TABLE_STYLE =
  'border-collapse:collapse;width:100%;table-layout:fixed;font-size:10pt;margin:10px 0 16px;' +
  'overflow-wrap:anywhere;word-break:break-word;white-space:normal';
/** On a phone it is scrolled sideways and not squeezed. */
export const WIDE_TABLE_STYLE = `${TABLE_STYLE};min-width:640px`;
export const TEXT_CELL = `${CELL};text-align:left`;
export const NUMBER_CELL = `${CELL};text-align:right;font-variant-numeric:tabular-nums;font-weight:700;white-space:nowrap`;
export const MUTED_CELL = `${CELL};text-align:left;color:#64748b`;

export function headerCellStyle(wash: string, ink: string, numeric: boolean): string {
  const align = numeric ? 'right' : 'left';
  return `${CELL};background:${wash};color:${ink};text-align:${align};font-weight:700;font-size:9.5pt;letter-spacing:0.02em`;
}
