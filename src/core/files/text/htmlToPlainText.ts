/** What markup says. No pattern may backtrack: the markup comes from foreign files. */
export function htmlToPlainText(markup: string): string {
  return markup
    .replace(/<(script|style)\b.*?(?:<\/\1>|$)/gis, ' ')
    .replace(/<br\s*\/?>|<\/(?:p|div|tr|h[1-6]|li)>/gi, '\n')
    .replace(/<[^<>]+>/g, ' ')
    .replaceAll('&nbsp;', ' ')
    .replaceAll('&amp;', '&')
    .replaceAll('&lt;', '<')
    .replaceAll('&gt;', '>')
    .replace(/[ \t]{2,}/g, ' ')
    .replace(/[ \t]\n/g, '\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
