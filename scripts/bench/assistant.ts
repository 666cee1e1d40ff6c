/*
 * Times parseLocalIntent against a made-up workspace of ten thousand assets and as many tasks.
 * Ordinary sentences only have a limit; long messages, built by repeating one piece, must also not
 * take disproportionately longer when their length doubles. All of it runs on loading, without
 * exports, and the result leaves through the exit code.
 */
import { parseLocalIntent } from '../../src/assistant/engine/parser/parseLocalIntent.ts';
import { cpuTime } from '../../src/assistant/engine/testing/cpuTime.ts';
import type { Asset, AssetSection, InventoryEvent } from '../../src/core/warehouse/warehouseTypes.ts';

/** How long the assistant takes to read a sentence in a large workspace, and a long message. Both run in the page. */
const RECORDS = 10_000;
const SENTENCE_LIMIT_MS = 20;
const LONG_MESSAGE_LIMIT_MS = 100;
/**
 * For twice the text, linear work takes about 2 times as long and quadratic work 4 times; 3 lies
 * between them.
 */
const MOST_TIMES_LONGER = 3;
/** Shorter times are mostly the measurement's own. */
const MEASURABLE_MS = 15;
const ROUNDS = 15;

const KINDS = ['Кабель ВВГ', 'Саморез', 'Дрель', 'Цемент М', 'Труба', 'Краска', 'Перчатки', 'Лампа', 'Болт М', 'Доска'];
const WORK = ['Проверить', 'Купить', 'Отвезти', 'Собрать', 'Позвонить по'];

const sections = Array.from(
  { length: 40 },
  (_, index) => ({ id: `s${index}`, name: `Полка ${index}` }) as AssetSection,
);
/**
 * Every 500th record is an account, which makes 20 among the goods.
 */
const assets = Array.from(
  { length: RECORDS },
  (_, index) =>
    ({
      id: `a${index}`,
      name: `${KINDS[index % KINDS.length]} ${index} мм`,
      ...(index % 500 === 0 ? { kind: 'account', unit: '₽' } : { kind: 'goods', unit: 'шт' }),
      category: 'material',
      description: '',
      status: 'available',
      section_id: `s${index % sections.length}`,
    }) as Asset,
);
const tasks = Array.from({ length: RECORDS }, (_, index) => ({
  id: `t${index}`,
  title: `${WORK[index % WORK.length]} ${KINDS[index % KINDS.length].toLowerCase()} на объект ${index}`,
}));
const events = Array.from({ length: 40 }, (_, index) => ({
  id: `e${index}`,
  event_type: 'issued',
  quantity_change: index,
  asset_name: assets[index].name,
})) as InventoryEvent[];
const context = { workspaceId: 'ws', assets, sections, events, tasks, openQuestions: new Map() };

/**
 * Some numbers point at records built above: 502 % 10 = 2 makes «Дрель 502 мм», and 502 % 40 = 22
 * puts it on «Полка 22». Changing the length or order of those lists breaks such matches.
 */
const SENTENCES = [
  'выдай 5 шт саморез 1241 мм с полки 3 на объект Лесная',
  'спиши 3 дрели 502 мм с полки 22, сгорели',
  'выдай 5 роз на объект',
  'закрой задачу проверить кабель ввг на объект 120',
  'внеси 5000 на кассу Основная',
  'создай задачу: купить цемент на завтра, приоритет высокий',
  'поставь остаток труба 804 мм 150',
  'расскажи что-нибудь хорошее о погоде в горах',
];
const LONG_PIECES = ['слово ', 'с ', 'выдай 5 ', 'создай задачу ', 'описание для ', '1 000 ', 'а', ' '];

let failures = 0;

for (const sentence of SENTENCES) {
  report(
    sentence,
    // Each message is read once.
    median(() => parseLocalIntent(sentence, { ...context })),
    SENTENCE_LIMIT_MS,
  );
}
for (const piece of LONG_PIECES) {
  // repeat drops the fraction: six characters go 3,333 times into 20,000, which gives 19,998.
  const read = (length: number) => median(() => parseLocalIntent(piece.repeat(length / piece.length), context));
  const [half, whole] = [read(10_000), read(20_000)];
  report(`20,000 characters of ${JSON.stringify(piece)}`, whole, LONG_MESSAGE_LIMIT_MS);
  // 16 ms after 4 ms counts as a failure, 12 ms after 1 ms does not, being too short to judge.
  if (whole > MEASURABLE_MS && whole / half > MOST_TIMES_LONGER) {
    failures += 1;
    console.error(`  grows faster than the text: ${half.toFixed(1)} ms for half of it`);
  }
}
process.exitCode = failures > 0 ? 1 : 0;

/**
 * With 15 rounds the middle is index 7, so a few disturbed runs do not move the result.
 */
function median(work: () => unknown): number {
  const times = Array.from({ length: ROUNDS }, () => cpuTime(work));
  return times.sort((a, b) => a - b)[Math.floor(ROUNDS / 2)];
}

function report(what: string, ms: number, limit: number): void {
  const isSlow = ms > limit;
  if (isSlow) failures += 1;
  console.log(`${ms.toFixed(1).padStart(8)} ms  ${what}${isSlow ? `  (limit ${limit} ms)` : ''}`);
}
