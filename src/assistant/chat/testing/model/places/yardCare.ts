/*
 * Describes a small outdoor-work business for the assistant to be tried on: its opening stock,
 * money, debts, tasks and documents, then what a user says there, what the model is played as
 * answering and what must come of it. The cases reach the opening data by name, and ref turns such
 * a name into the id that a tool call carries. An outcome is stated as rows, for stored records,
 * or as reads, a pattern for the text of the reply. Expected figures are worked out from the
 * opening ones, separately for each case, so the cases don't build on one another. The opening
 * data and both lists of cases leave together as one exported Place.
 */
import { dayIn } from '../company.ts';
import { call, say } from '../playedModel.ts';
import { due, type RequestCase } from '../requestCase.ts';
import type { Place, Space } from '../space.ts';
import { talk } from '../talk.ts';
import { conclude, create, edited, item, money, moved, movement, paid, task } from '../usualAnswers.ts';
import { written } from '../weakSlips.ts';

/**
 * A shelf row holds a name, an amount, a unit, a location and sometimes extra fields. Near twins
 * are needed by the cases: two trimmer lines, two fertilizers, and Краска белая on two shelves,
 * which is why answers and expected rows about the paint also give a location. The amounts already
 * include the listed moves: 50 kg of salt stands as issued, yet a case that issues 50 more expects
 * 500 - 50 = 450, not 400. Касса likewise starts from 22 000 with its two expenses behind it. The
 * dueIn values count days from today, so the case that moves dueIn 10 by a week expects day 17.
 */
const SPACE: Space = {
  staff: ['Игнат Ветров', 'Семён Лыков'],
  shelves: ['Гараж', 'Прицеп', 'Сарай'],
  goods: [
    ['Соль техническая', 500, 'кг', 'Гараж', { min_quantity: 100 }],
    ['Песок', 2, 'т', 'Сарай'],
    ['Бензин АИ-92', 60, 'л', 'Гараж'],
    ['Масло для триммера', 3, 'л', 'Гараж'],
    ['Леска для триммера 2,4 мм', 90, 'м', 'Гараж'],
    ['Леска для триммера 3 мм', 45, 'м', 'Гараж'],
    ['Семена газона', 15, 'кг', 'Сарай'],
    ['Удобрение осеннее', 40, 'кг', 'Сарай'],
    ['Удобрение весеннее', 25, 'кг', 'Сарай'],
    ['Краска белая', 20, 'кг', 'Гараж'],
    ['Краска белая', 5, 'кг', 'Прицеп'],
    ['Перчатки зимние', 24, 'пара', 'Гараж'],
    ['Мешки для листьев 120 л', 300, 'шт', 'Прицеп'],
    ['Лопата снеговая', 8, 'шт', 'Прицеп', { category: 'tool' }],
    ['Лопата штыковая', 5, 'шт', 'Сарай', { category: 'tool' }],
    ['Снегоуборщик', 2, 'шт', 'Гараж', { category: 'tool' }],
  ],
  accounts: { Касса: 22_000, 'Расчётный счёт': 310_000 },
  debts: { 'Долг за соль': 18_000, 'Кредит за снегоуборщик': 95_000 },
  moves: [
    ['Касса', 'consumed', 2800, { note: 'Бензин' }],
    ['Касса', 'consumed', 900, { note: 'Обед бригаде' }],
    ['Соль техническая', 'issued', 50, { source_location: 'Гараж', target_location: 'Семён Лыков' }],
  ],
  tasks: [
    ['Почистить двор на Садовой', 'Игнат Ветров', { dueIn: 1 }],
    ['Вывезти снег от школы', 'Семён Лыков', { priority: 'critical', dueIn: 2 }],
    ['Починить снегоуборщик', 'Игнат Ветров', { priority: 'high' }],
    ['Обрезать яблони', 'Семён Лыков', { dueIn: 10, steps: ['Наточить секатор', 'Замазать срезы'] }],
    ['Подписать договор с ТСЖ', 'Анна Крылова', { dueIn: 5 }],
  ],
  documents: {
    'Расценки на уборку': '<p>Двор до 5 соток 3500 ₽.</p><p>Крыша 6000 ₽.</p>',
    'Договор с ТСЖ': '<p>Уборка снега до 8 утра.</p>',
  },
};

/**
 * Here one answer per turn is enough to reach the outcome. A key with a plus stands for a record
 * that the request adds, and a plain key for a record as it is afterwards. Moving 5 kg of paint
 * therefore expects two new events, issued and received, and the balances 20 - 5 = 15 in Гараж and
 * 5 + 5 = 10 in Прицеп. Paying the salt debt lowers both sides: 22 000 - 18 000 = 4000 in cash and
 * 0 owed. Cases spread from talk take several turns, and their rows describe the end of the
 * conversation, so the roof task lists both people, since the last turn uses mode add.
 */
const REQUESTS: RequestCase[] = [
  {
    said: '5 кило белой краски переложили из гаража в прицеп',
    answers: moved('Краска белая', 'transferred', 5, { source_location: 'Гараж', target_location: 'Прицеп' }, 'Гараж'),
    rows: {
      '+issued Краска белая': { amount: 5 },
      '+received Краска белая': { amount: 5 },
      'Краска белая Гараж': { quantity: 15 },
      'Краска белая Прицеп': { quantity: 10 },
    },
  },
  {
    said: 'Снег от школы вывезли, двумя машинами',
    answers: call(
      ['ADD_TASK_COMMENT', task('Вывезти снег от школы', { content: 'Вывезли двумя машинами' })],
      ['UPDATE_TASK_DRAFT', task('Вывезти снег от школы', { status: 'done' })],
    ),
    rows: {
      'Вывезти снег от школы': { status: 'done' },
      '+comment Вывезти снег от школы': { text: 'Вывезли двумя машинами' },
    },
  },
  {
    said: 'Игнат заправил снегоуборщик, 12 литров ушло',
    answers: moved('Бензин АИ-92', 'consumed', 12, { note: 'Заправка снегоуборщика' }),
    rows: { '+consumed Бензин АИ-92': { amount: 12 }, 'Бензин АИ-92': { quantity: 48 } },
  },
  {
    said: 'какие задачи у Семёна',
    answers: say('У Семёна две задачи: послезавтра вывезти снег от школы, а позже обрезать яблони.'),
    reads: /две задачи: послезавтра/,
  },
  {
    said: 'Яблони перенеси на неделю позже',
    answers: edited('Обрезать яблони', { due_date: dayIn(17) }),
    rows: { 'Обрезать яблони': { due: due(17) } },
  },
  {
    said: 'Запомни: ТСЖ платит до десятого числа',
    answers: call(['REMEMBER_FACT', { title: 'ТСЖ платит до десятого числа' }]),
    rows: { '+fact ТСЖ платит до десятого числа': {} },
  },
  {
    ...talk(
      ['Хватит в кассе на долг за соль?', say('Да: в кассе 22 000 ₽, а долг 18 000 ₽.')],
      [
        'тогда отдаём весь',
        call([
          'PAY_DEBT',
          ({ ref }) => ({
            quantity_change: 18_000,
            debt_asset_id: ref('Долг за соль'),
            cash_asset_id: ref('Касса'),
          }),
        ]),
      ],
    ),
    rows: {
      '+consumed Касса': { amount: 18_000 },
      '+consumed Долг за соль': { amount: 18_000 },
      Касса: { quantity: 4000 },
      'Долг за соль': { quantity: 0 },
    },
  },
  {
    ...talk(
      ['Задача: почистить крышу на Мира 12', create('Почистить крышу на Мира 12')],
      [
        'срочно, Игнату на завтра',
        edited('Почистить крышу на Мира 12', {
          priority: 'high',
          assignee_name: 'Игнат Ветров',
          due_date: dayIn(1),
        }),
      ],
      [
        'и Семёна с ним',
        call([
          'UPDATE_TASK_ASSIGNEES',
          task('Почистить крышу на Мира 12', { assignee_names: 'Семён Лыков', mode: 'add' }),
        ]),
      ],
    ),
    rows: {
      '+task Почистить крышу на Мира 12': { people: 'Игнат Ветров, Семён Лыков', due: due(1), priority: 'high' },
    },
  },
];

/**
 * Where answers is a list, the expected rows or text fit its last entry, and the earlier one is
 * the mistake: 2 bags of 25 kg is first issued as 2, then as 50, leaving 450 kg. Sand shows the
 * same with units, 3000 кг before 3 т, ending at 2 + 3 = 5. Single answers here must come right
 * without a second try. Due times are expected three hours earlier than spoken, 7:00 becoming
 * 04:00. In the batch case the quantities are arrivals, not new totals: 8 + 5 = 13 shovels and 300
 * + 200 = 500 bags. The salary turn chooses its call by seen.isRefused instead of by position in a
 * list.
 */
const SLIPS: RequestCase[] = [
  {
    said: 'Семён взял 2 мешка соли по 25 кг',
    answers: [
      moved('Соль техническая', 'issued', 2, { target_location: 'Семён Лыков' }),
      moved('Соль техническая', 'issued', 50, { target_location: 'Семён Лыков' }),
    ],
    rows: { '+issued Соль техническая': { amount: 50 }, 'Соль техническая': { quantity: 450 } },
  },
  {
    said: 'семену на завтра к 7 утра посыпать дорожки у школы',
    answers: create('Посыпать дорожки у школы', { assignee_name: 'Семен', due_date: `${dayIn(1)} 7:00` }),
    rows: { '+task Посыпать дорожки у школы': { people: 'Семён Лыков', due: `${dayIn(1)} 04:00` } },
  },
  {
    said: 'Купили 20 литров бензина, 1100 из кассы',
    answers: [
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бензин АИ-92', 'received', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'received', 1100, 'Бензин')],
      ),
      call(
        ['CREATE_INVENTORY_EVENT_DRAFT', movement('Бензин АИ-92', 'received', 20)],
        ['CREATE_INVENTORY_EVENT_DRAFT', money('Касса', 'issued', 1100, 'Бензин')],
      ),
    ],
    rows: {
      '+received Бензин АИ-92': { amount: 20 },
      'Бензин АИ-92': { quantity: 80 },
      '+issued Касса': { amount: 1100 },
      Касса: { quantity: 20_900 },
    },
  },
  {
    said: 'лески 3 мм намотали 15 метров',
    answers: [moved('Леска для триммера 2,4 мм', 'consumed', 15), moved('Леска для триммера 3 мм', 'consumed', 15)],
    rows: { '+consumed Леска для триммера 3 мм': { amount: 15 }, 'Леска для триммера 3 мм': { quantity: 30 } },
  },
  {
    said: 'Снегоуборщик починили, ремень поменяли',
    answers: [
      call([
        'PROPOSE_STATUS_CHANGE',
        ({ ref }) => ({
          entity_type: 'asset',
          entity_id: ref('Снегоуборщик', 'Гараж'),
          proposed_status: 'available',
        }),
      ]),
      call(
        ['ADD_TASK_COMMENT', task('Починить снегоуборщик', { content: 'Поменяли ремень' })],
        ['UPDATE_TASK_DRAFT', task('Починить снегоуборщик', { status: 'done' })],
      ),
    ],
    rows: { 'Починить снегоуборщик': { status: 'done' }, '+comment Починить снегоуборщик': {} },
  },
  {
    said: 'одну снеговую лопату сломали',
    answers: [
      call(['UPDATE_ASSET_DRAFT', item('Лопата снеговая', { quantity: 1, status: 'written_off' })]),
      moved('Лопата снеговая', 'written_off', 1, { note: 'сломали' }),
    ],
    rows: { '+written_off Лопата снеговая': { amount: 1 }, 'Лопата снеговая': { quantity: 7 } },
  },
  {
    said: 'Клиент перевёл 3500 на расчётный за двор',
    answers: [
      call([
        'TRANSFER_MONEY',
        ({ ref }) => ({
          from_asset_id: 'Клиент',
          to_asset_id: ref('Расчётный счёт'),
          quantity_change: 3500,
        }),
      ]),
      paid('Расчётный счёт', 'received', 3500, 'Уборка двора'),
    ],
    rows: { '+received Расчётный счёт': { amount: 3500 }, 'Расчётный счёт': { quantity: 313_500 } },
  },
  {
    said: 'удали из задач яблони',
    answers: call(['DELETE_TASK', ({ ref }) => ({ id: ref('Обрезать яблони') })]),
    rows: { 'Обрезать яблони': null },
  },
  {
    said: 'Документ Договор с ТСЖ назови Договор с ТСЖ Мира 12',
    answers: call([
      'UPDATE_DOCUMENT_DRAFT',
      ({ ref }) => ({
        id: ref('Договор с ТСЖ'),
        title: 'Договор с ТСЖ Мира 12',
        subtitle: '',
        content: '',
        format: '',
        parent_id: '',
        parent_title: '',
      }),
    ]),
    rows: { 'Договор с ТСЖ': { title: 'Договор с ТСЖ Мира 12' } },
  },
  {
    said: 'песка привезли 3 тонны',
    answers: [
      moved('Песок', 'received', 3000, { unit: 'кг', target_location: 'Сарай' }),
      moved('Песок', 'received', 3, { target_location: 'Сарай' }),
    ],
    rows: { '+received Песок': { amount: 3 }, Песок: { quantity: 5 } },
  },
  {
    said: 'Договор с ТСЖ пусть Пётр подпишет вместо меня',
    answers: [
      call(['UPDATE_TASK_ASSIGNEES', task('Подписать договор с ТСЖ', { assignee_names: 'Пётр', mode: 'add' })]),
      call(['UPDATE_TASK_ASSIGNEES', task('Подписать договор с ТСЖ', { assignee_names: 'Пётр', mode: 'replace' })]),
    ],
    rows: { 'Подписать договор с ТСЖ': { people: 'Пётр Соколов', status: 'todo' } },
  },
  {
    said: 'скока у нас соли и песка',
    answers: [
      call(['QUERY_WORKSPACE', { entity: 'assets', operation: 'list', search: 'соль, песок' }]),
      conclude(/Сообщение:.*500.*2 т/s, 'Соли 500 кг, песка 2 т.'),
    ],
    reads: /500.*2 т/s,
  },
  {
    said: 'запомни, сторож на Садовой Иваныч',
    answers: call(['REMEMBER_FACT', { fact: 'Сторож на Садовой Иваныч' }]),
    rows: { '+fact Сторож на Садовой Иваныч': {} },
  },
  {
    said: 'двор на Садовой теперь чистим каждый день',
    answers: edited('Почистить двор на Садовой', { repeat_rule: 'daily' }),
    rows: { 'Почистить двор на Садовой': { repeat: 'daily' } },
  },
  {
    said: 'Отдали 8000 долга за соль',
    answers: [
      call(['PAY_DEBT', { quantity_change: 8000, debt_name: 'Долг за соль', cash_name: '' }]),
      say('С какого счёта отдали: из кассы или с расчётного?'),
    ],
    reads: /сч[её]т/i,
  },
  {
    said: 'удобрения ушло 10 кило',
    answers: [moved('Удобрение осеннее', 'consumed', 10), say('Какое удобрение: осеннее или весеннее?')],
    reads: /осеннее.*весеннее|весеннее.*осеннее/is,
  },
  {
    said: 'Привезли 5 снеговых лопат и 200 мешков для листьев',
    answers: call([
      'UPDATE_ASSETS_BATCH',
      ({ ref }) => ({
        items: [
          { id: ref('Лопата снеговая'), quantity: 5 },
          { id: ref('Мешки для листьев 120 л'), quantity: 200 },
        ],
      }),
    ]),
    rows: {
      '+received Лопата снеговая': { amount: 5 },
      'Лопата снеговая': { quantity: 13 },
      '+received Мешки для листьев 120 л': { amount: 200 },
      'Мешки для листьев 120 л': { quantity: 500 },
    },
  },
  {
    said: 'игнату завтра купить ремень',
    answers: written(() => 'CREATE_TASK_DRAFT(title="Купить ремень", assignee_name="Игнат", due_date="tomorrow")'),
    rows: { '+task Купить ремень': { people: 'Игнат Ветров', due: due(1) } },
  },
  {
    ...talk(
      ['Выдали Семёну зарплату 15 тысяч', say('С какого счёта выдали?')],
      [
        'из кассы',
        (seen) =>
          (seen.isRefused
            ? paid('Касса', 'issued', 15_000, 'Зарплата Семёну')
            : call([
                'CREATE_INVENTORY_EVENT_DRAFT',
                {
                  event_type: 'issued',
                  quantity_change: 15_000,
                  asset_name: 'Зарплата',
                  source_location: 'Касса',
                  target_location: 'Семён Лыков',
                },
              ]))(seen),
      ],
    ),
    rows: { '+issued Касса': { amount: 15_000 }, Касса: { quantity: 7000 } },
  },
  {
    said: 'снег от школы ещё не вывезли',
    answers: [
      call(
        ['ADD_TASK_COMMENT', task('Вывезти снег от школы', { content: 'Снег вывезли' })],
        ['UPDATE_TASK_DRAFT', task('Вывезти снег от школы', { status: 'done' })],
      ),
      say('Поняла, задача остаётся в работе.'),
    ],
  },
];

/**
 * Keeps the space beside the cases written against it, because they agree only through repeated
 * names and figures. Renaming a shelf item or a task means renaming it in the ref, task and moved
 * calls and in the row keys as well. Changing an amount spreads further: the 22 000 in Касса
 * stands behind the expected 4000, 20 900 and 7000, and is also spoken in the reply about the salt
 * debt. The 500 kg of salt likewise stands behind the 450 left after issuing and behind the
 * pattern that looks for 500 in the stock answer.
 */
export const YARD_CARE: Place = { space: SPACE, requests: REQUESTS, slips: SLIPS };
