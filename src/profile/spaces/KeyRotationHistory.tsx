/*
 * Lists past key renewals of a space, one line each: who did it, for whom and when. Rows keep the
 * order they are given in, and an empty list renders nothing, heading included.
 */
import { DAY_AND_TIME, formatDate } from '../../core/i18n/formats.ts';
import { tx } from '../../core/i18n/translate.ts';
import { formatDisplayName } from '../../core/people/names.ts';
import type { KeyRotation, People } from './loadProfileCabinet.ts';

export function KeyRotationHistory({ rows, people }: { rows: KeyRotation[]; people: People }) {
  if (rows.length === 0) return null;
  return (
    <div className="text-muted text-small">
      <h3 className="font-semibold">{tx('История операций')}</h3>
      {rows.map((row) => (
        <p key={row.id}>
          {formatDisplayName(row.author_name) || tx('Участник')} → {keyRotationTargetLabel(row, people)} ·{' '}
          {formatDate(new Date(row.created_at), DAY_AND_TIME)}
        </p>
      ))}
    </div>
  );
}

/**
 * Scope "all" wins over a target id. Otherwise the person is looked up by id, and someone without
 * a known name becomes a general "участника".
 */
function keyRotationTargetLabel({ details }: KeyRotation, people: People): string {
  return details?.scope === 'all' ? tx('всем') : people[details?.target_member_id ?? '']?.name || tx('участника');
}
