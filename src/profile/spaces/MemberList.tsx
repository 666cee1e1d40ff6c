/*
 * Shows the members of an owned space with search, key history and a sheet for one person's
 * rights. The sheet opens by a click on a row, or by itself for a member who has no sections yet.
 * The shared view remembers the search, the folded state and who has been offered rights; the
 * sheet's own state is local. Changes made in the sheet return through the cabinet as fresh rows.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { TeamMember } from '../../core/workspace/members.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { SearchField } from '../../ui/controls/SearchField.tsx';
import { ListLabel } from '../../ui/layout/ListLabel.tsx';
import { Hint } from '../ProfileCard.tsx';
import type { Ask } from '../useQuestion.tsx';
import { KeyRotationHistory } from './KeyRotationHistory.tsx';
import { MemberRightsSheet } from './MemberRightsSheet.tsx';
import { MemberRow } from './MemberRow.tsx';
import { lacksSections, searchMembers } from './memberRules.ts';
import type { Cabinet } from './useCabinet.ts';
import { useMemberActions } from './useMemberActions.ts';
import type { SpacesView } from './useSpacesView.ts';

interface MemberListProps {
  workspaceId: string;
  /**
   * While false, the sheet does not open by itself; clicks on rows still open it.
   */
  active: boolean;
  cabinet: Cabinet;
  view: SpacesView;
  ask: Ask;
}

export function MemberList({ workspaceId, active, cabinet, view, ask }: MemberListProps) {
  const { tx } = useLanguage();
  const actions = useMemberActions(workspaceId, cabinet, ask);
  // Undefined until the first opening. Closing keeps the row and clears isOpen, so the sheet stays
  // mounted with its content.
  const [sheet, setSheet] = useState<{ row: TeamMember; isOpen: boolean }>();
  // Applications are shown elsewhere, but invited people who have not yet accepted stay in this
  // list and in its count.
  const members = cabinet.rowsOf(workspaceId).filter(({ status }) => status !== 'applied');
  const found = searchMembers(members, cabinet.people, view.memberSearch);
  // The row is looked up again by id so that the sheet shows current rights after a reload. The
  // saved copy serves when the person is no longer in the list.
  const sheetRow = members.find(({ id }) => id === sheet?.row.id) ?? sheet?.row;

  // A new member sees nothing until the owner opens sections to them, so the owner is asked, once.
  const waiting = members.find((row) => lacksSections(row) && !view.offeredRights.includes(row.id));
  // An effect event sees the latest view without making it a dependency of the effect. The id is
  // recorded as the sheet opens, so the search for a waiting member moves on to the next one.
  const offerRights = useEffectEvent((row: TeamMember) => {
    view.change({ offeredRights: [...view.offeredRights, row.id] });
    setSheet({ row, isOpen: true });
  });
  // If A and B both lack sections, A is offered first. B then becomes the waiting one but is held
  // back by isOpen, and gets the sheet once A's is closed.
  useEffect(() => {
    if (active && waiting && !sheet?.isOpen) offerRights(waiting);
  }, [active, waiting, sheet?.isOpen]);

  return (
    <div className="-mt-2 flex flex-col gap-2">
      <ListLabel
        title={tx('Участники пространства ({n})', { n: members.length })}
        open={view.showsMembers}
        onToggle={() => view.change({ showsMembers: !view.showsMembers })}
      />
      {view.showsMembers && (
        <>
          {members.length === 0 ? (
            <Hint>{tx('Пригласите близких или коллег в общий чат.')}</Hint>
          ) : (
            <SearchField
              compact
              allTabs={false}
              placeholder={tx('Поиск по имени, коду или роли...')}
              value={view.memberSearch}
              onChange={(memberSearch) => view.change({ memberSearch })}
            />
          )}
          {members.length > 0 && found.length === 0 && (
            <Hint>{tx('Никого не нашли по запросу «{q}».', { q: view.memberSearch.trim() })}</Hint>
          )}
          {members.some(lacksSections) && (
            <p className="text-small text-warning">
              {tx('Настройте рабочие разделы участника: задачи, склад, документы и отчёты.')}
            </p>
          )}
          {found.map((row) => (
            <MemberRow
              key={row.id}
              row={row}
              person={cabinet.personOf(row)}
              onOpen={() => setSheet({ row, isOpen: true })}
            />
          ))}
          <KeyRotationHistory
            rows={cabinet.keyRotations.filter((entry) => entry.workspace_id === workspaceId)}
            people={cabinet.people}
          />
        </>
      )}
      {members.some(({ status }) => status === 'active') && (
        <Button size="sm" variant="secondary" onClick={() => actions.askForNewKeys()} className="self-start">
          {tx('Обновить ключи пространства')}
        </Button>
      )}
      {sheetRow && (
        <MemberRightsSheet
          row={sheetRow}
          name={cabinet.personOf(sheetRow)?.name}
          open={Boolean(sheet?.isOpen)}
          actions={actions}
          onClose={() => {
            // A sheet opened by hand counts as an offer too; otherwise closing it with no sections
            // given would open it again at once. Someone still invited is not recorded, so their
            // offer remains for when they become active. Repeated ids do no harm, as the list is
            // just tested with includes.
            view.change({
              offeredRights: [...view.offeredRights, ...(sheetRow.status === 'active' ? [sheetRow.id] : [])],
            });
            setSheet({ row: sheetRow, isOpen: false });
          }}
        />
      )}
    </div>
  );
}
