/*
 * Draws a card's space as its kind and name, both looked up by id in the workspace context. An id
 * found nowhere still gives a line, made of two general labels.
 */
import { tx } from '../../core/i18n/translate.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../core/workspace/workspaceKind.ts';

const KIND_NAMES = { personal: 'Личное', family: 'Семья', team: 'Команда' };

/** Names the space to which a card belongs. */
export function WorkspaceKindLine({ workspaceId }: { workspaceId: string | null | undefined }) {
  const { workspaces, currentWorkspace } = useWorkspace();
  // The current space is tried first, and the list is searched when its id differs.
  const workspace =
    currentWorkspace?.id === workspaceId ? currentWorkspace : workspaces.find((known) => known.id === workspaceId);
  const kind = workspace ? KIND_NAMES[workspaceKind(workspace)] : 'Пространство';
  // An empty name falls back as well, because of `||`.
  const name = workspace?.name || tx('Пространство карточки');
  return (
    <p data-workspace-id={workspaceId ?? ''} className="flex min-w-0 items-center gap-2 text-muted text-small">
      <span aria-hidden className="size-1.5 shrink-0 rounded-full bg-accent" />
      {/* The personal space is called like its kind. */}
      <span className="truncate">{name === kind ? tx(kind) : `${tx(kind)} · ${name}`}</span>
    </p>
  );
}
