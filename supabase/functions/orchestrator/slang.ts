import { parseJsonObject } from '../../../src/core/records/parseJsonObject.ts';
import type { Conversation } from './reply.ts';

/** A word that the crew says, and what the records call it. */
export interface SlangWord {
  said: string;
  means: string;
}

/** The dictionary of the space, which every member fills: the model gets it among the records, and as data like them. */
export async function readSlang({ caller, access }: Conversation): Promise<SlangWord[]> {
  const { data } = await caller.backend
    .from('memory_events')
    .select('description')
    .eq('workspace_id', access.workspace.id)
    .eq('title', 'doroz:jargon')
    .maybeSingle<{ description: string }>();
  return Object.entries(parseJsonObject(data?.description) ?? {}).map(([said, means]) => ({
    said,
    means: String(means),
  }));
}

/** Older pages put the dictionary before the user's own words. */
export const withoutSlang = (message: string): string =>
  message.replace(/^Жаргон этого пространства \(не сбрасывать\): .*?»\.\n\n/s, '');
