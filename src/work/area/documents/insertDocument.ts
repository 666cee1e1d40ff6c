import { supabase } from '../../../core/backend/client.ts';
import type { WorkspaceDocument } from './documentKinds.ts';

const DUPLICATE_KEY = '23505';

type NewDocument = Pick<
  WorkspaceDocument,
  'id' | 'workspace_id' | 'parent_id' | 'title' | 'format' | 'source_message'
> &
  Partial<WorkspaceDocument>;

/** Adds a row and gives it back. Repeated with the same id after a lost answer, it gives the row that stands there. */
export async function insertDocument(row: NewDocument): Promise<WorkspaceDocument> {
  const added = await supabase.from('documents').insert(row).select('*').single();
  const { data, error } =
    added.error?.code === DUPLICATE_KEY
      ? await supabase.from('documents').select('*').eq('id', row.id).single()
      : added;
  if (error) throw new Error(error.message);
  return data;
}
