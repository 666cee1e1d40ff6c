import type { AreaSection } from './toolCatalog.ts';

/** The section that a screen shows; of others, everybody has their own. */
export const VIEW_SECTIONS: Readonly<Record<string, AreaSection>> = {
  tasks: 'tasks',
  resources: 'resources',
  finance: 'resources',
  documents: 'documents',
  analytics: 'analytics',
};

/** The section that a query reads. */
export const QUERY_SECTIONS: Readonly<Record<string, AreaSection>> = {
  tasks: 'tasks',
  assets: 'resources',
  inventory_events: 'resources',
  documents: 'documents',
  comments: 'tasks',
};
