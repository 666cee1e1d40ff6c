/*
 * Passes calls through `readAnswer` as if a language model had just answered with them, and puts
 * the outcome into lines for the terminal. The conversation around them is made up from `SHOP` and
 * one owner who may edit. First come the faults, then the actions with their steps, and last the
 * question to the person, if there is one.
 */
import { CLIENT_CAPABILITIES } from '../../src/assistant/engine/actions/actionTypes.ts';
import { needsConfirmation } from '../../src/assistant/engine/actions/confirmation.ts';
import { stepsOf } from '../../src/assistant/engine/actions/steps.ts';
import { modelTools } from '../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ModelCall } from '../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { SHOP } from '../../src/assistant/engine/testing/shop.ts';
import { supabase } from '../../src/core/backend/client.ts';
import { readAnswer } from '../../supabase/functions/orchestrator/readAnswer.ts';
import { RecordNumbers } from '../../supabase/functions/orchestrator/recordNumbers.ts';
import type { WorkspaceRecords } from '../../supabase/functions/orchestrator/records.ts';
import type { Conversation } from '../../supabase/functions/orchestrator/reply.ts';

const { workspaceId, assets, sections, events, timeZone = '' } = SHOP;
const GATE = { userId: 'anna', workspaceId, isTeam: false, isOwner: true, canEdit: true, visibleTabs: null };

/** What the service makes of a language model's calls after these words, by the very steps that an answer passes. */
export async function judgeCalls(text: string, calls: ModelCall[]): Promise<string[]> {
  const nothing = { tasks: [], documents: [], notes: [], people: [], slang: [] };
  const records = { assets, sections, events, ...nothing } as unknown as WorkspaceRecords;
  // Because of the cast the compiler does not tell when `readAnswer` begins to need a field that
  // is not given here. The same goes for `records` above.
  const conversation = {
    // The page's own network answers with no rows.
    caller: { user: { id: GATE.userId }, backend: supabase },
    access: { gate: GATE, workspace: { id: workspaceId, currency: 'RUB' } },
    asked: {
      text,
      message: text,
      purpose: 'chat',
      history: [],
      attachments: [],
      capabilities: CLIENT_CAPABILITIES,
      timeZone,
    },
  } as unknown as Conversation;
  // The model's text is left empty, so whatever comes back stems from the calls and the person's
  // words.
  const { reply, question, faults } = await readAnswer(
    conversation,
    { text: '', calls },
    {
      offered: modelTools(GATE),
      records,
      task: null,
      numbers: new RecordNumbers(),
      texts: new Map(),
      own: null,
      message: text,
      hasPictures: false,
      sent: text,
      next: [],
    },
  );
  const actions = reply.actions.map((action) => {
    // A single fault makes every action wait, not just the one that it speaks of. Without faults
    // `needsConfirmation` decides for each action.
    const fate = faults.length > 0 || needsConfirmation(action) ? 'waits for the person' : 'is carried out at once';
    // `_before` is taken out of the payload, so it isn't printed with the step.
    const steps = stepsOf(action).map(({ type, payload: { _before, ...own } }) => `${type} ${JSON.stringify(own)}`);
    return [`${steps.length > 1 ? 'As one, it' : 'It'} ${fate}:`, ...steps].join('\n    ');
  });
  const sentBack = faults.map(({ check, told }) => `Sent back once by ${check}: ${told}`);
  return [...sentBack, ...actions, ...(question ? [`The person is told: ${question}`] : [])];
}
