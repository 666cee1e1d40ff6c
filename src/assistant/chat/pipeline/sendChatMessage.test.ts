/*
 * Drives whole chat turns against a scripted model, a connection that can be switched off and a
 * database read by SQL, then compares the thread, the stored rows and the requests the model got.
 * The first group covers turns the device answers itself, the second those that go to the model,
 * whose replies are queued in `model.replies` before the text is sent. The last tests cover
 * overlapping calls. Expected amounts count from the ten sacks of cement that a test starts with.
 */
import { describe, expect, test, vi } from 'vitest';
import { calls, refuse, words } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import { TEAM_ACCESS_DENIED_TEXT } from '../../../core/errors/errorCodes.ts';
import { offlineLimitText } from '../../engine/actions/progressText.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';
import { historyEntry } from './orchestratorRound.ts';

const scene = await chatScene();
/**
 * Taken out once for all tests, so a test changes these objects in place, as with `device.isOnline
 * = false`, and does not replace them.
 */
const { model, device, rows } = scene;

/**
 * Takes the last message whatever its role: a turn that got no reply would give the user's own
 * text here and fail the comparison.
 */
const lastReply = ({ session }: OpenChat) => session.thread.messages.at(-1)?.content;
/**
 * Sorted by time, so comparing this list with the thread also checks the order in which messages
 * were stored.
 */
const storedTexts = async () =>
  (await rows('select content from chat_messages order by created_at')).map(({ content }) => content);
/**
 * Builds the name and payload of one model call. `more` is spread last and therefore wins:
 * `issue(2, { event_type: 'written_off' })` is a write-off of 2 cement instead of an issue.
 */
const issue = (quantity_change: number, more: object = {}): [string, object] => [
  'CREATE_INVENTORY_EVENT_DRAFT',
  {
    event_type: 'issued',
    asset_id: ids.cement,
    quantity_change,
    source_location: 'Склад',
    target_location: 'Объект',
    ...more,
  },
];
/**
 * `Number` lets `toBe` compare the amount even if the database driver hands the numeric column
 * over as text.
 */
const cementLeft = async () =>
  Number((await rows('select quantity from assets where id = $1', ids.cement))[0].quantity);

describe('Answered on the device', () => {
  test.each([
    [['повтори'], 'Что именно повторить?'],
    [['Сколько цемента на складе?'], 'Цемент М500: 10 шт.'],
    [['серый это цемент', 'покажи жаргон'], 'Помню: «серый» = «цемент».'],
    [['серый это цемент', 'забудь серый', 'забудь серый'], '«серый» и так не помнила.'],
    [['сделай pdf'], 'Сначала лист — потом PDF. Или скажи: «выгрузи аналитику за сегодня».'],
    [['добавь колонку поставщик'], 'Сначала лист — потом колонку. Или скажи: «выгрузи аналитику за сегодня».'],
  ])('%j', async (texts, reply) => {
    const chat = await scene.openChat();
    for (const text of texts) await chat.send(text);
    // The empty list is half of the check: a right answer that cost a request to the model fails
    // as well.
    expect([lastReply(chat), model.received]).toEqual([reply, []]);
    // The user's texts and the replies must both have reached the table, in the order of the
    // thread.
    expect(await storedTexts()).toEqual(chat.session.thread.messages.map(({ content }) => content));
  });

  test('A word taught here joins those that colleagues have taught meanwhile, however slowly these arrive', async () => {
    const chat = await scene.openChat();
    // A colleague's word as the table holds it: one note under a fixed title, with all words as a
    // JSON object in its description.
    const taught = { event_type: 'note', title: 'doroz:jargon', description: '{"птички":"Дроны"}' };
    await scene.insert('memory_events', [taught]);
    const send = globalThis.fetch;
    // Only reads of `memory_events` are held back, by 300 ms, so the new word is taught before the
    // shared ones have arrived. Writes pass at once.
    vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
      const isRead = request[1]?.method === 'GET' && String(request[0]).includes('memory_events');
      if (isRead) await new Promise((resolve) => setTimeout(resolve, 300));
      return send(...request);
    });
    await chat.send('серый это цемент');
    const shared = () => rows('select description::json as words from memory_events where title = $1', taught.title);
    // Saving replaces the whole list, so a save that did not wait for the read would leave «серый»
    // alone and lose «птички». One row is expected, not a second beside the first.
    await vi.waitFor(async () => expect(await shared()).toEqual([{ words: { птички: 'Дроны', серый: 'цемент' } }]));
    // Puts back the `fetch` that was in place when the test began, which `vi.unstubAllGlobals`
    // would not do if that one were a stub itself.
    vi.stubGlobal('fetch', send);
  });

  // Words for money make a sheet financial. «Расход» follows its company: beside «доходы» it is
  // money, beside cement or balances it is goods, and «без денег» names money only to leave it
  // out.
  test.each([
    ['Финансовый отчёт за месяц', 'financial'],
    ['Финансовый отчёт за 28 число', 'financial'],
    ['Отчёт по деньгам за месяц в excel', 'financial'],
    ['Деньги за неделю в pdf', 'financial'],
    ['Скинь доходы и расходы за декабрь в excel', 'financial'],
    ['Выручка за вчера файлом', 'financial'],
    ['Расход цемента за неделю в pdf', 'shift'],
    ['Остатки и расход за неделю в pdf', 'shift'],
    ['Отчёт за неделю без денег в pdf', 'shift'],
    ['Отчёт по складу за месяц в excel', 'shift'],
  ])('«%s» is a sheet of the kind %s', async (text, kind) => {
    const chat = await scene.openChat();
    await chat.send(text);
    expect(chat.session.memory.sheet?.kind).toBe(kind);
  });

  test('A sheet is narrowed for itself, widened again, and the next one is whole', async () => {
    // The new shelf holds no goods, so a sheet narrowed to it cannot show the cement. That makes
    // the cement a sign of whether the filter is on.
    await scene.insert('asset_sections', [{ id: crypto.randomUUID(), name: 'Витрина' }]);
    const chat = await scene.openChat();
    const shown: boolean[] = [];
    for (const text of [
      'отчёт за неделю в excel',
      'только полку Витрина',
      'верни всё',
      'только Витрина',
      'пересменка',
    ]) {
      await chat.send(text);
      // A missing sheet counts as one without cement.
      shown.push(/Цемент М500/.test(chat.session.memory.sheet?.html ?? ''));
    }
    // In turn: whole, narrowed, widened, narrowed again, and whole. The last `true` shows that a
    // new sheet does not inherit the filter of the one before.
    expect(shown).toEqual([true, false, true, false, true]);
  });

  test('What was written offline keeps its place, also where the service has stored it meanwhile', async () => {
    const chat = await scene.openChat();
    device.isOnline = false;
    await chat.send('Выдай 2 цемента со склада на объект');
    await chat.send('Сколько цемента на складе?');
    device.isOnline = true;
    // Taken before the chat is opened again, so this is the order as written offline, against
    // which the table is compared.
    const { messages, workspaceId } = chat.session.thread;
    const { id, role, content } = messages[0];
    // Stores the first message under its own id behind the device's back, as when a write arrives
    // but its confirmation is lost. The device still counts it as unsent.
    await scene.insert('chat_messages', [{ id, role, content, workspace_id: workspaceId, user_id: scene.userId }]);
    await chat.open();
    // The row already there must neither appear twice nor stop the messages after it from being
    // stored.
    expect(await storedTexts()).toEqual(messages.map((message) => message.content));
    expect(chat.session.thread.messages.filter(({ unsent }) => unsent)).toEqual([]);
  });

  test('A question about the stock counts every row, also beyond one page', async () => {
    // 1300 kinds of bolt with 2 pieces each make 2600. A read that ended at 1000 rows would give
    // 2000.
    await rows(
      `insert into assets (workspace_id, name, quantity, unit) select $1, 'Болт ' || n, 2, 'шт' from generate_series(1, 1300) n`,
      scene.teamId,
    );
    const chat = await scene.openChat();
    await chat.send('Сколько болтов осталось?');
    // `\D?` allows for a separator between the thousands and the hundreds.
    expect(lastReply(chat)).toMatch(/2\D?600 шт/);
  });

  // The flag is the state of the network: the order in the third row is refused offline too, where
  // other rules answer first.
  test.each([
    ['Сколько цемента на складе?', true],
    ['Остатки склада в pdf', true],
    ['Выдай 2 цемента со склада на объект', false],
  ])('A member to whom the stock is closed learns nothing of it: %s', async (text, isOnline) => {
    const chat = await scene.openChat({ isOwner: false, visibleTabs: ['tasks'] });
    device.isOnline = isOnline;
    await chat.send(text);
    // Compared as a whole, so no name or amount can stand beside the refusal.
    expect(lastReply(chat)).toBe(TEAM_ACCESS_DENIED_TEXT);
  });

  // Without a copy of the stock the device cannot tell an unknown name from one it has not loaded,
  // so it must name its own limit.
  test.each(['Спиши 2 цемента', 'Расход 400 из кассы на бензин', 'Погаси долг Лесторга 400'])(
    'Nothing is called missing by a device that has never seen the stock: %s',
    async (text) => {
      const chat = await scene.openChat();
      device.isOnline = false;
      await chat.send(text);
      expect(lastReply(chat)).toBe(offlineLimitText());
    },
  );

  test("Clearing the team's tasks from the personal space is confirmed in the team", async () => {
    const personal = await scene.openChat({ workspaceId: scene.personalId });
    await personal.send('Удали все задачи команды');
    await personal.answer(true);
    // The card belongs to the team, so a yes given in the personal space ends in an error and
    // leaves the tasks alone.
    expect(personal.session.getState().error).toContain('Сначала переключитесь');

    const team = await scene.openChat();
    // Opening the chat in the team brings up the same waiting card, which can now be confirmed.
    await team.open();
    await team.answer(true);
    expect(await rows('select id from tasks where not is_archived')).toEqual([]);
  });

  test('A write-off proposed without a network is confirmed once there is one', async () => {
    const chat = await scene.openChat();
    // Asked while online so that the device has seen the stock; without this the write-off below
    // would get the offline limit as its answer, not a card.
    await chat.send('Сколько цемента на складе?');
    device.isOnline = false;
    await chat.send('Спиши 3 цемента со склада, причина: брак');
    device.isOnline = true;
    await chat.open();
    const other = await scene.openChat();
    await other.open();
    // Two open chats confirm one card at the same moment. 10 - 3 leaves 7; if both ran, 4 would be
    // left.
    await Promise.all([chat.answer(true), other.answer(true)]);
    expect(await cementLeft()).toBe(7);
  });
});

describe('Answered by the model', () => {
  test('What only sounds like slang or a report is no matter for the device', async () => {
    const chat = await scene.openChat();
    const texts = [
      'Привет',
      'Осмотр — в пятницу',
      'Забудь чай',
      'Ведомость на зарплату: 30000',
      'Выписку отнёс в банк',
      'В договор допиши про отчёт за декабрь',
      'Отчёт по складу за неделю до среды',
    ];
    // One reply for each text: a text that the device answered itself would leave its reply in the
    // queue and be absent from the requests.
    model.replies.push(...texts.map(() => words('Поняла.')));
    for (const text of texts) await chat.send(text);
    const asked = model.received.map(({ body }) => JSON.parse(body.toString()).messages.at(-1).content);
    // The request puts the user's text behind a heading, and what stands before it is of no
    // interest here.
    expect(asked.map((content) => content.split('Сообщение:\n')[1])).toEqual(texts);
    // Beside a model a word is taught only if its meaning is in stock. Cement is, while «в
    // пятницу» above, said in a similar form, is not.
    await chat.send('серый это цемент');
    expect(lastReply(chat)).toBe('Запомнила: «серый» = «цемент».');
    for (const text of ['Финансовый отчёт за квартал', 'Финансовый отчёт за месяц']) await chat.send(text);
    // Still seven requests: the lesson and both financial reports were dealt with on the device.
    expect(model.received).toHaveLength(texts.length);
  });

  test('A question with many rows is told by its summary', () => {
    // The ids alone come to 17640 characters (10 of 36, 90 of 72, 100 of 108), far more than the
    // history should carry.
    const found = {
      summary: 'Задачи: 200.',
      rows: Array.from({ length: 200 }, (_, at) => ({ id: `${at}`.repeat(36) })),
    };
    const action = { type: 'QUERY_WORKSPACE', status: 'done', payload: {}, result: found };
    const { content } = historyEntry({ role: 'assistant', content: 'Вот.', proposed_actions: [action] } as never);
    // Parsing shows that the results are still whole JSON and were not cut off in the middle.
    expect(JSON.parse(content.split('Результаты действий: ')[1])).toMatchObject([
      { result: { summary: found.summary } },
    ]);
  });

  test('Actions without words tell their progress; the next request carries their results', async () => {
    const chat = await scene.openChat();
    model.replies.push(calls(issue(1), issue(2)), words('Пожалуйста.'));
    await chat.send('Разнеси по журналу цемент, 1 и 2');
    // Keeps what stands before the first line break or colon, since details of each step may
    // follow there.
    expect((await storedTexts()).map((text) => String(text).split(/[\n:]/)[0])).toEqual([
      'Разнеси по журналу цемент, 1 и 2',
      'Выполняю 2 действия по порядку…',
      '1/2. Делаю.',
      '2/2. Делаю.',
      'Готово',
    ]);
    // 10 - 1 - 2 leaves 7, no card is left waiting, and both operations share one toast.
    expect([await cementLeft(), chat.waiting(), chat.toasts]).toEqual([7, [], ['Проведено операций: 2']]);
    await chat.send('Спасибо, а что дальше');
    // The second request must answer the earlier calls by their ids, so that the model learns what
    // became of them.
    expect(model.received[1].body.toString()).toMatch(/"role":"tool","tool_call_id":"call\d+","content":"Выполнено/);
  });

  test('Each of two cards is corrected by itself, also when the model repeats both', async () => {
    const chat = await scene.openChat();
    // The note gives the reason of the write-off. `more` can replace it along with the goods, as
    // `cable` does.
    const lost = (amount: number, more?: object) =>
      issue(amount, { event_type: 'written_off', note: 'намок', ...more });
    const cable = (amount: number) => lost(amount, { asset_id: ids.cable, note: 'порвался' });
    // One reply for each message: both cards, both again with a new cable amount, the cement
    // alone, and both unchanged.
    model.replies.push(calls(lost(2), cable(30)), calls(lost(2), cable(40)), calls(lost(3)), calls(lost(3), cable(40)));
    await chat.send('Намок цемент, 2 мешка, и порвался кабель, 30 метров: обоих больше нет');
    const amounts = () => chat.waiting().map(({ payload }) => payload.quantity_change);
    // Each row holds what is said and the amounts then waiting. A corrected card moves to the end:
    // 2, 30 becomes 2, 40, and then 40, 3. A repeat without changes neither adds a card nor moves
    // one.
    for (const [said, ...left] of [
      ['не 30, а 40', 2, 40],
      ['цемента не два, а три', 40, 3],
      ['всё так', 40, 3],
    ]) {
      await chat.send(String(said));
      expect(amounts()).toEqual(left);
    }
  });

  test('«Не надо» withdraws the last card, and the one above it is told to wait', async () => {
    const chat = await scene.openChat();
    const lost = (amount: number) => calls(issue(amount, { event_type: 'written_off', note: 'намок' }));
    // The last two replies are the same words, so the difference between the two answers to «Не
    // надо» must come from the cards still waiting.
    model.replies.push(lost(2), lost(3), ...Array.from({ length: 2 }, () => words('Хорошо, ничего не записываю.')));
    for (const text of ['Намок цемент, 2 мешка', 'Сегодня опять намок, 3 мешка', 'Не надо']) await chat.send(text);
    expect(chat.waiting()).toMatchObject([{ payload: { quantity_change: 2 } }]);
    expect(lastReply(chat)).toMatch(/ничего не записываю\. Карточка выше ещё ждёт решения\.$/);
    await chat.answer(false);
    await chat.send('Не надо');
    // The end of the text is matched: with the last card turned down, no reminder may follow.
    expect(lastReply(chat)).toMatch(/ничего не записываю\.$/);
  });

  test('«повтори» after a silent model means the order that it left, not an older failure', async () => {
    const chat = await scene.openChat();
    // With 10 in stock the issue of 50 fails and is remembered as work to repeat. The refusal then
    // leaves the second order unanswered.
    model.replies.push(calls(issue(50)), refuse(500), calls(issue(1)));
    await chat.send('Разнеси по журналу 50 цемента');
    // Now the old failure could succeed, so repeating it by mistake would show as 10 left, not 59.
    await rows('update assets set quantity = 60 where id = $1', ids.cement);
    await chat.send('И ещё один мешок туда же');
    expect(lastReply(chat)).toContain('Модель не ответила');
    await chat.send('повтори');
    expect(await cementLeft()).toBe(59);
  });

  test('«повтори» runs only what failed', async () => {
    const chat = await scene.openChat();
    // The first issue takes 1 and leaves 9, too few for 50, so one action is done and one has
    // failed.
    model.replies.push(calls(issue(1), issue(50)));
    await chat.send('Разнеси по журналу цемент, 1 и 50');
    expect(lastReply(chat)).toContain('Частично выполнено');
    await rows('update assets set quantity = 60 where id = $1', ids.cement);
    await chat.send('повтори');
    // 60 - 50 leaves 10. Repeating both would leave 9.
    expect(await cementLeft()).toBe(10);
  });

  test('An action that the device drops is not offered after a reload', async () => {
    const chat = await scene.openChat({ isOwner: false, canEdit: false });
    model.replies.push(calls(issue(1)));
    await chat.send('Цемент нужен был на Лесной');
    // The row in the table must be closed as well, for waiting cards are read from there when the
    // chat opens again.
    expect([chat.waiting(), await rows('select status from pending_actions')]).toEqual([[], [{ status: 'rejected' }]]);
  });

  test('A reply that finds the user in another space runs nothing, and waits there as a card', async () => {
    const chat = await scene.openChat();
    // A reply given as a function runs when the request arrives, which moves the user to the other
    // space while the turn is still waiting.
    model.replies.push((response) => {
      chat.session.gate = { ...chat.session.gate, workspaceId: scene.personalId };
      calls(issue(1))(response);
    });
    await chat.send('Разнеси по журналу 1 цемент');
    // The card remembers the team it was meant for, though the user now stands elsewhere.
    expect(chat.waiting()).toMatchObject([{ result: { target_workspace_id: scene.teamId } }]);
    expect(await cementLeft()).toBe(10);
  });

  test('What the lost network left undone is done once when it is back', async () => {
    const chat = await scene.openChat();
    model.replies.push(
      calls(...['Первая', 'Вторая', 'Третья'].map((title): [string, object] => ['CREATE_TASK_DRAFT', { title }])),
    );
    // Cuts the network as soon as the second step is announced, so the job stops midway with two
    // tasks still undone.
    const stop = chat.session.thread.subscribe(() => {
      if (chat.transcript().includes('2/3')) device.isOnline = false;
    });
    await chat.send('Заведи три задачи по списку');
    // Must come before the network returns: the transcript still holds «2/3», so the next change
    // of the thread would cut it again.
    stop();
    expect(chat.jobs.readAssistantJob(scene.teamId, scene.userId)).toMatchObject({ status: 'paused_net' });
    device.isOnline = true;
    await chat.open();
    // Opening the chat resumes the job without waiting for its end, hence the polling.
    await vi.waitFor(async () =>
      expect(await rows(`select status from pending_actions where status = 'done'`)).toHaveLength(3),
    );
    // Two tasks were there before. A step run twice would make six.
    expect(await rows('select id from tasks')).toHaveLength(2 + 3);
  });

  test('A refused send gives its text back, and the next try stores no second message', async () => {
    // No such workspace exists, so the send is bound to fail.
    const chat = await scene.openChat({ workspaceId: crypto.randomUUID() });
    await chat.send('Как дела');
    expect(chat.session.getState()).toMatchObject({
      input: 'Как дела',
      error: 'Duroz не смогла ответить. Попробуйте ещё раз.',
    });
    chat.session.gate = { ...chat.session.gate, workspaceId: scene.teamId };
    model.replies.push(words('Хорошо.'));
    // The question mark makes this another text than the failed one: the single stored row shows
    // that the new words took the place of the old message.
    await chat.send('Как дела?');
    expect(await storedTexts()).toEqual(['Как дела?', 'Хорошо.']);
  });
});

test('A button pressed twice sends once; a recording that comes during a send waits in the composer', async () => {
  const { session, transcript } = await scene.openChat();
  // Loaded here, when the scene at the top is ready; a static import would be evaluated before it.
  const { sendChatMessage } = await import('./sendChatMessage.ts');
  const voice = { url: 'voice.m4a', name: 'voice.m4a', type: 'audio/mp4' };
  session.setState({ input: 'черновик' });
  // The first call marks the session as sending before it first waits, so the second finds it busy
  // and hands its recording to the composer.
  await Promise.all([sendChatMessage(session, 'повтори', []), sendChatMessage(session, '', [voice])]);
  // The same text within five seconds counts as a second press and is dropped, though the first
  // send is over.
  await sendChatMessage(session, 'повтори', []);
  // A finished turn reloads the history in the background; the check waits for that, so a doubled
  // message would show.
  await session.thread.lastLoad;
  expect(transcript()).toBe('повтори\nЧто именно повторить?');
  // The draft survives because a text given by the caller does not empty the input.
  expect(session.getState()).toMatchObject({ input: 'черновик', attachments: [voice] });
});

test('A load that was under way does not bring a cleared thread back', async () => {
  const chat = await scene.openChat();
  const { clearChatHistory } = await import('../thread/clearChatHistory.ts');
  await chat.send('повтори');
  // The load starts first and may still bring the old rows after the thread was emptied; they must
  // not be shown again.
  await Promise.all([chat.open(), clearChatHistory(chat.session)]);
  expect([chat.transcript(), await storedTexts()]).toEqual(['', []]);
});
