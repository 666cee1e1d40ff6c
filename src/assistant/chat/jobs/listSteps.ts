import { isNetworkFailure } from '../../../core/errors/networkFailure.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { readLiveStock } from '../../../core/warehouse/assistantWarehouse.ts';
import { stockSections } from '../../../core/warehouse/stockSections.ts';
import { type ChatSession, replyMode } from '../chatSession.ts';
import { partlyDoneText } from '../executor/runBatch.ts';
import { setMessageText } from '../thread/messageEdits.ts';
import { newMessage, storeMessage } from '../thread/storeMessage.ts';
import { type AssistantJob, type JobChunk, jobHasWork } from './jobStore.ts';
import { leaveOutKnown } from './leaveOutKnown.ts';
import { missingShelves, ontoSaidShelf } from './listShelves.ts';

/**
 * The lines of an attached list stand alone: one that is refused holds up no other. Each writes its item under an id of
 * its own, so a line that was cut off is simply done again, after a reload as well.
 */
export const isListJob = ({ chunks, kind, actionId }: AssistantJob): boolean =>
  kind === 'batch' && !actionId && chunks.every((chunk) => chunk.type === 'CREATE_ASSET_DRAFT' && !chunk.actionId);

type RunLine = (chunk: JobChunk) => Promise<{ ok: boolean; error?: string }>;

/** Works off one line, and gives what the job knows then. One message tells how far the list is. */
export async function runListLine(
  session: ChatSession,
  job: AssistantJob,
  run: RunLine,
  describeFailure: (failure: unknown) => string,
): Promise<Partial<AssistantJob>> {
  const attempt = (chunk: JobChunk) =>
    run(chunk).catch((failure) => {
      if (isNetworkFailure(failure)) throw failure;
      return { ok: false, error: describeFailure(failure) };
    });
  await beginProgress(session, job);
  if (!job.known && job.cursor === 0) {
    const stock = await readLiveStock(job.workspaceId);
    const { chunks, known } = leaveOutKnown(job.chunks, stock);
    const shelves = stockSections(stock.sections, stock.assets);
    const compared = { known, chunks: ontoSaidShelf(chunks, job.originText, shelves) };
    // Without its shelf a line is refused, and says why.
    for (const name of missingShelves(compared.chunks, stock.sections)) {
      await attempt({ type: 'CREATE_ASSET_SECTION_DRAFT', payload: { name } });
    }
    await tellProgress(session, { ...job, ...compared });
    return compared;
  }
  const chunk = job.chunks[job.cursor];
  const { ok, error = '' } = await attempt(chunk);
  const refused = ok ? job.refused : [...(job.refused ?? []), { name: trimText(chunk.payload.name), reason: error }];
  const next = { ...job, cursor: job.cursor + 1, refused };
  await tellProgress(session, next);
  return next;
}

const LINES_BETWEEN_WRITES = 20;

async function tellProgress({ thread }: ChatSession, job: AssistantJob): Promise<void> {
  const text = jobHasWork(job) ? progressText(job) : endingText(job);
  const isDue = !jobHasWork(job) || job.cursor % LINES_BETWEEN_WRITES === 0;
  if (isDue) await setMessageText(thread, job.id, text);
  else thread.patch(job.id, () => ({ content: text }));
}

/** One message for the whole list, under the job's own id: the page behind a reload goes on with it. */
async function beginProgress(session: ChatSession, job: AssistantJob): Promise<void> {
  const { thread } = session;
  await thread.lastLoad;
  if (thread.find(job.id)) return;
  thread.append(
    newMessage(thread, { id: job.id, role: 'assistant', content: progressText(job), mode: replyMode(session) }),
  );
  await storeMessage(thread, job.id);
}

const progressText = ({ cursor, chunks }: AssistantJob): string =>
  tx('Добавляю позиции: {done} из {total}…', { done: cursor, total: chunks.length });

const NAMES_SHOWN = 10;

const endingText = (job: AssistantJob): string =>
  [job.chunks.length > 0 && addedText(job), job.known?.length && knownText(job.known)].filter(Boolean).join('\n');

function knownText(known: readonly string[]): string {
  const names = known.slice(0, NAMES_SHOWN).map((name) => `«${name}»`);
  const rest = known.length - names.length;
  const list = [names.join(', '), rest > 0 && tx('и ещё {n}', { n: rest })].filter(Boolean).join(' ');
  return tx('Уже есть на складе, остатки не изменены: {list}.', { list });
}

function addedText({ chunks, refused = [] }: AssistantJob): string {
  const succeeded = chunks.length - refused.length;
  const reasons = refused.slice(0, NAMES_SHOWN).map(({ name, reason }) => `«${name}»: ${reason}`);
  if (refused.length > 0) return [`${partlyDoneText({ succeeded, failed: refused.length })}.`, ...reasons].join('\n');
  const names = chunks.slice(0, NAMES_SHOWN).map(({ payload }) => trimText(payload.name));
  const rest = chunks.length - names.length;
  const list = [names.join(', '), rest > 0 && tx('и ещё {n}', { n: rest })].filter(Boolean).join(' ');
  return tx('Готово: добавлено позиций {n}: {list}.', { n: succeeded, list });
}
