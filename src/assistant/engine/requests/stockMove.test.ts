import { expect, test } from 'vitest';
import { isQuestion } from './questions.ts';
import { isStockInfoRequest } from './stockInfoRequest.ts';
import { isStockMoveCommand, isStockMoveRequest, parseStockMoveSentence, splitQuantityAndItem } from './stockMove.ts';

test.each([
  ['выдал 5 шт дрон со склада на объект', [5, 'дрон', 'склада', 'объект', 'issued']],
  ['списать 2 акб с полки А на утиль', [2, 'акб', 'полки А', 'утиль', 'written_off']],
  ['спиши 1 000 саморезов со склада на объект', [1000, 'саморезов', 'склада', 'объект', 'written_off']],
  ['перекинь дрон 3 шт из цеха в офис', [3, 'дрон', 'цеха', 'офис', 'transferred']],
  ['пришло 10 кабель с поставщика на склад', [10, 'кабель', 'поставщика', 'склад', 'received']],
  ['выдай 2 акб со склада на Иванова.', [2, 'акб', 'склада', 'Иванова', 'issued']],
  ['сегодня пришло 10 кабель с поставщика на склад', null],
  ['кабель с разъёмом 5 шт выдал со склада на объект', null],
  ['сколько дронов ушло со склада на объект?', null],
  ['выдай дрон со склада на объект', null],
  ['выдай 1 0000 саморезов со склада на объект', null],
  ['выдай 2 дрона со склада', null],
])('%s', (text, parts) => {
  const move = parseStockMoveSentence(text);
  expect(move && [move.qty, move.assetHint, move.source, move.target, move.eventType]).toEqual(parts);
});

test.each([
  ['дрон 2 5 шт', [5, 'дрон 2']],
  ['5 штук дрон', [5, 'дрон']],
  ['акб 2,5', [2.5, 'акб']],
  ['1 000 шт дрон', [1000, 'дрон']],
  ['5 100-мм труб', [5, '100-мм труб']],
  ['7', null],
  ['0 шт дрон', null],
])('«%s» is split', (text, parts) => {
  const goods = splitQuantityAndItem(text);
  expect(goods && [goods.qty, goods.assetHint]).toEqual(parts);
});

test.each([
  ['выдай две дрели', 'command'],
  ['спиши брак', 'command'],
  ['полный список в пдф', ''],
  ['отправь карточку повторно', ''],
  ['сколько дрелей на складе', 'question info'],
  ['ну вчера?', 'question info'],
  ['как провести списание', 'question'],
])('«%s»: %s', (text, kinds) => {
  const kind = [
    isQuestion(text) && 'question',
    isStockInfoRequest(text) && 'info',
    isStockMoveCommand(text) && 'command',
  ];
  expect(kind.filter(Boolean).join(' ')).toBe(kinds);
  expect(isStockMoveRequest(text)).toBe(kinds === 'command');
});
