/*
 * Runs the workbook reader inside a worker, answering a posted file with its text or null.
 */
import { answerWithText } from './readBesidePage.ts';
import { extractSpreadsheetText } from './spreadsheetText.ts';

// Sets the message handler as the module loads; a rejected read becomes a null reply, which the
// page's side turns into an error.
answerWithText(extractSpreadsheetText);
