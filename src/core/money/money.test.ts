// @vitest-environment happy-dom
import { beforeEach, describe, expect, test, vi } from 'vitest';

// Tests import application modules inside their bodies: after `resetModules` each such import
// evaluates the module again, so rates and currencies held in module variables do not leak from
// one test to the next.
beforeEach(() => {
  vi.resetModules();
  vi.unstubAllGlobals();
  localStorage.clear();
  localStorage.setItem('app_language', 'ru');
  // `unstubAllGlobals` does not undo this assignment; it is simply made again before each test.
  // The `.invalid` domain never resolves, so a request that slips past the stubbed `fetch` reaches
  // no real host.
  Object.assign(window, { __DUROZ__: { exchangeRatesUrl: 'https://rates.invalid' } });
});

/**
 * Call it before the code under test fetches. A new Response is built per call because a body can
 * be read only once; the returned mock lets the test count requests.
 */
const serve = (rates: object) => {
  const fetchRates = vi.fn(async () => Response.json({ rates }));
  vi.stubGlobal('fetch', fetchRates);
  return fetchRates;
};

test('live rates are asked for once in a quarter of an hour, and odd ones are not believed', async () => {
  const { getExchangeRate } = await import('./exchangeRates.ts');
  const { fetchLiveExchangeRates } = await import('./fetchLiveExchangeRates.ts');
  // Zero and a string are the odd rates. The result below must keep the served 100 but show 0.92
  // and 2.72, which were not served.
  const fetchRates = serve({ RUB: 100, EUR: 0, GEL: 'x' });
  const rates = await fetchLiveExchangeRates();
  expect(rates).toMatchObject({ RUB: 100, EUR: 0.92, GEL: 2.72 });
  expect(getExchangeRate('USD', 'RUB')).toBe(100);
  await fetchLiveExchangeRates();
  expect(fetchRates).toHaveBeenCalledTimes(1);
  // The second call was answered without a request; `true` forces one however fresh the rates are.
  await fetchLiveExchangeRates(true);
  expect(fetchRates).toHaveBeenCalledTimes(2);

  // The new module instance has no memory of the fetch, and `currentRates` answers synchronously,
  // so the 100 must have been kept outside the module.
  vi.resetModules();
  expect((await import('./exchangeRates.ts')).currentRates().rates.RUB).toBe(100);
});

test('each workspace keeps the currency of its books', async () => {
  const { bindBookCurrency, convertCurrency, getBookCurrency } = await import('./bookCurrency.ts');
  const changes: unknown[] = [];
  window.addEventListener('app-currency-changed', (event) => changes.push((event as CustomEvent).detail));
  // The code is trimmed and put in capitals before it is stored and announced; a workspace bound
  // to null gets RUB.
  bindBookCurrency('w1', ' usd ');
  bindBookCurrency('w2', null);
  expect(changes).toEqual([
    { workspaceId: 'w1', currency: 'USD' },
    { workspaceId: 'w2', currency: 'RUB' },
  ]);
  expect([getBookCurrency('w1'), getBookCurrency()]).toEqual(['USD', 'RUB']);
  // `toBeCloseTo` checks two decimals by default, so any result within 0.005 of 1.09 passes.
  expect(convertCurrency(100, 'RUB', 'USD')).toBeCloseTo(1.09);
  // An amount that is no number converts to 0, so NaN cannot spread into sums.
  expect(convertCurrency('x', 'RUB', 'USD')).toBe(0);
});

test('amounts are written with their currency', async () => {
  const { formatMoney } = await import('./formatMoney.ts');
  const written = [formatMoney(1500, 'RUB'), formatMoney(12.5, 'RUB'), formatMoney(5, '№')];
  // `\s` also matches no-break spaces, so the expected strings can be typed with plain ones. Whole
  // amounts go without decimals, others get two, and a sign that is no currency code is still
  // written after the number.
  expect(written.map((text) => text.replace(/\s/g, ' '))).toEqual(['1 500 ₽', '12,50 ₽', '5 №']);
});

describe('notes of money movements', () => {
  // The rows cover both tags in front, a lower-case tag behind the comment, a mark in brackets
  // that is not a tag and so stays in the comment, and a missing note.
  test.each([
    ['[Статья: Такси] [Контрагент: ООО «Парк»] до объекта', ['Такси', 'ООО «Парк»', 'до объекта']],
    ['аванс [статья:Зарплата]', ['Зарплата', '', 'аванс']],
    ['[Перевод] Перевод на счёт Сбер.', ['', '', '[Перевод] Перевод на счёт Сбер.']],
    [null, ['', '', '']],
  ])('%s', async (note, [category, counterparty, comment]) => {
    const { formatMoneyNote, parseMoneyNote } = await import('./moneyNote.ts');
    expect(parseMoneyNote(note)).toEqual({ category, counterparty, comment });
    // `formatMoneyNote` drops closing brackets from a value, so «Ремонт [крыша]» comes back
    // without its last character while the comment survives whole.
    expect(parseMoneyNote(formatMoneyNote({ category: 'Ремонт [крыша]', comment }))).toMatchObject({
      category: 'Ремонт [крыша',
      comment,
    });
  });
});

test('the note of a transfer is read in the language of the reader', async () => {
  const { loadEnglishTexts } = await import('../i18n/englishTexts.ts');
  const { moneyComment, transferNotes } = await import('./moneyNoteText.ts');
  await loadEnglishTexts();
  // The full stop inside the bank's name matters: cutting the stored sentence at its first stop
  // would split the name. `moneyComment` compares with the whole sentence filled with the name
  // instead.
  const [source_location, target_location] = ['Банк «Точка. Ру»', 'Касса'];
  const { outgoing, incoming } = transferNotes(source_location, target_location, 'на цемент');
  const read = (note: string) => moneyComment({ note: `[Перевод] ${note}`, source_location, target_location }, 'en');
  expect(read(outgoing)).toBe('Transfer to Касса. на цемент');
  expect(read(incoming)).toBe('Transfer from Банк «Точка. Ру». на цемент');
  // Text that begins with neither transfer sentence is returned as it was written.
  expect(read('Списание')).toBe('Списание');
});

test('the ledger tells income, expense and transfers apart', async () => {
  const { isCashFlowEvent, ledgerArticleLabel, ledgerEventKind } = await import('./ledger.ts');
  const event = (event_type: string, note = '') => ({ event_type, note, quantity_change: 5, asset_id: 'till' });
  // The third event is an issue like the second; its mark alone, in lower case and after a space,
  // makes it a transfer.
  expect([event('received'), event('issued'), event('issued', ' [перевод] x')].map(ledgerEventKind)).toEqual([
    'income',
    'expense',
    'transfer',
  ]);
  expect(ledgerArticleLabel(event('issued'), ' ')).toBe('Без статьи');
  expect(isCashFlowEvent(event('issued', '[Перевод]'), new Set(), new Set(['till']))).toBe(false);
  expect(isCashFlowEvent(event('issued', '[Статья: Такси]'), new Set(), new Set())).toBe(true);
  // Here the article tag is only part of a quoted task title. The event above counts as cash flow
  // by its tag with both sets empty; this one must not.
  const material = `task:${crypto.randomUUID()}\nПо задаче «[Статья: офис] купить бумагу»`;
  expect(isCashFlowEvent(event('issued', material), new Set(), new Set())).toBe(false);
});
