/*
 * Checks how an edit sent by a model is merged into the text a record already holds, and what is
 * put before the user when the merge is in doubt. Most tables give the user's words, the sent text
 * and the exact payload expected back. The first ones look up shared records by id through
 * `edited`; the later ones build an old text on the spot and pass it in a callback. A doubtful
 * merge adds `_to_confirm` to the payload, so comparing a whole payload with `toEqual` also proves
 * that the merge counted as sure.
 */
import { expect, test } from 'vitest';
import { textOfDocument } from './recordTexts.ts';
import { type PresentText, textLost, withPresentText } from './withPresentText.ts';

/**
 * The second step has no `done`, so the case that ticks it off has to add the flag, while cases
 * that append or remove a step must hand the others back with their flags as stored.
 */
const steps = [{ text: 'Проверить жилеты', done: true }, { text: 'Собрать аптечку' }];
/**
 * The point numbers are part of the text, so the cases can check renumbering: with point 2
 * removed, «3. С животными нельзя» has to come back as point 2.
 */
const LEASE = '<p>1. Срок 11 месяцев.</p><p>2. Плата 40 000 ₽, вперёд.</p><p>3. С животными нельзя.</p>';
/**
 * The date case sends only «Занятия начнутся 17 января.», and the time 10:00 that it leaves out
 * must survive. «15» occurs once here, so `LETTER.replace('15', '17')` touches nothing but the
 * date.
 */
const LETTER = '<p>Уважаемые родители!</p><p>Занятия начнутся 15 января в 10:00.</p><p>Принесите сменную обувь.</p>';
const row = (...cells: string[]) => `<tr>${cells.map((cell) => `<td>${cell}</td>`).join('')}</tr>`;
/**
 * Kept as separate rows so that a case can swap one and reuse the other. A sent line such as
 * «Кузов — 600 ₽» has to land in the cells of its row, not as a paragraph after the table.
 */
const PRICES = [row('Кузов', '500 ₽'), row('Коврики', '200 ₽')];
/**
 * Rows and cells are joined without whitespace and results are compared as exact strings, so a
 * merged table must come back in this same compact form.
 */
const table = (...rows: string[]) => `<table>${rows.join('')}</table>`;

const TEXTS: Record<string, PresentText> = {
  trip: { name: 'Поход', held: { description: 'Краска серая, два слоя', checklist: steps } },
  carpet: { name: 'Забрать ковёр', held: { description: 'Ключ у консьержа, этаж 5' } },
  feed: { name: 'Рацион', held: { content: 'Буяну 4 кг овса в день, Зорьке 3 кг.' } },
  hire: { name: 'Прокат', held: { content: 'Залог 2000 ₽ или паспорт. Прокат 500 ₽ в час, если x<a' } },
  cheese: { name: 'Рецепт сыра', held: { content: 'Молоко 10 л, закваска 1 пакет. Зреет 14 дней.' } },
  rules: { name: 'Правила', held: { content: '<h1>Правила</h1><p>Жилет обязателен.</p>' } },
  lease: { name: 'Договор аренды', held: { content: LEASE } },
  letter: { name: 'Письмо родителям', held: { content: LETTER } },
  menu: { name: 'Меню', held: { content: '<p>Среда: борщ, рис.</p><p>Пятница: уха, рис.</p>' } },
  prices: { name: 'Прайс', held: { content: table(...PRICES) } },
  shifts: { name: 'Смены', held: { content: '<p>Рита: пн, вт.</p><p>Лев: ср, сб.</p>' } },
  services: { name: 'Услуги', held: { content: '<p>Удаление пятен — 400 руб.</p><p>Отмена — 300 руб.</p>' } },
  fees: { name: 'Расценки', held: { content: '<p>Водосток — 650 руб. за метр.</p><p>Труба — 550 руб. за метр.</p>' } },
  delay: { name: 'Отсрочка', held: { content: '<p>На 30 дней 4500 руб.</p>' } },
  feeding: { name: 'Кормления', held: { content: '<p>6:00, 9:00, 15:00.</p>' } },
  radio: { name: 'Реклама', held: { content: '<p>Ролик 30 секунд 1500 рублей.</p>' } },
  bakery: textOfDocument({ title: 'Выпечка', content: table(row('Что', 'Цена'), row('Калач', '50&nbsp;₽')) }),
  tyres: { name: 'Шины', held: { description: 'Размер 215/75 R16, 2024 год' } },
};

/**
 * Returns only the payload, where both the merged fields and a possible `_to_confirm` end up. An
 * id that is not in `TEXTS` would give the edit back unmerged, so a mistyped id shows up as a
 * failed comparison.
 */
const edited = (said: string, edit: object) =>
  withPresentText({ type: 'UPDATE_DOCUMENT_DRAFT', payload: { ...edit } }, (id) => TEXTS[id], said).payload;

// The same kind of checklist edit means different things depending on what was said: one sent step
// is appended after «Впиши ещё», replaces the list after «Замени пункты», and is itself the step
// to delete after «Убери из списка». A ticked step is matched despite its small first letter, and
// the stored spelling stays. In descriptions «Размер 225/75» changes 215 to 225 and leaves «R16,
// 2024 год» alone.
test.each<[said: string, edit: object, written: object]>([
  ['Впиши ещё рацию', { id: 'trip', checklist: [{ text: 'Рация' }] }, { checklist: [...steps, { text: 'Рация' }] }],
  ['Замени пункты на один: рация', { id: 'trip', checklist: [{ text: 'Рация' }] }, { checklist: [{ text: 'Рация' }] }],
  ['Убери из списка аптечку', { id: 'trip', checklist: [steps[1]] }, { checklist: [steps[0]] }],
  [
    'Аптечку собрали',
    { id: 'trip', checklist: [{ text: 'собрать аптечку', done: true }] },
    { checklist: [steps[0], { text: 'Собрать аптечку', done: true }] },
  ],
  ['Краска в эллинге', { id: 'trip', description: 'В эллинге' }, { description: 'Краска серая, два слоя\nВ эллинге' }],
  ['Слоёв три', { id: 'trip', description: 'Краска серая, три слоя' }, { description: 'Краска серая, три слоя' }],
  ['Поменяй, ключ у Лены', { id: 'carpet', description: 'Ключ у Лены' }, { description: 'Ключ у Лены, этаж 5' }],
  ['Описание замени на «Отмена»', { id: 'carpet', description: 'Отмена' }, { description: 'Отмена' }],
  ['Размер 225/75', { id: 'tyres', description: 'Размер 225/75' }, { description: 'Размер 225/75 R16, 2024 год' }],
])('«%s» keeps what a task has', (said, edit, written) => {
  // `written` is laid over the edit, so a case names only the field that changes, while the id
  // still has to come back as it was sent.
  expect(edited(said, edit)).toEqual({ ...edit, ...written });
});

// The sent text is often a fragment, wrongly numbered or padded with remarks. A new lease point
// sent as «1.» becomes 4 because three exist, while one asked for as the second takes 2 and pushes
// the old 2 and 3 to 3 and 4. When animals are to go and only point 1 is sent, point 2 must
// survive, since nobody spoke of it. The shortened letter is less than half as long as the old
// one, and `joined` waives its length test for such a request.
test.each<[said: string, id: string, given: string, written: string]>([
  ['Добавь: без алкоголя', 'rules', 'Алкоголь < 0', '<h1>Правила</h1><p>Жилет обязателен.</p><p>Алкоголь &lt; 0</p>'],
  ['Добавь в начало про лодки', 'rules', 'Лодка общая.', '<h1>Правила</h1><p>Лодка общая.</p><p>Жилет обязателен.</p>'],
  [
    'Залог 3000, прокат 600',
    'hire',
    'Залог 3000. Прокат 600',
    'Залог 3000 ₽ или паспорт. Прокат 600 ₽ в час, если x<a',
  ],
  ['Буяну теперь 5 кг', 'feed', 'Буяну 5 кг овса в день.', 'Буяну 5 кг овса в день, Зорьке 3 кг.'],
  ['Закваски теперь 2 пакета', 'cheese', 'Закваска 2 пакета', 'Молоко 10 л, закваска 2 пакета. Зреет 14 дней.'],
  ['Срок поменяй на 2 года', 'lease', '<p>1. Срок 2 года.</p>', LEASE.replace('11 месяцев', '2 года')],
  ['Третий пункт замени: не курить', 'lease', '3. Не курить.', LEASE.replace('С животными нельзя', 'Не курить')],
  ['Добавь пункт: ключи у охраны', 'lease', '1. Ключи у охраны.', `${LEASE}<p>4. Ключи у охраны.</p>`],
  [
    'Вторым пунктом добавь залог 20 000',
    'lease',
    '2. Залог 20 000 ₽.',
    '<p>1. Срок 11 месяцев.</p><p>2. Залог 20 000 ₽.</p><p>3. Плата 40 000 ₽, вперёд.</p><p>4. С животными нельзя.</p>',
  ],
  [
    'Убери из договора про животных',
    'lease',
    '<p>1. Срок 11 месяцев.</p>',
    LEASE.replace('<p>3. С животными нельзя.</p>', ''),
  ],
  ['Убери плату', 'lease', '2. Плата 40 000 ₽, вперёд.', '<p>1. Срок 11 месяцев.</p><p>2. С животными нельзя.</p>'],
  ['Животных вычеркни', 'lease', 'Животные вычеркнуты', LEASE.replace('<p>3. С животными нельзя.</p>', '')],
  [
    'Допиши вторник: рис',
    'menu',
    '<p>Вторник: рис.</p>',
    '<p>Среда: борщ, рис.</p><p>Пятница: уха, рис.</p><p>Вторник: рис.</p>',
  ],
  ['В пятницу вместо риса пюре', 'menu', 'Пятница: уха, пюре.', '<p>Среда: борщ, рис.</p><p>Пятница: уха, пюре.</p>'],
  ['Кузов теперь 600', 'prices', 'Кузов — 600 ₽', table(row('Кузов', '600 ₽'), PRICES[1])],
  ['Добавь диски, 300', 'prices', '- Диски — 300 ₽', table(...PRICES, row('Диски', '300 ₽'))],
  [
    'Добавь крендель, 70',
    'bakery',
    '| Что | Цена |\n|---|---|\n| Крендель | 70 ₽ |',
    table(row('Что', 'Цена'), row('Калач', '50\u00a0₽'), row('Крендель', '70 ₽')),
  ],
  ['Калач теперь 60', 'bakery', 'Калач — 60 ₽', table(row('Что', 'Цена'), row('Калач', '60 ₽'))],
  ['Занятия не 15, а 17 января', 'letter', 'Занятия начнутся 17 января.', LETTER.replace('15', '17')],
  [
    'Кира теперь вт и сб, внеси её в смены',
    'shifts',
    '<p>Кира: вт, сб.</p>',
    `${TEXTS.shifts.held.content}<p>Кира: вт, сб.</p>`,
  ],
  ['Риту замени на Юру', 'shifts', '<p>Юра: пн, вт.</p>', '<p>Юра: пн, вт.</p><p>Лев: ср, сб.</p>'],
  ['Всё подорожало, труба теперь 600', 'fees', 'Труба — 600 руб.', `${TEXTS.fees.held.content}`.replace('550', '600')],
  ['Впиши слив, 700', 'fees', '[прежний прайс]\nСлив — 700 руб.', `${TEXTS.fees.held.content}<p>Слив — 700 руб.</p>`],
  [
    'Удаление пятен 500',
    'services',
    'Удаление пятен — 500 руб.',
    '<p>Удаление пятен — 500 руб.</p><p>Отмена — 300 руб.</p>',
  ],
  [
    'Старую цену трубы удали, поставь 600',
    'fees',
    'Труба — 600 руб.',
    `${TEXTS.fees.held.content}`.replace('550', '600'),
  ],
  ['Поменяй 15:00 на 15:30', 'feeding', '15:30', '<p>6:00, 9:00, 15:30.</p>'],
  ['Ролик теперь 2000, а не 1500', 'radio', 'Ролик 2000', '<p>Ролик 30 секунд 2000 рублей.</p>'],
  ['Ролик теперь 45 секунд', 'radio', 'Ролик — 45 секунд', '<p>Ролик 45 секунд 1500 рублей.</p>'],
  ['Допиши слив, 700', 'fees', 'Всё как раньше.\nСлив — 700 руб.', `${TEXTS.fees.held.content}<p>Слив — 700 руб.</p>`],
  [
    'Допиши про лёд и поблагодари',
    'rules',
    'На лёд нельзя.\nСпасибо!',
    `${TEXTS.rules.held.content}<p>На лёд нельзя.</p><p>Спасибо!</p>`,
  ],
  [
    'Добавь строчку: отсрочка на 50 дней 6000 руб.',
    'delay',
    'На 50 дней 6000 руб.',
    '<p>На 30 дней 4500 руб.</p><p>На 50 дней 6000 руб.</p>',
  ],
  ['Сократи письмо', 'letter', '```html\n<p>Ждём вас 15 января.</p>\n```', '<p>Ждём вас 15 января.</p>'],
])('«%s» changes only that in a document', (said, id, content, written) => {
  expect(edited(said, { id, content })).toEqual({ id, content: written });
});

// Here the model did repeat the whole text, so merging it again must not bring back what it
// changed, moved or dropped. `change` receives the stored text, which lets a case state only the
// difference. The last cases ask for nearly everything to go, and there even a single short line
// has to replace the old text without a question.
test.each<[said: string, id: string, change: (old: string) => string]>([
  ['Пусть плата будет за месяц вперёд', 'lease', (old) => old.replace('вперёд', 'за месяц вперёд')],
  ['Про животных больше не пишем', 'lease', (old) => old.replace('<p>3. С животными нельзя.</p>', '')],
  ['Добавь ключи и подними плату', 'lease', (old) => `${old.replace('40 000', '45 000')}<p>4. Ключи у охраны.</p>`],
  ['Перенеси на февраль', 'letter', (old) => old.replace('января', 'февраля')],
  ['Обувь не нужна', 'letter', (old) => old.replace('сменную обувь', 'форму')],
  ['Разбей меню таблицей', 'menu', () => table(row('Среда', 'борщ, рис'), row('Пятница', 'уха, рис'))],
  ['Поставь пятницу первой', 'menu', () => '<p>Пятница: уха, рис.</p><p>Среда: борщ, рис.</p>'],
  ['Смены Льва отдай Кире', 'shifts', (old) => old.replace('Лев', 'Кира')],
  ['Весь текст замени: плата 50 000', 'lease', () => '<p>Плата 50 000 ₽.</p>'],
  ['Сотри договор и напиши: расторгнут', 'lease', () => '<p>Расторгнут.</p>'],
  ['Оставь одну строку, под ключ 1900 за метр, остальное убери', 'fees', () => '<p>Под ключ — 1900 руб. за метр.</p>'],
  ['Сотри всё, кроме рыбы, и оставь только среду', 'menu', () => '<p>Среда: борщ, рис.</p>'],
])('«%s» is taken from a whole new text as it is', (said, id, change) => {
  const content = change(String(TEXTS[id].held.content));
  // The same `content` is both sent and expected, so even a changed tag or a renumbered point
  // would fail the case.
  expect(edited(said, { id, content })).toEqual({ id, content });
});

/**
 * Puts each text in a paragraph of its own, with nothing between them and no escaping, so a text
 * with «<» would have to be escaped by the case itself.
 */
const lines = (...texts: string[]): string => texts.map((text) => `<p>${text}</p>`).join('');

// Most old texts hold lines that are easily confused. Two entries start at 10:00, and only the
// market moves to 11:00. When both «Лодка: 600 ₽» and «Лодка: 700 ₽» are sent, just the new price
// may stay. «1.3.» has to go in before «2. Оплата.», not at the end. In the list with two parts,
// numbering starts again under «Вечером», so removing a morning step must leave the evening
// numbers as they are.
test.each<[said: string, old: string[], given: string[], written: string[]]>([
  [
    'Добавь место без розетки, 900',
    ['Место с розеткой: 1400 ₽.'],
    ['Место без розетки: 900 ₽.'],
    ['Место с розеткой: 1400 ₽.', 'Место без розетки: 900 ₽.'],
  ],
  [
    'Ворота теперь на Марке',
    ['Ворота: Лев, 1-20.', 'Забор: Лев, 1-20.'],
    ['Ворота: Марк, 1-30.'],
    ['Ворота: Марк, 1-30.', 'Забор: Лев, 1-20.'],
  ],
  [
    'Рынок сдвинь с 10 на 11',
    ['10:00 — рынок', '10:00 — баня', '12:00 — обед'],
    ['11:00 — рынок'],
    ['11:00 — рынок', '10:00 — баня', '12:00 — обед'],
  ],
  [
    'Вместо кренделя теперь плюшка',
    ['Калач: 90 ₽', 'Крендель: 80 ₽'],
    ['Плюшка: 80 ₽'],
    ['Калач: 90 ₽', 'Плюшка: 80 ₽'],
  ],
  [
    'Из ухи лук убери, в борще пусть будет',
    ['Уха: судак, лук.', 'Борщ: свёкла, лук.'],
    ['Уха: судак.'],
    ['Уха: судак.', 'Борщ: свёкла, лук.'],
  ],
  [
    'В среду ещё Яна дежурит',
    ['Среда: Лев, Рита.', 'Пятница: Яна.'],
    ['Среда: Яна.'],
    ['Среда: Лев, Рита, Яна.', 'Пятница: Яна.'],
  ],
  [
    'Прокат лодки теперь 700',
    ['Лодка: 600 ₽', 'Весло: 50 ₽'],
    ['Лодка: 600 ₽', 'Лодка: 700 ₽', 'Весло: 50 ₽'],
    ['Лодка: 700 ₽', 'Весло: 50 ₽'],
  ],
  [
    'Зал теперь 800',
    ['Зал: 700 ₽', 'Двор: 300 ₽', 'Чай: 50 ₽'],
    ['Зал: 800 ₽', 'Остальное без изменений'],
    ['Зал: 800 ₽', 'Двор: 300 ₽', 'Чай: 50 ₽'],
  ],
  ['После мойки впиши сушку', ['Мойка', 'Покраска', 'Сборка'], ['Сушка'], ['Мойка', 'Сушка', 'Покраска', 'Сборка']],
  [
    'Допиши в меню плов, 250',
    ['Уха: 180 ₽', 'Каша: 90 ₽'],
    ['Уха: 180 ₽', 'Плов: 250 ₽'],
    ['Уха: 180 ₽', 'Каша: 90 ₽', 'Плов: 250 ₽'],
  ],
  [
    'Добавь в порядок про гостей',
    ['1. Порядок.', '1.1. Ночью тихо.', '1.2. Мусор в пакетах.', '2. Оплата.', '2.1. До 5 числа.'],
    ['1.3. Гости до 22:00.'],
    [
      '1. Порядок.',
      '1.1. Ночью тихо.',
      '1.2. Мусор в пакетах.',
      '1.3. Гости до 22:00.',
      '2. Оплата.',
      '2.1. До 5 числа.',
    ],
  ],
  [
    'Добавь раздел про собак',
    ['1. Порядок.', '1.1. Ночью тихо.'],
    ['2. Собаки.', '2.1. На поводке.'],
    ['1. Порядок.', '1.1. Ночью тихо.', '2. Собаки.', '2.1. На поводке.'],
  ],
  [
    'Вычеркни проверку сети',
    ['Утром', '1. Проверка сети', '2. Подъём', 'Вечером', '1. Ужин', '2. Отбой'],
    ['Утром', '1. Подъём', 'Вечером', '1. Ужин', '2. Отбой'],
    ['Утром', '1. Подъём', 'Вечером', '1. Ужин', '2. Отбой'],
  ],
])('«%s» leaves every other line as it is', (said, old, given, written) => {
  const action = { type: 'UPDATE_DOCUMENT_DRAFT', payload: { id: 'one', content: lines(...given) } };
  // The callback ignores the id, so the old lines are found whatever the payload carries.
  const { payload } = withPresentText(action, () => ({ name: 'Лист', held: { content: lines(...old) } }), said);
  expect(payload).toEqual({ id: 'one', content: lines(...written) });
});

test('a text that would lose what nobody spoke of is shown first, as it was written and with what goes', () => {
  // Both old lines have sugar at 50 g, so the sent line could belong to either of them, and the
  // user's words name neither.
  const content = '<p>Сахар: 80 г.</p>';
  const pie: PresentText = { name: 'Пирог', held: { content: '<p>Тесто, сахар: 50 г.</p><p>Крем, сахар: 50 г.</p>' } };
  const action = { type: 'UPDATE_DOCUMENT_DRAFT', payload: { id: 'pie', content } };
  const shown = withPresentText(action, () => pie, 'Сахара теперь 80');
  // A doubtful merge is dropped in favour of the text as sent, so `content` must equal the input
  // exactly. `toMatchObject` leaves room for other keys beside the flag.
  expect(shown.payload).toMatchObject({ content, _to_confirm: true });
  // `textLost` has to be given the action that `withPresentText` returned, because it reports
  // nothing for a payload without `_to_confirm`. Neither old line occurs in the sent text, so both
  // are listed, without tags and joined by a space.
  expect(textLost([shown], () => pie)).toBe('Из «Пирог» уйдёт: Тесто, сахар: 50 г. Крем, сахар: 50 г.');
});

// The sent text is a bare fragment. «Последний сеанс теперь в 21:00» doesn't name the time it
// replaces, unlike «Поменяй 15:00 на 15:30» above, which is merged without a question.
test.each([
  ['Объявление поменяй: не во вторник, а в среду', 'в среду', '<p>Во вторник с 10 до 16 не будет воды.</p>'],
  ['Последний сеанс теперь в 21:00', '21:00', '<p>10:00, 13:00, 20:00.</p>'],
])('«%s»: «%s» is shown first where nobody can tell what it takes the place of', (said, given, content) => {
  const action = { type: 'UPDATE_DOCUMENT_DRAFT', payload: { id: 'notice', content: given } };
  expect(withPresentText(action, () => ({ name: '', held: { content } }), said).payload).toHaveProperty('_to_confirm');
});

// Long runs of one word, of line breaks or of numbers make any step that backtracks or compares
// every pair very slow. The first old text has 14,000 words on two lines, the last 6,000 equal
// numbers.
test.each([
  ['да', 'да', `${'ок '.repeat(7000)}\n`.repeat(2)],
  ['Убери сыр', 'Хлеб\nЧай', `Хлеб${'\n'.repeat(9000)}<hr>Сыр\nЧай`],
  ['Поменяй цену, 55', '55', '1 '.repeat(6000)],
])('«%s»: a text of any form is merged at once', (said, content, old) => {
  const action = { type: 'UPDATE_DOCUMENT_DRAFT', payload: { id: 'long', content } };
  const begun = performance.now();
  const { payload } = withPresentText(action, () => ({ name: '', held: { content: old } }), said);
  // The text may come back merged or with markup around it, so only its last two characters are
  // looked for: «да», «ай» and «55».
  expect(payload.content).toContain(content.slice(-2));
  // It takes a tenth of a second, or minutes.
  expect(performance.now() - begun).toBeLessThan(10_000);
});
