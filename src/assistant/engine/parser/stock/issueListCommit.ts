/*
 * Turns the issue list in the assistant's previous message into drafts of inventory events once
 * the user confirms it. The step at the end passes unless the order refers to the list and is no
 * request for a task. The list is then parsed again from the text of that message, each entry is
 * matched to a single card, and the drafts go out together in one reply. Anything that cannot be
 * settled comes back as a question instead.
 */
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { checkEventRoute } from '../../../../core/warehouse/eventRoute.ts';
import { findUniqueAsset } from '../../../../core/warehouse/findAssets.ts';
import { isTaskCreationRequest } from '../../../../reports/requests/taskRequest.ts';
import { isCommitIssueListPhrase, parseIssueList } from '../../drafts/issueList.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { extractIssueSource } from '../../requests/textExtractors.ts';
import { act, ask, type IntentContext, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';

const ADAPTER = russian`переходник`;
const LEAVE_OUT = russian`не учитыв|без переход|исключ`;

/** Records the issues that the assistant listed in its last message: all of them, or none while one is unclear. */
function recordIssueList(text: string, context: IntentContext): IntentResult {
  const { assets, lastAssistant = '', recentUser = '' } = context;
  // The order of the texts is their priority: a source in the current message beats one in the
  // recent user text, and the assistant's own wording comes last.
  const source = [text, recentUser, lastAssistant].map(extractIssueSource).find(Boolean) ?? '';
  // Both patterns must match, but not in the same message: «переходник» may stand in the earlier
  // text and «исключи» in this one.
  const withoutAdapters = [ADAPTER, LEAVE_OUT].every((words) => says(`${text}\n${recentUser}`, words));
  const entries = parseIssueList(lastAssistant)
    .filter(({ assetHint }) => !withoutAdapters || !says(assetHint, ADAPTER))
    .map((entry) => ({ ...entry, card: findUniqueAsset(assets, entry.assetHint) }));
  if (entries.length === 0) return ask('Не вижу список выдач выше. Напиши позиции ещё раз.');

  // A miss does not stop the rest: of three entries with one unknown, two are drafted and the
  // reply names the third.
  const notFound = entries.filter(({ card }) => !card).map(({ assetHint }) => assetHint);
  if (notFound.length === entries.length) return ask(`Не нашла на складе: ${notFound.join(', ')}.`);
  const issues = entries.flatMap(({ card, qty, target }) => {
    const places = { source_location: source, target_location: target };
    return card
      ? { event_type: 'issued', quantity_change: qty, asset_id: card.id, asset_name: card.name, ...places }
      : [];
  });
  // One open question about a route holds back every draft, so the list is never booked in part
  // because of it.
  const question = issues.map(checkEventRoute).find(Boolean);
  if (question) return ask(question);
  const missing = notFound.length > 0 ? ` Не нашла: ${notFound.join(', ')}.` : '';
  return act(
    `Записываю ${issues.length} выдач в учёт.${missing}`,
    text,
    context,
    ...issues.map((issue): [string, ActionPayload] => ['CREATE_INVENTORY_EVENT_DRAFT', issue]),
  );
}

/**
 * A single word of up to 30 characters is enough; a longer order must contain one of the listed
 * words, and «это» counts only at its end.
 */
const MEANS_LIST = russian`^\S{1,30}$|\<(?:все\>|это[.!]?$|их\>|список|выше|выдач|в учет)`;

/** «внеси правки в договор» is about no list, even with one above. */
export const commitIssueList: ParserStep = ({ text, order }, context) =>
  says(order, MEANS_LIST) && isCommitIssueListPhrase(text) && !isTaskCreationRequest(text)
    ? recordIssueList(text, context)
    : PASS;
