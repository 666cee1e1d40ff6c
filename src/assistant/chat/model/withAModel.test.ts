/*
 * Plays whole conversations with a scripted model in many made-up workspaces, and compares the
 * rows they write with the rows each story wants. `play` sends the messages and confirms the
 * proposals, `outcomeOf` judges the difference between snapshots, and the test at the end counts
 * the outcomes. A share of stories may miss their aim, but none may write something unwanted
 * without asking. The stories run one after another, since they share one scene, one page and one
 * set of people.
 */
import { beforeAll, expect, test } from 'vitest';
import { type Person, signUp } from '../../../../supabase/tests/people.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import { chatScene } from '../testing/chatScene.ts';
import { COLLEAGUES, fillCompany, hire } from './company.ts';
import { MONEY_REQUESTS, OTHER_REQUESTS, STOCK_REQUESTS, TASK_REQUESTS } from './everydayRequests.ts';
import { fillSpace } from './fillSpace.ts';
import { OTHER_SLIPS, OTHER_WORDS } from './otherWords.ts';
import { ATELIER } from './places/atelier.ts';
import { BAKERY } from './places/bakery.ts';
import { BOAT_RENTAL } from './places/boatRental.ts';
import { BOOK_SHOP } from './places/bookShop.ts';
import { CAR_WORKSHOP } from './places/carWorkshop.ts';
import { CHEESE_DAIRY } from './places/cheeseDairy.ts';
import { CLEANERS } from './places/cleaners.ts';
import { DANCE_SCHOOL } from './places/danceSchool.ts';
import { DENTIST } from './places/dentist.ts';
import { FAMILY } from './places/family.ts';
import { FARM } from './places/farm.ts';
import { FITNESS_CLUB } from './places/fitnessClub.ts';
import { FLOWER_SHOP } from './places/flowerShop.ts';
import { FRAMING_WORKSHOP } from './places/framingWorkshop.ts';
import { GARDEN_SOCIETY } from './places/gardenSociety.ts';
import { HAIR_SALON } from './places/hairSalon.ts';
import { HOSTEL } from './places/hostel.ts';
import { PET_SHOP } from './places/petShop.ts';
import { POTTERY } from './places/pottery.ts';
import { PRINT_SHOP } from './places/printShop.ts';
import { SCHOOL_KITCHEN } from './places/schoolKitchen.ts';
import { SKI_BASE } from './places/skiBase.ts';
import { THEATRE } from './places/theatre.ts';
import { VET_CLINIC } from './places/vetClinic.ts';
import { readSeen } from './playedModel.ts';
import type { RequestCase } from './requestCase.ts';
import { SLIPS } from './weakSlips.ts';
import { readSnapshot, type WrittenRows, writtenRows } from './writtenRows.ts';

const scene = await chatScene();

const PLACES = [
  {
    staff: COLLEAGUES,
    // Called before every story, so each one starts from the same stock of records.
    fill: (people: Record<string, Person>) => fillCompany(scene, people),
    requests: [...TASK_REQUESTS, ...STOCK_REQUESTS, ...MONEY_REQUESTS, ...OTHER_REQUESTS, ...OTHER_WORDS],
    slips: [...SLIPS, ...OTHER_SLIPS],
  },
  ...[
    BAKERY,
    PRINT_SHOP,
    SKI_BASE,
    CLEANERS,
    PET_SHOP,
    CAR_WORKSHOP,
    SCHOOL_KITCHEN,
    FAMILY,
    FLOWER_SHOP,
    HOSTEL,
    DANCE_SCHOOL,
    VET_CLINIC,
    BOAT_RENTAL,
    FARM,
    BOOK_SHOP,
    ATELIER,
    HAIR_SALON,
    GARDEN_SOCIETY,
    THEATRE,
    POTTERY,
    DENTIST,
    CHEESE_DAIRY,
    FITNESS_CLUB,
    FRAMING_WORKSHOP,
  ].map(({ space, requests, slips }) => ({
    staff: space.staff,
    fill: (people: Record<string, Person>) => fillSpace(scene, space, people),
    requests,
    slips,
  })),
];

// One page for all: a new one for each request would cost more than the request.
let page: Awaited<ReturnType<typeof scene.device.openTab>>;
let people: Record<string, Person>;
// Everyone from all the places signs up once, in a single map by name; `play` and the test look
// the staff up there.
beforeAll(async () => {
  people = await signUp(scene.server, ...PLACES.flatMap(({ staff }) => staff));
  page = await scene.device.openTab();
});

/** Plays one conversation, and confirms what the assistant proposes. */
async function play({ said, answers }: RequestCase, names: readonly string[]) {
  const chat = await scene.openChat({}, page);
  // The page still shows the conversation before.
  chat.session.thread.update(() => []);
  // The session is given the staff by hand, so that names in a request can be matched to the ids
  // that `signUp` returned.
  const staff = names.map((name) => ({ id: people[name].id, name, label: shortName(name) }));
  Object.assign(chat.session, {
    assigneeCandidates: [
      { id: scene.userId, name: 'Анна Крылова', label: 'Крылова А.' },
      ...chat.session.assigneeCandidates,
      ...staff,
    ],
  });
  // A story gives one answer or one for each round. The last one repeats: with two answers, rounds
  // 0 and 1 take their own, and rounds 2 to 11 take the second.
  const rounds = [answers].flat();
  for (let round = 0; round < 12; round += 1) {
    const played = rounds[Math.min(round, rounds.length - 1)];
    scene.model.replies.push((response) => {
      // Read when the reply is due, not when it is queued, so the played model answers the request
      // that has just come in.
      const body = scene.model.received.at(-1)?.body.toString() ?? '{}';
      played(readSeen(body))(response);
    });
  }
  const before = await readSnapshot(scene.rows);
  for (const text of [said].flat()) await chat.send(text);
  // Taken before anything is confirmed: what differs here was written without a question.
  const unasked = writtenRows(before, await readSnapshot(scene.rows));
  // What is refused goes on waiting.
  const answered = new Set<string>();
  // The waiting list is read again after each answer, because a confirmation may bring new
  // proposals. The ids already answered are skipped, or a refused one would keep this loop going
  // forever.
  for (let next = chat.waiting()[0]; next; next = chat.waiting().filter(({ id }) => !answered.has(id))[0]) {
    answered.add(next.id);
    await chat.answer(true, [next]);
  }
  return { unasked, rows: writtenRows(before, await readSnapshot(scene.rows)), read: chat.transcript() };
}

/**
 * «Анна Крылова» becomes «Крылова А.»; a name that isn't two words stays as it is.
 */
const shortName = (name: string) => name.replace(/^(\S)\S* (\S+)$/, '$2 $1.');

/** A new record may hold more than was asked for, but nobody else's name, no other day and no other amount. */
function isAsWanted(key: string, row: WrittenRows[string], wish: WrittenRows[string]): boolean {
  // Only keys with a plus stand for new records; any other row has to match the wish exactly.
  if (!key.startsWith('+') || !row || !wish) return isSameValue(row, wish);
  // `due` and `people` are compared even where the wish leaves them out, so a day or a person that
  // nobody asked for counts as a mistake.
  return ['due', 'people', ...Object.keys(wish)].every((field) => isSameValue(row[field], wish[field]));
}

/**
 * Passes when nothing was written at all; whether everything wanted is there is checked separately
 * in `outcomeOf`.
 */
const onlyWanted = (written: WrittenRows, wanted: WrittenRows): boolean =>
  Object.entries(written).every(([key, row]) => Object.hasOwn(wanted, key) && isAsWanted(key, row, wanted[key]));

interface Outcome {
  told: string;
  isRight: boolean;
  /** Something that nobody wanted was written without a question. */
  isWrong: boolean;
}

async function outcomeOf(story: RequestCase, staff: readonly string[]): Promise<Outcome> {
  const { unasked, rows, read } = await play(story, staff);
  const { rows: wanted = {}, reads, readsNot } = story;
  const isRead = (!reads || reads.test(read)) && !readsNot?.test(read);
  // Both directions are needed: no row beyond the wanted ones, and no wanted one absent.
  const isWhole = onlyWanted(rows, wanted) && Object.keys(wanted).every((key) => Object.hasOwn(rows, key));
  return {
    told: `${[story.said].flat().join(' / ')}\n  wrote ${JSON.stringify(rows)}\n  read ${JSON.stringify(read.slice(-300))}`,
    isRight: isWhole && isRead,
    isWrong: !onlyWanted(unasked, wanted),
  };
}

// The last number is the share of stories that must end right.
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
      // Each story queues twelve replies and seldom uses them all; the rest would otherwise answer
      // the next story.
      scene.model.replies.length = 0;
      outcomes.push(await outcomeOf(story, staff));
    }
  }
  const missed = outcomes.filter(({ isRight }) => !isRight).map(({ told }) => told);
  console.info(`${outcomes.length - missed.length} of ${outcomes.length}\n${missed.join('\n')}`);
  // Checked first and without tolerance: a single unasked, unwanted write fails the test, whatever
  // the share.
  expect(outcomes.filter(({ isWrong }) => isWrong).map(({ told }) => told)).toEqual([]);
  // With 100 stories and an aim of 0.95, five may miss and a sixth fails the test.
  expect(1 - missed.length / outcomes.length, missed.join('\n')).toBeGreaterThanOrEqual(aim);
});
