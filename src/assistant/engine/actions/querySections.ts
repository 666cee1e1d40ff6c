import type { AreaSection } from './toolCatalog.ts';

/** The section that a query reads. */
export const QUERY_SECTIONS: Readonly<Record<string, AreaSection>> = {
  tasks: 'tasks',
  assets: 'resources',
  inventory_events: 'resources',
  documents: 'documents',
  comments: 'tasks',
};
