/*
 * Runs one sentence from the command line through the assistant's local rules and prints, for each
 * order in it, the step that decided and the words that matched. Then it prints what the shortcuts
 * answer with and without a network. If calls are given too, it prints the verdict of `judgeCalls`
 * instead and stops there. The records come from `SHOP`, and the answers of the made-up network
 * are put into `browser.answers` before anything asks for them.
 */
import type { ListName } from '../src/core/warehouse/portions.ts';
import { browser } from './why/browser.ts';
import { type Hit, watchPatterns } from './why/watchPatterns.ts';

// `npm run why -- "спиши 3 мешка цемента"` tells which rule of the assistant answers in the small shop of its tests, and
// which words decided. With calls behind it, such as 'TRANSFER_MONEY {"quantity_change": 5}', it tells what becomes of that
// answer of a language model. The rules look for a browser as they load, so they load after it.
const { decideOrder, ordersOf } = await import('../src/assistant/engine/parser/parseLocalIntent.ts');
const { SHOP } = await import('../src/assistant/engine/testing/shop.ts');
const { answerLocally } = await import('../src/assistant/chat/pipeline/shortcuts.ts');
const { beginTurn } = await import('../src/assistant/chat/pipeline/turn.ts');
const { createChatSession } = await import('../src/assistant/chat/chatSession.ts');
const { portionOf } = await import('../src/core/warehouse/portions.ts');
const { groupBy } = await import('../src/core/records/groupBy.ts');

const { workspaceId, assets, sections, events } = SHOP;
const known = { ...SHOP, now: new Date() };

const LISTS: readonly ListName[] = ['assets', 'sections', 'deletedItems', 'events'];
const WORDS_SHOWN = 6;

/** Each line of the rules that found something, with what it found. */
function explainWords(hits: readonly Hit[]): void {
  for (const [line, found] of groupBy(hits, (hit) => hit.line)) {
    // Words that one line found several times are shown once. Past six, dots tell that there were
    // more.
    const words = [...new Set(found.map((hit) => `«${hit.words.replace(/\s+/g, ' ')}»`))];
    console.log(`    ${line}  ${words.slice(0, WORDS_SHOWN).join(' ')}${words.length > WORDS_SHOWN ? ' …' : ''}`);
  }
}

function explainOrder(order: string): void {
  // The patterns are watched only until `decideOrder` returns, so it has to do its matching
  // synchronously.
  const { result, hits } = watchPatterns(() => decideOrder(order, known));
  console.log(`\nparseLocalIntent, «${order}»: ${result ? `${result.step}, ${describe(result.outcome)}` : 'no step'}`);
  // A line of the stack reads `at name (file`, hence the space before and the bracket after.
  // Matches made outside the step that decided are left out.
  if (result) explainWords(hits.filter(({ callers }) => callers.includes(` ${result.step} (`)));
}

const describe = (outcome: NonNullable<ReturnType<typeof decideOrder>>['outcome']): string =>
  outcome === 'stop' ? 'which leaves the text to others' : describeReply(outcome.say, outcome.actions);

const describeReply = (text: string, actions: readonly { type: string; payload?: unknown }[] = []): string =>
  [JSON.stringify(text), ...actions.map(({ type, payload }) => `${type} ${JSON.stringify(payload)}`)].join('\n    ');

async function explainShortcut(text: string, situation: string): Promise<void> {
  const gate = { userId: 'anna', workspaceId, isTeam: false, isOwner: true, canEdit: true, visibleTabs: null };
  const say = () => {};
  const session = createChatSession({
    ...{ userId: 'anna', authorName: 'Анна', workspace: null, personalWorkspaceId: workspaceId, workspaces: [], gate },
    ...{ assigneeCandidates: [], briefing: null, isShown: true, reloadProfile: async () => {} },
    toast: { success: say, error: say, info: say, warning: say, action: say, toast: say, infoUnlessTold: say },
  });
  const answer = await answerLocally(beginTurn(session, 'message', text, []));
  const reply = answer && describeReply(answer.reply.text, answer.reply.actions);
  console.log(`\nSHORTCUTS, ${situation}: ${answer ? `${answer.shortcut}, ${reply}` : 'none, so the server answers'}`);
}

/**
 * A whole argument has to fit: 5 to 40 capitals or underscores, one space and an object in braces,
 * which may span lines.
 */
const CALL = /^([A-Z_]{5,40}) (\{.*\})$/s;
const words = process.argv.slice(2);
/**
 * Arguments that are no call give an empty list here and so vanish; they make up the sentence
 * below. Braces with broken JSON inside throw.
 */
const calls = words.flatMap((word) => {
  const [, type, given] = word.match(CALL) ?? [];
  return type ? { type, given: JSON.parse(given) } : [];
});
const text = words
  .filter((word) => !CALL.test(word))
  .join(' ')
  .trim();
if (!text) throw new Error('Name a sentence: npm run why -- "спиши 3 мешка цемента"');
const lists = { assets, sections, deletedItems: [], events };
browser.answers.set('warehouse_versions', () =>
  LISTS.flatMap((list) => {
    // Rows that share a portion give its name once, and a list without rows has no portions.
    const names = new Set(lists[list].map((row) => portionOf(list, row)));
    return [...names].map((name) => ({ list, name, size: 1, version: '1' }));
  }),
);
browser.answers.set('warehouse_portions', ({ p_list }) => [{ name: '', rows: lists[p_list as ListName] }]);
if (calls.length > 0) {
  const { judgeCalls } = await import('./why/judgeCalls.ts');
  console.log(`\n${(await judgeCalls(text, calls)).join('\n')}`);
  process.exit();
}
ordersOf(text, known).forEach(explainOrder);
await explainShortcut(text, 'with a network');
// `navigator.onLine` reads this flag anew at each access, so the modules that are already loaded
// see the change.
browser.isOnline = false;
await explainShortcut(text, 'without a network');
// Ends the process even if a loaded module still keeps a timer or a connection open.
process.exit();
