import { trimText } from '../../../core/text/normalizeText.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { type ActionSpec, ANY_ACTION } from './table/actionSpec.ts';
import { specOf } from './table/actions.ts';

type Described = Pick<ProposedAction, 'type' | 'payload'> & Partial<Pick<ProposedAction, 'result'>>;

/** One action as a short phrase: «выдача 5 шт «Болты» → Объект». */
export const describeAction = ({ type, payload }: Described): string =>
  (specOf(type)?.describe ?? ANY_ACTION)(payload ?? {});

/** Past participles without the ending that agrees with the noun; the masculine where it has another letter. */
const DONE_WORDS: Record<ActionSpec['done'], { masculine: string; other: string }> = {
  created: { masculine: 'создан', other: 'создан' },
  updated: { masculine: 'обновлён', other: 'обновлен' },
  carriedOut: { masculine: 'проведён', other: 'проведен' },
  kept: { masculine: 'сохранен', other: 'сохранен' },
  done: { masculine: 'выполнен', other: 'выполнен' },
};

/** «приход проведён», «задача создана», «погашение проведено», «документы обновлены» */
function agree(noun: string, { masculine, other }: (typeof DONE_WORDS)['done']): string {
  const ending = /[ая]$/.test(noun) ? 'а' : /[ое]$/.test(noun) ? 'о' : /[ыи]$/.test(noun) ? 'ы' : '';
  return ending ? other + ending : masculine;
}

export function actionSuccessSummary(action: Described): string {
  const spec = specOf(action.type);
  const told = spec?.tellsItself ? trimText(action.result?.summary) : '';
  const described = describeAction(action);
  const done = `${described} ${agree(described.split(' ')[0], DONE_WORDS[spec?.done ?? 'done'])}`;
  return told || [done, trimText(action.result?.remark)].filter(Boolean).join('. ');
}
