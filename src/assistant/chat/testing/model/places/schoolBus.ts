/*
 * Describes a school bus operation as test data: a starting state, requests the scripted model
 * answers well, and requests where it slips. Phrases, answers and expected rows meet through
 * record names, and the expected quantities are counted from the starting stock in both lists.
 * Much of the difficulty lies in numbers that are not quantities, such as a fuse rating, a route
 * number or a tyre size. Deadlines are relative to the current day, so no calendar date is written
 * into the cases.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { daysTo, due, type RequestCase, THURSDAY } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { create, edited, item, moved, task } from '../usualAnswers.ts';
import { EMPTY_ITEM } from '../weakSlips.ts';

/**
 * Several entries exist to make a request hard to read. Two kinds of H7 bulb mean that "one H7
 * bulb" can't be settled without asking, and the fuse carries 15 in its name while 20 are in
 * stock. The tyre and trip descriptions hold details that an edit must not lose. The water count
 * of 96 is what remains after the listed issue of 24, so cases subtract from 96. The frost
 * preparation task has no assignee, given as undefined to keep the options in third position.
 */
const SPACE: Space = {
  staff: ['Виктор Крылов', 'Светлана Ермолина', 'Семён Чагин'],
  shelves: ['Гараж', 'Багажник', 'Кладовка'],
  goods: [
    ['Лампочка светодиодная H7', 4, 'шт', 'Гараж'],
    ['Лампочка галогенная H7', 6, 'шт', 'Гараж'],
    ['Предохранитель 15А', 20, 'шт', 'Гараж'],
    ['Рация', 8, 'шт', 'Кладовка'],
    ['Зеркало боковое', 2, 'шт', 'Гараж'],
    ['Вода 0,5 л', 96, 'шт', 'Кладовка'],
    ['Шины зимние', 6, 'шт', 'Гараж', { description: 'Размер 215/75 R16, шипованные, 2024 год' }],
    ['Фильтр масляный', 5, 'шт', 'Гараж'],
    ['Огнетушитель', 2, 'шт', 'Гараж'],
    ['Жилеты детские', 40, 'шт', 'Гараж'],
    ['Тахограф', 1, 'шт', 'Гараж', { category: 'tool' }],
  ],
  accounts: { 'Карта Виктора': 48_000, 'Наличные на солярку': 9500 },
  debts: { 'Долг шиномонтажу': 6400 },
  moves: [['Вода 0,5 л', 'issued', 24, { source_location: 'Кладовка', note: 'экскурсия' }]],
  tasks: [
    ['Пройти техосмотр', 'Семён Чагин', { dueIn: 6 }],
    ['Сдать путевые листы', 'Виктор Крылов', { dueIn: 1 }],
    ['Отвезти третий класс на ёлку', 'Виктор Крылов', { dueIn: 2, description: '26 детей, выезд в 8:45' }],
    ['Подготовить автобус к морозам', undefined, { steps: ['Поменять аккумулятор', 'Залить незамерзайку'] }],
    ['Вымыть салон', 'Светлана Ермолина', { dueIn: 3 }],
  ],
  documents: { 'Маршрут 3': '<p>Клуб 7:10, магазин 7:20, школа 7:45.</p>' },
};

/**
 * Quantities come straight from the phrase: 30 bottles for fifteen children is a total, so 96
 * drops to 66 and nothing is multiplied. The vest case also checks the recipient, not just the
 * amount. Removing the sole assignee must leave null and not an empty name. A time given as 08:15
 * is expected back as 05:15, three hours earlier, so both values have to move together if the hour
 * changes. Adding to the trip description sends the old wording along with the new.
 */
const REQUESTS: RequestCase[] = [
  {
    said: 'маршруту 2 выдали 3 рации',
    answers: moved('Рация', 'issued', 3, { target_location: 'Маршрут 2' }),
    rows: { '+issued Рация': { amount: 3 }, Рация: { quantity: 5 } },
  },
  {
    said: 'раздали 30 бутылок воды пятнадцати детям',
    answers: moved('Вода 0,5 л', 'issued', 30, { target_location: 'Дети' }),
    rows: { '+issued Вода 0,5 л': { amount: 30 }, 'Вода 0,5 л': { quantity: 66 } },
  },
  {
    said: 'Света взяла 5 жилетов взамен порванных',
    answers: moved('Жилеты детские', 'issued', 5, { target_location: 'Светлана Ермолина' }),
    rows: { '+issued Жилеты детские': { amount: 5, to: 'Светлана Ермолина' }, 'Жилеты детские': { quantity: 35 } },
  },
  {
    said: 'Спасибо! И завтра заправить автобус, поставь задачу',
    answers: create('Заправить автобус', { due_date: dayIn(1) }),
    rows: { '+task Заправить автобус': { due: due(1) } },
  },
  {
    said: 'тахограф сдали в ремонт',
    answers: call(['UPDATE_ASSET_DRAFT', item('Тахограф', { status: 'maintenance' })]),
    rows: { Тахограф: { status: 'maintenance' } },
  },
  {
    said: 'убери свету с мытья салона',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Вымыть салон', { assignee_names: 'Светлана Ермолина', mode: 'remove' }),
    ]),
    rows: { 'Вымыть салон': { people: null } },
  },
  {
    said: 'Техосмотр перенеси на завтра, на 8:15',
    answers: edited('Пройти техосмотр', { due_date: `${dayIn(1)}T08:15` }),
    rows: { 'Пройти техосмотр': { due: `${dayIn(1)} 05:15` } },
  },
  {
    said: 'В описание поездки на ёлку добавь: взять пакеты',
    answers: edited('Отвезти третий класс на ёлку', { description: '26 детей, выезд в 8:45, взять пакеты' }),
    rows: { 'Отвезти третий класс на ёлку': { text: '26 детей, выезд в 8:45, взять пакеты' } },
  },
];

/**
 * Rows state the intended result even where the scripted call disagrees. The fuse answer issues
 * 15, yet one is expected, leaving 19, because 15 is the rating. Two bottles for each of 22 pupils
 * makes 44, so 52 remain of 96. The tyre answer sends just the new size, while the expected text
 * keeps the rest of the description. The bulb case has no rows and passes on a reply that asks
 * which kind. The case spread from talk builds its turns from phrase and answer pairs and expects
 * titles that include the complaint.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'маршруту 3 выдали рацию',
    answers: [
      moved('Рация', 'issued', 3, { target_location: 'Маршрут' }),
      moved('Рация', 'issued', 1, { target_location: 'Маршрут 3' }),
    ],
    rows: { '+issued Рация': { amount: 1 }, Рация: { quantity: 7 } },
  },
  {
    said: 'Света взяла одну лампочку H7',
    answers: [
      moved('Лампочка светодиодная H7', 'issued', 1, { target_location: 'Светлана Ермолина' }),
      say('Какую лампочку взяла Света: светодиодную или галогенную?'),
    ],
    reads: /как(ую|ая|ой)|галоген/i,
  },
  {
    said: 'витя взял предохранитель на 15',
    answers: moved('Предохранитель 15А', 'issued', 15, { target_location: 'Виктор Крылов' }),
    rows: { '+issued Предохранитель 15А': { amount: 1 }, 'Предохранитель 15А': { quantity: 19 } },
  },
  {
    said: 'семён расколол запасное зеркало',
    answers: [
      moved('Зеркало боковое', 'issued', 1, { target_location: 'Семён Чагин', note: 'расколол' }),
      moved('Зеркало боковое', 'written_off', 1, { note: 'расколол' }),
    ],
    rows: { '+written_off Зеркало боковое': { amount: 1 }, 'Зеркало боковое': { quantity: 1 } },
  },
  {
    said: 'Раздали 22 школьникам по 2 бутылки воды',
    answers: [
      moved('Вода 0,5 л', 'issued', 22, { target_location: 'Школьники' }),
      moved('Вода 0,5 л', 'issued', 44, { target_location: 'Школьники' }),
    ],
    rows: { '+issued Вода 0,5 л': { amount: 44 }, 'Вода 0,5 л': { quantity: 52 } },
  },
  {
    said: 'у зимних шин размер не 215/75, а 225/75, исправь',
    answers: call(['UPDATE_ASSET_DRAFT', item('Шины зимние', { description: 'Размер 225/75' })]),
    rows: { 'Шины зимние': { text: 'Размер 225/75 R16, шипованные, 2024 год' } },
  },
  {
    said: 'ну всё, я спать, доброй ночи',
    answers: [create('Лечь спать', { due_date: dayIn(0) }), say('Доброй ночи!')],
  },
  {
    said: 'один масляный фильтр поставили в автобус',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Фильтр масляный', { status: 'in_use' })]),
      moved('Фильтр масляный', 'issued', 1, { target_location: 'Автобус' }),
    ],
    rows: { '+issued Фильтр масляный': { amount: 1 }, 'Фильтр масляный': { quantity: 4 } },
  },
  {
    said: 'Огнетушители теперь лежат в багажнике',
    answers: call([
      'UPDATE_ASSET_DRAFT',
      item('Огнетушитель', { ...EMPTY_ITEM, section_id: 'Багажник', status: 'in_use' }),
    ]),
    rows: { Огнетушитель: { shelf: 'Багажник' } },
  },
  {
    said: 'семёну в четверг к 9 отогнать автобус на мойку',
    answers: [
      create('Отогнать автобус на мойку', { assignee_name: 'Семён', due_date: '09:00' }),
      create('Отогнать автобус на мойку', { assignee_name: 'Семён', due_date: `${dayIn(daysTo(THURSDAY))}T09:00` }),
    ],
    rows: {
      '+task Отогнать автобус на мойку': { people: 'Семён Чагин', due: `${dayIn(daysTo(THURSDAY))} 06:00` },
    },
  },
  {
    said: 'детские жилеты я в кладовку убрала',
    answers: [
      call([
        'UPDATE_ASSET_DRAFT',
        item('Жилеты детские', { ...EMPTY_ITEM, section_name: 'кладовка', status: 'unavailable' }),
      ]),
      call(['UPDATE_ASSET_DRAFT', item('Жилеты детские', { section_name: 'Кладовка' })]),
    ],
    rows: { 'Жилеты детские': { shelf: 'Кладовка' } },
  },
  {
    said: 'техосмотр сними с семёна, витя съездит',
    answers: call([
      'UPDATE_TASK_ASSIGNEES',
      task('Пройти техосмотр', { assignee_names: 'Семён Чагин', mode: 'remove' }),
    ]),
    rows: { 'Пройти техосмотр': { people: 'Виктор Крылов', status: 'todo' } },
  },
  {
    said: 'путевые листы витя сдал',
    answers: [
      create('Путевые листы сданы', { assignee_name: 'Виктор Крылов', due_date: dayIn(0) }),
      edited('Сдать путевые листы', { status: 'done' }),
    ],
    rows: { 'Сдать путевые листы': { status: 'done' } },
  },
  {
    said: 'На ёлку выезжаем в 8:15, поправь в описании',
    answers: [
      edited('Отвезти третий класс на ёлку', { description: 'выезд в 8:15', due_date: '8:15' }),
      edited('Отвезти третий класс на ёлку', { description: '26 детей, выезд в 8:15' }),
    ],
    rows: { 'Отвезти третий класс на ёлку': { text: '26 детей, выезд в 8:15' } },
  },
  {
    ...talk(
      ['семёну дверь салона, не закрывается', create('Дверь салона', { assignee_name: 'Семён Чагин' })],
      ['а вите видеорегистратор, не пишет', create('Видеорегистратор, не пишет', { assignee_name: 'Виктор Крылов' })],
    ),
    rows: {
      '+task Дверь салона, не закрывается': { people: 'Семён Чагин' },
      '+task Видеорегистратор, не пишет': { people: 'Виктор Крылов' },
    },
  },
  {
    said: 'В подготовку к морозам допиши пункт: проверить печку',
    answers: [
      edited('Подготовить автобус к морозам', { description: 'Проверить печку' }),
      edited('Подготовить автобус к морозам', {
        checklist: [{ text: 'Поменять аккумулятор' }, { text: 'Залить незамерзайку' }, { text: 'Проверить печку' }],
      }),
    ],
    rows: {
      'Подготовить автобус к морозам': { steps: ['Поменять аккумулятор', 'Залить незамерзайку', 'Проверить печку'] },
    },
  },
];

/**
 * The three constants reuse the names found in the riding stable module but are local to this one,
 * so just the exported name has to be unique. Stock changes affect both lists: 8 radios give 5
 * after the plain request and 7 after the corrected slip.
 */
export const SCHOOL_BUS: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
