import { sanitizeHtml } from '../../core/html/sanitize.ts';
import { writtenToHtml } from './markdownLite.ts';
import { removeControlCharacters } from './plainText.ts';

/** Report HTML, the assistant's HTML or plain text, as safe HTML. */
export const prepareDocumentHtml = (content: string): string =>
  sanitizeHtml(writtenToHtml(removeControlCharacters(content ?? '')));
