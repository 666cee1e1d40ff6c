import { normalizeForMatch } from '../../../core/text/normalizeText.ts';

const CLEAR = /^(?:за|по|с)?(?:архив|убери|убрать|очист|почист|снес|удал|закры|заверш)/;
const TASKS = /^задач[аи]?$/;
const ALL = /^(?:все|всю|весь|целиком|полностью|список|пакет|пакетом|массово|пачк[ау]|пачкой)$/;
const BOARD = /^(?:доск[уи]|борд)$/;
const BOARD_PHRASE = /рабоч(?:ий|ее) стол|чат задач/;
const HARMLESS = /^(?:с|со|в|из|мне|наши|эти|списка|нашу|команд[ые]|пожалуйста|сразу|разом|давай|duroz)$/;

/**
 * «удали все задачи», «очисти доску». What follows deletes every task of the space, so each word must speak of that and
 * nothing else: «все задачи Семёна» and «задачу составить список» are other requests.
 */
export function parseArchiveAllTasks(text: unknown): { tasks: true } | null {
  const words = normalizeForMatch(text).replace(BOARD_PHRASE, 'борд').split(' ');
  const has = (kind: RegExp) => words.some((word) => kind.test(word));
  const understood = words.every((word) => [CLEAR, TASKS, ALL, BOARD, HARMLESS].some((kind) => kind.test(word)));
  return understood && has(CLEAR) && (has(BOARD) || (has(TASKS) && has(ALL))) ? { tasks: true } : null;
}
