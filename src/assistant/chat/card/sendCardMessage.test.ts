import { expect, test } from 'vitest';
import { createChatState } from '../chatState.ts';
import { chatScene, ids } from '../testing/chatScene.ts';
import type { CardTalk } from './cardTalk.ts';

const scene = await chatScene();

test('A comment that is dictated beside a task stands under it', async () => {
  const { session } = await scene.openChat();
  // Each page has its own.
  const { sendCardMessage } = await import('./sendCardMessage.ts');
  const messages: CardTalk['messages'] = [];
  const card = { entityType: 'task', entityId: ids.urgent, entityTitle: 'Заменить щиток', entityContext: '' };
  const talk = {
    ...{ card, userId: scene.userId, canEdit: true, chat: createChatState(), messages },
    workspace: session.workspace,
    candidates: [{ id: scene.userId, label: 'Крылова А.', name: 'Анна Крылова' }],
    changeMessages: () => {},
  } as CardTalk;
  await sendCardMessage(talk, 'Комментарий: ключи у охраны');
  expect(talk.chat.getState().error).toBeNull();
  expect(await scene.rows('select entity_id, author_name, content, kind from comments')).toEqual([
    { entity_id: ids.urgent, author_name: 'Анна Крылова', content: 'ключи у охраны', kind: 'solution' },
  ]);
});
