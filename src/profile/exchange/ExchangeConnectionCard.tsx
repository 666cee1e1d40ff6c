/*
 * Presents one automatic exchange connection: what it links, its state, the figures and problems
 * of its report, and the buttons that control it. The card performs no request itself; a press is
 * passed to the parent as an action name, and the displayed state changes when a new connection
 * object arrives.
 */
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { TONE_TEXT_CLASS, type Tone } from '../../ui/controls/Tag.tsx';
import { CARD_TITLE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { Hint } from '../ProfileCard.tsx';
import { exchangeErrorText } from './exchangeErrors.ts';
import {
  EXCHANGE_DIRECTION_LABELS,
  EXCHANGE_ENTITY_LABELS,
  EXCHANGE_STATUS_LABELS,
  formatExchangeTime,
  providerName,
} from './exchangeVocabulary.ts';
import type { ConnectionAction, ExchangeConnection } from './teamIntegrations.ts';

/**
 * A status missing here falls back to the 'quiet' tone, and one without a label is shown by its
 * raw name, so an unfamiliar status still renders.
 */
const STATUS_TONES: Record<string, Tone> = { ready: 'success', error: 'danger', conflict: 'warning' };

interface ExchangeConnectionCardProps {
  connection: ExchangeConnection;
  /**
   * The card sends 'pause', 'resume' or 'sync'. The first button sends 'pause' or 'resume'
   * depending on enabled, and 'sync' can be pressed only while the connection is enabled.
   */
  onAction: (action: ConnectionAction) => void;
}

export function ExchangeConnectionCard({ connection, onAction }: ExchangeConnectionCardProps) {
  const { tx } = useLanguage();
  const { provider, source, entity, direction, status, last_run, enabled, pending, report } = connection;
  // The report is partly optional. Imported is compared with undefined so that a count of 0 still
  // prints its line, and a missing exported counts as 0: imported 3 alone reads as 3 loaded, 0
  // sent. Boolean() around pending and remaining matters because React would print a bare 0 on the
  // card.
  return (
    <article className="flex flex-col gap-1 p-3 text-small">
      <p className={CARD_TITLE_CLASS}>
        {providerName(provider)} · {source}
      </p>
      <Hint>
        {tx(EXCHANGE_ENTITY_LABELS[entity])} · {tx(EXCHANGE_DIRECTION_LABELS[direction])}
      </Hint>
      <p className="text-muted">
        <span className={`font-semibold ${TONE_TEXT_CLASS[STATUS_TONES[status] ?? 'quiet']}`}>
          {tx(EXCHANGE_STATUS_LABELS[status] ?? status)}
        </span>
        {last_run && ` · ${formatExchangeTime(last_run)}`}
      </p>
      {report.error && <p className="text-danger wrap-anywhere">{exchangeErrorText(report.error)}</p>}
      {report.imported !== undefined && (
        <p>{tx('Загружено: {in}. Отправлено: {out}.', { in: report.imported, out: report.exported ?? 0 })}</p>
      )}
      {report.conflicts?.map((text) => (
        <p key={text} className="text-warning wrap-anywhere">
          {exchangeErrorText(text)}
        </p>
      ))}
      {Boolean(pending || report.remaining) && (
        <Hint>{tx('Обмен продолжится в следующем цикле. Сохранённые операции повторно не создают записи.')}</Hint>
      )}
      <div className="mt-2 flex flex-wrap gap-2.5">
        <Button size="sm" variant="secondary" onClick={() => onAction(enabled ? 'pause' : 'resume')}>
          {tx(enabled ? 'Приостановить' : 'Включить обмен')}
        </Button>
        <Button size="sm" variant="secondary" disabled={!enabled} onClick={() => onAction('sync')}>
          {tx('Синхронизировать сейчас')}
        </Button>
      </div>
    </article>
  );
}
