// @vitest-environment jsdom
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { beforeEach, expect, test, vi } from 'vitest';
import { writeTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { writeTaskContext } from '../../../core/tasks/description/taskContext.ts';
import { type CompletedWorkAct, generateCompletedWorkActPdf } from './completedWorkAct.ts';

// The texts expected below are Russian, so the language is set before each test.
beforeEach(() => {
  localStorage.setItem('app_language', 'ru');
  // The page's server would answer this request; here the font comes from the package.
  vi.stubGlobal('fetch', async (address: string) => new Response(readFileSync(join(process.cwd(), address))));
});

/**
 * The values are chosen for what printing does to them: the angle brackets must survive the HTML,
 * the first eight characters of the id become the number 1A2B3C4D, and 09:05 UTC is printed as
 * 12:05 Moscow time.
 */
const ACT: CompletedWorkAct = {
  id: '1a2b3c4d-0000-4000-8000-000000000000',
  title: 'Щиток <Лесная>',
  description: 'Собрать и подключить',
  completedAt: '2026-03-05T09:05:00Z',
  assignees: [],
};

/**
 * Makes a real PDF and reads its text back. This needs the `pdftotext` program on the machine; the
 * two dashes make it read from standard input and write to standard output.
 */
async function printed(act: CompletedWorkAct): Promise<string> {
  const { blob } = await generateCompletedWorkActPdf(act);
  const bytes = await new Promise<ArrayBuffer>((resolve) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as ArrayBuffer);
    reader.readAsArrayBuffer(blob);
  });
  const text = execFileSync('pdftotext', ['-layout', '-', '-'], { input: Buffer.from(bytes), encoding: 'utf8' });
  // The layout mode pads columns with spaces, so runs of spaces, line breaks, page breaks and
  // no-break spaces shrink to one space. A table row can then be compared as one phrase, such as
  // `1 Кабель 2,5 Выдача Склад`.
  return text.replace(/[ \n\f\u00a0]+/g, ' ');
}

test('the printed act tells what was done, with what and by whom', async () => {
  // Place, client and materials are written into the description itself, since the act reads them
  // from there when `resources` is absent.
  const description = writeTaskResourceLines(
    writeTaskContext(ACT.description, { object: 'Лесная 12', client: 'Орлов & сын' }),
    [{ qty: 2.5, assetName: 'Кабель', assetId: null, op: 'issued', source: 'Склад', target: '', reason: '' }],
  );
  const text = await printed({
    ...ACT,
    description,
    assignees: [
      { name: 'Пётр Соколов', outcome: 'done', note: 'Готово' },
      { name: 'Анна Крылова', outcome: 'failed', note: null },
      { name: ' ', outcome: 'done', note: null },
    ],
  });
  for (const part of [
    'АКТ ВЫПОЛНЕННЫХ РАБОТ И СПИСАНИЯ ТМЦ № 1A2B3C4D',
    'Щиток <Лесная>',
    '05.03.2026, 12:05 МСК',
    'Объект/адрес: Лесная 12',
    'Клиент/контакт: Орлов & сын',
    'Собрать и подключить',
    '1 Кабель 2,5 Выдача Склад',
    'Сводка: 2,5 × Кабель · Выдача',
    '1 Пётр Соколов Выполнено успешно Готово',
    '2 Анна Крылова Не выполнено —',
    'Работы принял (Заказчик):',
  ]) {
    expect(text).toContain(part);
  }
  // The hidden marks in the description must not reach the printed page.
  expect(text).not.toContain('zv:');
});

test('without materials and people it says so', async () => {
  // Neither `resources` nor a material line in the description is given here, and the list of
  // people is empty, so both tables fall back to their sentences.
  const text = await printed(ACT);
  expect(text).toContain('Материалы со склада не расходовались.');
  expect(text).toContain('Исполнители не указаны.');
});
