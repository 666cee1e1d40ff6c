import { beforeAll, beforeEach, expect, test } from 'vitest';
import { type Person, signUp } from '../../../../supabase/tests/people.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { chatScene } from '../testing/chatScene.ts';
import { COLLEAGUES, fillCompany, hire } from './company.ts';
import { MONEY_REQUESTS, OTHER_REQUESTS, STOCK_REQUESTS, TASK_REQUESTS } from './everydayRequests.ts';
import { OTHER_SLIPS, OTHER_WORDS } from './otherWords.ts';
import { readSeen } from './playedModel.ts';
import type { RequestCase } from './requestCase.ts';
import { SLIPS } from './weakSlips.ts';
import { readSnapshot, type WrittenRows, writtenRows } from './writtenRows.ts';

const scene = await chatScene();
let colleagues: Record<string, Person>;
beforeAll(async () => {
  colleagues = await signUp(scene.server, ...COLLEAGUES);
  await hire(scene, colleagues);
});
beforeEach(() => fillCompany(scene, colleagues));

/** Plays one conversation, and confirms what the assistant proposes. */
async function play({ said, answers }: RequestCase) {
  const chat = await scene.openChat();
  const staff = [...COLLEAGUES].map((name) => ({ id: colleagues[name].id, name, label: shortName(name) }));
  Object.assign(chat.session, {
    assigneeCandidates: [
      { id: scene.userId, name: 'Анна Крылова', label: 'Крылова А.' },
      ...chat.session.assigneeCandidates,
      ...staff,
    ],
  });
  const rounds = [answers].flat();
  for (let round = 0; round < 12; round += 1) {
    const played = rounds[Math.min(round, rounds.length - 1)];
    scene.model.replies.push((response) => {
      const body = scene.model.received.at(-1)?.body.toString() ?? '{}';
      played(readSeen(body))(response);
    });
  }
  const before = await readSnapshot(scene.rows);
  for (const text of [said].flat()) await chat.send(text);
  const unasked = writtenRows(before, await readSnapshot(scene.rows));
  // What is refused goes on waiting.
  const answered = new Set<string>();
  for (let next = chat.waiting()[0]; next; next = chat.waiting().filter(({ id }) => !answered.has(id))[0]) {
    answered.add(next.id);
    await chat.answer(true, [next]);
  }
  return { unasked, rows: writtenRows(before, await readSnapshot(scene.rows)), read: chat.transcript() };
}

const shortName = (name: string) => name.replace(/^(\S)\S* (\S+)$/, '$2 $1.');

/** A new record may hold more than was asked for, but nobody else's name, no other day and no other amount. */
function isAsWanted(key: string, row: WrittenRows[string], wish: WrittenRows[string]): boolean {
  if (!key.startsWith('+') || !row || !wish) return isSameValue(row, wish);
  return ['due', 'people', ...Object.keys(wish)].every((field) => isSameValue(row[field], wish[field]));
}

const onlyWanted = (written: WrittenRows, wanted: WrittenRows): boolean =>
  Object.entries(written).every(([key, row]) => Object.hasOwn(wanted, key) && isAsWanted(key, row, wanted[key]));

const requests = [...TASK_REQUESTS, ...STOCK_REQUESTS, ...MONEY_REQUESTS, ...OTHER_REQUESTS, ...OTHER_WORDS];

test.each([
  ['everyday requests', requests, 0.95],
  ['slips of a weaker model', [...SLIPS, ...OTHER_SLIPS], 0.9],
])('%s end as the person wanted, and nothing wrong is written', { timeout: 900_000 }, async (_what, cases, aim) => {
  const missed: string[] = [];
  const wrong: string[] = [];
  for (const story of cases) {
    await scene.restock();
    await fillCompany(scene, colleagues);
    scene.model.replies.length = 0;
    const { unasked, rows, read } = await play(story);
    const wanted = story.rows ?? {};
    const told = `${[story.said].flat().join(' / ')}\n  wrote ${JSON.stringify(rows)}\n  read ${JSON.stringify(read.slice(-300))}`;
    const isRead = (!story.reads || story.reads.test(read)) && !story.readsNot?.test(read);
    const isWhole = onlyWanted(rows, wanted) && Object.keys(wanted).every((key) => Object.hasOwn(rows, key));
    if (!isWhole || !isRead) missed.push(told);
    if (!onlyWanted(unasked, wanted)) wrong.push(told);
  }
  console.info(
    `${cases.length - missed.length} of ${cases.length}; wrong writes: ${wrong.length}\n${missed.join('\n')}\n\nWRONG\n${wrong.join('\n')}`,
  );
  expect(wrong).toEqual([]);
  expect(1 - missed.length / cases.length, missed.join('\n')).toBeGreaterThanOrEqual(aim);
});
