/*
 * Checks which actions of a reply survive once they are weighed against what the user asked. Each
 * case overrides a few defaults of the request, runs the whole chain of filtering, settling
 * movements, picture and document, and reading attached lists, and then compares action types.
 * Payloads are not compared, so a change to their contents can pass unnoticed here.
 */
import { expect, test } from 'vitest';
import { type AskedFor, postProcessProposedActions } from './postProcessActions.ts';

/**
 * Has a source but no target, so as an issue it is incomplete; ISSUE adds the target and stands.
 */
const ROUTE = { event_type: 'issued', asset_name: 'Дрель', quantity_change: 2, source_location: 'Склад' };
const ISSUE = { ...ROUTE, target_location: 'Объект' };
/**
 * Two readable rows, hence two items when the list is read on the device.
 */
const LIST = { url: 'a.csv', name: 'a.csv', type: 'text/csv', text: 'Гвозди;5\nКлей;2' };
const [CREATE, UPDATE] = ['CREATE_INVENTORY_EVENT_DRAFT', 'UPDATE_INVENTORY_EVENT_DRAFT'];

type Case = [story: string, asked: Partial<AskedFor>, proposed: [string, Record<string, unknown>][], kept: string[]];

// The list cases turn on PROPOSED_ACTIONS_MAX: two rows fit, so the model's own item stands and
// the list adds nothing, while five exceed it, so the model's item gives way to five read from the
// file. A reader's attachments are never parsed, because canEdit is false.
test.each<Case>([
  ['a movement beside a question', { text: 'сколько дрелей на складе? две отдали' }, [[CREATE, ISSUE]], [CREATE]],
  [
    'a movement without a route takes its new item along',
    {},
    [
      ['CREATE_ASSET_DRAFT', { name: 'Дрель' }],
      [CREATE, ROUTE],
    ],
    [],
  ],
  [
    'what is complete stays as it was proposed, whatever the words say',
    { text: 'исправь последнюю выдачу на 12' },
    [[CREATE, ISSUE]],
    [CREATE],
  ],
  ['an edit of no movement is dropped', {}, [[UPDATE, { note: 'срочно' }]], []],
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
  ['a list of a reader', { attachments: [LIST], canEdit: false }, [], []],
  [
    'edits of documents',
    { isStored: false },
    [
      ['UPDATE_DOCUMENT_DRAFT', {}],
      ['UPDATE_DOCUMENT_DRAFT', {}],
    ],
    ['UPDATE_DOCUMENTS_BATCH'],
  ],
])('%s', (_, asked, proposed, kept) => {
  // The case's own fields are spread last, so they win over these defaults. With isStored true,
  // document edits stay separate; only the last case turns it off to see them packed into one
  // batch.
  const { actions, items } = postProcessProposedActions(
    proposed.map(([type, payload]) => ({ type, payload })),
    {
      text: 'вот',
      attachments: [],
      isAdultTopic: false,
      picture: null,
      canEdit: true,
      isStored: true,
      ...asked,
    },
  );
  // Items of attached lists come after the actions, and toEqual checks order and number as well as
  // the types.
  expect([...actions, ...items].map(({ type }) => type)).toEqual(kept);
});
