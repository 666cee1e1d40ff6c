import { sanitizeHtml } from '../../core/html/sanitize.ts';
import { markdownLiteToHtml } from './markdownLite.ts';
import { removeControlCharacters } from './plainText.ts';

const FENCE = /^```(?:html|markdown|md)?[ \t]*\r?\n([\s\S]*)\r?\n```$/i;
const HTML_TAG = /<\/?(?:p|h[1-6]|table|ul|ol|div|section|br|strong|b|em|img|svg)(?=[\s/>])/i;

/** Report HTML, the assistant's HTML or plain text, as safe HTML. */
export function prepareDocumentHtml(content: string): string {
  const text = removeControlCharacters(content ?? '').trim();
  const inside = text.match(FENCE)?.[1] ?? text;
  return sanitizeHtml(HTML_TAG.test(inside) ? inside : markdownLiteToHtml(inside));
}
