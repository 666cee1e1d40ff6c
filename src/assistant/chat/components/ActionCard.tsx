import Sparkles from 'lucide-react/icons/sparkles';
import X from 'lucide-react/icons/x';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { CONFIDENCE_CLASSES, CONFIDENCE_LABELS } from '../../../core/records/actionLabels.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { CARD_TONES } from '../../../ui/cards/cardTones.ts';
import { Button } from '../../../ui/controls/Button.tsx';
import { InlineAction } from '../../../ui/controls/InlineAction.tsx';
import { useAction } from '../../../ui/controls/useAction.ts';
import { hapticConfirm, hapticSelection } from '../../../ui/motion/haptics.ts';
import { LongText } from '../../../ui/text/LongText.tsx';
import type { PendingAction } from '../../engine/actions/chatRecords.ts';
import { stepsBefore } from '../../engine/actions/steps.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { proposalFields, proposalTitle } from './actionFieldText.ts';
import { useCorrectedMovement } from './movementRecord.ts';

/** Resolves when the decision has been handled, and reports its own failures. */
export type ProposalHandler = (action: PendingAction, confirmed: boolean) => Promise<void>;

interface ActionCardProps {
  action: PendingAction;
  onConfirm: ProposalHandler;
  heavyNames?: readonly string[];
}

/** A proposal that waits for the user's decision. */
export function ActionCard({ action, onConfirm, heavyNames = [] }: ActionCardProps) {
  const { tx } = useLanguage();
  const { run, isBusy } = useAction();
  const corrected = useCorrectedMovement(action);
  const { type, payload, confidence } = action;
  const title = proposalTitle(action);
  const fault = trimText(action.result?.error);
  const assignee = trimText(payload.assignee_name);
  const isOverloaded = heavyNames.some((name) => assignee.includes(name.split(' ')[0] || name));
  const decide = (confirmed: boolean) =>
    run(title, () => {
      (confirmed ? hapticConfirm : hapticSelection)();
      return onConfirm(action, confirmed);
    });

  return (
    <article
      aria-label={title}
      className="flex w-full max-w-96 flex-col gap-1.5 rounded-card border border-accent bg-card p-3 text-small ring-3 ring-accent/15"
    >
      <p className="flex items-center gap-1.5 font-semibold text-accent-text">
        <Sparkles size={14} aria-hidden className="motion-safe:animate-pulse" />
        {tx('Ответьте, чтобы продолжить')}
      </p>
      <p className="flex items-baseline justify-between gap-3 font-semibold">
        <span className="text-body">{title}</span>
        <span className={CARD_TONES[CONFIDENCE_CLASSES[confidence] ?? 'muted'].text}>
          {tx(CONFIDENCE_LABELS[confidence] ?? confidence)}
        </span>
      </p>
      <ProposedFields payload={payload} before={corrected} />
      {stepsBefore(action).map((step, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the steps of a proposal never change
        <section key={place} className="flex flex-col gap-0.5 border-border border-t pt-1.5">
          <p className="font-semibold">{proposalTitle(step)}</p>
          <ProposedFields payload={step.payload} />
        </section>
      ))}
      {type === 'UPDATE_TEAM_ACCESS' && (
        <p className="text-warning">
          {tx(
            'Изменится доступ указанного участника. Склад и касса открываются одним правом; редактирование действует во всех доступных ему разделах.',
          )}
        </p>
      )}
      {isOverloaded && (
        <p className="text-warning">{tx('Уже много критичных дел на этом человеке — всё равно назначить?')}</p>
      )}
      {fault && (
        <p role="alert" className="wrap-anywhere text-danger">
          {fault}
        </p>
      )}
      <div className="mt-1 grid grid-cols-[1fr_auto] gap-2 *:h-11 *:rounded-control *:text-body">
        <InlineAction
          actionText={tx('Подтвердить')}
          status={isBusy ? 'loading' : 'idle'}
          onAction={() => decide(true)}
        />
        <Button variant="secondary" disabled={isBusy} onClick={() => decide(false)}>
          <X size={16} aria-hidden />
          {tx('Отмена')}
        </Button>
      </div>
    </article>
  );
}

function ProposedFields({ payload, before }: { payload: ActionPayload; before?: ActionPayload }) {
  return (
    <dl className="flex flex-col gap-0.5">
      {proposalFields(payload, before).map(({ key, label, value }) => (
        <div key={key} className="flex justify-between gap-3">
          <dt className="shrink-0 text-muted">{label}:</dt>
          <dd className="wrap-anywhere whitespace-pre-line text-right font-semibold">
            <LongText text={value} />
          </dd>
        </div>
      ))}
    </dl>
  );
}
