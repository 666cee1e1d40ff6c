/*
 * Picks the file format: xlsx only when spreadsheet words stand without PDF or page words,
 * otherwise pdf.
 */
import { russian, says } from '../../core/text/russianPattern.ts';
import { EXCEL, PAGE, PDF } from './requestWords.ts';

const SPREADSHEET = russian`${EXCEL}|\<xlsx?\>|таблиц`;
const AS_PDF = russian`${PDF}|${PAGE}`;

export const reportFormatFromText = (message: string): 'xlsx' | 'pdf' =>
  says(message, SPREADSHEET) && !says(message, AS_PDF) ? 'xlsx' : 'pdf';
