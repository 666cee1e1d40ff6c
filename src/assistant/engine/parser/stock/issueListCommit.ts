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

/** Whether the user said to leave the adapters of the list out. */
function excludesAdapters(text: string, recentUser = ''): boolean {
  const said = `${text}\n${recentUser}`;
  return says(said, ADAPTER) && says(said, LEAVE_OUT);
}

/** Records the issues that the assistant listed in its last message: all of them, or none while one is unclear. */
function recordIssueList(text: string, context: IntentContext): IntentResult {
  const { assets, lastAssistant = '', recentUser = '' } = context;
  const source = [text, recentUser, lastAssistant].map(extractIssueSource).find(Boolean) ?? '';
  const withoutAdapters = excludesAdapters(text, recentUser);
  const entries = parseIssueList(lastAssistant).filter(
    ({ assetHint }) => !withoutAdapters || !says(assetHint, ADAPTER),
  );
  if (entries.length === 0) return ask('Не вижу список выдач выше. Напиши позиции ещё раз.');

  const issues: [string, ActionPayload][] = [];
  const notFound: string[] = [];
  for (const { assetHint, qty, target } of entries) {
    const card = findUniqueAsset(assets, assetHint);
    if (!card) {
      notFound.push(assetHint);
      continue;
    }
    const issue = {
      event_type: 'issued',
      quantity_change: qty,
      asset_id: card.id,
      asset_name: card.name,
      source_location: source,
      target_location: target,
    };
    const question = checkEventRoute(issue);
    if (question) return ask(question);
    issues.push(['CREATE_INVENTORY_EVENT_DRAFT', issue]);
  }
  if (issues.length === 0) return ask(`Не нашла на складе: ${notFound.join(', ')}.`);
  const missing = notFound.length > 0 ? ` Не нашла: ${notFound.join(', ')}.` : '';
  return act(`Записываю ${issues.length} выдач в учёт.${missing}`, text, context, ...issues);
}

const MEANS_LIST = russian`^\S{1,30}$|\<(?:все\>|это[.!]?$|их\>|список|выше|выдач|в учет)`;

/** «внеси правки в договор» is about no list, even with one above. */
export const commitIssueList: ParserStep = ({ text, order }, context) =>
  says(order, MEANS_LIST) && isCommitIssueListPhrase(text) && !isTaskCreationRequest(text)
    ? recordIssueList(text, context)
    : PASS;
