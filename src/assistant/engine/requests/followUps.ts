import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { MOVEMENTS } from '../../../reports/requests/requestWords.ts';

const BARE_RETRY = russian`^(?:еще раз(?: сделай)?|повтори(?: действие)?|попробуй снова)[.!?…]{0,20}$`;

/** «ещё раз», «повтори действие», and nothing else. */
export const isRetryCommand = (text: unknown): boolean => says(normalizeText(text), BARE_RETRY);

const RETRY_OF_A_WRITE = [
  russian`(?:еще раз|повтор).{0,48}(?:добав|внес|занес|запис|сохран|зафиксир|провед|созда|обнов)`,
  russian`\<не (?:сохран|запис|добав|внес)`,
];
const SPOKE_OF_WRITING = russian`ресурс|учет|склад|позици|операци|\<${MOVEMENTS}|задач|актив|созда|обнов|добав|внес|не получилось выполнить действие`;

/** Whether the user wants a failed write repeated; `earlier` is what the assistant said before. */
export function isRetryWriteRequest(text: unknown, earlier: string | readonly string[]): boolean {
  const request = normalizeText(text);
  if (!isRetryCommand(request) && !RETRY_OF_A_WRITE.some((wording) => says(request, wording))) return false;
  return says([earlier].flat().join('\n'), SPOKE_OF_WRITING);
}

const WHERE_IS_IT = [
  russian`^(?:(?:ну|так) )?(?:[иа] )?где(?: (?:он|она|оно|этот|тот|файл|пдф|pdf|документ|лист|(?:выписк|сводк)\w{0,6}))?$`,
  russian`^куда(?: (?:делся|делось|делись|файл|пдф|pdf))?$`,
  russian`^покажи (?:его|файл|пдф|pdf)$|^скинь (?:его|сюда)$|^а файл$`,
];

/** «а где выписка?»: the user looks for the last file that the assistant gave. */
export function isWhereIsFileQuestion(text: unknown): boolean {
  const question = normalizeText(text).replace(/[.?!…]+$/, '');
  return question.length <= 40 && WHERE_IS_IT.some((wording) => says(question, wording));
}
