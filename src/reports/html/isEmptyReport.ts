const EMPTY_STOCK = /на складе пока нет позиций|no items in the warehouse yet/i;
const EMPTY_CELL =
  /остатка нет|нет записей|за период движений нет|на складе пока пусто|no movements in this period|warehouse is empty/i;

/** Whether a built report holds no data: nothing at all, or only cells that say so. */
export function isEmptyReportHtml(html: unknown): boolean {
  const report = String(html ?? '');
  if (!visibleText(report) || EMPTY_STOCK.test(report)) return true;

  const cells = report.split(/<td(?:\s[^<>]*)?>/i).slice(1);
  return !cells.some((cell) => {
    const text = visibleText(cell.split(/<\/td>/i, 1)[0]);
    return text !== '' && !EMPTY_CELL.test(text);
  });
}

function visibleText(html: string): string {
  return html.replace(/<[^<>]*>/g, ' ').trim();
}
