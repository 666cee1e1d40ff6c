import { EN_ASSISTANT } from './en/assistant.ts';
import { EN_ASSISTANT_ACTIONS } from './en/assistantActions.ts';
import { EN_ASSISTANT_CHAT } from './en/assistantChat.ts';
import { EN_CALLS } from './en/calls.ts';
import { EN_CHATS } from './en/chats.ts';
import { EN_COMPOSER } from './en/composer.ts';
import { EN_CORE } from './en/core.ts';
import { EN_DEMOS } from './en/demos.ts';
import { EN_DOCUMENTS } from './en/documents.ts';
import { EN_EXCHANGE } from './en/exchange.ts';
import { EN_MONEY } from './en/money.ts';
import { EN_ONBOARDING } from './en/onboarding.ts';
import { EN_PROFILE } from './en/profile.ts';
import { EN_PUSH } from './en/push.ts';
import { EN_RECORDS } from './en/records.ts';
import { EN_REFUSALS } from './en/refusals.ts';
import { EN_REPORTS } from './en/reports.ts';
import { EN_SHELL } from './en/shell.ts';
import { EN_STOCK } from './en/stock.ts';
import { EN_TASKS } from './en/tasks.ts';
import { EN_TEMPLATES } from './en/templates.ts';
import { EN_THREAD } from './en/thread.ts';
import { EN_UI } from './en/ui.ts';
import { EN_VOCABULARY } from './en/vocabulary.ts';

export { orderInRussian } from './englishOrder.ts';

/** English by the whole Russian text, exactly as it is passed to `tx`. */
export const TRANSLATIONS_EN: Readonly<Record<string, string>> = {
  ...EN_CORE,
  ...EN_VOCABULARY,
  ...EN_RECORDS,
  ...EN_REFUSALS,
  ...EN_UI,
  ...EN_CHATS,
  ...EN_COMPOSER,
  ...EN_THREAD,
  ...EN_CALLS,
  ...EN_PUSH,
  ...EN_SHELL,
  ...EN_ASSISTANT,
  ...EN_ASSISTANT_ACTIONS,
  ...EN_ASSISTANT_CHAT,
  ...EN_REPORTS,
  ...EN_TASKS,
  ...EN_EXCHANGE,
  ...EN_ONBOARDING,
  ...EN_DEMOS,
  ...EN_TEMPLATES,
  ...EN_DOCUMENTS,
  ...EN_STOCK,
  ...EN_MONEY,
  ...EN_PROFILE,
};
