/*
 * Works out which of the user's own teams the exchange applies to and opens the template and
 * support dialogs. The team is derived afresh on each render from the workspace list, the current
 * workspace and an explicit choice, so it follows changes in any of them. ExchangeSection reports
 * a new choice back through setChosenId.
 */
import { useState } from 'react';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import { workspaceKind } from '../../core/workspace/workspaceKind.ts';
import { QuickStartTemplatesDialog } from '../../onboarding/templates/QuickStartTemplatesDialog.tsx';
import { Button } from '../../ui/controls/Button.tsx';
import { ProfileCard } from '../ProfileCard.tsx';
import { SupportDialog } from '../support/SupportDialog.tsx';
import { ExchangeSection } from './ExchangeSection.tsx';

/** The ways to bring data in: a template, an exchange with another system, or the help of support. */
export function IntegrationsSection() {
  const { tx } = useLanguage();
  const { user } = useAuth();
  const { workspaces, currentWorkspaceId } = useWorkspace();
  // Stays undefined until the user picks a team, and until then the current workspace is the
  // candidate.
  const [chosenId, setChosenId] = useState<string>();
  // One value for both dialogs, so they cannot be open together.
  const [dialog, setDialog] = useState<'templates' | 'support' | null>(null);
  // Teams the user merely belongs to are left out: only those owned by the signed-in user can be
  // exchanged here.
  const teams = workspaces.filter((space) => workspaceKind(space) === 'team' && space.owner_id === user?.id);
  // The wanted id may not be among the owned teams, for example when a personal workspace is
  // current. The first owned team is then used, and with no owned team the result is undefined.
  const team = teams.find(({ id }) => id === (chosenId ?? currentWorkspaceId)) ?? teams.at(0);

  // The two dialogs get different workspaces: templates go to the current one, support is given
  // the exchange team, which may be undefined.
  return (
    <>
      <ProfileCard
        title={tx('Шаблоны Dudov')}
        text={tx('Начните с готового набора категорий и позиций, затем настройте его под свои дела.')}
      >
        <Button size="sm" variant="secondary" className="self-start" onClick={() => setDialog('templates')}>
          {tx('Открыть шаблоны')}
        </Button>
      </ProfileCard>
      <ExchangeSection teams={teams} teamId={team?.id} onChoose={setChosenId} />
      <ProfileCard
        title={tx('Переезжаете из другого приложения?')}
        text={tx(
          'Не начинайте с пустого листа. Расскажите поддержке, откуда и какие данные хотите перенести — поможем подобрать способ переноса в Dirud.',
        )}
      >
        <Button size="sm" variant="secondary" className="self-start" onClick={() => setDialog('support')}>
          {tx('Обсудить перенос данных')}
        </Button>
      </ProfileCard>
      <QuickStartTemplatesDialog
        open={dialog === 'templates'}
        onClose={() => setDialog(null)}
        workspaceId={currentWorkspaceId}
      />
      <SupportDialog
        open={dialog === 'support'}
        onClose={() => setDialog(null)}
        initialTopic="migration"
        workspaceId={team?.id}
      />
    </>
  );
}
