import { expect, test } from 'vitest';
import { type AskedFor, withDeviceActions } from './deviceActions.ts';

const LIST = { url: 'a.csv', name: 'a.csv', type: 'text/csv', text: 'Гвозди;5\nКлей;2' };

type Case = [story: string, asked: Partial<AskedFor>, proposed: [string, Record<string, unknown>][], kept: string[]];

test.each<Case>([
  [
    'a picture and a letter, however they were asked for',
    { text: 'как выглядела бы вывеска? и письмо Фомину напишешь?' },
    [
      ['GENERATE_IMAGE', { query: 'Вывеска' }],
      ['GENERATE_DOCUMENT', { content: 'Уважаемый Фомин!' }],
    ],
    ['GENERATE_IMAGE', 'GENERATE_DOCUMENT'],
  ],
  ['a report that the reply forgot', { text: 'сделай документ с остатками склада' }, [], ['GENERATE_DOCUMENT']],
  [
    'a text that was asked for word by word',
    { text: 'Сделай памятку с текстом: мыть руки' },
    [['GENERATE_DOCUMENT', { content: 'Мыть руки' }]],
    ['GENERATE_DOCUMENT'],
  ],
  ['no document that nobody has written', { text: 'Помоги подготовить акт по выполненной задаче' }, [], []],
  [
    'a task about a document',
    { text: 'создай задачу: сделать документ для банка' },
    [['CREATE_TASK_DRAFT', {}]],
    ['CREATE_TASK_DRAFT'],
  ],
  ['a list', { attachments: [LIST] }, [], ['CREATE_ASSET_DRAFT', 'CREATE_ASSET_DRAFT']],
  [
    'no report for a list that is called a file',
    { text: 'добавь товары из этого файла на склад', attachments: [LIST] },
    [],
    ['CREATE_ASSET_DRAFT', 'CREATE_ASSET_DRAFT'],
  ],
  ['a list that the model has read', { attachments: [LIST] }, [['CREATE_ASSET_DRAFT', {}]], ['CREATE_ASSET_DRAFT']],
  [
    'a list that is too long for a reply',
    { attachments: [{ ...LIST, text: 'А1;1\nА2;1\nА3;1\nА4;1\nА5;1' }] },
    [['CREATE_ASSET_DRAFT', {}]],
    Array(5).fill('CREATE_ASSET_DRAFT'),
  ],
  [
    'a waybill whose known goods the reply receives',
    { attachments: [LIST] },
    [['CREATE_INVENTORY_EVENT_DRAFT', { event_type: 'received', asset_name: 'Клей', quantity_change: 2 }]],
    ['CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_ASSET_DRAFT'],
  ],
  ['a list of a reader', { attachments: [LIST], canEdit: false }, [], []],
])('%s', (_, asked, proposed, kept) => {
  const { actions, items } = withDeviceActions(
    proposed.map(([type, payload]) => ({ type, payload })),
    {
      text: 'вот',
      attachments: [],
      isAdultTopic: false,
      picture: null,
      canEdit: true,
      ...asked,
    },
  );
  expect([...actions, ...items].map(({ type }) => type)).toEqual(kept);
});
