import { tx } from '../../../core/i18n/translate.ts';
import { parseOpenLink, splitMessageCards } from '../../../core/records/cardText.ts';
import type { StickerEntry } from '../../../ui/stickers/catalogue.ts';
import { splitStickers } from '../../../ui/stickers/stickerMarker.ts';
import { evaluateActionResult } from '../../engine/actions/actionResults.ts';
import type { AssistantMessage } from '../../engine/actions/chatRecords.ts';
import { savedResultsSummary } from '../../engine/actions/operationResult.ts';
import { stripIssueListLines } from '../../engine/drafts/issueLines.ts';
import { unwrapAssistantText } from '../../engine/orchestrator/replyText.ts';

export interface MessagePieces {
  text: string;
  stickers: StickerEntry[];
  cards: string[];
}

/** What earlier versions stored as the text of a message that had none. */
const FILES_ONLY = /^\((?:голосовое сообщение \/ )?файлы\)$/i;
const FAILURE_LINE = /^не вышло · (.*?)\.?$/gm;

/** The reply that closes a turn gives the reason of a failure again, so the message that announced the action need not. */
export function isFailureRetold(
  messages: readonly Pick<AssistantMessage, 'role' | 'content'>[],
  place: number,
): boolean {
  const failures = [...messages[place].content.matchAll(FAILURE_LINE)];
  if (failures.length === 0) return false;
  const later = messages.slice(place + 1);
  const turnEnd = later.findIndex(({ role }) => role === 'user');
  const told = later.slice(0, turnEnd < 0 ? undefined : turnEnd);
  // When nothing was done, only the first of several reasons is given again.
  return failures.every(([, reason]) => told.some(({ content }) => content.includes(reason)));
}

type ToldMessage = Pick<AssistantMessage, 'role' | 'content' | 'proposed_actions' | 'attachments'>;

/** Whether a message only repeats what the cards of the reply above it show: that all was done. */
export function isToldByCards(messages: readonly ToldMessage[], place: number): boolean {
  const [reply, closing] = [messages[place - 1], messages[place]];
  if (reply?.role !== 'assistant' || closing?.role !== 'assistant' || !isDoneByCards(reply)) return false;
  // No card has room for it.
  if (reply.proposed_actions?.some(({ result }) => result?.remark)) return false;
  return closing.content === savedResultsSummary((reply.proposed_actions ?? []).map(evaluateActionResult));
}

/** Whether every action of a reply was carried out and stands there as a card. */
function isDoneByCards({ content, proposed_actions: actions }: Pick<ToldMessage, 'content' | 'proposed_actions'>) {
  const { cards } = splitMessageCards(content);
  return (
    Boolean(actions?.length) && cards.length >= actions!.length && actions!.every(({ status }) => status === 'done')
  );
}

/** «Записываю в учёт…» */
const PROGRESS = /^[^.!?…\n]+…$/;

export function splitMessage(
  message: Omit<ToldMessage, 'proposed_actions'> & Partial<ToldMessage>,
  hidesFailure = false,
): MessagePieces {
  const { role, content, attachments, proposed_actions = null } = message;
  if (role === 'user') {
    const isVoiceNote = Boolean(attachments?.length) && attachments?.every(({ type }) => type.startsWith('audio/'));
    return { ...splitStickers(isVoiceNote || FILES_ONLY.test(content.trim()) ? '' : content), cards: [] };
  }
  const { text, stickers } = splitStickers(unwrapAssistantText(content));
  const { say, cards } = splitMessageCards(text);
  const isMovement = (card: string) => card.startsWith('Операция ·');
  // A movement that has no record did not happen.
  const shown = cards.filter((card) => !isMovement(card) || parseOpenLink(card)?.kind === 'event');
  const failures = cards.filter((card) => !shown.includes(card)).flatMap((card) => card.match(FAILURE_LINE) ?? []);
  const words = shown.some(isMovement) ? stripIssueListLines(say) : say;
  const told = (hidesFailure ? words.replace(FAILURE_LINE, '') : [words, ...failures].join('\n')).trim();
  const isOver = PROGRESS.test(told) && (hidesFailure || isDoneByCards({ content, proposed_actions }));
  if (isOver) return { text: '', stickers: [], cards: shown };
  return {
    // The service stores its own notices in Russian.
    text: tx(told).replace(/^не вышло(?= · )/gm, tx('не вышло')),
    // Beside words, the first sticker is only the reply's mood.
    stickers: text || attachments?.length ? stickers.slice(1) : stickers,
    cards: shown,
  };
}
