import { beforeEach, expect, test, vi } from 'vitest';
import { writeBriefing } from '../../../core/tasks/briefing.ts';
import { EXAMPLE_SCENARIOS } from '../../../ui/text/ExampleShowcase.tsx';
import { WITHOUT_MODEL } from '../../engine/orchestrator/withoutModel.ts';
import { PERSONAL_STARTER_OPTIONS, TEAM_STARTER_OPTIONS } from '../components/chatSuggestions.ts';
import { chatScene } from '../testing/chatScene.ts';

const scene = await chatScene();
// The scene connects its model before each test.
beforeEach(() => void vi.stubEnv('ASSISTANT_API_URL', ''));

const texts = [
  ...[...TEAM_STARTER_OPTIONS, ...PERSONAL_STARTER_OPTIONS].map(({ text }) => text),
  ...Object.values(EXAMPLE_SCENARIOS).flatMap((examples) => examples.map(({ prompt }) => prompt)),
  ...[writeBriefing(2, 0, []), writeBriefing(0, 1, ['Ольга']), writeBriefing(0, 0, [])].map(({ prompt }) => prompt),
  'Сводка по остаткам склада за сегодня',
];

test('Without a language model every button of the application gets an answer', { timeout: 120_000 }, async () => {
  for (const text of new Set(texts)) {
    const chat = await scene.openChat();
    const before = chat.transcript().length;
    await chat.send(text);
    const told = chat.transcript().slice(before);
    expect.soft(told.length, text).toBeGreaterThan(text.length + 5);
    expect.soft(told, text).not.toContain(WITHOUT_MODEL.talk);
    expect.soft(told, text).not.toMatch(/не вышло|не удалось/i);
  }
});
