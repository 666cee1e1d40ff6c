/*
 * Checks which sentence a person gets to read for a failure, in Russian and in English. A table
 * feeds describeError failures of many shapes, then texts built by the warehouse code go through
 * it with English switched on. The last test collects refusal texts from the backend's own
 * sources, so a newly added one without a translation fails here.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { afterEach, expect, test, vi } from 'vitest';
import { loadEnglishTexts } from '../i18n/englishTexts.ts';
import { checkEventRoute } from '../warehouse/eventRoute.ts';
import { negativeStockMessage } from '../warehouse/stockVocabulary.ts';
import { describeError } from './describeError.ts';
import { hasCyrillic, TEAM_ACCESS_DENIED_TEXT } from './errorCodes.ts';

const NETWORK = 'Соединение прервалось. Проверьте результат в приложении перед повтором операции.';

// Failures arrive as strings, Error objects, plain objects or nothing at all, hence unknown. Some
// rows pin precedence where two rules could match: "Failed to fetch while offline" reads as
// offline rather than as a broken connection, and "timeout, then duplicate key" reads as a broken
// connection rather than as a conflict. Rows whose input equals the output show that a readable
// Russian sentence passes through unchanged.
test.each<[unknown, string]>([
  ['', 'Не получилось выполнить действие. Попробуйте ещё раз'],
  [undefined, 'Не получилось выполнить действие. Попробуйте ещё раз'],
  [new DOMException('', 'QuotaExceededError'), 'На устройстве закончилось место. Освободите его и попробуйте ещё раз'],
  [new TypeError('Failed to fetch'), NETWORK],
  ['TypeError: Failed to fetch while offline', 'Нет сети — это только онлайн.'],
  ['timeout, then duplicate key', NETWORK],
  [
    { message: 'duplicate key value violates unique constraint' },
    'Запись изменилась в другой сессии. Обновить данные?',
  ],
  ['new row violates row-level security policy for table "tasks"', 'У вас нет доступа к этому действию.'],
  ['Недостаточно прав в этой команде', TEAM_ACCESS_DENIED_TEXT],
  [new Error('JWT expired'), 'Сессия истекла — войдите снова'],
  ['Payload too large', 'Файл слишком большой'],
  ['Нужно указать количество', 'Нужно указать количество'],
  [
    'Ключ на этом устройстве не подошёл. Войдите паролем ещё раз.',
    'Ключ на этом устройстве не подошёл. Войдите паролем ещё раз.',
  ],
  ['Не удалось сохранить очередь на устройстве', 'Не удалось сохранить очередь на устройстве'],
  [new DOMException('Could not start audio source', 'NotReadableError'), 'Не найден микрофон или камера.'],
])('%s reads «%s»', (failure, text) => expect(describeError(failure)).toBe(text));

/**
 * The stubbed getItem answers "en" whatever key is asked for, and the bare EventTarget offers a
 * window with nothing but event methods.
 */
async function readInEnglish() {
  await loadEnglishTexts();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('localStorage', { getItem: () => 'en' });
}

// Without this the English setting would leak into tests that run later.
afterEach(() => vi.unstubAllGlobals());

test('An English reader learns the same as a Russian one', async () => {
  await readInEnglish();
  // The messages come from the functions that produce them, so a changed Russian wording that no
  // longer meets its translation is noticed. The name "Cable (3*2.5)" holds brackets, a star and a
  // dot, which have a meaning in patterns and must come through intact.
  const inEnglish = [
    negativeStockMessage(1, 'issued', 5, 'Cable'),
    ...['transferred', 'issued', 'received', 'written_off'].map((event_type) =>
      checkEventRoute({ event_type, asset_name: 'Cable (3*2.5)' }),
    ),
    'Раздел не обновился — проверьте имя.',
  ].map(describeError);
  expect(inEnglish).toEqual([
    'Stock can’t go below zero: “Cable” — 1 in stock, you are writing off 5. Lower the quantity or record a receipt.',
    'From where and to where is “Cable (3*2.5)” moved?',
    'Where does “Cable (3*2.5)” come from, and who gets it?',
    'Where should “Cable (3*2.5)” be put?',
    'From which place is “Cable (3*2.5)” written off?',
    'The section was not changed. Check its name.',
  ]);
});

test('Nothing that the backend refuses is told in Russian to an English reader', async () => {
  await readInEnglish();
  // The lookbehind leaves out names ending in "test.ts", whose texts no user gets to see.
  const files = readdirSync('supabase', { recursive: true, encoding: 'utf8' }).filter((name) =>
    /^(migrations.*sql|functions.*(?<!test)\.ts)$/.test(name),
  );
  const sources = files.map((name) => readFileSync(`supabase/${name}`, 'utf8')).join('\n');
  // Takes single-quoted literals that follow "raise exception" or "new Refusal(" with a numeric
  // first argument. A text with a % placeholder doesn't match, since its final wording is known
  // only when it is raised.
  const refusals = [...sources.matchAll(/(?:raise exception|new Refusal\(\d+,)\s+'([^'%]+)'/g)].map(([, text]) => text);
  // Guards the check below: a moved folder or a changed way of raising would leave the list empty,
  // and an empty list would pass.
  expect(refusals.length).toBeGreaterThan(100);
  // The words by which money is told from goods are Russian for everybody, and stand in quotes.
  const isRussian = (text: string) => hasCyrillic(text.replace(/«[^»]*»/g, ''));
  // Comparing the filtered list with an empty one makes a failure print the untranslated texts
  // themselves.
  expect(refusals.filter((text) => isRussian(describeError(text)))).toEqual([]);
});
