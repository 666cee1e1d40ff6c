/*
 * Checks the texts a notice shows: the short form of a person's name, and the translation of
 * stored Russian texts with people's own words left alone.
 */
import { expect, test, vi } from 'vitest';
import { loadEnglishTexts } from '../../core/i18n/englishTexts.ts';
import type { Notice } from './inboxRows.ts';
import { noticeTexts } from './noticeTexts.ts';

// Columns are type, stored title, stored body and expected body. The name is shortened at the
// start or after a middle dot; within a sentence, as in the third row, it stays. The last row is a
// chat message, whose body is left alone even though it starts with the name.
test.each([
  ['assignment_accepted', 'Задача принята', 'Анна Крылова: «Собрать щиток»', 'Крылова А.: «Собрать щиток»'],
  ['inventory_created', 'Приход', 'Цемент, 3 кг · Анна Крылова', 'Цемент, 3 кг · Крылова А.'],
  ['task_assigned', 'Новая задача', 'Пропуск для Анна Крылова', 'Пропуск для Анна Крылова'],
  ['direct_message', 'Анна Крылова', 'Анна Крылова: так в паспорте', 'Анна Крылова: так в паспорте'],
])('a notice (%s, %s) names a person as all screens do: %s', (type, title, body, shown) => {
  const texts = noticeTexts({ type, title, body } as Notice, { full_name: 'Анна Крылова' });
  // Of these titles just the chat's contains the name, so replace leaves the others as they are.
  expect(texts).toEqual({ title: title.replace('Анна Крылова', 'Крылова А.'), body: shown });
});

test('an English reader gets our words in English, and what people wrote as they wrote it', async () => {
  await loadEnglishTexts();
  vi.stubGlobal('window', new EventTarget());
  // Answers 'en' for whatever key is asked, which makes English the chosen language.
  vi.stubGlobal('localStorage', { getItem: () => 'en' });
  // Without an actor no name is shortened. The values come as title, then body.
  const textsOf = (type: string, title: string, body: string) =>
    Object.values(noticeTexts({ type, title, body } as Notice));
  const shown = [
    textsOf('task_assigned', 'Новая задача', 'Отчёт'),
    textsOf('team_application', 'Заявка в пространство', 'Белова И. хочет вступить в «Стройка»'),
    textsOf('team_invite', 'Приглашение в пространство', '«Семья» ждёт вашего ответа'),
    textsOf(
      'task',
      'Исполнитель не справился',
      '«Забор» завершена, но справились не все. Причина: «Дождь» (Борис). Ресурсы обновлены: 2 × Краска · Выдача.',
    ),
    textsOf('direct_message', 'Склад', 'Фото'),
    textsOf('direct_message', 'Крылова А.', 'Пропущенный звонок'),
  ];
  // Restored before the comparison, so that a failed expectation does not leave the stubs behind.
  vi.unstubAllGlobals();
  expect(shown).toEqual([
    ['New task', 'Отчёт'],
    ['Request to join a workspace', 'Белова И. would like to join “Стройка”'],
    ['Invitation to a workspace', '“Семья” is waiting for your answer'],
    [
      'An assignee could not do it',
      '“Забор” is finished, but not everyone managed it. Reason: «Дождь» (Борис). Resources updated: 2 × Краска · Выдача.',
    ],
    ['Склад', 'Фото'],
    ['Крылова А.', 'Missed call'],
  ]);
});
