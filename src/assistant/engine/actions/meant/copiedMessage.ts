import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { listenTo, saysAll } from './heard.ts';
import type { KnownRecords } from './knownRecords.ts';
import { INFINITIVE } from './sameWork.ts';
import { tellsOfDeed } from './spokenMovement.ts';
import { withoutWhen } from './workInTitle.ts';

export const COPIED =
  'это слова человека, а не их смысл. Новое дело зовётся «Помыть окна», а рассказ, оплата, выдача и правка — это другие вызовы';

const COPYING = ['CREATE_TASK_DRAFT', 'UPDATE_TASK_DRAFT', 'ADD_TASK_COMMENT', 'UPDATE_ASSET_DRAFT'];

/** «Руслан взял дождевик» as the name of a new task, as a comment or as a note: whoever only copies it has not understood it. */
export const copiesMessage = ({ type, payload }: ProposedAction, text: string): boolean =>
  COPYING.includes(type) &&
  [payload.title, payload.description, payload.content]
    .map(trimText)
    .some((written) => saysAll(written, text) && !says(written.split(' ', 1)[0], INFINITIVE));

/** «Два куба, берёзу» completes what was said of the firewood, and so may «к субботе»: there the words themselves are the text. */
export const completes = (subject: string, { text, earlier }: Pick<KnownRecords, 'text' | 'earlier'>): boolean =>
  !says(text, IS_ORDER) &&
  !tellsOfDeed(text) &&
  wordsInstead(text, earlier) === null &&
  (!withoutWhen(text).includes(' ') || (listenTo(earlier)(subject).length > 0 && listenTo(text)(subject).length === 0));

/** «Отдай Вере дюжину», «на Катю её, до пятницы», «дальше» */
const IS_ORDER = russian`^(?:и |а |ой,? |стоп,? )?(?:дальше|отмени|пусть|[а-яё]{2,12}(?:ай|уй|ей|ой|и)(?:те)?\>)|\<(?:спиши|отдай|выдай|закрой|перенеси|давай|тоже|столько же|е[её]|его)\>`;
