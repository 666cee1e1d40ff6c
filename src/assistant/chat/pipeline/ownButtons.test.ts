import { beforeEach, expect, test, vi } from 'vitest';
import { loadEnglishTexts } from '../../../core/i18n/englishTexts.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { writeBriefing } from '../../../core/tasks/briefing.ts';
import { EXAMPLE_SCENARIOS } from '../../../ui/text/ExampleShowcase.tsx';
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

test.each(['ru', 'en'] as const)('Without a language model every button gets an answer (%s)', async (language) => {
  await loadEnglishTexts();
  for (const text of new Set(texts.map((russian) => tx(russian, {}, language)))) {
    const chat = await scene.openChat();
    // Each page has its own.
    if (language === 'en') await (await import('../../../core/i18n/englishTexts.ts')).loadEnglishTexts();
    const before = chat.transcript().length;
    await chat.send(text);
    const told = chat.transcript().slice(before);
    expect.soft(told.length, text).toBeGreaterThan(text.length + 5);
    expect.soft(told, text).not.toMatch(/Свободный разговор|Free conversation/);
    expect.soft(told, text).not.toMatch(/не вышло|не удалось|не записывала/i);
  }
});

test('What the assistant names as examples it understands', async () => {
  const chat = await scene.openChat();
  await chat.send('что ты умеешь?');
  const examples = [...chat.transcript().matchAll(/«([^»]{12,})»/g)].map(([, example]) => example);
  expect(examples).toHaveLength(4);
  for (const example of examples) {
    const before = chat.transcript().length;
    await chat.send(example);
    expect.soft(chat.transcript().slice(before), example).not.toMatch(/Свободный разговор|Поняла не всё/);
  }
});
