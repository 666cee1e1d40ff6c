/*
 * Runs messages and proposals beside a task card against a test scene with database rows and
 * scripted model replies. Each test opens a talk on one task, sends a message or answers a
 * proposal, and then compares the rows and the chat's error. The modules under test are imported
 * inside the tests, after the talk has been opened.
 */
import { expect, test } from 'vitest';
import { wordsAndCalls } from '../../../../supabase/functions/_shared/testing/modelPeer.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { createChatState } from '../chatState.ts';
import { chatScene, ids } from '../testing/chatScene.ts';
import type { CardTalk } from './cardTalk.ts';
import type { MessagesChange } from './guardianContext.ts';

const scene = await chatScene();

/** The chat beside the card of a task, as a page shows it. */
async function openTalk(entityId: string, entityTitle: string): Promise<CardTalk> {
  const { session } = await scene.openChat();
  const talk = {
    card: { entityType: 'task', entityId, entityTitle, entityContext: '' },
    ...{ userId: scene.userId, canEdit: true, chat: createChatState(), messages: [] as CardTalk['messages'] },
    workspace: session.workspace,
    candidates: [{ id: scene.userId, label: 'Крылова А.', name: 'Анна Крылова' }],
    // Puts the result back on the same object, so a test that reads talk.messages after a send
    // sees the new messages. The change gets a copy, since its parameter is a mutable array.
    changeMessages: (change: MessagesChange) => {
      talk.messages = change([...talk.messages]);
    },
  };
  return talk as CardTalk;
}

test('A comment that is dictated beside a task stands under it', async () => {
  const talk = await openTalk(ids.urgent, 'Заменить щиток');
  // Each page has its own.
  const { sendCardMessage } = await import('./sendCardMessage.ts');
  await sendCardMessage(talk, 'Комментарий: ключи у охраны');
  expect(talk.chat.getState().error).toBeNull();
  expect(await scene.rows('select entity_id, author_name, content, kind from comments')).toEqual([
    { entity_id: ids.urgent, author_name: 'Анна Крылова', content: 'ключи у охраны', kind: 'solution' },
  ]);
});

// The user's words name no date, so the date in the model's answer may only be proposed. It has to
// reach the row through the confirmation and not before.
test('What a language model answers and nobody has said waits beside the task, and is changed once it is confirmed', async () => {
  const talk = await openTalk(ids.fence, 'Покрасить забор');
  const { sendCardMessage } = await import('./sendCardMessage.ts');
  const { answerCardProposal } = await import('./runCardAction.ts');
  const { withProposals } = await import('./guardianStorage.ts');
  // Cast to text in the query, so the result can be compared with a plain string such as
  // 2031-03-09.
  const dueDates = async () =>
    (await scene.rows(`select due_date::date::text from tasks where id = '${ids.fence}'`))[0];
  const answer = wordsAndCalls('Перенесла срок.', ['UPDATE_TASK_DRAFT', { id: 'т1', due_date: '2031-03-09' }]);
  scene.model.replies.push(answer, answer);
  await sendCardMessage(talk, 'Забор пока не к спеху');
  // After the send alone the due date is still empty: the proposal has been made but not carried
  // out.
  expect(await dueDates()).toEqual({ due_date: null });

  // The thread is read again, and the backend keeps only the words.
  const stored = talk.messages.map(({ role, content, created_at }) => ({ role, content, created_at }));
  // The stored copies have lost their proposals. withProposals finds the message with the same
  // role and words and gives its proposal back, and that one is confirmed below.
  const [proposal] = withProposals(stored, talk.messages).at(-1)?.proposed_actions ?? [];
  expect(talk.messages.at(-1)?.content).toMatch(/подтвердите/);
  await answerCardProposal(talk, proposal, true);
  expect([await dueDates(), talk.chat.getState().error]).toEqual([{ due_date: '2031-03-09' }, null]);
});

// Runs once with a due date and once with a priority, so the protection is not tied to one field.
test.each([{ due_date: '2031-03-09' }, { priority: 'high' }])(
  'A task that has gone to the trash while %j waited beside it is not changed there',
  async (change) => {
    const talk = await openTalk(ids.fence, 'Покрасить забор');
    const { answerCardProposal } = await import('./runCardAction.ts');
    const tasks = () => scene.rows('select * from tasks order by id');
    // Archived only after the talk was opened, so the card still believes in a task that has
    // meanwhile gone.
    await scene.rows(`update tasks set is_archived = true where id = '${ids.fence}'`);
    // All tasks are compared as whole rows, which would also show a change that landed on another
    // task or in another column.
    const before = await tasks();
    await answerCardProposal(talk, { type: 'UPDATE_TASK_DRAFT', payload: change as object } as PendingAction, true);
    // Either wording will do, because the refusal may come while the edit is prepared or from the
    // update that matches no row.
    expect(talk.chat.getState().error).toMatch(/недоступна|не изменена/);
    expect(await tasks()).toEqual(before);
  },
);
