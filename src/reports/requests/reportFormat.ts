import { russian, says } from '../../core/text/russianPattern.ts';
import { EXCEL, PDF } from './requestWords.ts';

const SPREADSHEET = russian`${EXCEL}|\<xlsx?\>|таблиц`;
const PAGE = russian`${PDF}|на лист|\<[aа]4\>`;

export const reportFormatFromText = (message: string): 'xlsx' | 'pdf' =>
  says(message, SPREADSHEET) && !says(message, PAGE) ? 'xlsx' : 'pdf';
