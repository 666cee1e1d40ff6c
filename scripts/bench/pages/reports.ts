/*
 * Times the making of a warehouse statement as a spreadsheet and notes how long the page was
 * blocked meanwhile. Invented data goes through the application's own statement builder and file
 * generator, while a timer beside them records the gaps between its turns. The data is made before
 * the clocks start, so it doesn't count.
 */
import { generateDocumentFile } from '../../../src/reports/export/generateDocumentFile.ts';
import type { ReportWarehouse } from '../../../src/reports/warehouseRows.ts';
import { buildWarehouseStatement } from '../../../src/reports/warehouseStatement.ts';

const SECTIONS = 8;

export interface WrittenStatement {
  seconds: number;
  kilobytes: number;
  /** The longest time in which the page could not have answered its user. */
  longestHold: number;
}

export async function writeStatement(items: number, movements: number): Promise<WrittenStatement> {
  const data = makeWarehouse(items, movements);
  let longestHold = 0;
  let last = performance.now();
  // A timer can't fire while other code holds the thread, so a long gap between two beats is time
  // in which a click would have waited too.
  const heartbeat = setInterval(() => {
    longestHold = Math.max(longestHold, performance.now() - last);
    last = performance.now();
  }, 1);
  const began = performance.now();
  const period = { from: '2026-01-01', to: '2026-03-31' };
  const report = await buildWarehouseStatement({ data, period, message: 'выписка по саморезам' });
  // Stops here rather than report the time of a statement that was never built.
  if (!report) throw new Error('No statement');
  const { blob } = await generateDocumentFile(report.title, 'xlsx', report.content);
  clearInterval(heartbeat);
  return { seconds: (performance.now() - began) / 1000, kilobytes: Math.round(blob.size / 1000), longestHold };
}

/**
 * Movement n lies n minutes before 31 March 2026, 00:00 UTC, so about 128,000 of them fit into the
 * quarter that the statement covers; more would fall before it. Needs at least one item, as
 * movements are dealt out by `n % items`.
 */
function makeWarehouse(items: number, movements: number): ReportWarehouse {
  const texts = { kind: 'goods' as const, category: '', status: 'available', description: '', is_archived: false };
  const places = { note: '', source_location: '', target_location: 'Лесная, 8' };
  return {
    sections: Array.from({ length: SECTIONS }, (_, n) => ({ id: `s${n}`, name: `Раздел ${n}`, sort_order: n })),
    assets: Array.from({ length: items }, (_, n) => ({
      ...texts,
      ...{ id: `a${n}`, name: `Саморез ${n}`, quantity: n, unit: 'шт', created_at: '2025-12-01T00:00:00Z' },
      section_id: `s${n % SECTIONS}`,
    })),
    events: Array.from({ length: movements }, (_, n) => ({
      ...places,
      ...{ id: `e${n}`, asset_id: `a${n % items}`, asset_name: `Саморез ${n % items}` },
      event_type: n % 3 ? 'issued' : 'received',
      quantity_change: (n % 7) + 1,
      created_at: new Date(Date.UTC(2026, 2, 31) - n * 60_000).toISOString(),
    })),
  };
}
