import { randomUUID } from 'node:crypto';
import { JSDOM } from 'jsdom';
import { beforeAll, expect, test, vi } from 'vitest';
import { chatScene } from '../../../src/assistant/chat/testing/chatScene.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { type Person, signUp } from '../../../supabase/tests/people.ts';
import { hire } from './company.ts';
import { fillSpace } from './fillSpace.ts';
import { readSeen } from './playedModel.ts';
import type { RequestCase } from './requestCase.ts';
import type { Place } from './space.ts';
import { readSnapshot, stillWanted, type WrittenRows, writtenRows } from './writtenRows.ts';

vi.mock('../../../src/core/files/downloadBlob.ts', async (original) => ({
  ...(await original()),
  downloadBlob: vi.fn(),
  blobToDataUrl: async () => 'data:,',
}));

const scene = await chatScene();
// Documents are written by what a browser has.
vi.stubGlobal('DOMParser', new JSDOM().window.DOMParser);

const PLACES = Object.values(import.meta.glob<Record<string, Place>>('./places/*.ts', { eager: true }))
  .flatMap((module) => Object.values(module))
  .map(({ space, requests, slips }) => ({
    staff: space.staff,
    fill: (people: Record<string, Person>) => fillSpace(scene, space, people),
    requests,
    slips,
  }));

// One page for all: a new one for each request would cost more than the request.
let page: Awaited<ReturnType<typeof scene.device.openTab>>;
let people: Record<string, Person>;
beforeAll(async () => {
  people = await signUp(scene.server, ...PLACES.flatMap(({ staff }) => staff));
  page = await scene.device.openTab();
});

/** Plays one conversation, and confirms what the assistant proposes. */
async function play({ said, answers, rows: wishes = {} }: RequestCase, names: readonly string[], isWeak: boolean) {
  // A model that nobody knows yet: one that is often wrong would have to ask first.
  vi.stubEnv('ASSISTANT_MODEL', randomUUID());
  const chat = await scene.openChat({}, page);
  // The page still shows the conversation before.
  chat.session.thread.update(() => []);
  const staff = names.map((name) => ({ id: people[name].id, name, label: shortName(name) }));
  Object.assign(chat.session, {
    assigneeCandidates: [
      { id: scene.userId, name: 'Анна Крылова', label: 'Крылова А.' },
      ...chat.session.assigneeCandidates,
      ...staff,
    ],
  });
  const rounds = [answers].flat();
  let given = 0;
  for (let round = 0; round < 24; round += 1) {
    scene.model.replies.push((response) => {
      const seen = readSeen(scene.model.received.at(-1)?.body.toString() ?? '{}');
      // Whoever was right says the same again.
      if (isWeak || !seen.isRefused) given += 1;
      rounds[Math.min(given, rounds.length) - 1](seen)(response);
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
  return {
    unasked,
    rows: writtenRows(before, await readSnapshot(scene.rows)),
    wanted: stillWanted(wishes, before),
    read: chat.transcript(),
  };
}

const shortName = (name: string) => name.replace(/^(\S)\S* (\S+)$/, '$2 $1.');

/** A new record may hold more than was asked for, but nobody else's name, no other day and no other amount. */
function isAsWanted(key: string, row: WrittenRows[string], wish: WrittenRows[string]): boolean {
  if (!key.startsWith('+') || !row || !wish) return isSameValue(row, wish);
  return ['due', 'people', ...Object.keys(wish)].every((field) => isSameValue(row[field], wish[field]));
}

const onlyWanted = (written: WrittenRows, wanted: WrittenRows): boolean =>
  Object.entries(written).every(([key, row]) => Object.hasOwn(wanted, key) && isAsWanted(key, row, wanted[key]));

interface Outcome {
  told: string;
  isRight: boolean;
  /** Something that nobody wanted was written without a question. */
  isWrong: boolean;
}

async function outcomeOf(story: RequestCase, staff: readonly string[], isWeak: boolean): Promise<Outcome> {
  const { unasked, rows, wanted, read } = await play(story, staff, isWeak);
  const { reads, readsNot } = story;
  const isRead = (!reads || reads.test(read)) && !readsNot?.test(read);
  const isWhole = onlyWanted(rows, wanted) && Object.keys(wanted).every((key) => Object.hasOwn(rows, key));
  return {
    told: `${[story.said].flat().join(' / ')}\n  wrote ${JSON.stringify(rows)}\n  read ${JSON.stringify(read.slice(-300))}`,
    isRight: isWhole && isRead,
    // What is corrected in the next message was written first.
    isWrong: !isWhole && !onlyWanted(unasked, wanted),
  };
}

test.each([
  ['everyday requests', 'requests', 0.95],
  ['slips of a weaker model', 'slips', 0.9],
] as const)('%s end as people wanted', { timeout: 900_000 }, async (_what, kind, aim) => {
  const outcomes: Outcome[] = [];
  for (const { staff, fill, ...stories } of PLACES) {
    const members = staff.map((name) => people[name]);
    await hire(scene, members);
    // All of them together ask more than one account may in an hour.
    await scene.rows('delete from account_uses');
    for (const story of stories[kind]) {
      await scene.restock();
      await fill(people);
      scene.model.replies.length = 0;
      outcomes.push(await outcomeOf(story, staff, kind === 'slips'));
    }
  }
  const missed = outcomes.filter(({ isRight }) => !isRight).map(({ told }) => told);
  console.info(`${outcomes.length - missed.length} of ${outcomes.length}\n${missed.join('\n')}`);
  expect(outcomes.filter(({ isWrong }) => isWrong).map(({ told }) => told)).toEqual([]);
  expect(1 - missed.length / outcomes.length, missed.join('\n')).toBeGreaterThanOrEqual(aim);
});
