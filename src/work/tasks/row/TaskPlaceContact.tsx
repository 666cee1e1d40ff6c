/*
 * Shows the place and the client of a task, read out of its description on each render. Either may
 * be missing, and with neither the component renders nothing.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { readTaskContext } from '../../../core/tasks/description/taskContext.ts';

interface TaskPlaceContactProps {
  /** With its hidden marks, where place and client are kept. */
  description: string;
  /**
   * Drops the column layout and the gap between the two lines, as a list row needs.
   */
  compact?: boolean;
}

export function TaskPlaceContact({ description, compact = false }: TaskPlaceContactProps) {
  const { object, client } = readTaskContext(description);
  if (!object && !client) return null;
  return (
    <dl className={`text-small wrap-anywhere ${compact ? '' : 'flex flex-col gap-1'}`}>
      {object && <ContextLine label={tx('Объект/адрес:')} text={object} />}
      {client && <ContextLine label={tx('Клиент/контакт:')} text={client} />}
    </dl>
  );
}

/**
 * Label and text are both inline, so a long address wraps under its label instead of taking a
 * column of its own.
 */
function ContextLine({ label, text }: { label: string; text: string }) {
  return (
    <div>
      <dt className="inline text-muted">{label}</dt> <dd className="inline">{text}</dd>
    </div>
  );
}
