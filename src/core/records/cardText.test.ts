/*
 * Checks that cards written as text can be read back and that the words around them survive. The
 * cases run through formatting, splitting a message, cutting words off a card, and the changes a
 * card goes through when its record is saved or fails.
 */
import { expect, test } from 'vitest';
import {
  appendFailureLine,
  formatEntityCard,
  formatOperationCard,
  parseEntityCard,
  parseOperationCard,
  replaceCardInMessage,
  splitCardsAndWords,
  splitMessageCards,
  withOpenLink,
} from './cardText.ts';

/**
 * The first line of the note is a reference to a task, which must not appear on the card; only
 * «срочно» does.
 */
const issue = {
  eventType: 'issued',
  quantity: 2,
  assetName: 'Дрон Mavic',
  source: 'Склад',
  target: 'Иванов',
  note: 'task:11111111-1111-4111-8111-111111111111\nсрочно',
};

// The write-off shows three rules at once: −1.5 gets one minus sign and not two, the target is
// left out, and a missing name becomes «позиция».
test.each([
  [issue, ['Операция · Выдача', '−2 шт · Дрон Mavic', 'Склад → Иванов', 'срочно']],
  [
    { eventType: 'written_off', quantity: -1.5, unit: 'кг', source: 'Склад', target: 'Утиль', note: 'брак' },
    ['Операция · Списание', '−1.5 кг · позиция', 'Склад', 'брак'],
  ],
  [
    { eventType: 'transferred', quantity: 3, assetName: 'АКБ', target: 'Цех' },
    ['Операция · Перемещение', '3 шт · АКБ', 'Цех'],
  ],
])('an operation card says what moved and where', (card, lines) =>
  expect(formatOperationCard(card)).toBe(lines.join('\n')),
);

test('a message is taken apart into its words and its cards', () => {
  const card = withOpenLink(formatOperationCard(issue), 'event', 'e1');
  const task = formatEntityCard({ kind: 'task', title: 'Позвонить', meta: 'high', pending: true });
  // The spaces before the task's header must neither hide the header nor stay in the card.
  const { say, cards } = splitMessageCards(`Готово.\n\n${card}\n\n  ${task}`);
  expect([say, ...cards]).toEqual(['Готово.', card, task]);
  expect(parseOperationCard(card)).toEqual({
    typeLabel: 'Выдача',
    qtyLine: '−2 шт · Дрон Mavic',
    route: 'Склад → Иванов',
  });
  expect(parseEntityCard(`Готово.\n${task}`)).toMatchObject({ kind: 'task', title: 'Позвонить', pending: true });
});

const moved = withOpenLink(formatOperationCard(issue), 'event', 'e1');
const call = 'Задача · Позвонить\nдо пятницы';

// A case without a third entry is built by joining its pieces with line breaks. The others give
// their text, because there the pieces don't simply follow each other: in the long note, the link
// moves back to the card from behind somebody's words.
test.each([
  [
    'words before, between and after',
    ['Смотрите', moved, 'и ещё', `${call}\n[[open:task:t1]]`, 'Кто возьмёт?\n\nСрочно'],
  ],
  ['words on the line of a link', [moved, 'это что?'], `${moved} это что?`],
  [
    'cards without links',
    [call, 'возьмёшь?', 'Операция · Приход\n+5 шт · Кабель', 'Спасибо'],
    `${call}\nвозьмёшь?\nОперация · Приход\n+5 шт · Кабель\n\nСпасибо`,
  ],
  [
    'a long note',
    ['Операция · Приход\n+5 шт · Кабель\nЛесная\nсрочно\n[[open:event:e1]]', 'и осторожно'],
    'Операция · Приход\n+5 шт · Кабель\nЛесная\nсрочно\nи осторожно\n[[open:event:e1]]',
  ],
  ['a text that only begins like a card', ['Ок\nОперация · сегодня в семь']],
])('nothing that stands around a card is lost: %s', (_, pieces, text = pieces.join('\n')) => {
  expect(splitCardsAndWords(text).map((piece) => piece.text)).toEqual(pieces);
});

test('a saved record gets its id, a failed one loses its link', () => {
  const waiting = `Записала.\n\n${formatEntityCard({ kind: 'task', title: 'Звонок', id: 'tmp-1' })}`;
  // "$&" in the new id would be expanded by a plain string replacement, so it proves that ids are
  // inserted literally.
  const saved = replaceCardInMessage(`${waiting}\nзаписываю…`, 'tmp-1', 't$&7');
  expect(saved).toBe('Записала.\n\nЗадача · Звонок\n[[open:task:t$&7]]');
  expect(parseEntityCard(saved)).toMatchObject({ id: 't$&7', pending: false });

  // The second failure changes nothing: the first reason stays.
  const failed = appendFailureLine(appendFailureLine(saved, 'нет сети'), 'ещё раз');
  expect(parseEntityCard(failed)).toMatchObject({ id: null, error: 'нет сети' });
});
