import type { ViewName } from '../../core/navigation/views.ts';
import type { WorkspaceKind } from '../../core/workspace/workspaceKind.ts';

/** What the work area is called in the dock and the header. */
export const WORK_LABELS: Readonly<Record<WorkspaceKind, string>> = {
  personal: 'Планы',
  family: 'Дом',
  team: 'Работа',
};

/** Titles by their key (`t`) or their Russian text (`tx`). */
const TITLES: Partial<Record<ViewName, { key: string } | { text: string }>> = {
  shift: { text: 'Сегодня' },
  learning: { key: 'learning.title' },
  profile: { key: 'profile.title' },
  chat: { key: 'chat.title' },
  direct_chat: { text: 'Чаты' },
  team_chat: { text: 'Общий чат' },
  documents: { text: 'Документы' },
  analytics: { key: 'finance.title' },
};

interface Speech {
  t: (key: string) => string;
  tx: (text: string) => string;
}

export function headerTitle(view: ViewName, workLabel: string, { t, tx }: Speech): string {
  if (view === 'tasks' || view === 'problems' || view === 'resources') return tx(workLabel);
  const title = TITLES[view] ?? { key: 'app.name' };
  return 'key' in title ? t(title.key) : tx(title.text);
}
