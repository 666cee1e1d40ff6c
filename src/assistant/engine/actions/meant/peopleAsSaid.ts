import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';

const JOINS = russian`\<(?:добав(?:ь|ить)|подключи|присоедини|в помощь|помо(?:ч|ж|г)|вместе с\>|тоже\>|еще\>)`;
const TAKES_OVER = russian`\<(?:отда(?:й|ть)|переда(?:й|ть)|вместо|переназнач|замени|поменяй|забер(?:и|ите)\>|сними|пере(?:кинь|вес)|пусть\>|забол|а не\>)`;

/** «Подключи Дашу» as an edit would take the task from those who do it, and «передай Олегу» as an addition would leave it. */
export function peopleAsSaid(action: ProposedAction, text: string): ProposedAction[] {
  const { type, payload } = action;
  const joins = says(text, JOINS);
  if (!joins && !says(text, TAKES_OVER)) return [action];
  if (type === 'UPDATE_TASK_ASSIGNEES') {
    const mode = joins ? 'add' : 'replace';
    return [payload.mode === 'remove' ? action : { ...action, payload: { ...payload, mode } }];
  }
  const { id, title_match, assignee_name, ...others } = payload;
  if (!assignee_name || !joins) return [action];
  const task = { ...(id ? { id } : {}), ...(title_match ? { title_match } : {}) };
  const joined = { ...task, assignee_names: assignee_name, mode: 'add' };
  return [
    { ...action, type: 'UPDATE_TASK_ASSIGNEES', payload: joined },
    ...(Object.keys(others).length > 0 ? [{ ...action, payload: { ...task, ...others } }] : []),
  ];
}
