import { APP_WEB_HOST } from '../../core/appIdentity.ts';
import { escapeHtml } from '../../core/html/escape.ts';
import { getLanguage, type LanguageCode } from '../../core/i18n/language.ts';
import { t, tx } from '../../core/i18n/translate.ts';
import { logoSvg } from './logo.ts';
import { headerCellStyle, REPORT_COLORS, TEXT_CELL } from './styles.ts';

/** The pieces that every report writes the same way. The classes and data attributes are read back by the export. */

const reportBrandLine = (): string => tx('DUROZ // ЭКОСИСТЕМА');

export const appDisplayName = (): string => t('app.name');

export const documentLanguage = (language?: LanguageCode): LanguageCode => language ?? getLanguage();

const UNFIT_FOR_SHEET_NAMES = /[:\\/?*[\]]/g;

export function worksheetName(name = 'Отчёт'): string {
  const clean = (text: string) => text.replace(UNFIT_FOR_SHEET_NAMES, ' ').replace(/\s+/g, ' ').trim().slice(0, 31);
  return clean(tx(name)) || tx('Отчёт');
}

/** `subtitle` and `meta` are HTML: the builder has escaped what comes from data. */
export function reportMastheadHtml(subtitle: string, meta: string): string {
  const { ink } = REPORT_COLORS;
  return (
    `<div class="doc-masthead" style="display:flex;justify-content:space-between;align-items:flex-start;gap:16px;` +
    `border-bottom:2px solid ${ink};padding-bottom:10px;margin-bottom:14px">` +
    `<div><div style="font-size:11pt;font-weight:800;letter-spacing:0.16em;text-transform:uppercase;color:${ink}">` +
    `${reportBrandLine()}</div><div style="font-size:8.5pt;color:#64748b">${subtitle}</div></div>` +
    `<div class="doc-report-meta" style="text-align:right;font-size:9.5pt;color:#475569">${meta}</div></div>`
  );
}

/** One pair of the masthead's right column; both texts come from data or from the dictionary. */
export function metaPairHtml(label: string, value: string): string {
  return `<div style="font-weight:700">${escapeHtml(label)}</div><div>${escapeHtml(value)}</div>`;
}

export function sectionCardHtml(title: string, ink: string, wash: string, body: string): string {
  return (
    `<div style="border:1px solid #d1e2df;border-radius:10px;margin:14px 0;overflow-x:auto">` +
    `<div style="background:${wash};color:${ink};font-weight:700;font-size:11.5pt;letter-spacing:0.04em;` +
    `text-transform:uppercase;padding:8px 12px">${escapeHtml(title)}</div>` +
    `<div style="padding:4px 12px 8px">${body}</div></div>`
  );
}

export interface ReportMetric {
  label: string;
  value: string;
  colors: { ink: string; wash: string; border: string };
}

/** Exported as a table: the labels above, the values below. */
export function metricsStripHtml(metrics: ReportMetric[]): string {
  const cards = metrics.map(
    ({ label, value, colors }) =>
      `<div style="flex:1 1 140px;border:1px solid ${colors.border};background:${colors.wash};color:${colors.ink};` +
      `border-radius:10px;padding:8px 12px">` +
      `<div style="font-size:8.5pt;font-weight:700;text-transform:uppercase">${escapeHtml(label)}</div>` +
      `<div style="font-size:15pt;font-weight:800">${escapeHtml(value)}</div></div>`,
  );
  return `<div data-doc-metrics="true" style="display:flex;flex-wrap:wrap;gap:10px;margin:12px 0">${cards.join('')}</div>`;
}

export interface ReportColumn {
  label: string;
  numeric?: boolean;
  /** Set on columns that the reader asked for. */
  key?: string;
}

export function headerCellsHtml(wash: string, ink: string, columns: ReportColumn[]): string {
  return columns
    .map(({ label, numeric = false, key }) => {
      return `<th${columnMark(key)} style="${headerCellStyle(wash, ink, numeric)}">${escapeHtml(label)}</th>`;
    })
    .join('');
}

/** A column that the reader asked for. */
export const EXTRA_COLUMN_SHARE = 20;

/** Pixels that only tell the columns' shares: together they are narrower than any table. */
export const columnSharesHtml = (shares: readonly number[]): string =>
  `<colgroup>${shares.map((share) => `<col style="width:${share}px">`).join('')}</colgroup>`;

export function textCellHtml(text: string, key?: string): string {
  return `<td${columnMark(key)} style="${TEXT_CELL}">${escapeHtml(text.trim())}</td>`;
}

function columnMark(key: string | undefined): string {
  return key ? ` data-col="${escapeHtml(key)}"` : '';
}

export interface SignaturePlace {
  role: string;
  hint: string;
}

/** `after` stands below the places inside the same unbreakable block: some sheets put their footer there. */
export function signaturesHtml(left: SignaturePlace, right: SignaturePlace, after = ''): string {
  const place = ({ role, hint }: SignaturePlace) =>
    `<td style="width:45%;border:0"><div style="font-weight:700;color:${REPORT_COLORS.ink}">${escapeHtml(role)}</div>` +
    `<div style="height:22px;border-bottom:1px solid #94a3b8"></div>` +
    `<div style="font-size:8pt;color:#64748b">${escapeHtml(hint)}</div></td>`;
  return (
    `<div class="signatures-block" style="margin-top:28px;border-top:1px solid #d6e3e0;padding-top:12px;break-inside:avoid">` +
    `<table class="signatures-table" style="width:100%;border:0;font-size:9.5pt"><tbody><tr>` +
    `${place(left)}<td style="width:10%;border:0"></td>${place(right)}</tr></tbody></table>${after}</div>`
  );
}

export function reportFooterHtml(): string {
  return (
    `<div class="doc-footer" style="display:flex;align-items:center;gap:8px;margin-top:18px;padding-top:8px;` +
    `border-top:1px solid #d6e3e0;color:#647572;font-size:9pt">${logoSvg(22)}` +
    `<span>${tx('Сформировано в')} ${escapeHtml(appDisplayName())} · ${escapeHtml(APP_WEB_HOST)}</span></div>`
  );
}
