/*
 * Keeps a user's short personal notes as rows of `memory_events`. Both executors match on
 * `ownNotes`, which holds them to one workspace, one user and one event type. Forgetting just sets
 * `is_archived`, so the row stays.
 */
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { holdsSecret } from '../../engine/parser/rememberFact.ts';
import type { ActionRun, Executor } from './actionRun.ts';

const NOTE_MAX_LENGTH = 1000;

const ownNotes = ({ workspaceId, userId }: ActionRun) => ({
  workspace_id: workspaceId,
  user_id: userId,
  event_type: 'doroz_fact',
});

export const rememberFact: Executor = async (run) => {
  const title = trimText(run.payload.title);
  if (!title || title.length > NOTE_MAX_LENGTH || holdsSecret(title)) {
    throw new Error('Запишите короткую заметку без паролей и секретов.');
  }
  const note = { ...ownNotes(run), title, is_archived: false };
  // Remembering the same words twice returns the id of the first note. An archived one doesn't
  // match, so a forgotten note can be stored anew.
  const [known] = await answerOf(supabase.from('memory_events').select('id').match(note).limit(1));
  if (known) return { id: known.id };

  const { data } = await supabase.from('memory_events').insert(note).select('id').single();
  if (!data) throw new Error('Заметка не сохранилась. Попробуйте ещё раз при подключении к сети.');
  return { id: data.id };
};

export const forgetFact: Executor = async (run) => {
  const note = { ...ownNotes(run), id: trimText(run.payload.id) };
  const { data } = await supabase.from('memory_events').update({ is_archived: true }).match(note).select('id');
  // An empty result means that no row of this user matched the id.
  if (!data?.length) throw new Error('Личная заметка не найдена или не удалена.');
  return { id: note.id };
};
