import { russian, says } from '../../../../core/text/russianPattern.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { isTaskEditRequest } from './taskEdits.ts';

const ERRAND = russian`^(?:купи|позвони|закажи|забери|принеси|встреть|оплати|напомни|поручи|попроси)(?:те|ть)?\>|^(?:заказать|забрать|принести|встретить)\>`;
const OF_TASK = russian`\<(?:закрой|заверши|выполни|удали|отмени|отложи|перенеси|переименуй|верни)(?:те)? (?:эту |мою )?задачу`;
const GIVEN = russian`^(?:поставь|назначь)(?:те)? (?!остат|количеств|баланс|вариац)[а-яё]{2,30} `;

const IS_DONE = russian`\<(?:готов|сделан|выполнен|закончен)[оаы]?[.!]?$`;

/**
 * What somebody is to do, and what becomes of a task. Its words may name any report: «напомни забрать выписку»,
 * «инвентаризация бара выполнена», «поставь Марии на завтра сверить остатки».
 */
export const isErrand = (text: string): boolean =>
  isTaskCreationRequest(text) ||
  isTaskEditRequest(text) ||
  [ERRAND, OF_TASK, GIVEN, IS_DONE].some((form) => says(text, form));
