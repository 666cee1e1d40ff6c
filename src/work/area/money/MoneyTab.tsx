/*
 * Puts the cash book on the screen: balance, accounts and journal, drawn from the one `book` that
 * `useMoneyData` loads. A failure or a book not yet there replaces all of them with a retry or a
 * loader. The panels open no dialogs of their own: they call `show` with a description, and
 * `OpenedDialog` turns it into the matching dialog. The toolbar is supplied through
 * `useMoneyChrome`, which also returns the journal's filter.
 */
import { useCallback, useRef } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { ledgerEventKind } from '../../../core/money/ledger.ts';
import { useTeamEditPermission } from '../../../core/workspace/useTeamEditPermission.ts';
import { useWorkspace } from '../../../core/workspace/workspaceContext.ts';
import { Loader } from '../../../ui/controls/Loader.tsx';
import { usePeriodFilter } from '../../../ui/controls/usePeriodFilter.ts';
import { useOpenedDialog } from '../../../ui/dialogs/useOpenedDialog.ts';
import { CollapsibleSection } from '../../../ui/layout/CollapsibleSection.tsx';
import { ListSurface } from '../../../ui/layout/ListSurface.tsx';
import { DeleteMovementDialog } from '../stock/DeleteMovementDialog.tsx';
import { useIsBusiness } from '../stock/useIsBusiness.ts';
import { TotalsUnavailable } from '../TotalsUnavailable.tsx';
import type { WorkTabProps } from '../WorkAreaRoot.tsx';
import { AccountsPanel } from './AccountsPanel.tsx';
import { BalanceSummary } from './BalanceSummary.tsx';
import { MoneyAccountDialog } from './MoneyAccountDialog.tsx';
import { MoneyJournal } from './MoneyJournal.tsx';
import { MoneyOperationDialog } from './MoneyOperationDialog.tsx';
import type { MoneyDialog, MoneyDialogProps } from './moneyDialogProps.ts';
import { financeKindLabel, type MoneyOperationType } from './moneyVocabulary.ts';
import { NewDebtDialog } from './NewDebtDialog.tsx';
import { NewMoneyAccountDialog } from './NewMoneyAccountDialog.tsx';
import { useMoneyChrome } from './useMoneyChrome.tsx';
import { useMoneyData } from './useMoneyData.ts';

/** The cash book of the current space. The frame creates it anew for each space. */
export function MoneyTab({ active, onChrome }: WorkTabProps) {
  const { tx } = useLanguage();
  // The hooks below run on every render and take a string, so a missing space becomes an empty id.
  const workspaceId = useWorkspace().currentWorkspaceId ?? '';
  const isBusiness = useIsBusiness();
  // Editing accounts and recording operations are separate rights. The names matter, since the
  // object is spread into the props of `AccountsPanel`.
  const rights = { canEdit: useTeamEditPermission(), canRecord: useTeamEditPermission({ kind: 'ops' }) };
  const period = usePeriodFilter();
  const { warehouse, book, hasFailed } = useMoneyData(workspaceId, period.range, active);
  // `asked` can outlast the open state: the dialog stays mounted with `open` false after closing.
  // Its `number` is part of the key below, so a request with a new number starts with fresh
  // fields.
  const { asked, show, close } = useOpenedDialog<MoneyDialog>();

  // The toolbar's buttons stay with the account whose own buttons were used last.
  const lastAccountId = useRef<string>(undefined);
  // An omitted account means the last one used. After an expense recorded from account A, the
  // toolbar's income button opens with A as well; before any such use the preset has no account. A
  // ref serves here because remembering the account needs no new render and leaves `record` the
  // same function.
  const record = useCallback(
    (type: MoneyOperationType, accountId = lastAccountId.current) => {
      lastAccountId.current = accountId;
      show({ kind: 'operation', preset: { type, accountId } });
    },
    [show],
  );
  // Null while the user may not record or there is no book yet, so the toolbar gets no handler
  // that would ask for a dialog which can't be drawn.
  const onRecord = rights.canRecord && book ? record : null;
  const { filter, showAll } = useMoneyChrome({ workspaceId, period, onRecord, onChrome });

  // A failure wins over a book that is already there: the totals and the journal disappear until a
  // reload succeeds. An open dialog depends only on the book, so it keeps what was typed.
  return (
    <>
      {hasFailed && (
        <TotalsUnavailable
          text={tx('Не удалось загрузить учёт. Итоги временно недоступны.')}
          onRetry={warehouse.reload}
        />
      )}
      {!hasFailed && !book && (
        <div className="py-12">
          <Loader compact />
        </div>
      )}
      {!hasFailed && book && (
        <>
          <ListSurface className="mt-1">
            <BalanceSummary book={book} />
            <CollapsibleSection
              title={tx(isBusiness ? 'Счета, выплаты и структура расходов' : 'Счета, долги и категории расходов')}
            >
              <AccountsPanel book={book} {...rights} onRecord={record} show={show} />
            </CollapsibleSection>
          </ListSurface>
          <MoneyJournal
            workspaceId={workspaceId}
            book={book}
            filter={filter}
            onShowAll={showAll}
            onRefresh={warehouse.reload}
            onAddAccount={() => show({ kind: 'newAccount' })}
            onDelete={(event) => show({ kind: 'deleteOperation', event })}
          />
        </>
      )}
      {asked && book && (
        <OpenedDialog
          // An amount typed in roubles must not be booked in the dollars that a colleague has chosen meanwhile.
          key={`${asked.number} ${book.currency}`}
          dialog={asked.dialog}
          open={asked.isOpen && active}
          onClose={close}
          workspaceId={workspaceId}
          book={book}
        />
      )}
    </>
  );
}

/**
 * Only some kinds carry data of their own, such as a preset, an account or an event; the rest is
 * passed on unchanged. There is no default branch, so a new kind in `MoneyDialog` needs a case
 * here.
 */
function OpenedDialog({ dialog, ...props }: MoneyDialogProps & { dialog: MoneyDialog }) {
  switch (dialog.kind) {
    case 'operation':
      return <MoneyOperationDialog {...props} preset={dialog.preset} />;
    case 'newAccount':
      return <NewMoneyAccountDialog {...props} />;
    case 'newDebt':
      return <NewDebtDialog {...props} />;
    case 'account':
      return <MoneyAccountDialog {...props} account={dialog.account} />;
    case 'deleteOperation':
      // This dialog is shared with the stock area, so it gets the finance name of the operation's
      // kind from here and neither the book nor the space.
      return (
        <DeleteMovementDialog
          open={props.open}
          onClose={props.onClose}
          event={dialog.event}
          type={financeKindLabel(ledgerEventKind(dialog.event))}
        />
      );
  }
}
