/*
 * Answers a question about the workspace by reading the payload into a query and running it in the
 * workspace's own book currency. People are passed as a function, so they are read when asked for.
 */
import { supabase } from '../../../core/backend/client.ts';
import { booksOf } from '../../../core/money/bookCurrency.ts';
import { runWorkspaceQuery } from '../../engine/actions/runQuery.ts';
import { readWorkspaceQuery } from '../../engine/actions/workspaceQuery.ts';
import { type CheckedExecutor, readPeople } from './backendRights.ts';

export const queryWorkspace: CheckedExecutor = ({ payload, workspaceId }, { ownerId }) =>
  runWorkspaceQuery(readWorkspaceQuery(payload), {
    backend: supabase,
    workspaceId,
    books: booksOf(workspaceId),
    readPeople: async () => (await readPeople(workspaceId, ownerId)).people,
  });
