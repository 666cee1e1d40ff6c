/*
 * Sets up one server with a played language model, a team with Анна as its owner and her device,
 * and opens chat pages on it whose network a test can break at a chosen request. The records are
 * laid out anew before each test, always under the same ids. Each page owns a Line, and its steps
 * run inside an AsyncLocalStorage context holding that Line, which is how the replaced fetch knows
 * whose request it sees. Because chatScene registers vitest hooks, call it while tests are being
 * collected, not from inside a test.
 */
import { AsyncLocalStorage } from 'node:async_hooks';
import { randomUUID } from 'node:crypto';
import { setMaxListeners } from 'node:events';
import { IDBFactory } from 'fake-indexeddb';
import { afterAll, beforeEach, vi } from 'vitest';
import { serverWithModels } from '../../../../supabase/functions/_shared/testing/serverWithModels.ts';
import { makeTeam, signUp } from '../../../../supabase/tests/people.ts';
import { createLocks, createOfflineDevice } from '../../../core/testing/offlineDevice.ts';
import type { Workspace } from '../../../core/workspace/workspaceContext.ts';
import type { ToastApi } from '../../../ui/toast/useToast.ts';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import type { ActionGateContext } from '../../engine/actions/gate.ts';

/**
 * The literal tuple gives `ids` its exact keys, which Object.fromEntries alone would widen to
 * plain strings. The ids are drawn once when the module loads, so restock deletes and inserts rows
 * under the same ids for each test.
 */
const NAMES = [
  'shelf',
  'cement',
  'cable',
  'till',
  'bank',
  'debt',
  'fence',
  'urgent',
  'issue',
  'folder',
  'contract',
  'fact',
] as const;

/** The records with which every test of a chat scene begins. */
export const ids = Object.fromEntries(NAMES.map((name) => [name, randomUUID()])) as Record<
  (typeof NAMES)[number],
  string
>;

/** What becomes of a page's request; the page that closes never hears of it, nor of any other. */
export type Cut = 'not sent' | 'answer lost' | 'sent twice' | 'page closes before' | 'page closes after';

/**
 * The state of one page's network, shared between the test, which sets `cut`, and the replaced
 * fetch, which counts requests and marks what happened.
 */
interface Line {
  /**
   * Counts over the whole life of the page, not per step: if opening the chat took four requests,
   * the first one of the next send is number five.
   */
  requests: number;
  /**
   * `at` counts from 1 and is compared after the counter has gone up, so it must be greater than
   * the `requests` already made to have an effect.
   */
  cut: { at: number; how: Cut } | null;
  /**
   * Becomes true only when the counter reaches `cut.at`. A cut at request 9 on a page that sends 6
   * leaves it false, so a test can tell that nothing was broken.
   */
  wasCut: boolean;
  /**
   * Once true, nothing here sets it back; going on means opening another page with a Line of its
   * own.
   */
  isClosed: boolean;
  /**
   * Ends the step that is running. onPage puts a new resolver here for each step; until the first
   * one it does nothing.
   */
  onClose(): void;
}

/** Анна's team on a running server with a scripted language model, and a device on which she opens the chat. */
export async function chatScene() {
  // The chat settings and the image settings get the same address, so both kinds of model request
  // arrive at one place.
  const { server, model } = await serverWithModels(({ address }) => ({
    ASSISTANT_API_URL: address,
    ASSISTANT_API_KEY: 'secret',
    ASSISTANT_MODEL: 'small',
    IMAGE_API_URL: address,
    IMAGE_API_KEY: 'secret',
    IMAGE_MODEL: 'small',
  }));
  // Пётр is handed to makeTeam below. Глеб is only signed up, so nothing here makes him a member
  // and he can stand for an outsider.
  const { 'Пётр Соколов': petr, 'Глеб Орлов': gleb } = await signUp(server, 'Пётр Соколов', 'Глеб Орлов');
  const device = await createOfflineDevice(server);
  const { userId, workspaceId: personalId } = await device.signIn('Анна Крылова');
  const teamId = await makeTeam({ id: userId, client: (await device.openTab()).supabase }, petr);
  // The fetch in place at this moment becomes the one that really sends. Setup that swaps fetch
  // itself must come before this call, and the sign-in above is not counted.
  const lineOf = cutRequests();
  afterAll(() => void vi.unstubAllGlobals());

  const rows = async <Row = Record<string, unknown>>(sql: string, ...values: unknown[]) =>
    (await server.database.query<Row>(sql, values)).rows;

  // Column names come from the first record alone. A key that only a later record has is dropped,
  // while a key that a later record lacks becomes null, not the column's default: «Касса» in
  // restock has no section_id and is stored with null. Columns outside the first record keep their
  // defaults. An empty list throws, since there is no first record to read.
  async function insert(table: string, records: object[]): Promise<void> {
    // The record is spread last, so one that brings its own workspace_id lands in that space
    // instead of the team.
    const filled = records.map((record) => ({ workspace_id: teamId, ...record }));
    const columns = Object.keys(filled[0]).join();
    // Casting $1 to text first makes it an ordinary string parameter, so a driver that serialises
    // json parameters by itself does not encode the string a second time.
    await rows(
      `insert into ${table} (${columns}) select ${columns} from json_populate_recordset(null::${table}, $1::text::json)`,
      JSON.stringify(filled),
    );
  }

  // Puts the database, the browser storage and the connection back to the starting point. It
  // empties whole tables, not just the team's rows, so anything a test file inserts there
  // beforehand is gone by its first test.
  async function restock(): Promise<void> {
    const tables =
      'pending_actions chat_messages comments entity_assignees inventory_events tasks assets asset_sections memory_events';
    // Documents refer to one another through parent_id; with the links cleared, no document hangs
    // on another when they are deleted.
    await rows('update documents set parent_id = null');
    // Referring rows go before what they refer to: assignees before tasks, movements before
    // assets, assets before their sections. Keep that order when adding a table.
    for (const table of [...tables.split(' '), 'documents']) await rows(`delete from ${table}`);
    // Undoes what a test did to members' rights. The membership rows themselves stay, so people
    // taken on earlier are still in the team.
    await rows('update team_members set can_edit = true, visible_tabs = null');
    await insert('asset_sections', [{ id: ids.shelf, name: 'Склад' }]);
    await insert('assets', [
      { id: ids.cement, name: 'Цемент М500', quantity: 12, unit: 'шт', section_id: ids.shelf, category: 'material' },
      {
        id: ids.cable,
        name: 'Кабель ВВГ 3*2,5',
        quantity: 100,
        unit: 'м',
        section_id: ids.shelf,
        category: 'material',
      },
      { id: randomUUID(), name: 'Кабель UTP', quantity: 0, unit: 'м', section_id: ids.shelf, category: 'material' },
      { id: ids.till, name: 'Касса', quantity: 10_000, unit: '₽', category: 'Касса' },
      { id: ids.bank, name: 'Расчётный счёт', quantity: 0, unit: '₽', category: 'Касса' },
      { id: ids.debt, name: 'Долг Лесторгу', quantity: 3000, unit: '₽', category: 'Обязательство' },
    ]);
    const issued = {
      asset_id: ids.cement,
      asset_name: 'Цемент М500',
      source_location: 'Склад',
      target_location: 'Лесная',
    };
    // Comes after the assets because asset_id names the cement row inserted above.
    await insert('inventory_events', [{ id: ids.issue, event_type: 'issued', quantity_change: 2, ...issued }]);
    await insert('tasks', [
      { id: ids.fence, title: 'Покрасить забор', priority: 'normal', user_id: userId },
      { id: ids.urgent, title: 'Заменить щиток', priority: 'high', user_id: userId },
    ]);
    await insert('documents', [
      { id: ids.folder, title: 'Договоры', is_folder: true },
      { id: ids.contract, title: 'Скан 1', is_folder: false },
    ]);
    await insert('memory_events', [{ id: ids.fact, user_id: userId, event_type: 'doroz_fact', title: 'Люблю чай' }]);
    // The keys are copied into an array before anything is removed. Removing key 0 shifts key 1
    // into its place, so a loop over live indexes would skip it.
    for (const key of Array.from({ length: localStorage.length }, (_, at) => localStorage.key(at) ?? '')) {
      if (key.startsWith('doroz.')) localStorage.removeItem(key);
    }
    // A new factory starts with no databases, so a page opened from now on finds nothing that an
    // earlier test stored offline.
    globalThis.indexedDB = new IDBFactory();
    device.isOnline = true;
  }
  beforeEach(restock);
  // Every page of this process registers the phone's plugins and its window listeners anew.
  beforeEach(() => void vi.spyOn(console, 'warn').mockReturnValue());
  // Zero means no limit. Node otherwise warns of a possible leak once more than ten listeners of
  // one kind gather on the same target.
  setMaxListeners(0, window);

  /** A page of its own, with the chat open in the team unless the gate names another space. */
  async function openChat(gate: Partial<ActionGateContext> = {}, opened?: Awaited<ReturnType<typeof device.openTab>>) {
    // The tab comes before the imports below. They are dynamic for that reason: static ones would
    // load the chat code before the device exists.
    const tab = opened ?? (await device.openTab());
    const { createChatSession } = await import('../chatSession.ts');
    const { sendChatMessage } = await import('../pipeline/sendChatMessage.ts');
    const { respondToProposal } = await import('../pipeline/respondToProposal.ts');
    const { runAssistantJob } = await import('../jobs/runAssistantJob.ts');
    const { loadChatHistory } = await import('../thread/loadChatHistory.ts');
    const { executeAssistantAction } = await import('../executor/executeAssistantAction.ts');
    const { pendingActionsToConfirm } = await import('../../engine/actions/actionFilters.ts');
    const { bindBookCurrency } = await import('../../../core/money/bookCurrency.ts');
    const jobs = await import('../jobs/jobStore.ts');
    (await import('../../../core/offline/teamGuard.ts')).setTeamWorkspaceIds([teamId]);

    const workspaces = await rows<Workspace>('select * from workspaces where owner_id = $1', userId);
    // Only spaces owned by Анна are searched, and a gate naming another one yields null. `isTeam`
    // follows from the row found, but fields given in `gate` are spread last and win over it. They
    // change what the page believes about its rights, not the rights stored in the database.
    const workspace = workspaces.find(({ id }) => id === (gate.workspaceId ?? teamId)) ?? null;
    const toasts: string[] = [];
    // All kinds of toast end up in one list as bare titles, so a test sees their order but not
    // whether one was an error or a success.
    const show = (title: string) => void toasts.push(title);
    const session = createChatSession({
      userId,
      authorName: 'Анна Крылова',
      workspace,
      workspaces,
      personalWorkspaceId: personalId,
      gate: {
        userId,
        workspaceId: teamId,
        isTeam: workspace?.type === 'team',
        isOwner: true,
        canEdit: true,
        visibleTabs: null,
        ...gate,
      },
      assigneeCandidates: [{ id: petr.id, label: 'Соколов П.', name: 'Пётр Соколов' }],
      briefing: null,
      toast: {
        success: show,
        error: show,
        info: show,
        warning: show,
        action: show,
        toast: show,
        infoUnlessTold: show,
      } satisfies ToastApi,
      isShown: true,
      reloadProfile: async () => {},
    });
    const line: Line = { requests: 0, cut: null, wasCut: false, isClosed: false, onClose: () => {} };
    // Runs a step with this page's Line as its context. The race is needed because requests of a
    // closed page never settle: without the second promise the test would wait forever. A closed
    // step resolves with undefined. Only the newest resolver is kept, so await one step before
    // starting the next on the same page.
    const onPage = (work: () => Promise<unknown>) =>
      Promise.race([lineOf.run(line, work), new Promise<void>((resolve) => Object.assign(line, { onClose: resolve }))]);
    const waiting = () =>
      session.thread.messages.flatMap(({ proposed_actions }) => pendingActionsToConfirm(proposed_actions));

    return {
      ...tab,
      session,
      toasts,
      jobs,
      line,
      waiting,
      keepBooksIn: (currency: string) => bindBookCurrency(teamId, currency),
      transcript: () => session.thread.messages.map(({ content }) => content).join('\n'),
      /** What the screen does when it opens. */
      open: () => onPage(() => loadChatHistory(session).then(() => runAssistantJob(session))),
      send: (text: string) =>
        onPage(async () => {
          session.setState({ input: text });
          await sendChatMessage(session);
          // Waiting for the latest load inside the step keeps it from running on into the test's
          // next check.
          await session.thread.lastLoad;
        }),
      // Without a list, the first proposal waiting at the moment of the call is answered. To
      // answer another, pass it as the first element of an array; further elements are ignored.
      answer: (confirmed: boolean, [proposal] = waiting()) =>
        onPage(() => respondToProposal(session, proposal, confirmed)),
      // Runs an action directly, with no proposal and no model. It does not go through onPage, so
      // called from a test its requests are neither counted nor cut. The result is read from the
      // same object that was handed over and stays null unless the executor writes it there.
      async execute(type: string, payload: Record<string, unknown>, message = '') {
        const action = {
          id: '',
          type,
          payload,
          message,
          status: 'confirmed',
          result: null,
          confidence: 'HIGH',
        } as PendingAction;
        await executeAssistantAction(session, action);
        return action.result;
      },
    };
  }

  return { server, model, device, userId, personalId, teamId, petr, gleb, rows, insert, restock, openChat };
}

type ChatScene = Awaited<ReturnType<typeof chatScene>>;
export type OpenChat = Awaited<ReturnType<ChatScene['openChat']>>;

/** Counts and cuts the requests of each page; those of the server, which runs in this process too, are left alone. */
function cutRequests(): AsyncLocalStorage<Line> {
  // One replaced fetch serves all pages. The store follows a page's work through its awaits, so
  // two pages open at once still keep separate counts.
  const lineOf = new AsyncLocalStorage<Line>();
  const send = globalThis.fetch;
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    const line = lineOf.getStore();
    if (!line) return send(...request);
    // A promise that never settles stops the page's code where it stands: neither its success path
    // nor its error handling runs on.
    if (line.isClosed) return new Promise(() => {});
    line.requests += 1;
    const how = line.cut?.at === line.requests ? line.cut.how : null;
    // The check repeats when the answer arrives. If request 3 is still under way when request 4
    // closes the page, the answer to request 3 is withheld too.
    if (!how) return send(...request).then((answer) => (line.isClosed ? new Promise(() => {}) : answer));

    line.wasCut = true;
    line.isClosed = how.startsWith('page closes');
    // The remaining kinds reach the server before anything else happens. With a cut of 'answer
    // lost' at 2, request 1 passes, request 2 is carried out by the server, and the page then gets
    // an error as if it had failed.
    if (how !== 'not sent' && how !== 'page closes before') await send(...request);
    // The server handles the request twice, one after the other, and the page sees only the second
    // answer.
    if (how === 'sent twice') return send(...request);
    // This is the error type and message with which Chromium's fetch reports a network failure, so
    // the page meets a lost connection, not an HTTP error status.
    if (!line.isClosed) throw new TypeError('Failed to fetch');
    // A closed page gives its locks back, and takes no more.
    const locks = createLocks();
    // The check is made at the time of each request for a lock. Leftover work of the closed page
    // still carries its Line and waits forever, while another page gets a lock from the fresh set,
    // even if the closed one held that name.
    const take: typeof locks.request = (...wish) =>
      lineOf.getStore()?.isClosed ? new Promise(() => {}) : locks.request(...wish);
    Object.assign(navigator, { locks: { request: take } });
    // Lets the waiting onPage step finish, so the test can go on to open the next page.
    line.onClose();
    return new Promise(() => {});
  });
  return lineOf;
}
