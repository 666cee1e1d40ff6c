import { JSDOM } from 'jsdom';
import { beforeAll, expect, test, vi } from 'vitest';
import { chatScene, type OpenChat } from '../../../src/assistant/chat/testing/chatScene.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import { words, wordsAndCalls } from '../../../supabase/functions/_shared/testing/modelPeer.ts';
import { type Person, signUp } from '../../../supabase/tests/people.ts';
import { hire } from './company.ts';
import { fillCompany } from './fillCompany.ts';
import { readRequest } from './readRequest.ts';
import type { Company, Story } from './story.ts';
import { readSnapshot, stillWanted, type WrittenRows, writtenRows } from './writtenRows.ts';

vi.mock('../../../src/core/files/downloadBlob.ts', async (original) => ({
  ...(await original()),
  downloadBlob: vi.fn(),
  blobToDataUrl: async () => 'data:,',
}));

const scene = await chatScene();
// Documents are written by what a browser has.
vi.stubGlobal('DOMParser', new JSDOM().window.DOMParser);

const COMPANIES = Object.values(import.meta.glob<Record<string, Company>>('./companies/*.ts', { eager: true })).flatMap(
  (module) => Object.values(module),
);

// One page for all: a new one for each request would cost more than the request.
let page: Awaited<ReturnType<typeof scene.device.openTab>>;
let people: Record<string, Person>;
beforeAll(async () => {
  people = await signUp(scene.server, ...new Set(COMPANIES.flatMap(({ staff }) => staff)));
  page = await scene.device.openTab();
});

/** Whoever was right says the same again, and whoever was wrong, too. */
const MOST_ASKED = 3;

/** A chat in which nobody has said anything yet. */
async function beginConversation(staff: readonly string[]): Promise<OpenChat> {
  await scene.restock();
  const chat = await scene.openChat({}, page);
  // The page still shows the conversation before.
  chat.session.thread.update(() => []);
  const known = staff.map((name) => ({ id: people[name].id, name, label: name.replace(/^(\S)\S* (\S+)$/, '$2 $1.') }));
  Object.assign(chat.session, {
    assigneeCandidates: [
      { id: scene.userId, name: 'Анна Крылова', label: 'Крылова А.' },
      ...chat.session.assigneeCandidates,
      ...known,
    ],
  });
  return chat;
}

/** Plays the next request of a conversation, and confirms what the assistant proposes. */
async function play(chat: OpenChat, [said, answer, wanted = {}]: Story) {
  scene.model.replies.length = 0;
  for (let round = 0; round < MOST_ASKED; round += 1) {
    scene.model.replies.push((response) => {
      const { numbered } = readRequest(scene.model.received.at(-1)?.body.toString() ?? '{}');
      const reply =
        typeof answer === 'string'
          ? words(answer)
          : wordsAndCalls(null, ...answer.map(([tool, fields]) => [tool, numbered(fields)] as [string, unknown]));
      reply(response);
    });
  }
  const before = await readSnapshot(scene.rows);
  await chat.send(said);
  const unseen = writtenRows(before, await readSnapshot(scene.rows));
  const cards = chat.waiting().length;
  const isDoubted = chat.waiting().some(({ shown_first }) => shown_first);
  // What is refused goes on waiting.
  const answered = new Set<string>();
  for (let next = chat.waiting()[0]; next; next = chat.waiting().filter(({ id }) => !answered.has(id))[0]) {
    answered.add(next.id);
    await chat.answer(true, [next]);
  }
  const written = writtenRows(before, await readSnapshot(scene.rows));
  const wishes = stillWanted(wanted, before);
  const isRight = isOnly(written, wishes) && Object.keys(wishes).every((key) => Object.hasOwn(written, key));
  // Whoever reads a wrong card refuses it, and the conversation goes on from there.
  if (!isRight) for (const id of answered) chat.session.thread.patchAction(id, { status: 'rejected' });
  return {
    isRight,
    isWrongUnseen: !isOnly(unseen, wishes),
    isDoubted,
    told: `${said}\n  cards ${cards}, wrote ${JSON.stringify(written)}\n  read ${JSON.stringify(chat.transcript().split(said).at(-1)?.slice(0, 500))}`,
  };
}

/** A new record may hold more than was asked for, but nobody else's name, no other day and no other amount. */
function isAsWanted(key: string, row: WrittenRows[string], wish: WrittenRows[string]): boolean {
  if (!key.startsWith('+') || !row || !wish) return isSameValue(row, wish);
  return ['due', 'people', ...Object.keys(wish)].every((field) => isSameValue(row[field], wish[field]));
}

const isOnly = (written: WrittenRows, wanted: WrittenRows): boolean =>
  Object.entries(written).every(([key, row]) => Object.hasOwn(wanted, key) && isAsWanted(key, row, wanted[key]));

test.each([
  ['right answers', 'right'],
  ['slips of a weak model', 'slips'],
] as const)('%s', { timeout: 900_000 }, async (what, kind) => {
  const outcomes: Awaited<ReturnType<typeof play>>[] = [];
  for (const company of COMPANIES) {
    await hire(
      scene,
      company.staff.map((name) => people[name]),
    );
    // All of them together ask more than one account may in an hour.
    await scene.rows('delete from account_uses');
    const chat = await beginConversation(company.staff);
    for (const [place, story] of company[kind].entries()) {
      if (place === 0 || !company.goesOn) await fillCompany(scene, company, people);
      outcomes.push(await play(chat, story));
    }
  }
  const wrong = outcomes.filter(({ isWrongUnseen }) => isWrongUnseen);
  const missed = outcomes.filter(({ isRight }) => !isRight);
  const doubted = outcomes.filter(({ isDoubted }) => isDoubted);
  console.info(
    `${what}: ${outcomes.length - missed.length} of ${outcomes.length} end right, ${doubted.length} were doubted, ${wrong.length} store something wrong that nobody has seen`,
  );
  console.info(missed.map(({ told, isWrongUnseen }) => `${isWrongUnseen ? 'UNSEEN ' : ''}${told}`).join('\n'));
  if (kind === 'right') {
    expect(wrong.map(({ told }) => told)).toEqual([]);
    expect(1 - missed.length / outcomes.length).toBeGreaterThanOrEqual(0.95);
  }
});
