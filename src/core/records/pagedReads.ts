interface PageAnswer<Row> {
  data: Row[] | null;
  error: { message: string; code?: string } | null;
  count?: number | null;
}

const PAGE_SIZE = 500;
/** The most that the backend gives at once: for rows of a few short columns. */
export const LONGEST_PAGE = 1000;
const MOST_PAGES_AT_ONCE = 4;

/** The server's refusal of an answer with too many megabytes. */
export const TOO_MUCH_AT_ONCE = '54R00';

/** Rows with very long texts come in smaller portions. */
async function readInPortions<Row>(
  readPage: (first: number, last: number) => PromiseLike<PageAnswer<Row>>,
  first: number,
  last: number,
): Promise<PageAnswer<Row>> {
  const page = await readPage(first, last);
  if (page.error?.code !== TOO_MUCH_AT_ONCE || first === last) return page;
  const middle = Math.floor((first + last) / 2);
  const start = await readInPortions(readPage, first, middle);
  if (!start.data || start.data.length <= middle - first) return start;
  const end = await readInPortions(readPage, middle + 1, last);
  return end.data ? { ...end, data: [...start.data, ...end.data] } : end;
}

/**
 * Every row of a list, page by page. The page function is given the first and the last index wanted, and its query
 * orders by a unique last column, so that pages don't overlap. A list that turns out to be long is asked for several pages
 * at once: on a phone most of the time would otherwise pass in waiting.
 */
export async function fetchAllPages<Row>(
  readPage: (first: number, last: number) => PromiseLike<PageAnswer<Row>>,
  pageSize = PAGE_SIZE,
): Promise<Row[]> {
  if (!Number.isInteger(pageSize) || pageSize < 1) throw new Error('Invalid page size');
  const rows: Row[] = [];
  for (let atOnce = 1; ; atOnce = Math.min(atOnce * 2, MOST_PAGES_AT_ONCE)) {
    const firsts = Array.from({ length: atOnce }, (_, page) => rows.length + page * pageSize);
    for (const { data, error } of await Promise.all(
      firsts.map((first) => readInPortions(readPage, first, first + pageSize - 1)),
    )) {
      if (error) throw new Error(error.message);
      if (!data) throw new Error('Сервер не вернул данные учёта.');
      for (const row of data) rows.push(row);
      if (data.length < pageSize) return rows;
    }
  }
}

/** Every row of a query that is built anew for each page. A list that shrinks while it is read is no complete list. */
export async function fetchAllQueryRows<Row>(
  buildQuery: () => { range(first: number, last: number): PromiseLike<PageAnswer<Row>> },
): Promise<Row[]> {
  const rows: Row[] = [];
  for (;;) {
    const { data, error, count } = await readInPortions(
      (first, last) => buildQuery().range(first, last),
      rows.length,
      rows.length + PAGE_SIZE - 1,
    );
    if (error) throw new Error(error.message);
    if (!Array.isArray(data)) throw new Error('Сервер не вернул записи. Неполный список не выдаю за полный.');
    for (const row of data) rows.push(row);
    if (count && count > rows.length) {
      if (data.length === 0) throw new Error('Список изменился во время чтения. Повторите запрос.');
    } else if (data.length < PAGE_SIZE) {
      return rows;
    }
  }
}
