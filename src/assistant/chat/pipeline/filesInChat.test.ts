/*
 * Plays whole conversations on one shared chat scene and checks what comes out: rows in the
 * documents table, the sheet kept in the session's memory, stock quantities or the words of the
 * transcript. The model is scripted, so its replies are queued on scene.model.replies before the
 * message that may use them, and scene.model.received shows which messages went to it at all.
 * Several tests hinge on that split between what the device answers itself and what the model
 * orders. A reload is played by opening a second chat on the same scene.
 */
import { randomUUID } from 'node:crypto';
import { JSDOM } from 'jsdom';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { calls, words } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

// The other exports stay real; only the download and the reading of a blob are replaced, the
// latter by a constant data URL.
vi.mock('../../../core/files/downloadBlob.ts', async (original) => ({
  ...(await original()),
  downloadBlob: vi.fn(),
  blobToDataUrl: async () => 'data:,',
}));

const scene = await chatScene();
vi.stubGlobal('DOMParser', new JSDOM().window.DOMParser);
// Without this, lastFile could hand a test the document of the one before it. The returned promise
// makes the runner wait for the delete.
beforeEach(() => scene.rows('delete from documents'));

/**
 * Gives undefined when the table is empty, which the tests below use to tell that nothing has been
 * built yet.
 */
const lastFile = async () =>
  (
    await scene.rows<{ title: string; format: string; content: string }>(
      'select title, format, content from documents order by created_at desc limit 1',
    )
  )[0];
const letter = { title: 'Письмо Фомину', format: 'docx', content: 'Просим вернуть опалубку до пятницы.' };

/**
 * A new chat that loads the stored thread, so whatever a test finds after it must have come from
 * storage and not from the first chat object.
 */
const reopened = async (): Promise<OpenChat> => {
  const chat = await scene.openChat();
  await chat.open();
  return chat;
};

test.each([
  ['А теперь в pdf', false],
  ['А теперь в pdf', true],
  ['Скинь в pdf', true],
  ['отправь мне пдф, пожалуйста', false],
])('«%s» behind a letter gives the letter (after a reload: %s)', async (said, isReloaded) => {
  const chat = await scene.openChat();
  // Puts an older file of another kind into the thread: the pdf must be made of the letter, the
  // later of the two, not of this sheet.
  await chat.send('скинь остатки в excel');
  // The second reply holds only words, so the pdf expected below can't be something the model has
  // ordered.
  scene.model.replies.push(calls(['GENERATE_DOCUMENT', letter]), words('Пока не могу.'));
  await chat.send('Напиши письмо Фомину, пусть вернёт опалубку до пятницы');
  await (isReloaded ? await reopened() : chat).send(said);
  expect(await lastFile()).toMatchObject({
    format: 'pdf',
    title: letter.title,
    content: expect.stringContaining('опалубку'),
  });
});

// Both languages expect the same Russian words, as the reply goes on being matched against «Не
// учла» when the app is set to English.
test.each(['ru', 'en'])('without a model each message with a file says what it leaves out (%s)', async (language) => {
  vi.stubEnv('ASSISTANT_API_URL', '');
  localStorage.removeItem('doroz:assistant-model');
  localStorage.setItem('app_language', language);
  const chat = await scene.openChat();
  await (await import('../../../core/i18n/englishTexts.ts')).loadEnglishTexts();
  const told: unknown[] = [];
  for (const said of ['остатки для Глеба в pdf', 'ещё раз в excel', 'кроме цемента, 5 строк']) {
    await chat.send(said);
    // The lazy group ends at the first full stop with a space behind it, so only the list of
    // ignored words is kept. A reply without such a sentence adds undefined and fails the
    // comparison.
    told.push(chat.session.thread.messages.at(-1)?.content.match(/^Не учла (.+?)\. /)?.[1]);
    // The first message is sent online, the second and third offline; both ways have to report the
    // same.
    scene.device.isOnline = false;
  }
  // Comes before the assertion, so that a failing one doesn't leave the language set for the tests
  // after it.
  localStorage.removeItem('app_language');
  // «Глеба» is told again with each later file, since that wish is still not met. The third
  // message adds «строк» and «5», but not the cement, which the sheet can leave out.
  expect(told).toEqual(['«Глеба»', '«Глеба»', '«Глеба», «строк», «5»']);
});

test.each(['и без бюджета', 'касса тоже не нужна'])(
  '«%s» about a sheet keeps the earlier wishes over a reload',
  async (further) => {
    vi.stubEnv('ASSISTANT_API_URL', '');
    const chat = await scene.openChat();
    for (const said of ['выгрузи движения за неделю', 'кроме цемента']) await chat.send(said);
    // Shows that the till is in the sheet to begin with; otherwise its absence at the end would
    // prove nothing.
    expect((await lastFile()).content).toContain('Касса');
    await (await reopened()).send(further);
    // The cable must survive, or an empty sheet would pass the checks for what is left out. The
    // cement was excluded before the reload and isn't named again.
    expect((await lastFile()).content).toContain('Кабель ВВГ');
    for (const left of ['Цемент', 'Касса']) expect((await lastFile()).content).not.toContain(left);
  },
);

describe('Beside a language model', () => {
  /** A conversation whose service has told that a model is behind it. */
  async function openWithModel(): Promise<OpenChat> {
    const chat = await scene.openChat();
    scene.model.replies.push(words('Чем помочь?'));
    await chat.send('Привет, это снова я');
    // Forgets the greeting, so that the tests count only requests made after it. The array is
    // emptied in place, not replaced.
    scene.model.received.length = 0;
    return chat;
  }

  // Each row gives the wish, a text that must vanish from the sheet and, where the wish names one,
  // the new format; without it pdf is expected.
  test.each([
    ['без бюджета', 'Касса'],
    ['только ушло', 'ИТОГО ПО ВЕДОМОСТИ'],
    ['а теперь кроме цемента и кассы', 'Цемент'],
    ['Покажи только цемент', 'Кабель'],
    ['кроме цемента М500', 'Цемент'],
    ['без кабеля ВВГ и цемента, в pdf', 'Кабель'],
    ['кабель ВВГ тоже не показывай', 'Кабель'],
    ['Убери расходы по кассе', 'Касса'],
    ['а теперь в excel и кроме цемента', 'Цемент', 'xlsx'],
    ['только ушло, в excel', 'ИТОГО ПО ВЕДОМОСТИ', 'xlsx'],
  ])('«%s» behind a sheet changes it as without one', async (wish, lacks, format = 'pdf') => {
    const chat = await openWithModel();
    await chat.send('выгрузи движения за неделю');
    expect((await lastFile()).content).toContain(lacks);
    // Taken before the wish, because the changed sheet has to cover the same days.
    const period = chat.session.memory.sheet?.period;
    await chat.send(wish);
    expect((await lastFile()).content).not.toContain(lacks);
    expect(chat.session.memory.sheet).toMatchObject({ period, format });
    // Neither the sheet nor the change to it may have asked the model.
    expect(scene.model.received).toEqual([]);
  });

  // The orders never mention a section. In «в ворде» the model gives just a format, and the sheet
  // must still be narrowed to 'in'; only the first row, which speaks of what went out, turns it to
  // 'out'.
  test.each([
    ['теперь только то, что ушло', { report: 'movements' }, 'out', 'pdf'],
    ['в ворде', { format: 'docx' }, 'in', 'docx'],
    ['нужно в excel', { report: 'movements', format: 'xlsx' }, 'in', 'xlsx'],
    ['это же Ларисе в excel', { report: 'movements', format: 'xlsx' }, 'in', 'xlsx'],
  ])('«%s» goes on from what the sheet was narrowed to, whoever reads it', async (said, order, onlySection, format) => {
    const receipt = { id: randomUUID(), asset_id: ids.cable, event_type: 'received', quantity_change: 1 };
    await scene.insert('inventory_events', [receipt]);
    const chat = await openWithModel();
    const sheetOf = (more: object) => calls(['GENERATE_DOCUMENT', { title: 'Сводка склада', ...more }]);
    await chat.send('выгрузи движения за неделю');
    scene.model.replies.push(sheetOf({ report: 'movements' }));
    await chat.send('Покажи только то, что пришло');
    expect(chat.session.memory.sheet).toMatchObject({ modifiers: { onlySection: 'in' }, format: 'pdf' });
    // Drops up to nine replies still queued before adding the new one. If the device has read the
    // previous message by itself, its unused order would otherwise be served here.
    scene.model.replies.splice(0, 9, sheetOf(order));
    await chat.send(said);
    expect(chat.session.memory.sheet).toMatchObject({ modifiers: { onlySection }, format });
  });

  // No order in this table mentions the cement, so leaving it out has to come from the person's
  // own words, even where the order is empty.
  test.each([
    ['Выгрузи движения за неделю кроме цемента', {}],
    ['Ларисе нужно движение склада за неделю, цемент не включай', { report: 'movements' }],
    ['Собери для Ларисы движения за неделю файлом, кроме цемента, без проблем', { report: 'movements' }],
    ['Ларисе нужно движение склада за неделю, без цемента', { report: 'movements', format: 'xlsx' }],
    ['Ларисе нужна таблица: что двигалось за неделю, кроме цемента', {}],
  ])('«%s» leaves the cement out, whoever reads it', async (said, order) => {
    const chat = await openWithModel();
    scene.model.replies.push(calls(['GENERATE_DOCUMENT', { title: 'Движения за неделю', ...order }]));
    await chat.send(said);
    expect((await lastFile()).content).toContain('Кабель ВВГ');
    expect((await lastFile()).content).not.toContain('Цемент');
  });

  test.each([{ report: 'movements' }, {}])(
    'a wish that comes later, by way of the model, still changes the sheet of its days: %o',
    async (order) => {
      const chat = await openWithModel();
      await chat.send('отчёт за неделю в excel');
      const period = chat.session.memory.sheet?.period;
      // The talk about the weather stands between the sheet and the wish, so the wish can't rely
      // on the sheet being the last thing said.
      scene.model.replies.push(words('Солнечно.'), calls(['GENERATE_DOCUMENT', { title: 'Сводка склада', ...order }]));
      for (const said of ['Какая завтра погода?', 'теперь без бюджета']) await chat.send(said);
      expect(chat.session.memory.sheet).toMatchObject({ period, modifiers: { hideBudget: true } });
      // Three messages have been sent since the greeting but only two requests made: one of them
      // was answered without the model.
      expect(scene.model.received).toHaveLength(2);
      scene.model.replies.push(calls(['GENERATE_DOCUMENT', { title: 'Сводка склада', ...order }]));
      await chat.send('а теперь за сегодня');
      // The week's last day is today, so «за сегодня» is a period that starts and ends on
      // period.to. The hidden budget must outlive the change of days, though the order says
      // nothing of it.
      const today = { from: period?.to, to: period?.to };
      expect(chat.session.memory.sheet).toMatchObject({ period: today, modifiers: { hideBudget: true } });
    },
  );

  test('«скрой задачи» reaches the analytics screen, also behind a sheet, and what only sounds so the model', async () => {
    const chat = await openWithModel();
    await chat.send('выгрузи движения за неделю');
    await chat.send('скрой задачи');
    expect(chat.transcript()).toMatch(/Сейчас на экране: Склад, Последние операции/);
    // The order matters, as each command works on the screen that the one before has left. The
    // full stop after «Склад» makes sure no second section follows it.
    for (const [said, answer] of [
      ['только раздел Склад', 'Сейчас на экране: Склад.'],
      ['верни все полки', 'Поставила вариацию «Все полки»'],
      ['поставь вариацию без задач', 'Поставила вариацию «Без задач»'],
      ['скрой раздел Склад', 'Обновила конструктор аналитики'],
    ]) {
      await chat.send(said);
      expect(chat.session.thread.messages.at(-1)?.content).toContain(answer);
    }
    // These use the same verbs as the commands above but name a person, a day or everything, so
    // the model has to read them. The count below also shows that none of the commands went there.
    const others = ['верни задачи Петра', 'убери операции за вчера', 'верни всё как было'];
    scene.model.replies.push(...others.map(() => words('Уточните.')));
    for (const said of others) await chat.send(said);
    expect(scene.model.received).toHaveLength(others.length);
  });
});

test('the model gives its letter anew by the title alone', async () => {
  const chat = await scene.openChat();
  scene.model.replies.push(calls(['GENERATE_DOCUMENT', letter]));
  await chat.send('Напиши письмо Фомину, пусть вернёт опалубку до пятницы');
  // This order has no content; the text of the new file must be found by the title among what was
  // stored, here after a reload.
  scene.model.replies.push(calls(['GENERATE_DOCUMENT', { title: letter.title, format: 'txt' }]));
  await (await reopened()).send('Бухгалтер просит это простым текстом');
  expect(await lastFile()).toMatchObject({ format: 'txt', content: expect.stringContaining('опалубку') });
});

test('the model gives each of its letters anew, whatever it has written since', async () => {
  const chat = await scene.openChat();
  const other = { ...letter, title: 'Письмо Зуеву', content: 'Просим привезти лестницу.' };
  // An order with title and format only, so the wording of both letters has to come from the
  // stored ones.
  const again = ({ title }: typeof letter) => ['GENERATE_DOCUMENT', { title, format: 'pdf' }] as [string, object];
  scene.model.replies.push(
    calls(['GENERATE_DOCUMENT', letter], ['GENERATE_DOCUMENT', other]),
    calls(again(letter), again(other)),
  );
  for (const said of ['Напиши письма Фомину и Зуеву про опалубку и лестницу', 'Оба в pdf']) await chat.send(said);
  // The filter skips the first two files, which are docx. Sorting by title puts «Зуеву» before
  // «Фомину», whatever order they were written in.
  expect(await scene.rows(`select title, content from documents where format = 'pdf' order by title`)).toEqual([
    { title: other.title, content: expect.stringContaining('лестницу') },
    { title: letter.title, content: expect.stringContaining('опалубку') },
  ]);
});

test('a report about another month than the one that was named waits for the person', async () => {
  const chat = await scene.openChat();
  // The person names March and the order says December. It is queued twice, so a second request to
  // the model would meet the same wrong month.
  const slip = calls(['GENERATE_DOCUMENT', { title: 'Деньги', report: 'money', from: '2026-12-01', to: '2026-12-31' }]);
  scene.model.replies.push(slip, slip);
  await chat.send('Ларисе нужны цифры по деньгам за март 2026');
  expect(chat.waiting()).toMatchObject([{ type: 'GENERATE_DOCUMENT' }]);
  // While the card waits, nothing may have been written; the file appears only after the answer in
  // the next step.
  expect(await lastFile()).toBeUndefined();
  await chat.answer(true);
  expect(await lastFile()).toMatchObject({ title: expect.stringContaining('2026') });
});

// The last two columns are a text the report must hold and one it must not. «К 10 марта» is when
// the figures are needed, so the report still ends on February 28; in the last row the model adds
// a start that nobody named, and the report is built all the same.
test.each<[said: string, order: object, holds: string, lacks: string]>([
  ['остатки двора в экселе скинь', { title: 'Остатки двора', format: 'xlsx' }, 'Щебень', 'Цемент'],
  ['скинь бухгалтеру, что лежит во дворе', { title: 'Двор', report: 'stock', only: 'Двор' }, 'Щебень', 'Цемент'],
  [
    'отчёт за первую половину февраля в pdf',
    {
      title: 'Склад, первая половина февраля',
      report: 'movements',
      from: '2026-02-01',
      to: '2026-02-15',
      format: 'pdf',
    },
    'February 15, 2026',
    'February 28, 2026',
  ],
  [
    'Ларисе к 10 марта нужны цифры по деньгам за февраль 2026',
    { title: 'Деньги', report: 'money' },
    'February 28, 2026',
    'March 10, 2026',
  ],
  [
    'Ларисе нужны цифры по деньгам',
    { title: 'Деньги за месяц', report: 'money', from: '2020-01-01' },
    'Касса',
    'Щебень',
  ],
])('«%s»: a report that the model orders is built', async (said, order, holds, lacks) => {
  const yard = randomUUID();
  await scene.insert('asset_sections', [{ id: yard, name: 'Двор' }]);
  await scene.insert('assets', [{ id: randomUUID(), name: 'Щебень', quantity: 3, section_id: yard }]);
  const sold = { asset_name: 'Касса', event_type: 'received', quantity_change: 5, target_location: 'Касса' };
  await scene.insert('inventory_events', [{ id: randomUUID(), asset_id: ids.till, ...sold }]);
  const chat = await scene.openChat();
  scene.model.replies.push(calls(['GENERATE_DOCUMENT', order]));
  await chat.send(said);
  expect(chat.transcript()).not.toMatch(/Не собралось|не ответила/);
  // Without a file the transcript is searched instead, so a report given as plain text counts too.
  const { content } = (await lastFile()) ?? { content: chat.transcript() };
  expect(content).toContain(holds);
  expect(content).not.toContain(lacks);
});

test('the known goods of a waybill are received once, whatever it calls them, and its new ones get their cards', async () => {
  // The comma in the cable's name belongs to the name; the columns are parted by semicolons. The
  // file says «Цемент» where the stock has «Цемент М500».
  const text = 'Название;Количество\nЦемент;5\nКабель ВВГ 3*2,5;100\nГвозди;3';
  const received = (asset_id: string, quantity_change: number): [string, object] => [
    'CREATE_INVENTORY_EVENT_DRAFT',
    { event_type: 'received', asset_id, quantity_change, target_location: 'Склад' },
  ];
  const chat = await scene.openChat();
  // The model orders only the two known goods. The nails are left for the reading of the attached
  // list.
  scene.model.replies.push(calls(received(ids.cement, 5), received(ids.cable, 100)));
  chat.session.setState({ attachments: [{ url: 'a.csv', name: 'a.csv', type: 'text/csv', text }] });
  await chat.send('Привезли по накладной');
  // The cards of new goods may be finished after send has returned, hence the wait.
  await vi.waitFor(() => expect(chat.transcript()).toMatch(/добавлено позиций 1: Гвозди\.$/), 5000);
  // 15 and 200 hold the 5 and the 100 once; booking the list on top of the model's orders would
  // give 20 and 300.
  expect(await scene.rows('select name, quantity::int from assets where quantity > 0 and kind = $1', 'goods')).toEqual(
    expect.arrayContaining([
      { name: 'Гвозди', quantity: 3 },
      { name: 'Кабель ВВГ 3*2,5', quantity: 200 },
      { name: 'Цемент М500', quantity: 15 },
    ]),
  );
  // Counts cards without stock as well, which the query above skips, so a needless second card for
  // the cement would show here.
  expect(await scene.rows(`select from assets where kind = 'goods'`)).toHaveLength(4);
});
