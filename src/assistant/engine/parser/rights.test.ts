/*
 * Runs phrases through `converse` on the shop's records and checks what a team member gets back:
 * an action, a refusal or a plain reply. A member's rights reach the conversation through
 * `refusalOf`, which asks the action gate, while the records hidden from that member are emptied
 * beforehand. The last test holds a dialogue of two turns without any gate.
 */
import { expect, test } from 'vitest';
import { TEAM_ACCESS_DENIED_TEXT } from '../../../core/errors/errorCodes.ts';
import { checkActionAllowed } from '../actions/gate.ts';
import { converse } from '../testing/converse.ts';
import { SHOP } from '../testing/shop.ts';

/** What members of a shop's team may do, and what the server lets them see. */
const MEMBERS = {
  'sees only tasks': { canEdit: true, visibleTabs: ['tasks'], assets: [], sections: [], events: [] },
  'sees only the stock': { canEdit: true, visibleTabs: ['resources'], tasks: [] },
  'may only look': { canEdit: false, visibleTabs: null },
};

const REFUSED = TEAM_ACCESS_DENIED_TEXT;

test.each<[keyof typeof MEMBERS, string, string]>([
  ['sees only tasks', 'добавь кассу', REFUSED],
  ['sees only tasks', 'расход 500 с кассы', REFUSED],
  ['sees only tasks', 'погаси долг Семёнов 300', REFUSED],
  ['sees only tasks', 'спиши саморезы', REFUSED],
  ['sees only tasks', 'создай задачу: помыть окна', 'CREATE_TASK_DRAFT'],
  ['sees only the stock', 'добавь кассу Ярмарка', 'CREATE_ASSET_DRAFT'],
  ['sees only the stock', 'переведи 500 с кассы на Сбер', 'TRANSFER_MONEY'],
  ['sees only the stock', 'закрой задачу помыть окна', REFUSED],
  ['may only look', 'покажи задачи', 'OPEN_APP_VIEW'],
  ['may only look', 'что просрочено', 'QUERY_WORKSPACE'],
  ['may only look', 'выдай дрель', REFUSED],
  ['may only look', 'что ты умеешь', 'Например: «отчёт по складу за неделю в pdf».'],
  ['sees only tasks', 'что ты умеешь', 'Например: «создай задачу: ответить на письма завтра».'],
  ['may only look', 'запомни: лак возят по средам', 'REMEMBER_FACT'],
])('A member who %s says «%s»: %s', (member, text, reply) => {
  // Rights go to the gate; what remains, such as `assets: []`, replaces the shop's own lists. «may
  // only look» leaves nothing over, so that member keeps all records of SHOP.
  const { canEdit, visibleTabs, ...seen } = MEMBERS[member];
  const gate = { userId: 'petr', workspaceId: SHOP.workspaceId, isTeam: true, isOwner: false, canEdit, visibleTabs };
  // Null lets the action through, a text refuses it.
  const refusalOf = (action: Parameters<typeof checkActionAllowed>[0]) =>
    checkActionAllowed(action, gate)?.user_message ?? null;
  const result = converse({ ...SHOP, ...seen, refusalOf })(text);
  // An action's type comes before the spoken reply. The opening «Могу завести…» is cut up to
  // «Например», so those rows compare only the example.
  expect(result?.actions[0]?.type ?? result?.say.replace(/^Могу завести.*?\. (?=Например)/, '')).toBe(reply);
});

test('An account without a name is asked for one', () => {
  // Both turns need the same `say`: «Ярмарка» is a name only as the answer to «Как назвать?».
  const say = converse(SHOP);
  expect(say('добавь кассу')?.say).toBe('Как назвать?');
  expect(say('Ярмарка')?.actions).toMatchObject([{ payload: { name: 'Ярмарка', asset_kind: 'cash' } }]);
});
