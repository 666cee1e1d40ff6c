import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isQuestion, wantsAnswer } from '../../requests/questions.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { recordsHeard } from './heard.ts';
import type { KnownRecords } from './knownRecords.ts';
import { tellsOfDeed } from './spokenMovement.ts';

const ONLY_ASKED = 'человек спрашивает, а не поручает. Ответь словами, если записывать нечего';

/** «А моцареллу мы списывали?» wants an answer, and neither a new record nor the screen that may hold one. */
export function onlyAsked(action: ProposedAction, records: KnownRecords): ProposedAction {
  const hinted = (meant: ProposedAction) => ({ ...meant, payload: { ...meant.payload, _hint: ONLY_ASKED } });
  if (action.type === 'OPEN_APP_VIEW' && isQuestion(records.text)) return hinted(action);
  // «Кто молодец? Юля, полки сняла»
  const rest = records.text.slice(records.text.lastIndexOf('?') + 1);
  const isOnlyAsked = wantsAnswer(records.text) && (rest === records.text || !tellsOfDeed(rest));
  return isOnlyAsked && isRecordingAction(action) ? hinted(lookUp(records)) : action;
}

/** What the records say of the one that the question names best. */
function lookUp({ text, assets, tasks, documents = [] }: KnownRecords): ProposedAction {
  const titled = (rows: readonly { id: string; title: string }[], entity: string) =>
    rows.map(({ id, title }) => ({ id, name: title, entity }));
  const stock = assets.map(({ id, name }) => ({ id, name, entity: 'assets' }));
  const [{ entity, name } = { entity: 'tasks', name: text }] = recordsHeard(
    [...stock, ...titled(tasks, 'tasks'), ...titled(documents, 'documents')],
    text,
  );
  return { type: 'QUERY_WORKSPACE', payload: { entity, operation: 'list', search: name } };
}
